#pragma once

#include <initializer_list>

#include "battle/board/rules/level/BoardContent.h"
#include "battle/fight/rules/FightSetup.h"

/// Makes set-ups from the demo's tables, which must be loaded and stay so. It outlives the fights that use its board.
class FightFixture {
public:
    std::shared_ptr<const LevelBoardDef> board;

    FightFixture();

    /// "comet" for the form CH_comet, at full health and with the moves that he comes with.
    static WrestlerPtr MakeWrestler(std::string_view key, int aiLevel = 0);
    static FightSetup::LineUp MakeTeam(std::initializer_list<std::string_view> keys, int aiLevel = 0);
    /// The player against the computer, in one wave.
    FightSetup MakeSetup(FightSetup::LineUp users, FightSetup::LineUp opponents, uint64_t seed = 1) const;

private:
    BoardContent content;
};
