#pragma once

#include <string>
#include <vector>

#include "battle/board/rules/core/GemType.h"
#include "core/util/NamedEnum.h"
#include "superstars/rules/IWrestlerOwner.h"

class ConsumableData;
class PZGameBoard;

NAMED_ENUM(UsefulReason, USEFUL, NOT_USEFUL_NO_ABILITIES_OF_TYPE_EQUIPPED,
           NOT_USEFUL_NO_ABILITIES_GENERATE_MODIFIER_TYPE, NOT_USEFUL_ABILITY_ALREADY_FULL,
           NOT_USEFUL_NO_POINTS_TO_DRAIN, NOT_USEFUL_NO_GEMS_OF_TYPE_ON_BOARD, NOT_USEFUL_NO_MODIFERS_OF_TYPE_ON_BOARD,
           NOT_USEFUL_ABILITY_AT_MIN_LEVEL, NOT_USEFUL_ABILITY_AT_MAX_LEVEL, NOT_USEFUL_NOT_PINNED,
           NOT_USEFUL_NO_MORE_LOOT_BOXES);

/// Whether using a consumable would have any effect, and if not, why. It converts to true when it would.
struct Usefulness {
    UsefulReason reason = UsefulReason::USEFUL;

    explicit operator bool() const { return reason == UsefulReason::USEFUL; }
    /// Tells the player why; empty for a useful one.
    std::string GetUsefulReasonLocString() const;
};

/// What the usefulness of a consumable depends on in a running fight.
struct FightSituation {
    struct Meter {
        GemType color = GemType::None;
        int filled = 0;
        int size = 0;
    };
    /// The meters of each wrestler's moves.
    using Team = std::vector<std::vector<Meter>>;

    const PZGameBoard& board;
    Team user;
    Team opponent;
};

/// Loot pieces only open loot boxes. A win opens all of them anyway, unless somebody of the team has fallen.
Usefulness IsUsefulForLoot(const ConsumableData& consumable, bool hasLootBoxes, int teamSize);
/// Judges by the line-ups alone, which may have empty places. Of the player's wrestlers only as many count as there
/// are opponents.
Usefulness IsUsefulUniversal(const ConsumableData& consumable, std::span<const WrestlerPtr> players,
                             std::span<const WrestlerPtr> opponents);
/// Judges by the board and the meters. One meter that would change is enough.
Usefulness IsUsefulInBattle(const ConsumableData& consumable, const FightSituation& fight);
