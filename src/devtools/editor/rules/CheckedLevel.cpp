/*
 * Turns a level's text into its definition, a board built from that and one check for each goal,
 * and puts the faults into words. `Read` works all of this out at once, so the two reporting
 * methods only go through stored results and have to be given a level that came from it.
 */
#include "devtools/editor/rules/CheckedLevel.h"

CheckedLevel CheckedLevel::Read(std::string_view text, const BoardContent& content) {
    CheckedLevel level{.def = LevelBoardDef::Deserialize(text, content)};
    level.board = std::make_unique<PZGame>(level.def, PZGame::Options());
    for (int goal = 0; goal < std::ssize(level.def->goals); ++goal)
        level.goalFaults.push_back(ValidateGoal(*level.board, goal));
    return level;
}

std::vector<std::string> CheckedLevel::ValidateGoals() const {
    if (goalFaults.empty()) return {"This level contains no goals."};
    std::vector<std::string> reports;
    for (const std::optional<GoalFault>& fault : goalFaults) {
        if (fault) reports.push_back(fault->report);
    }
    return reports;
}

std::vector<std::string> CheckedLevel::FindProblems() const {
    std::vector<std::string> problems;
    if (goalFaults.empty()) problems.push_back("This level contains no goals.");
    for (size_t goal = 0; goal < goalFaults.size(); ++goal) {
        // Goals count from 0 in the list but from 1 in the words.
        if (goalFaults[goal]) problems.push_back(fmt::format("Goal {} {}.", goal + 1, goalFaults[goal]->hint));
    }
    std::ranges::copy(def->warnings, std::back_inserter(problems));
    return problems;
}
