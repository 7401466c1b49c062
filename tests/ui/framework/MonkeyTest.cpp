#include <random>

#include "engine/app/Frame.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/input/HitTest.h"
#include "engine/input/Input.h"
#include "engine/input/Things.h"
#include "engine/scene/Scenes.h"
#include "engine/templates/Fields.h"
#include "engine/templates/Templates.h"
#include "engine/widgets/Selectable.h"
#include "resources/quality/QelLODManager.h"
#include "support/LogCapture.h"
#include "support/SceneTest.h"
#include "support/ScreenTemplate.h"
#include "ui/framework/input/QelTouchInputModule.h"
#include "ui/framework/menus/UITabManager.h"
#include "ui/framework/notices/FunctionNoticeNode.h"
#include "ui/framework/notices/GameNoticeManager.h"
#include "ui/framework/notices/UIScreenNoticeNode.h"
#include "ui/framework/overlays/BannerController.h"
#include "ui/framework/overlays/ToastController.h"
#include "ui/framework/overlays/UIToolTipController.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/ScreenNeighbours.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweener.h"

// An impatient finger and a bad network, at random in every frame. After each bout the screens must come to rest, and
// the back key must lead home over screens that can be seen and used. MONKEY_SEEDS=500 makes a long run of it.

namespace {

/// A screen whose push may wait for a reply, fail, or find that there is nothing to show.
template <class Base>
class Online : public Base {
public:
    void Describe(Fields& f) override {
        Base::Describe(f);
        ACTIONS(f, OnClickGym, OnClickSwap);
    }
    Routine PushRoutine(ScreenInfo info) override {
        co_await Base::PushRoutine(info);
        const float delay = info.TryGet<float>("Delay");
        co_await RealSeconds(delay);
        if (info.TryGet<bool>("Fails")) Throw("No connection");
        if (info.TryGet<bool>("Closes")) this->CloseScreen();
    }

private:
    void OnClickGym() { UIManager::Instance()->QueuePush("monkey_gym"); }
    void OnClickSwap() {
        this->CloseScreen();
        UIManager::Instance()->QueuePush("monkey_offer");
    }
};

struct Gym : Online<UIScreen> {};
struct Locker : Online<UIScreen> {};
struct Offer : Online<PopupContentScreen> {};
struct Rematch : Online<PopupContentScreen> {};
struct Kept : Online<UIScreen> {
    Kept() { destroyOnPop = false; }
};
struct KeptPopup : Online<PopupContentScreen> {
    KeptPopup() { destroyOnPop = false; }
};
struct Story : Online<UIScreen> {
    Story() { hideTopBottomBar = true; }
};
struct Veiled : Online<UIScreen> {
    Veiled() { overlayPopup = true; }
};
struct HomeScreen : Online<UIScreen> {
    void CloseScreen() override {}
    void PostTween() override { hasSettled = true; }
    bool hasSettled = false;
};

constexpr const char* monkeyHome = "monkey_home";
constexpr std::array screenNames = {"monkey_gym",       "monkey_locker", "monkey_rematch",
                                    "general_blackout", "monkey_kept",   "monkey_offer",
                                    "monkey_story",     "monkey_veiled", "monkey_kept_popup"};

/// Every screen has the same plates, and `more` behind them.
void AddTemplate(std::string_view name, std::string_view frame, std::string_view settings = "",
                 std::string_view more = "") {
    const std::string text =
        fmt::format(R"({{"frame": "{}", "class": "{}", {} "content": [
        {{"button": "Back", "on": "Back"}}, {{"button": "Gym", "on": "OnClickGym"}},
        {{"button": "Swap", "on": "OnClickSwap"}}, {}]}})",
                    frame, UITemplates::FindRegistration(name)->componentClass->name, settings, more);
    AddScreenTemplate(name, text);
}

