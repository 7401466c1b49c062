/*
 * Plays short scripts of taps, drags and keys against widgets built from JSON and compares what
 * the listener heard with what should have been told. The listener sits on the screen, where the
 * "on" entries of the templates find its actions by name. TakeHeard empties the record, so each
 * check covers only what happened since the last one. Coordinates in scripts are screen positions,
 * and centred widgets lie around 320, 569.
 */
#include <gmock/gmock.h>

#include "engine/canvas/Image.h"
#include "engine/input/HitTest.h"
#include "engine/input/Input.h"
#include "engine/input/Things.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/InputField.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/Toggle.h"
#include "support/PlayTest.h"

using testing::ElementsAre;

namespace {

/// Writes down the actions that widgets call.
class WidgetListener : public Component {
public:
    void Describe(Fields& f) override {
        // Listing the icon here is what lets a template fill it through "id": "icon", as the
        // actions below can be named in "on".
        FIELDS(f, icon);
        ACTIONS(f, OnText, OnNumber);
    }
    void OnText(std::string text) { heard.push_back(text); }
    void OnNumber(float number) { heard.push_back(fmt::format("{}", number)); }

    Ref<Image> icon;
    std::vector<std::string> heard;
};
COMPONENT(WidgetListener);

class WidgetsTest : public PlayTest {
protected:
    std::vector<std::string> TakeHeard() { return std::exchange(listener->heard, {}); }

    // A member initialiser runs before the test body, so the actions exist when Show builds the
    // first widget.
    Ref<WidgetListener> listener = screen->AddComponent<WidgetListener>();
};

}  // namespace

TEST_F(WidgetsTest, AButtonActsOnlyWhenTheFingerLiftsOnIt) {
    Show(R"j({"name": "Buy", "button": "Buy", "on": "OnText(buy)"})j");
    // Neither half may act: the first press starts on the button and ends elsewhere, the second
    // starts elsewhere and ends on it.
    Play("press Buy \n move by 0 200 \n release \n press 20 20 \n move to Buy \n release");
    EXPECT_THAT(TakeHeard(), ElementsAre());
    // Leaving and coming back before the finger lifts still counts, so this gives two actions with
    // the tap.
    Play("press Buy \n move by 0 200 \n move to Buy \n release \n tap text:Buy");
    EXPECT_THAT(TakeHeard(), ElementsAre("buy", "buy"));
}

TEST_F(WidgetsTest, ASmallButtonIsBigEnoughForAThumbAndIdsOnItsPlateReachTheScreen) {
    Show(R"j({"button": "", "box": [30, 30], "on": "OnText(hit)", "children": [{"id": "icon", "image": ""}]})j");
    // The button itself reaches 15 to each side of 320. A tap 27 away still hits, and one 29 away
    // misses.
    Play("tap 347 569 \n tap 349 569");
    EXPECT_THAT(TakeHeard(), ElementsAre("hit"));
    EXPECT_TRUE(listener->icon);
}

TEST_F(WidgetsTest, AGuardedButtonTakesNoHastyTapsThatWereMeantForWhatStoodThere) {
    Show(R"j({"name": "Buy", "button": "Buy", "on": "OnText(buy)", "components": ["HasteGuard"]})j");
    // Shown later in the same place, Skip covers Buy and takes the first tap.
    Show(R"j({"name": "Skip", "button": "Skip", "on": "OnText(skip)"})j");
    Show(R"j({"name": "Other", "button": "Other", "on": "OnText(other)", "at": [0, 200]})j");
    Play("tap 320 569");
    GetThing("Skip").SetActive(false);
    // Both taps come too early: the guard still refuses half a second after Skip has gone.
    Play("tap 320 569 \n wait 0.5 \n tap 320 569");
    EXPECT_THAT(TakeHeard(), ElementsAre("skip"));
    // Another half second is enough. Once open, the guard stays open, for a second tap at once as
    // well as after a tap on another button.
    Play("wait 0.5 \n tap 320 569 \n tap 320 569 \n tap Other \n tap 320 569");
    EXPECT_THAT(TakeHeard(), ElementsAre("buy", "buy", "other", "buy"));
}

