/*
 * Covers what floats above a screen: tooltips, context menus, notices, banners, popups beside a
 * keyboard, and dropdowns. The tests open an overlay, let its tweens run, and check that it lies
 * within the visible area, closes by time, tap or key, and leaves nothing behind, be it content,
 * an input lock or an open popup. Callbacks append to the fixture's shared text, whose order shows
 * which of them ran and when.
 */
#include "engine/scene/RectTransform.h"
#include "ui/framework/overlays/BannerController.h"
#include "ui/framework/overlays/UIToolTipController.h"
#include "ui/framework/popups/InternalPopup.h"
#include "ui/framework/popups/PopupTest.h"
#include "ui/framework/screens/ScreenInfo.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/widgets/DropDownControllerScript.h"

namespace {

using enum UIToolTipController::TailDirection;

class OverlaysTest : public PopupTest {
protected:
    void ExpectOnScreen(std::string_view name) {
        const Rect rect = services->FindByName(name, Inactive::Skip)->GetRect().GetWorldRect();
        // The origin is the middle of the screen, with edges at 320 and 569 on either side. Taking
        // the larger of -min and max tests two opposite edges at once: a box from -310 to 300
        // gives 310 and passes.
        EXPECT_LE(std::max(-rect.min.x, rect.GetMax().x), 320);
        EXPECT_LE(std::max(-rect.min.y, rect.GetMax().y), 569);
    }

    Ref<UIToolTipController> tips = UIToolTipController::Instance();
};

struct Keyboard : Component, IOnScreenKeyboard {
    float GetKeyboardHeight() const override { return 700; }
};

TEST_F(OverlaysTest, ATipPointsAwayFromTheMiddleAndStaysOnTheScreen) {
    // Under Auto the tail points to the nearest edge: at {290, 450} the right edge is 30 away and
    // the top 119, so Right; at {-250, 540} it is 70 against 29, so Up. An explicit direction is
    // kept, as Down is at {0, 520}, and the paper must fit all the same.
    const std::tuple<UIToolTipController::TailDirection, Vec2, UIToolTipController::TailDirection> cases[] = {
        {Auto, {-290, 0}, Left},    {Auto, {290, 450}, Right},       {Auto, {-250, 540}, Up}, {Auto, {250, -540}, Down},
        {AutoUpDown, {0, 0}, Down}, {AutoLeftRight, {10, 0}, Right}, {Down, {0, 520}, Down},  {Left, {250, 0}, Left}};
    for (const auto& [wish, place, direction] : cases) {
        // Show() writes the direction it settled on back into the config, so reusing one would
        // turn the next wish into an old result.
        UIToolTipController::Config config{.tailDirection = wish};
        tips->Show(Vec3(place, 0), config, "Enough words for several lines on a small piece of paper.");
        RunSeconds(0.3);
        EXPECT_EQ(config.tailDirection, direction);
        EXPECT_EQ(services->FindByName("TipPaper")->GetRect().GetSize().x, 250);
        ExpectOnScreen("TipPaper");
    }
    std::string story;
    for (int line = 0; line < 30; ++line) story += "Once more\n";
    // Thirty lines leave little room, so the tip is tried just above and just below the middle,
    // once for each half of the screen.
    for (const float place : {-60, 60}) {
        UIToolTipController::Config config{.tailDirection = AutoUpDown};
        tips->Show(Vec3(0, place, 0), config, story);
        RunSeconds(0.3);
        ExpectOnScreen("TipPaper");
    }
}

TEST_F(OverlaysTest, ATipClosesAndTakesItsContentAlong) {
    UIToolTipController::Config config{.timeout = 1};
    tips->Show(Vec3(0), config, "Timed");
    // The limit of 1 second is bracketed: the text is there at 0.9 and gone by 1.2.
    Play("wait 0.9 \n expect exists TipText \n wait 0.3 \n expect gone TipText");
    config.timeout = 0;
    tips->Show(Vec3(0), config, "Keyed");
    Play("key Back \n wait gone TipText");
    // The Back key was used up by the tip and brought up no popup.
    EXPECT_FALSE(popups->IsActive());

    const Ref<SceneObject> content = Build(R"({"name": "Card", "box": [300, 100]})");
    // Showing the same content twice must replace the first card, so no Card[1] may appear.
    for (int i = 0; i < 2; ++i) tips->ShowTemplate(Vec3(0), config, *content, {});
    Play("wait 0.3 \n expect exists TipPaper/Card \n expect gone TipPaper/Card[1]");
    // The paper fits its content here, 8 wider than the card of 300, where a text tip has a fixed
    // width of 250.
    EXPECT_EQ(services->FindByName("TipPaper")->GetRect().GetSize().x, 308);
    Play("tap 10 10 \n wait gone TipPaper");
    EXPECT_FALSE(services->FindByName("Card"));
}

TEST_F(OverlaysTest, APressTipLastsAsLongAsThePressAndAnInternalPopupIsToggled) {
    Show(R"({"name": "Gem", "image": "", "box": [80, 80], "class": "ToolTipPop", "children": [
        {"id": "toolTipObject", "name": "Balloon", "groupAlpha": 1},
        {"id": "showTween", "style": "balloonIn"}, {"id": "hideTween", "style": "balloonOut"}]})");
    // One second passes while the press is held, so it is the release and not a time limit that
    // ends the balloon.
    Play("expect gone Balloon \n press Gem \n wait 1 \n expect exists Balloon \n release \n wait gone Balloon");

    const auto inner = Show(R"({"name": "Inner", "class": "InternalPopup"})")->GetComponent<InternalPopup>();
    Play("expect gone Inner");
    inner->OnToggle();
    Play("frames 2 \n expect exists Inner");
}

