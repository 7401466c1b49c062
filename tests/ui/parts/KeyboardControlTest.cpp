/*
 * Checks what the keyboard does without a finger choosing a target: Enter taps a button, and
 * typing goes into a text field. The helper for Enter shows a pair of plates, records which
 * buttons are clicked and returns their names. Both tests turn on there being a single clear
 * target, and with two equal ones the key must do nothing.
 */
#include "engine/widgets/Button.h"
#include "engine/widgets/InputField.h"
#include "support/PlayTest.h"
#include "ui/parts/PricePlate.h"

namespace {

class KeyboardControlTest : public PlayTest {
protected:
    KeyboardControlTest() {
        Build(R"({"components": ["QelTouchInputModule", "BackButtonManager", "KeyboardControl"]})");
    }

    /// Which of the plates Enter taps.
    std::vector<std::string> PressEnterOn(std::string_view plates) {
        const Ref<SceneObject> shown = Show(plates);
        std::vector<std::string> tapped;
        // The recorder keeps a reference to the local list, so the plates have to be destroyed
        // before the function returns.
        for (const Ref<Button> button : shown->GetComponentsInChildren<Button>())
            button->onClick.Connect(button.Get(), [&, button] { tapped.push_back(button->GetObject().GetName()); });
        RunFrames(2);
        Play("key Enter");
        RunFrames(5);
        Destroy(*shown);
        return tapped;
    }
};

TEST_F(KeyboardControlTest, EnterTapsTheOneGoldenPlateThatAFingerWouldReach) {
    using testing::ElementsAre;
    using testing::IsEmpty;
    constexpr std::string_view no = R"({"name": "No", "button": "No", "style": "paper", "at": [0, 200]})";
    constexpr std::string_view yes = R"({"name": "Yes", "button": "Yes", "style": "gold"})";
    constexpr std::string_view other = R"({"name": "Other", "button": "Other", "style": "gold", "at": [0, -200]})";
    constexpr std::string_view price =
        R"({"name": "Price", "use": "ui/price-plate", "style": "gold", "at": [0, -200]})";
    constexpr std::string_view paper = R"({"image": "shapes/panel-night", "box": [300, 200]})";
    const auto press = [&](std::string_view first, std::string_view second) {
        // The parent fills the screen, which gives a child anchored to fill the whole area to
        // cover.
        return PressEnterOn(fmt::format(R"({{"anchor": "fill", "children": [{}, {}]}})", first, second));
    };
    EXPECT_THAT(press(no, yes), ElementsAre("Yes"));
    EXPECT_THAT(press(yes, price), ElementsAre("Yes"));
    EXPECT_THAT(press(no, price), IsEmpty());
    EXPECT_THAT(press(yes, other), IsEmpty());
    EXPECT_THAT(press(yes, paper), IsEmpty());
    constexpr std::string_view anywhere =
        R"({"name": "Anywhere", "button": true, "components": ["HitArea"], "anchor": "fill"})";
    // A button over the whole screen is tapped when no golden plate is there, even though it has
    // no style of its own.
    EXPECT_THAT(press(no, anywhere), ElementsAre("Anywhere"));
    // With a golden plate above it, the plate comes first.
    EXPECT_THAT(press(anywhere, yes), ElementsAre("Yes"));
}

TEST_F(KeyboardControlTest, TypingBeginsInTheOnlyTextFieldBehindWhatItHolds) {
    const Ref<SceneObject> field = Show(R"({"use": "ui/input", "box": [300, 60]})");
    // No tap chooses the field before the first word. After the tap at 320 40 typing must start
    // behind the text again: the "!" goes to the end and Backspace takes that same character away,
    // leaving "Kid Comet".
    Play("type Kid \n type \" Comet\" \n tap 320 40 \n type ! \n key Backspace");
    EXPECT_EQ(field->GetComponent<InputField>()->GetText(), "Kid Comet");
    // A second field makes the target unclear, so the "?" must not reach the first one.
    Show(R"({"use": "ui/input", "box": [300, 60], "at": [0, 200]})");
    Play("tap 320 40 \n type ?");
    EXPECT_EQ(field->GetComponent<InputField>()->GetText(), "Kid Comet");
}

}  // namespace
