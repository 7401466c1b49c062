#include "engine/scene/Component.h"
#include "engine/scene/ComponentClass.h"
#include "store/IStoreEntrance.h"
#include "store/rules/StoreTabs.h"
#include "ui/framework/screens/Screens.h"
#include "ui/framework/screens/UIManager.h"

namespace {

constexpr char storeName[] = "frontEnd_store";

/// One of the session's services.
class StoreEntrance : public Component, public IStoreEntrance {
public:
    bool IsStoreOpen() const override { return UIManager::Instance()->IsOpen(storeName); }

    void ShowStore(std::string_view tab) override {
        const ScreenInfo info = ScreenInfo().Add("tab", ParseEnum<StoreTabType>(tab).value_or(StoreTabType::Offers));
        UIManager& screens = *UIManager::Instance();
        const Ref<UIScreen> ground = screens.GetNonOverlayPopupTopScreen();
        if (IsStoreOpen() && ground == screens.GetScreen(storeName)) return ground->SetupFromCallback(info);
        Screens::OpenAgain(storeName, info);
    }

    void CallAfterVisit(std::function<void()> next) override {
        visit.Stop();
        visit = StartRoutine(AwaitVisit(std::move(next)));
    }

private:
    // The player may take as long as he likes, so this wait is no matter for the log. It ends with the scene.
    Routine AwaitVisit(std::function<void()> next) {
        const Ref<UIManager> screens = UIManager::Instance();
        while (screens && !screens->IsOpen(storeName)) co_await NextFrame();
        while (screens && screens->IsOpen(storeName)) co_await NextFrame();
        if (screens) next();
    }

    RoutineHandle visit;
};

}  // namespace

COMPONENT(StoreEntrance);
