#pragma once

#include <string>

class CommandLine;
class LevelData;

/// Lets a designer or a play open any level at once: `--board NAME`, or the robot's `practise NAME`. The real level
/// game plays it again and again until the player goes to the front end, but it costs nothing and earns nothing.
namespace PracticeBoard {

void AddOption(CommandLine& commandLine);
bool IsChosen();
/// The board "03-tag-teams.json" of the third level answers to "03-tag-teams", "tag-teams" and "3". Throws, listing
/// all boards, for a name that none answers to.
const LevelData& FindLevel(std::string_view name);
/// Returns the level of the chosen board.
const LevelData& GetLevel();
void End();

}  // namespace PracticeBoard
