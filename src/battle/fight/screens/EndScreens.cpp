// The screens that only say that something is over.

#include "engine/templates/Fields.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/scenes/SceneFlowManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Tells the player that he has won every level there is.
class UIEndOfContentScreen : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        ACTIONS(f, OnClickClose);
    }

    void Back() override { OnClickClose(); }

private:
    void OnClickClose() {
        SceneFlowManager::InBattleScene() ? SceneFlowManager::Instance()->LoadFrontEndScene() : CloseScreen();
    }
};

/// These two tell how a test play ended. Nothing opens them at present: the level editor asks what to do next instead.
class UiPopupWin : public PopupContentScreen {};
class UiPopupLose : public PopupContentScreen {};

}  // namespace

SCREEN("battle_end_of_content", UIEndOfContentScreen);
SCREEN("battle_win_popup", UiPopupWin);
SCREEN("battle_lose_popup", UiPopupLose);