void AddTemplates() {
    for (const char* name : {"monkey_home", "monkey_gym", "monkey_kept", "monkey_story", "monkey_veiled"}) {
        AddTemplate(name, "screen");
    }
    for (const char* name : {"monkey_offer", "monkey_kept_popup"}) AddTemplate(name, "popup");
    AddTemplate("monkey_rematch", "popup", R"("titleString": "Rematch", "showCloseButton": true,)");
    // Its focus root switches the tabs off in mid-change.
    AddTemplate("monkey_locker", "screen", R"("hideFocusRoots": ["content"],)", R"(
        {"use": "ui/tab-bar", "tabScreenParent": "Pages", "tabs": [
            {"tabScreenTemplateName": "monkey_gear"}, {"tabScreenTemplateName": "monkey_entrance"}]},
        {"name": "Pages", "flex": 1})");
    for (const char* name : {"monkey_gear", "monkey_entrance"}) {
        AddScreenTemplate(name, R"({"frame": "tab", "class": "UITabScreen", "content": [
            {"toggle": "Fireworks"}, {"input": "Name"}, {"scroll": {"col": [{"repeat": 9, "slider": 0}]}}]})");
    }
}

struct TopBar : Component, ITopBar {
    Hold HideTopBar() override {
        ++hiddenCount;
        return Hold(Callback<>(this, [this] { --hiddenCount; }));
    }
    void OnClickHome() override {}
    int hiddenCount = 0;
};

/// A server step, answered whenever the network pleases.
struct MonkeyStep : BasicNoticeNode {
    bool VerifyShowNotice() override { return true; }
};

bool CanBeSeen(Ref<Selectable> widget) {
    return widget->IsActiveAndEnabled() && CanvasGroup::GetInheritedAlpha(widget->GetObject()) == 1;
}

bool CanBeTapped(Ref<Selectable> widget) {
    const std::optional<Vec2> middle = FindScreenPoint(widget->GetObject(), Vec2(0.5f));
    const Ref<SceneObject> hit = middle ? FindFrontHit(*middle) : nullptr;
    return CanBeSeen(widget) && hit && hit->IsInside(widget->GetObject());
}

class MonkeyTest : public SceneTest, public testing::WithParamInterface<int> {
protected:
    MonkeyTest() {
        Templates::AddGenerator("scenes/monkey", [] { return JsonDocument::Parse(R"({"use": "ui/services"})"); });
        AddTemplates();
        QelLODManager::SetLowEndForced(GetParam() % 3 == 0);
        ChangeScene();
        RunSeconds(0.5);
    }

    void RunBout() {
        moves.clear();
        for (int frames = 1 + Roll(90); frames > 0; --frames) {
            MoveFinger();
            if (Roll(12) == 0) PressBack();
            while (Roll(6) == 0) Interfere();
            RunFrame(Roll(20) == 0 ? 0.3 : frameTime);
            moves += '.';
        }
        if (std::exchange(isFingerDown, false)) GetInput().ReportTouch(0, TouchPhase::Ended, finger);
    }

    void ComeToRest() {
        for (int quietFrames = 0, frames = 0; quietFrames < 3; ++frames) {
            ASSERT_LT(frames, 3000) << "It does not come to rest";
            for (const auto& step : std::exchange(steps, {})) step->NoticeComplete();
            if (Popups().IsActive() && !InputLock::IsLocked()) Popups().OnClickYes();
            const bool hasOverlay =
                !FindThings("contextMenu/Sheet").empty() || UIToolTipController::Instance()->IsActive();
            if (hasOverlay && frames % 8 == 7) PressBack();
            RunFrame(UITweener::maxDelta);
            const bool isBusy = hasOverlay || QelTouchInputModule::IsInputBlocked() || Popups().IsActive() ||
                                Screens().GetScreen("general_blackout") == Screens().TopScreen();
            quietFrames = isBusy ? 0 : quietFrames + 1;
        }
        ASSERT_FALSE(InputLock::IsBypassed());
        ASSERT_EQ(owedAnswers, 0);
        ASSERT_FALSE(World::GetRoot().GetComponentInChildren<BannerController>());
    }

    void ExpectTopUsable() {
        const UIScreen& top = *Screens().TopScreen();
        ASSERT_FALSE(top.IsClosing()) << top.GetTemplateShortName();
        ASSERT_TRUE(std::ranges::any_of(GetWidgets(top), CanBeTapped))
            << top.GetTemplateShortName() << " has alpha "
            << CanvasGroup::GetInheritedAlpha(GetWidgets(top).front()->GetObject()) << "; in front is "
            << FindFrontHit({320, 569})->GetPath();
        for (const Ref<UITabManager> bar : top.GetObject().GetComponentsInChildren<UITabManager>()) {
            ASSERT_THAT(top.GetObject().GetComponentsInChildren<UITabScreen>(),
                        testing::ElementsAre(bar->GetActiveTabScreen()));
        }
        const Ref<UIScreen> below = Screens().UnderTopScreen();
        if (!top.keepUnderlyingScreen || below->overlayPopup || GetWidgets(*below).empty()) return;
        ASSERT_TRUE(std::ranges::any_of(GetWidgets(*below), CanBeSeen)) << "below " << top.GetTemplateShortName();
    }

