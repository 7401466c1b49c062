/*
 * Checks which button the Enter key taps when two things are on screen. The helper shows the pair,
 * connects a recorder to each button, presses the key and returns the names of those tapped. The
 * components that read keys are built in the constructor, before a test shows its plates.
 */
#include "engine/widgets/Button.h"
#include "support/PlayTest.h"
#include "ui/parts/PricePlate.h"

namespace {

class EnterKeyTest : public PlayTest {
protected:
    EnterKeyTest() { Build(R"({"components": ["QelTouchInputModule", "BackButtonManager", "EnterKey"]})"); }

    /// Which of the plates Enter taps.
    std::vector<std::string> PressEnterOn(std::string_view plates) {
        const Ref<SceneObject> shown = Show(plates);
        std::vector<std::string> tapped;
        // The handlers write to a local list, so the shown objects are destroyed before the list
        // is returned.
        for (const Ref<Button> button : shown->GetComponentsInChildren<Button>())
            button->onClick.Connect(button.Get(), [&, button] { tapped.push_back(button->GetObject().GetName()); });
        RunFrames(2);
        Play("key Enter");
        RunFrames(5);
        Destroy(*shown);
        return tapped;
    }
};

TEST_F(EnterKeyTest, TapsTheOneGoldenPlateThatAFingerWouldReach) {
    using testing::ElementsAre;
    using testing::IsEmpty;
    constexpr std::string_view no = R"({"name": "No", "button": "No", "style": "paper", "at": [0, 200]})";
    constexpr std::string_view yes = R"({"name": "Yes", "button": "Yes", "style": "gold"})";
    constexpr std::string_view other = R"({"name": "Other", "button": "Other", "style": "gold", "at": [0, -200]})";
    constexpr std::string_view price =
        R"({"name": "Price", "use": "ui/price-plate", "style": "gold", "at": [0, -200]})";
    constexpr std::string_view paper = R"({"image": "shapes/panel-night", "box": [300, 200]})";
    // The second child lies over the first where they overlap, so the order of the arguments
    // matters.
    const auto press = [&](std::string_view first, std::string_view second) {
        return PressEnterOn(fmt::format(R"({{"children": [{}, {}]}})", first, second));
    };
    // One golden plate beside a paper one is tapped. A golden price plate neither competes nor is
    // tapped itself. Two golden plates leave the choice open, so nothing happens, and a panel over
    // the plate blocks the key as it would a finger.
    EXPECT_THAT(press(no, yes), ElementsAre("Yes"));
    EXPECT_THAT(press(yes, price), ElementsAre("Yes"));
    EXPECT_THAT(press(no, price), IsEmpty());
    EXPECT_THAT(press(yes, other), IsEmpty());
    EXPECT_THAT(press(yes, paper), IsEmpty());
}

}  // namespace