TEST_F(WidgetsTest, APlateSinksAtOnceOvershootsAndComesToRestEvenWhileTheGameIsPaused) {
    Show(R"({"name": "Buy", "button": "Buy", "style": "gold"})");
    // Has to stay in a named variable, since the game is paused only as long as the hold lives.
    // The waits below still move the plate, so its animation does not run on game time.
    const Hold pause = World::GetClock().HoldTimeScale(0);
    const Ref<Image> metal = GetThing("PlateMetal").GetComponent<Image>();
    const Transform& caption = GetThing("Caption").GetTransform();
    const float rest = caption.GetPosition().y;

    Play("press Buy");
    // The picture changes with the press itself, before any waiting; the caption follows within
    // 0.06 seconds.
    EXPECT_EQ(metal->GetSprite()->GetName(), "shapes/plate-gold-pressed");
    Play("wait 0.06");
    EXPECT_FLOAT_EQ(caption.GetPosition().y, rest - 5);
    Play("release \n frames 2");
    // Caught two frames after the release, while the caption is still larger than its normal scale
    // of 1.
    EXPECT_NEAR(caption.GetScale().x, 1.04, 0.005);
    Play("wait 0.12 \n hover Buy \n wait 0.1");
    // Hovering lifts the caption 2 above its resting place, as pressing had lowered it by 5.
    EXPECT_FLOAT_EQ(caption.GetPosition().y, rest + 2);
    Play("hover off \n wait 0.1");
    const uint64_t revision = screen->GetRevision();
    RunFrames(3);
    // An unchanged revision over three frames shows that the animation has ended and no longer
    // touches the screen.
    EXPECT_EQ(screen->GetRevision(), revision);
    EXPECT_FLOAT_EQ(caption.GetPosition().y, rest);
}

TEST_F(WidgetsTest, AButtonInAGroupThatIsOffTurnsGreyShakesAndTellsItsRefusal) {
    const auto group = Show(R"j({"groupAlpha": 1, "children": [
        {"name": "Buy", "button": "Buy", "on": "OnText(buy)", "onRefused": "OnText(no)"}]})j");
    // Only the group is switched; the button has to learn of it by itself and change its plate at
    // once.
    group->GetComponent<CanvasGroup>()->SetInteractable(false);
    EXPECT_EQ(GetThing("PlateMetal").GetComponent<Image>()->GetSprite()->GetName(), "shapes/plate-off");
    Play("tap Buy");
    // Read right after the tap, while the shake still holds the caption away from the middle.
    EXPECT_GT(std::abs(GetThing("Caption").GetTransform().GetPosition().x), 1);
    group->GetComponent<CanvasGroup>()->SetInteractable(true);
    Play("tap Buy");
    EXPECT_THAT(TakeHeard(), ElementsAre("no", "buy"));
}

TEST_F(WidgetsTest, AButtonFollowsWhenItsGroupIsDisabledOrItIsMovedIntoOne) {
    const auto shown = Show(R"({"children": [{"name": "Group", "groupAlpha": 1, "interactable": false},
                                             {"name": "Buy", "button": "Buy"}]})");
    // Looks the plate up anew on each call, so it reports the present state after the button has
    // moved.
    const auto looksOff = [] {
        return GetThing("PlateMetal").GetComponent<Image>()->GetSprite()->GetName() == "shapes/plate-off";
    };
    const auto group = shown->GetComponentInChildren<CanvasGroup>();
    // Moving alone must refresh the button, as nothing about the group itself changes here.
    GetThing("Buy").SetParent(group->GetObject());
    EXPECT_TRUE(looksOff());
    for (const bool enabled : {false, true}) {
        group->SetEnabled(enabled);
        // A disabled group no longer holds its buttons back, so the plate looks off exactly while
        // the group is enabled.
        EXPECT_EQ(looksOff(), enabled);
    }
}

TEST_F(WidgetsTest, ABareButtonShowsItsStateAsTintAndSprite) {
    const auto image = Show(R"({"name": "Tile", "button": true, "image": "icons/home", "targetGraphic": ".",
        "colors.pressed": "#000", "sprites.disabled": "icons/lock"})")
                           ->GetComponent<Image>();
    Play("press Tile");
    EXPECT_EQ(image->GetTint(), Color::Black());
    // The button is still held down here. Being disabled outranks being pressed, so the black tint
    // goes and the other sprite comes.
    image->GetComponent<Button>()->SetInteractable(false);
    EXPECT_EQ(image->GetTint(), Color::White());
    EXPECT_EQ(image->GetShownSprite()->GetName(), "icons/lock");
}