    void GoHome() {
        for (int presses = 0; presses < 60; ++presses) {
            ASSERT_NO_FATAL_FAILURE(ComeToRest());
            ASSERT_NO_FATAL_FAILURE(ExpectTopUsable());
            if (Screens().GetScreenCount() == 1) return;
            PressBack();
        }
        FAIL() << "The back key does not lead home";
    }

    int Roll(size_t sides) { return static_cast<int>(random() % sides); }

    /// For the report of a failure; a dot is a frame.
    std::string moves;

private:
    static UIManager& Screens() { return *UIManager::Instance(); }
    static SimplePopupController& Popups() { return *SimplePopupController::Instance(); }
    static std::vector<Ref<Selectable>> GetWidgets(const UIScreen& screen) {
        return screen.GetObject().GetComponentsInChildren<Selectable>();
    }

    void PressBack() {
        moves += " back";
        GetInput().ReportKeyDown(Key::Back);
        GetInput().ReportKeyUp(Key::Back);
    }

    /// Mostly on a widget, whether that is covered or not.
    Vec2 ChoosePoint() {
        const Vec2 anywhere(Roll(640), Roll(1138));
        const auto widgets = World::GetRoot().GetComponentsInChildren<Selectable>(Inactive::Skip);
        if (widgets.empty() || Roll(4) == 0) return anywhere;
        SceneObject& widget = widgets[Roll(widgets.size())]->GetObject();
        moves += " press:" + widget.GetName();
        return FindScreenPoint(widget, Vec2(0.5f)).value_or(anywhere);
    }

    void MoveFinger() {
        if (!std::exchange(isFingerDown, true)) {
            finger = ChoosePoint();
            GetInput().ReportTouch(0, TouchPhase::Began, finger);
        } else if (Roll(4) == 0) {
            finger += Vec2(Roll(121), Roll(121)) - 60.f;
            GetInput().ReportTouch(0, TouchPhase::Moved, finger);
        } else {
            isFingerDown = false;
            GetInput().ReportTouch(0, TouchPhase::Ended, finger);
        }
    }

    void Interfere() {
        struct Mischief {
            const char* name;
            int weight;
            std::function<void()> act;
        };
        const std::string name = screenNames[Roll(screenNames.size())];
        const Ref<UIScreen> stacked = Screens().GetScreen(Roll(3));
        const Ref<UIScreen> victim = stacked.As<HomeScreen>() ? nullptr : stacked;
        const Mischief all[] = {
            {"push", 8, [&] { Screens().QueuePush(name, MakeInfo()); }},
            {"push-now", 8, [&] { Screens().QueuePush(name, MakeInfo(), true); }},
            {"notice", 2, [&] { UIScreenNoticeNode::CreateUIScreenNotice(name, MakeInfo()); }},
            {"function", 1, [&] { QueueFunction(name); }},
            {"step", 1, [&] { AddStep(); }},
            {"close", 6, [&] { victim ? victim->CloseScreen() : void(); }},
            {"pop", 3, [&] { victim ? victim->Close() : void(); }},
            {"destroy", 1, [&] { victim ? Destroy(victim->GetObject()) : void(); }},
            {"pop-home", 1, [] { Screens().QueuePopToScreen<HomeScreen>(); }},
            {"force-clear", 2, [] { Screens().ForceClearQueue(); }},
            {"force-unlock", 1, [] { InputLock::ForceUnlock(); }},
            {"scene", 1, [] { ChangeScene(); }},
            {"modal", 3, [&] { ShowModal(); }},
            {"tab", 4, [&] { SwitchTab(); }},
            {"toast", 1, [&] { ToastController::ShowSimpleText(name); }},
            {"tip", 1, [&] { ShowTip(); }},
            {"menu", 1, [] { Popups().ShowNewContext({}, {{.title = "Visit"}}); }},
            {"banner", 1, [&] { victim ? ShowBanner(*victim) : void(); }},
        };
        std::vector<const Mischief*> lots;
        for (const Mischief& mischief : all) lots.insert(lots.end(), mischief.weight, &mischief);
        const Mischief& drawn = *lots[Roll(lots.size())];
        moves += fmt::format(" {}({}|{})", drawn.name, name, victim ? victim->GetTemplateShortName() : "");
        if (const auto ground = Screens().GetScreen<HomeScreen>(); ground && ground->hasSettled) drawn.act();
    }