TEST_F(OverlaysTest, AMenuRunsOneEntryOrNone) {
    const std::vector<NewButtonContext> entries = {{"A", Say("a")}, {"B"}, {"C", Say("c")}};
    // The place is the bottom right corner itself, so the panel has to move inwards to fit.
    popups->ShowNewContext({320, -569, 0}, entries);
    RunSeconds(0.3);
    ExpectOnScreen("Panel");
    Play("tap Entry[2]");
    // The tapped entry does not run at once; its callback is heard only after the menu has closed,
    // as the final text shows.
    EXPECT_EQ(heard, "");
    Play("wait gone Entry \n frames 1");
    popups->ShowNewContext(Vec3(0), entries);
    Play("wait 0.3 \n key Back \n wait gone Entry");
    popups->ShowContext(Vec3(0), entries[0], {.title = "Off", .onClickCallback = Say("off"), .disabled = true});
    // The disabled entry ignores its tap and leaves the menu open, so that the next tap can still
    // reach entry 0. Closing by Back before this ran nothing, hence "c;a;".
    Play("tap Entry[1] \n tap Entry[0]");
    EXPECT_EQ(heard, "c;a;");
}

TEST_F(OverlaysTest, NoMenuOrTipStaysOverAnotherScreen) {
    UIToolTipController::Config config;
    UIToolTipController::Instance()->Show(Vec3(0), config, "Tip");
    popups->ShowNewContext({}, {{.title = "Visit"}});
    UIManager::Instance()->QueuePush("general_blackout");
    Play("wait 0.5 \n expect gone TipText \n expect gone Entry");
}

TEST_F(OverlaysTest, ASecondNoticeGetsItsFullTime) {
    popups->ShowNotice({5, 5}, "first", 1);
    RunSeconds(0.8);
    ExpectOnScreen("Balloon");
    popups->ShowNotice({5, 5}, "second", 1);
    // The second notice starts at 0.8 and must last until 1.8. The checks fall at 1.7, when the
    // first one's time is long over, and at 2.1.
    Play("wait 0.9 \n expect text simpleNotice second \n wait 0.4 \n expect gone simpleNotice");
}