TEST_F(WidgetsTest, AGroupKeepsOneToggleOnAndTellsOnlyRealChanges) {
    Show(R"j({"class": "ToggleGroup", "box": [600, 60], "row": [
        {"name": "A", "toggle": "A", "style": "tab", "isOn": true, "on": "OnNumber"},
        {"name": "B", "toggle": "B", "style": "tab", "isOn": true, "on": "OnNumber"}]})j");
    // Both ask to be on in the template and only A stays so. Tapping A again cannot turn it off,
    // because the group would be left without a choice, so nothing is told.
    Play("expect value B isOn false \n tap A");
    EXPECT_THAT(TakeHeard(), ElementsAre());
    Play("tap B \n expect value A isOn false \n expect value B isOn true");
    // A is told that it went off before B is told that it came on.
    EXPECT_THAT(TakeHeard(), ElementsAre("0", "1"));
    GetThing("A").GetComponent<Toggle>()->SetOnWithoutNotify(true);
    // The silent call still turns B off, and B says nothing of it either.
    Play("expect value B isOn false");
    EXPECT_THAT(TakeHeard(), ElementsAre());
}

TEST_F(WidgetsTest, ASliderJumpsToATapFollowsADragAndStopsAtItsEnds) {
    const auto slider = Show(R"({"slider": 0, "maxValue": 4, "wholeNumbers": true, "on": "OnNumber"})");
    // The tap lands halfway between 0 and 4 and gives 2. The way up or down in a drag does not
    // matter to the slider.
    Play("tap slider \n drag knob by 300 200");
    slider->GetComponent<Slider>()->SetValue(9);
    slider->GetComponent<Slider>()->SetInteractable(false);
    Play("drag knob by -300 0");
    // A value is told only when it changes: 9 is held at the end, 4, and the drag after the slider
    // is switched off adds nothing.
    EXPECT_THAT(TakeHeard(), ElementsAre("2", "3", "4"));
}

TEST_F(WidgetsTest, AnEditEndsByEnterOrATapElsewhereAndTheBackKeyTakesItBack) {
    const auto field = Show(R"({"input": "Name", "characterLimit": 5, "on": "OnText"})")->GetComponent<InputField>();
    std::vector<bool> cancelled;
    field->onEndEdit.Connect(field.Get(), [&](const std::string&, bool flag) { cancelled.push_back(flag); });
    // Typing counts only between the tap and Enter. The limit of 5 cuts "<b>Ann" to "<b>An", and
    // the tag is kept as ordinary characters. The Back key then undoes the Backspace.
    Play(R"(type "unheard"
            tap input
            type "<b>Ann"
            key Enter
            type "unheard"
            tap input
            key Backspace
            key Back)");
    // The field uses up the key, so whatever else listens for Back does not act on the same press.
    EXPECT_FALSE(GetInput().WasKeyPressed(Key::Back));
    // The tap at the left edge puts the caret first, Shift and Right select "<", and X replaces
    // it. The tap elsewhere ends the edit without cancelling.
    Play(R"(expect text input "<b>An"
            wait 0.5
            tap input at 0.01 0.5
            key Shift Right
            type "X"
            tap 10 10)");
    EXPECT_THAT(TakeHeard(), ElementsAre("<b>An", "Xb>An"));
    EXPECT_THAT(cancelled, ElementsAre(false, true, false));
}

TEST_F(WidgetsTest, AFieldMayBeDestroyedByWhoeverHearsOfItsCancelledEdit) {
    const auto field = Show(R"({"input": "Name"})")->GetComponent<InputField>();
    Play("tap input \n type Ann");
    // Going back to the empty text counts as a change, so the field is destroyed in the middle of
    // its own handling of the Back key.
    field->onValueChanged.Connect(listener.Get(), [&](const std::string&) { Destroy(field->GetObject()); });
    Play("key Back \n expect gone input");
}

TEST_F(WidgetsTest, APasswordHasAStarAndACaretPlaceForEachLetter) {
    const auto field = Show(R"({"input": "", "contentType": "Password"})")->GetComponent<InputField>();
    // The e and its accent make one letter, so there are four stars and not five.
    Play("tap input \n type ä力e\u0301x \n expect text input **** \n wait 0.5");
    const Ref<Label> label = GetThing("textLabel").GetComponent<Label>();
    // The label holds stars of one byte, so place 2 is behind the second one. In the real text
    // that is byte 5, behind ä and 力, and Backspace must remove 力.
    robot.Press(*LocalToScreenPoint(label->GetObject(), Vec3(label->GetCaret(2).GetCenter(), 0)));
    Play("release \n key Backspace \n expect text input ***");
    EXPECT_EQ(field->GetText(), "äe\u0301x");
}

