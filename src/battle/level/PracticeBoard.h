#pragma once

#include <string>

#include "engine/base/Callback.h"

class CommandLine;
class LevelData;
enum class LevelPhase;

/// Lets a designer or a play open any level at once: `--board NAME`, or the robot's `practise NAME`. The real level
/// game plays it again and again until the player goes to the front end, but it costs nothing and earns nothing.
namespace PracticeBoard {

void AddOption(CommandLine& commandLine);
/// Before the start-up is over, the connect screen takes the player there.
void Start(std::string name);
bool IsChosen();
/// The board "03-tag-teams.json" of the third level answers to "03-tag-teams", "tag-teams" and "3". Throws, listing
/// all boards, for a name that none answers to.
const LevelData& FindLevel(std::string_view name);
/// Returns the level of the chosen board.
const LevelData& GetLevel();
void End();

/// A board that the level editor tries out, in place of the one in a level's file.
struct Trial {
    /// The row that says what the board's file does not, such as the scores for stars.
    const LevelData* level = nullptr;
    /// The text of a level file.
    std::string board;
    /// Hears how the level ended, in place of the result screens.
    Callback<LevelPhase> ended;
    /// Hears that the player leaves the battle, in place of going to the front end.
    Callback<> left;
};
/// It lasts until `End`.
void Try(Trial trial);
/// Null unless a board is being tried out.
const Trial* GetTrial();

}  // namespace PracticeBoard
