#pragma once

#include <array>
#include <vector>

#include "battle/board/rules/core/CellSet.h"
#include "battle/fight/rules/combat/StatusLine.h"
#include "core/util/PlayerType.h"

class AbilityState;
class PlayerState;

struct WaveRecord {
    /// It counts from 0.
    int wave = 0;
    int waveCount = 1;
};

/// A side's turn begins.
struct TurnRecord {
    enum class Kind {
        Normal,
        Extra,    ///< a group of five or a move has earned it
        Pinned,   ///< the side must kick out
        Held,     ///< the side must clear the submission gems
        Skipped,  ///< all its wrestlers are stunned, so the turn ends at once
    };

    PlayerType side = PlayerType::User;
    Kind kind = Kind::Normal;
    /// The side's turns so far, this one included, of whatever kind.
    int number = 1;
    /// The turns until the side may tag again; 0 allows it now.
    int tagCooldown = 0;
};

/// What the fight waits for from the player.
enum class FightPrompt {
    None,
    Turn,       ///< a tap, a move, a consumable, a tag or another target
    Selection,  ///< the cells for the running move
    Revival,    ///< whether the last wrestler is revived
};

/// The computer is about to tap a group.
struct ComputerTapRecord {
    PlayerType side = PlayerType::Opponent;
    CellIndex cell = noCell;
    CellSet group = {};
};

/// What a tap or a move has cleared, with all that it has set off. The meters and the blows follow.
struct HaulRecord {
    PlayerType side = PlayerType::User;
    /// The gems of each colour, at the colour's `GetGemSlot`. Multipliers count.
    std::array<int, gemColors.size()> gemsByColor = {};
    int gemCount = 0;
    int comboCount = 0;
    float comboMultiplier = 1;
    /// A group of five or more has earned another turn.
    bool earnsExtraTurn = false;
    /// The loot gems that the user has collected in this fight.
    int lootGemCount = 0;
};

enum class MeterCause {
    Gems,       ///< gems of its colour were cleared
    TurnStart,  ///< every turn charges a little, or drains a little in a hold, and cooldowns run down
    Spent,      ///< it was used, or its owner has fallen
    Move,       ///< a move has filled, drained or stolen it
};

/// The meters or cooldowns of some moves have changed together. They may belong to several wrestlers.
struct MeterRecord {
    struct Meter {
        const PlayerState* owner = nullptr;
        /// It may be a passive, of which only the cooldown matters.
        const AbilityState* move = nullptr;
        int before = 0;
        int after = 0;
        int size = 0;
        int cooldown = 0;

        bool IsReady() const { return after >= size && cooldown < 1; }
    };

    std::vector<Meter> meters;
    MeterCause cause = MeterCause::Gems;
};

/// A combatant's status effects have changed, if only in the turns that they have left.
struct StatusRecord {
    const PlayerState* who = nullptr;
    /// All that he has now, oldest first.
    std::vector<StatusLine> effects;
    /// The place in `effects` of the one that is new or was prolonged; -1 for none.
    int added = -1;
};

/// Another wrestler comes into the ring. The one in the ring is always the other side's target.
struct TagRecord {
    enum class Cause {
        Tagged,     ///< his own side has sent him in
        CalledOut,  ///< the other side has made him its target
        Replaces,   ///< the one before him is eliminated, or is leaving the team
    };

    PlayerType side = PlayerType::User;
    const PlayerState* leaving = nullptr;
    const PlayerState* entering = nullptr;
    Cause cause = Cause::Tagged;
    /// The turns until this side may tag again.
    int tagCooldown = 0;
};

/// A story has changed the user's team in the middle of the fight.
struct LineUpRecord {
    /// One who has left stays readable until the fight is destroyed. The others may have new indices.
    const PlayerState* who = nullptr;
    bool hasJoined = true;
};

struct EndRecord {
    PlayerType winner = PlayerType::User;
    /// The winner's wrestler in the ring.
    const PlayerState* champion = nullptr;
    /// The player has given up. Whatever was being shown has been cut off.
    bool isGivenUp = false;
};