    ScreenInfo MakeInfo() {
        ScreenInfo info;
        info.Add("KEY_TIMER", 0.2f).Add("Delay", Roll(3) * 0.1f).Add("Closes", Roll(8) == 0);
        info.Add("Fails", Roll(12) == 0);
        if (Roll(5) == 0) info.AddPopRoutineCallback([] { Screens().QueuePush("monkey_offer"); });
        return info;
    }

    void QueueFunction(std::string name) {
        FunctionNoticeNode::CreateGenericFunctionNotice(
            "push", [name, info = MakeInfo()] { Screens().QueuePush(name, info); }, true);
    }

    void AddStep() {
        steps.push_back(std::make_shared<MonkeyStep>());
        steps.back()->PopulateAndContinue({.ID = "step"});
    }

    static void ChangeScene() {
        Screens().ClearStackImmediate(UIManager::NextScene::Other);
        Scenes::Load("monkey", Completion([](Outcome) {
                         SceneObject::Create("TopBar")->AddComponent<TopBar>();
                         Screens().QueuePush(monkeyHome, {}, true);
                     }));
    }

    void ShowModal() {
        ++owedAnswers;
        const PopupData popup{.positiveCallback = Completion([this](Outcome) { --owedAnswers; }),
                              .priority = Roll(3) == 0 ? PopupPriority::ServerError : PopupPriority::Normal,
                              .showClose = Roll(2) == 0};
        switch (Roll(5)) {
        case 0: Popups().ShowInput(popup); break;
        case 1: Popups().ShowInputNoCancel(popup); break;
        case 2: Popups().QueueMessage(popup); break;
        case 3: Popups().RemovePopup(Popups().ShowWarning(popup)); break;
        default: Popups().ShowPrompt(popup);
        }
    }

    void SwitchTab() {
        if (const Ref<UITabManager> bar = FindFirst<UITabManager>()) bar->OnClickTab(Roll(2));
    }

    void ShowTip() {
        UIToolTipController::Config config;
        UIToolTipController::Instance()->Show(Vec3(Roll(200), Roll(400), 0), config, "A tip");
    }

    static void ShowBanner(UIScreen& screen) { BannerController::CreateAndShowBanner(screen.GetObject(), "Hi", 0.2f); }

    std::mt19937 random{static_cast<unsigned>(GetParam())};
    Vec2 finger{0};
    bool isFingerDown = false;
    std::vector<std::shared_ptr<MonkeyStep>> steps;
    int owedAnswers = 0;
};

TEST_P(MonkeyTest, AfterEveryBoutTheBackKeyLeadsHomeOverUsableScreens) {
    const LogCapture log;
    for (int bout = 0; bout < 3; ++bout) {
        RunBout();
        SCOPED_TRACE(moves);
        ASSERT_NO_FATAL_FAILURE(GoHome());
        ASSERT_FALSE(GameNoticeManager::Instance()->IsShowingNotification());
        ASSERT_EQ(FindFirst<TopBar>()->hiddenCount, 0);
    }
    EXPECT_THAT(log.errors, testing::Each(testing::HasSubstr("No connection")));
}

int GetSeedCount() {
    const char* wish = std::getenv("MONKEY_SEEDS");
    return wish ? std::atoi(wish) : 6;
}

INSTANTIATE_TEST_SUITE_P(Seeded, MonkeyTest, testing::Range(0, GetSeedCount()));

}  // namespace

SCREEN("monkey_entrance", UITabScreen);
SCREEN("monkey_gear", UITabScreen);
SCREEN("monkey_gym", Gym);
SCREEN("monkey_locker", Locker);
SCREEN("monkey_rematch", Rematch);
SCREEN("monkey_home", HomeScreen);
SCREEN("monkey_kept", Kept);
SCREEN("monkey_kept_popup", KeptPopup);
SCREEN("monkey_offer", Offer);
SCREEN("monkey_story", Story);
SCREEN("monkey_veiled", Veiled);