TEST_F(WidgetsTest, AFieldConcealsPasswordsFiltersNumbersAndKeepsItsCaretInView) {
    const auto field =
        Show(R"({"input": "", "box": [120, 56], "contentType": "Password"})")->GetComponent<InputField>();
    Play("tap input \n type -1a-2 \n expect text input *****");
    // The new type also filters what is already there: "-1a-2" loses the a and the second minus
    // and becomes "-12".
    field->SetContentType(InputField::ContentType::IntegerNumber);
    Play("expect text input -12 \n type 34567890123");
    const Ref<Label> label = GetThing("textLabel").GetComponent<Label>();
    // "-12" and eleven more digits make 14 characters, so this is the end of the text. It is much
    // wider than the box, and the caret must still stand at the window's right edge.
    const Vec3 end = label->GetTransform().TransformPoint(Vec3(label->GetCaret(14).min, 0));
    EXPECT_NEAR(end.x, GetThing("Window").GetRect().GetWorldRect().GetMax().x, 3);
}

TEST_F(WidgetsTest, ADropdownPicksFromItsListAndClosesWithoutAChange) {
    Show(R"({"dropdown": ["Name", "Level", "Stars"], "on": "OnNumber", "anchor": "bottom"})");
    // Options count from 0, so Option[2] is Stars and the action hears "2".
    Play("tap dropdown \n tap Option[2] \n expect gone DropdownList \n expect text dropdown Stars");
    // Going back, tapping outside and picking the option already chosen all close the list without
    // telling a change.
    for (const std::string way : {"key Back", "tap 10 1000", "tap Option[2]"}) {
        Play("tap dropdown \n expect exists DropdownList \n" + way + "\n expect gone DropdownList");
    }
    EXPECT_THAT(TakeHeard(), ElementsAre("2"));
}

TEST_F(WidgetsTest, AListScrollsUnderItsButtonsWithoutClickingThem) {
    const auto view = Show(R"j({"name": "List", "box": [300, 300], "scroll": {"col": [
        {"repeat": 20, "name": "Row", "button": "$i", "on": "OnNumber($i)"}]}})j")
                          ->GetComponent<ScrollView>();
    // The drag begins on a button but turns into scrolling, so the row does not act when the
    // finger lifts.
    Play("drag Row[3] by 0 120 \n wait 0.2");
    EXPECT_NEAR(view->GetOffset().y, 120, 1);
    // The tap comes while the list still glides. It stops the list and is not passed on to the row
    // beneath.
    Play("flick List by 0 100 in 0.1 \n tap 320 569");
    EXPECT_EQ(view->GetVelocity(), Vec2(0));
    EXPECT_THAT(TakeHeard(), ElementsAre());

    Play("wheel List 20 \n wait 1 \n tap Row[19] \n wait 0.2");
    EXPECT_THAT(TakeHeard(), ElementsAre("19"));
    // The normalized position is 0 at the bottom end, where the wheel has taken the list.
    EXPECT_NEAR(view->GetNormalizedPosition().y, 0, 0.001);
    const uint64_t revision = screen->GetRevision();
    RunFrames(3);
    EXPECT_EQ(screen->GetRevision(), revision);
}

TEST_F(WidgetsTest, ADragAcrossAShelfMovesTheListAroundIt) {
    Show(R"({"name": "List", "box": [300, 300], "scroll": {"col": [
        {"name": "Shelf", "box": [0, 200], "horizontal": true, "scroll": {"box": [900, 0]}}, {"box": [0, 900]}]}})");
    const auto list = GetThing("List").GetComponent<ScrollView>();
    const auto shelf = GetThing("Shelf").GetComponent<ScrollView>();
    // The main direction decides who moves. The first drag goes to the shelf and the second to the
    // list, and the smaller share of 20 is dropped both times.
    Play("drag Shelf by -100 20 \n drag Shelf by -20 50");
    EXPECT_NEAR(shelf->GetOffset().x, 100, 1);
    EXPECT_NEAR(list->GetOffset().y, 50, 1);

    list->SetNormalizedPosition({0, 0.25f});
    // The content is 200 + 900 = 1100 high in a view of 300, which leaves 800 to scroll. A
    // position of 0.25 from the bottom is (1 - 0.25) * 800 = 600 from the top.
    EXPECT_FLOAT_EQ(list->GetOffset().y, 600);
}
