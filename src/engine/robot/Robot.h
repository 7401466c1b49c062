#pragma once

#include <functional>
#include <iosfwd>
#include <string>
#include <string_view>

#include "engine/base/Log.h"
#include "engine/base/Math.h"
#include "engine/input/Keystroke.h"
#include "engine/robot/ScriptLine.h"

/// Plays the program by a script, with a finger and a keyboard whose input takes the same way as a player's.
/// It runs the frames itself, so each command is a plain function. docs/plays.md lists the commands.
class Robot {
public:
    /// Takes its words from the line and throws when it cannot be done.
    using Command = std::function<void(Robot& robot, ScriptLine& line)>;
    /// Gives what stands in the way, or an empty text when all is as wanted.
    using Check = std::function<std::string()>;
    /// Reads the words after `wait NAME` or `expect NAME`.
    using Condition = Check (*)(ScriptLine& line);

    static constexpr float defaultPatience = 10;

    static bool AddCommand(std::string name, Command command);
    static bool AddCondition(std::string name, Condition condition);
    static Check ReadCondition(ScriptLine& line);

    explicit Robot(std::function<void()> runFrame) : runFrame(std::move(runFrame)) {}

    /// Both throw at the first line that fails, naming it. A file may be a pipe: each line is played as it comes.
    void Play(std::string_view script, std::string_view source = "script");
    void PlayFile(const std::string& path);

    void RunFrame() const { runFrame(); }
    void RunSeconds(float seconds) const;
    /// Runs frames until `check` has no complaint; throws the last one when the time is up.
    void WaitFor(const Check& check, float seconds = defaultPatience) const;
    /// Pauses as long as its `Pace` says.
    void Hesitate() const;

    /// Reads "X Y" or "THING [at X Y]", and hesitates. A thing is scrolled into view, and waited for until it stands
    /// still where a finger can reach it.
    Vec2 TakeReachablePoint(ScriptLine& line) const;
    /// The same for a place that may be covered, like the end of a drag.
    Vec2 TakePoint(ScriptLine& line) const;

    /// The finger, in screen points. Each of these takes at least a frame.
    void Press(Vec2 point);
    void MoveTo(Vec2 point, float seconds);
    void Release();
    Vec2 GetFinger() const { return finger; }

    void StrikeKey(Key key, bool shift = false);

    /// Frames without a display race ahead of servers and workers. With this, a wait that has used up its frames
    /// goes on until as much time has passed on the wall.
    bool waitsForWallClock = false;

private:
    void PlayLines(std::istream& lines, std::string_view source);

    std::function<void()> runFrame;
    Vec2 finger{0};
};

/// Gives scripts a further command or condition: `ROBOT_COMMAND("swap", SwapGems);`
#define ROBOT_COMMAND(name, function) \
    [[maybe_unused]] static const bool function##IsACommand = Robot::AddCommand(name, function)
#define ROBOT_CONDITION(name, function) \
    [[maybe_unused]] static const bool function##IsACondition = Robot::AddCondition(name, function)
