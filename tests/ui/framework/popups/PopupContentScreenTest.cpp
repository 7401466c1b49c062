/*
 * Tests the frame that a popup screen puts around its own content: the title, the cross, the veil
 * behind it, stepping back under another popup, and changes of theme. A small popup builds its
 * content in Setup(), before there is a frame, and takes from the screen info whether it may be
 * closed. Push() queues such a popup, waits until it has come in and returns it, after which the
 * tests tap or press keys and look at the frame.
 */
#include "ui/framework/popups/PopupContentScreen.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/templates/Templates.h"
#include "support/PlayTest.h"
#include "support/ScreenTemplate.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

using FrameTheme = PopupFrameController::Theme;

class LowerPopup : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        // The base keeps its own fields this way; the action line then makes OnClickClose
        // reachable by name from the "on" key of the content.
        PopupContentScreen::Describe(f);
        ACTIONS(f, OnClickClose);
    }
    void Setup() override {
        contentRoot = Templates::Build(JsonDocument::Parse(content).GetRoot(), GetObject());
        // No frame exists yet, so the title and its warning flag have to be kept until one does.
        SetTitle("Early", true);
    }
    Routine PushRoutine(ScreenInfo info) override {
        // This must be set before the base routine runs, since the frame comes up there. The info
        // is taken by value so that it lives in the coroutine's own frame across suspensions.
        showCloseButton = info.TryGet<bool>("Closable");
        co_await PopupContentScreen::PushRoutine(info);
    }
    void OnClickClose() { ++clicks; }

    int clicks = 0;

private:
    static constexpr const char* content = R"({"col": [{"name": "Own", "button": "Own", "on": "OnClickClose"}]})";
};
SCREEN("test_lowerPopup", LowerPopup);

// A class of its own lets a second popup be registered under another name, and it still converts
// to LowerPopup in Push().
class UpperPopup : public LowerPopup {};
SCREEN("test_upperPopup", UpperPopup);

class PopupContentScreenTest : public PlayTest {
protected:
    PopupContentScreenTest() {
        AddScreenTemplate("test_lowerPopup", R"({"canvas": 0, "class": "LowerPopup"})");
        AddScreenTemplate("test_upperPopup", R"({"canvas": 0, "class": "UpperPopup"})");
    }

    Ref<LowerPopup> Push(std::string_view name, bool closable) {
        UIManager::Instance()->QueuePush(name, ScreenInfo().Add("Closable", closable));
        RunSeconds(0.5);
        return UIManager::Instance()->TopScreen().As<LowerPopup>();
    }

    Ref<SceneObject> services = Build(R"({"use": "ui/services"})");
};

TEST_F(PopupContentScreenTest, OnlyAClosablePopupClosesByItsCrossOrItsVeil) {
    Push("test_lowerPopup", true);
    Play("tap buttonClose \n wait gone Own");
    const Ref<LowerPopup> popup = Push("test_lowerPopup", true);
    popup->popupFrame->disableBackgroundClose = true;
    // The point lies outside the popup's sheet, so the tap lands on the veil.
    Play("tap 20 20 \n wait 0.5 \n expect exists Own");
    popup->popupFrame->disableBackgroundClose = false;
    Play("tap 20 20 \n wait gone Own");
    Push("test_lowerPopup", false);
    // Without a cross and with a dead veil, the Back key remains as the way out.
    Play("expect gone buttonClose \n tap 20 20 \n wait 0.5 \n expect exists Own \n key Back \n wait gone Own");
}

TEST_F(PopupContentScreenTest, TheTitleIsKeptUntilThereIsAFrame) {
    const Ref<LowerPopup> popup = Push("test_lowerPopup", false);
    Play("expect text titleBarText Early \n expect exists warningBG");
    // Leaving out the flag clears the warning that was set with "Early".
    popup->SetTitle("Late");
    Play("expect text titleBarText Late \n expect gone warningBG");
    popup->SetTitle("Late", false, false);
    Play("expect gone titleObj");
}

TEST_F(PopupContentScreenTest, ACoveredPopupStepsBackAndReturns) {
    const auto sheet = Push("test_lowerPopup", true)->popupFrame->GetComponentInChildren<CanvasGroup>();
    Push("test_upperPopup", true);
    // The covered popup stays alive but invisible, and must be back at full alpha once the upper
    // one has gone.
    EXPECT_EQ(sheet->GetAlpha(), 0);
    Play("key Back \n wait 0.6");
    EXPECT_EQ(sheet->GetAlpha(), 1);
}

TEST_F(PopupContentScreenTest, EveryThemeKeepsTheContentAndItsActions) {
    const Ref<LowerPopup> popup = Push("test_lowerPopup", true);
    for (const FrameTheme theme : {FrameTheme::Neon, FrameTheme::Activate, FrameTheme::Feuds, FrameTheme{7}}) {
        // The content is handed from frame to frame. Exactly one child under the frame root shows
        // that the old frame is gone, and the tap shows that the button still works, giving one
        // click for each of the four themes.
        popup->popupFrame = PopupFrameController::ChangeScreenFrameTheme(theme, *popup, *popup->contentRoot,
                                                                         *popup->frameRoot, "Title", true);
        EXPECT_EQ(popup->frameRoot->GetChildren().size(), 1u);
        Play("tap Own");
    }
    EXPECT_EQ(popup->clicks, 4);
    Play("tap buttonClose \n wait gone Own");
}

}  // namespace
