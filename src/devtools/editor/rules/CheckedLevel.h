#pragma once

#include <memory>
#include <vector>

#include "battle/board/rules/flow/PZGame.h"
#include "devtools/editor/rules/GoalCheck.h"

/// An edited level as the game reads it, and what is wrong with it.
struct CheckedLevel {
    std::shared_ptr<const LevelBoardDef> def;
    /// The board as it is before the first piece falls.
    std::unique_ptr<PZGame> board;
    /// One for each goal; empty for a goal that can be met.
    std::vector<std::optional<GoalFault>> goalFaults;

    /// Throws when the game cannot read the text.
    static CheckedLevel Read(std::string_view text, const BoardContent& content);

    /// The reports of all goals that cannot be met, or that there is no goal.
    std::vector<std::string> ValidateGoals() const;
    /// Everything that is wrong, in words for those who make levels. The worst comes first.
    std::vector<std::string> FindProblems() const;
};
