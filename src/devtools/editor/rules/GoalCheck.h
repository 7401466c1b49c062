#pragma once

#include <optional>
#include <string>

class PZGame;

/// Why a goal can never be met, or is met at once.
struct GoalFault {
    /// The full report, for a message.
    std::string report;
    /// The same in a few words, for the goal's row.
    std::string hint;
};

/// `game` is the edited level before its start. Empty for a goal that can be met.
std::optional<GoalFault> ValidateGoal(const PZGame& game, int goalIndex);
