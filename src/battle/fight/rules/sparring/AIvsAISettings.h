#pragma once

#include "battle/fight/rules/FightSetup.h"
#include "superstars/rules/Opponents.h"

/// Test matches that a designer has written down, for the computer to play against itself. docs/fights.md has the form
/// of the file.
struct AIvsAISettings {
    struct MatchSetting {
        std::string matchId;
        XvYMatchType matchType;
        int matchLoops = 1;
        /// The user's team, and then wave after wave.
        std::vector<OpponentSetup> wrestlers;

        /// Throws for an unknown wrestler, and when the list is shorter than the match's format.
        FightSetup MakeSetup(std::shared_ptr<const LevelBoardDef> board, uint64_t seed) const;
        /// Plays all its loops, and gives a line of headings and a line for the last wave of each.
        std::string PlayAndLog(const std::shared_ptr<const LevelBoardDef>& board) const;
        std::string GetFileName(std::string_view prefix) const;
    };

    std::vector<MatchSetting> matches;

    /// A wrestler without moves or without trainers takes those of the one before him.
    static AIvsAISettings Read(const JsonObject& file);
};
