#include "core/text/Language.h"
#include "engine/templates/Fields.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

/// A popup screen in the frame that its parameters name.
class GalleryPopup : public PopupContentScreen {
public:
    Routine PushRoutine(ScreenInfo info) override {
        theme = info.TryGet<PopupFrameController::Theme>("Theme");
        co_await PopupContentScreen::PushRoutine(info);
    }
    void PostPush() override {
        PopupContentScreen::PostPush();
        PopupFrameController::ShowButton(popupFrame->buttonOK, true, "Collect");
        popupFrame->onClickOK = {this, &UIScreen::Back};
    }
};
SCREEN("gallery_popup", GalleryPopup);

/// A plate for everything that pops up.
class PopupsPage : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        ACTIONS(f, OpenFrame);
    }
    void OnCreate() override { Language::ReloadLanguage(); }

private:
    void OpenFrame(int theme) { UIManager::Instance()->QueuePush("gallery_popup", ScreenInfo().Add("Theme", theme)); }
};
COMPONENT(PopupsPage);
