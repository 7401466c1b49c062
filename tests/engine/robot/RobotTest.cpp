/*
 * Plays short scripts against a small screen and checks the robot's error messages, its waiting
 * and its human-like pace. Scripts run through real frames of the PlayTest, so what a command
 * costs can be read from the world's clock. A line that cannot be played ends the script with an
 * exception.
 */
#include "engine/robot/Robot.h"

#include <gmock/gmock.h>

#include "engine/input/InputModule.h"
#include "engine/scene/Component.h"
#include "support/PlayTest.h"

namespace {

class RobotTest : public PlayTest {
protected:
    RobotTest() {
        // Each thing is there to make a command fail in its own way: Hidden is inactive, Away lies
        // beyond the edge, and Lid comes later at the same place as Under and so catches its taps.
        // The label has quotes and a # to try the script's quoting.
        Show(R"({"name": "Shop", "children": [
            {"name": "Music", "toggle": "Say \"hi\" # 1/2"},
            {"name": "Hidden", "button": "", "active": false},
            {"name": "Away", "button": "", "at": [900, 0]},
            {"name": "Under", "button": "", "at": [0, 300]},
            {"name": "Lid", "class": "HitArea", "at": [0, 300]}]})");
    }
};

}  // namespace

TEST_F(RobotTest, ALineThatCannotBePlayedIsNamedWithTheReason) {
    const std::pair<std::string, std::string> cases[] = {
        {"tap Hidden", "there is no Hidden"},
        {"tap Music/Shop", "there is no Music/Shop"},
        {"tap Away", "Screen/Shop/Away is off the screen"},
        {"tap Under", "is covered: a finger there hits Screen/Shop/Lid"},
        {"wait gone Music within 1", "after 1 s, Music is still there"},
        {"expect text Music Other", "Music reads \"Say"},
        {"expect value Music isOn true", "isOn of Music is \"false\""},
        {"expect value Music isOff true", "has no field isOff"},
        {"call Music Sing", "knows Sing"},
        {"jump", "\"jump\" is not a command"},
        {"frames many", "must be a number"},
        {"frames 1 2", "\"2\" is not understood"},
        {"type \"open", "a quote is left open"},
    };
    for (const auto& [line, reason] : cases) {
        const std::string script = "# A comment\n\n" + line;
        EXPECT_THAT([&] { robot.Play(script, "shop.play"); },
                    testing::ThrowsMessage<std::runtime_error>(
                        testing::AllOf(testing::StartsWith("shop.play:3: " + line), testing::HasSubstr(reason))));
    }
}

TEST_F(RobotTest, ATapWaitsForTheGateAndFindsAThingByItsText) {
    // Input is refused for the first two seconds. A tap that did not wait would be lost and leave
    // the toggle off.
    GetInputModule().isBlocked = [] { return World::GetClock().GetRealTime() < 2; };
    // Inside quotes the # belongs to the text, after them it starts a comment. The tap goes to the
    // label, yet it is the toggle around it that must switch.
    Play(R"(tap "Shop/text:Say \"hi\" # 1/2"  # the label, not the toggle
            expect value Music isOn true
            expect text Shop contains hi)");
}

TEST_F(RobotTest, APersonPausesBeforeEachTapAndEachKeyAsHisSeedSays) {
    // Setting the pace first starts the seed's pauses from the beginning, so two runs can be
    // compared. The three kinds of step come twice, and each is timed alone.
    const auto measure = [this](const std::string& seed) {
        Play("pace " + seed);
        std::vector<double> seconds;
        for (const char* line : {"tap Music", "key Tab", "tap 9 9", "tap Music", "key Tab", "tap 9 9"}) {
            const double start = World::GetClock().GetRealTime();
            Play(line);
            seconds.push_back(World::GetClock().GetRealTime() - start);
        }
        return seconds;
    };
    using namespace testing;
    const std::vector<double> person = measure("7");
    // No pause may drag on, but at least one must be long enough to notice.
    EXPECT_THAT(person, AllOf(Each(Lt(1.8)), Contains(Gt(0.5))));
    // The same seed must repeat its pauses step by step, and another seed must differ in at least
    // one.
    EXPECT_THAT(measure("7"), Pointwise(DoubleNear(0.04), person));
    EXPECT_THAT(measure("8"), Not(Pointwise(DoubleNear(0.04), person)));
    // Seed 0 turns the pauses off.
    EXPECT_THAT(measure("0"), Each(Lt(0.1)));
}