TEST_F(OverlaysTest, ABannerLocksInputForExactlyAsLongAsItLives) {
    const auto banner = BannerController::CreateAndShowBanner(*screen, "Hello", 1);
    // The lock must still be held when completion is told, and be free once the banner object is
    // gone.
    banner->onBannerHideComplete = Completion([this](Outcome) { heard = InputLock::IsLocked() ? "locked" : "free"; });
    ASSERT_TRUE(RunUntil([&] { return !banner; }, 1.5));
    EXPECT_EQ(heard, "locked");
    EXPECT_FALSE(InputLock::IsLocked());

    // A banner destroyed early must give its lock back, and one that is switched off must still
    // run out rather than hold input for good.
    Destroy(BannerController::CreateAndShowBanner(*screen, "Cut short", 1)->GetObject());
    const auto covered = BannerController::CreateAndShowBanner(*screen, "Switched off", 1);
    covered->GetObject().SetActive(false);
    EXPECT_TRUE(RunUntil([&] { return !covered; }, 1.5));
    const auto lasting = BannerController::CreateAndShowBanner(*screen, "Stays", BannerController::forever);
    // This also proves that the two banners above left no lock behind, since a lasting banner
    // takes none itself.
    EXPECT_FALSE(InputLock::IsLocked());
    RunSeconds(3);
    EXPECT_TRUE(lasting);
}

TEST_F(OverlaysTest, APopupSlidesAboveTheKeyboardAndBack) {
    services->AddComponent<Keyboard>();
    popups->ShowInput({});
    RunSeconds(0.3);
    const RectTransform& field = services->FindByName("inputField")->GetRect();
    // The screen's bottom edge is at -569, so a keyboard 700 high ends at 131, and the field has
    // to rest exactly on it.
    EXPECT_NEAR(field.GetWorldRect().min.y, 700 - 569, 0.1);
    Play("key Enter \n frames 2");
    const float resting = field.GetWorldRect().min.y;
    // The resting place must be below 31, at least 100 under the raised one, or the later
    // comparisons would not prove any movement.
    EXPECT_LT(resting, 600 - 569);
    Play("tap inputField \n frames 2");
    EXPECT_NEAR(field.GetWorldRect().min.y, 700 - 569, 0.1);
    Play("key Enter \n frames 2");
    EXPECT_NEAR(field.GetWorldRect().min.y, resting, 0.1);
}

TEST_F(OverlaysTest, ADropDownChoosesOneRowAndAFilterMany) {
    const auto build = [this](std::string_view name, std::string_view className, int x) {
        const auto node =
            fmt::format(R"({{"name": "{}", "dropdown": [], "class": "{}", "at": [{}, 0]}})", name, className, x);
        const auto script = Show(node)->GetComponent<DropDownControllerScript>();
        for (int i = 0; i < 3; ++i) {
            script->DefineDropDownDataItem({i, fmt::format("key{}", i), fmt::format("Row{}", i)});
        }
        return script;
    };
    // A plain dropdown closes after one choice and shows that row's text, while listeners receive
    // its key.
    build("Sort", "DropDownControllerScript", -150)->onSelectKey.Connect(popups.Get(), [this](auto key) {
        heard += key;
    });
    Play("tap Sort \n tap Option[2] \n expect gone Option \n expect text Sort Row2");
    EXPECT_EQ(heard, "key2");

    const auto filter = build("Filter", "DropDownFilterControllerScript", 150).As<DropDownFilterControllerScript>();
    // The filter only reports the tapped row; this handler flips the flag. Rows 0, 1 and 0 again
    // therefore leave just row 1 set.
    filter->onSelectIndex.Connect(popups.Get(), [&](int i) { filter->SetSelectedFlag(i, !filter->GetFilters()[i]); });
    Play("tap Filter \n tap Option[0] \n tap Option[1] \n tap Option[0] \n expect value Option[1] isOn true");
    Play("key Back \n expect gone Option");
    EXPECT_EQ(filter->GetFilters(), std::vector({false, true, false}));
    EXPECT_FALSE(popups->IsActive());
}

}  // namespace
