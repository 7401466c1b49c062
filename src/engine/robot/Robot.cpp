/*
 * Reads a script line by line, looks up the first word among the registered commands and lets the
 * command take the rest of its line. Commands act through the robot's methods, which report
 * touches and keys to the input and then run frames, so that the program can react before the next
 * line is read. Durations are measured on the real time of the world's clock, which is read again
 * after each frame. Waiting is built on checks that are repeated between frames until they have no
 * complaint.
 */
#include "engine/robot/Robot.h"

#include <chrono>
#include <fstream>
#include <map>
#include <sstream>
#include <thread>

#include "engine/base/Clock.h"
#include "engine/input/Input.h"
#include "engine/input/Things.h"
#include "engine/robot/Pace.h"
#include "engine/robot/ScrollSearch.h"
#include "engine/scene/World.h"

namespace {

constexpr Input::Contact robotContact = -2;
/// A thing that moves less in a frame counts as standing still.
constexpr float stillDistance = 1;
/// Keeps a sum of frame times from missing its mark by a rounding error.
constexpr double timeTolerance = 1e-4;

// Commands and conditions have a map each. It is made at its first use, so static initialisers in
// other files can add entries whatever order they run in.
template <class Entry>
auto& GetVocabulary() {
    static std::map<std::string, Entry> registry;
    return registry;
}

template <class Entry>
const Entry& TakeEntry(ScriptLine& line, std::string_view what) {
    const std::string name = line.TakeWord(what);
    const auto found = GetVocabulary<Entry>().find(name);
    if (found == GetVocabulary<Entry>().end()) Throw("\"{}\" is not {}", name, what);
    return found->second;
}

double GetNow() {
    return World::GetClock().GetRealTime();
}

Vec2 TakeShare(ScriptLine& line) {
    return line.TakeIf("at") ? line.TakeVec2("the place") : Vec2(0.5f);
}

}  // namespace

// A name that is already known gets the new command. The result lets the macro register a command
// by initialising a static constant.
bool Robot::AddCommand(std::string name, Command command) {
    GetVocabulary<Command>()[std::move(name)] = std::move(command);
    return true;
}

bool Robot::AddCondition(std::string name, Condition condition) {
    GetVocabulary<Condition>()[std::move(name)] = condition;
    return true;
}

// The words are taken once, here; the check that comes back can then be run as often as a wait
// needs.
Robot::Check Robot::ReadCondition(ScriptLine& line) {
    return TakeEntry<Condition>(line, "a condition")(line);
}

void Robot::PlayLines(std::istream& lines, std::string_view source) {
    int number = 1;
    for (std::string text; std::getline(lines, text); ++number) {
        try {
            ScriptLine line(text);
            if (line.IsAtEnd()) continue;
            TakeEntry<Command>(line, "a command")(*this, line);
            // Words that the command has left over are an error too, though it has already been
            // carried out by then.
            line.ExpectEnd();
        } catch (const std::exception& error) {
            // Commands throw without knowing their place; the source, the line number and the text
            // are added here.
            Throw("{}:{}: {}: {}", source, number, text.substr(text.find_first_not_of(' ')), error.what());
        }
    }
}

void Robot::Play(std::string_view script, std::string_view source) {
    std::istringstream lines{std::string(script)};
    PlayLines(lines, source);
}

void Robot::PlayFile(const std::string& path) {
    std::ifstream file(path);
    if (!file) Throw("Cannot read the script {}", path);
    PlayLines(file, path);
}

void Robot::RunSeconds(float seconds) const {
    // With frames of 0.1 s, a sum of 0.29999 counts as 0.3 and no fourth frame is run. A time of 0
    // runs no frame.
    for (const double end = GetNow() + seconds; GetNow() + timeTolerance < end;) RunFrame();
}

void Robot::WaitFor(const Check& check, float seconds) const {
    using WallClock = std::chrono::steady_clock;
    const double end = GetNow() + seconds;
    // Without the flag this moment has already come when the frames' time is up, so the wait then
    // fails at once.
    const auto wallEnd = WallClock::now() + std::chrono::duration<float>(waitsForWallClock ? seconds : 0);
    // The check comes before the look at the clock, so even a time of 0 gives it one chance.
    for (std::string complaint = check(); !complaint.empty(); complaint = check()) {
        if (GetNow() >= end) {
            if (WallClock::now() >= wallEnd) Throw("after {} s, {}", seconds, complaint);
            // The frames' time is used up but the wall's is not: sleeping for a frame's length
            // keeps the loop from spinning.
            std::this_thread::sleep_for(std::chrono::duration<float>(World::GetClock().GetRealFrameTime()));
        }
        RunFrame();
    }
}

void Robot::Hesitate() const {
    RunSeconds(WorldService<Pace>().DrawPause());
}

Vec2 Robot::TakeReachablePoint(ScriptLine& line) const {
    if (line.HasNumberNext()) {
        Hesitate();
        return line.TakeVec2("the point");
    }
    const std::string thing = line.TakeWord("the thing");
    const Vec2 share = TakeShare(line);
    std::optional<Vec2> point;
    ScrollSearch search;
    // Passes when two checks in a row find the thing at nearly the same point, so the first one
    // cannot pass. While no point can be reached, each check takes another step of the search, and
    // `point` is emptied so that the comparison begins anew.
    const Check isReachable = [&] {
        const Reach reach = FindReach(thing, share);
        const std::optional<Vec2> before = std::exchange(point, reach.point);
        if (!point) {
            search.Step(thing, share);
            return reach.obstacle;
        }
        return before && glm::distance(*before, *point) < stillDistance ? "" : fmt::format("{} is moving", thing);
    };
    WaitFor(isReachable);
    Hesitate();
    // It may have gone meanwhile.
    WaitFor(isReachable);
    return *point;
}

Vec2 Robot::TakePoint(ScriptLine& line) const {
    if (line.HasNumberNext()) return line.TakeVec2("the point");
    const std::string thing = line.TakeWord("the thing");
    const std::optional<Vec2> point = FindScreenPoint(GetThing(thing), TakeShare(line));
    if (!point) Throw("{} shows nowhere", thing);
    return *point;
}

void Robot::Press(Vec2 point) {
    finger = point;
    GetInput().ReportTouch(robotContact, TouchPhase::Began, finger);
    RunFrame();
}

// The finger is placed for the end of the coming frame, taking it to be as long as the last one.
// For 0.25 s and frames of 0.05 s, the first step leaves 0.2 s, so 0.8 of the start is mixed in
// and a fifth of the way is done. The last step uses the goal itself, free of rounding. A time of
// 0 arrives in the first frame, before anything is divided by it.
void Robot::MoveTo(Vec2 point, float seconds) {
    const Vec2 start = finger;
    const double end = GetNow() + seconds;
    for (bool arrived = false; !arrived;) {
        const double left = end - GetNow() - World::GetClock().GetRealFrameTime();
        arrived = left < timeTolerance;
        finger = arrived ? point : glm::mix(point, start, static_cast<float>(left / seconds));
        GetInput().ReportTouch(robotContact, TouchPhase::Moved, finger);
        RunFrame();
    }
}

void Robot::Release() {
    GetInput().ReportTouch(robotContact, TouchPhase::Ended, finger);
    RunFrame();
}

void Robot::StrikeKey(Key key, bool shift) {
    GetInput().ReportKeyDown(key, shift);
    RunFrame();
    // The frame between the two reports sees the key held down. The release is left for the next
    // frame that is run.
    GetInput().ReportKeyUp(key);
}
