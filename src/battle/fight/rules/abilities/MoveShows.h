#pragma once

#include <vector>

#include "battle/board/rules/core/CellSet.h"
#include "battle/board/rules/core/GemType.h"
#include "battle/board/rules/powers/CellSelection.h"

class AbilityItem;
class PlayerState;

// What a running move tells the stage. The pointers hold until the move has ended.

/// The meter of one move of one combatant.
struct MeterPlace {
    int allPlayersIndex = 0;
    int slot = 0;

    bool operator==(const MeterPlace&) const = default;
};

enum class StampTarget {
    /// One stamp lands on each of the cells.
    Cells,
    /// One stamp lands in the middle of the cells.
    Shuffle,
    /// One stamp lands on each of the meters.
    Ability,
    PinMeter,
    PinCount,
};

/// A move shows what it is about to act on. It acts once the stage has answered, so the stamps may then go.
struct MoveStamps {
    const PlayerState* owner = nullptr;
    const AbilityItem* move = nullptr;
    StampTarget target = StampTarget::Cells;
    CellSet cells;
    std::vector<MeterPlace> meters;
    /// The modifier or the colour that the cells get, or the colour of the meters.
    GemModifier modifier = GemModifier::None;
    GemType color = GemType::None;
    /// The charge, the notches, or the percent of damage against a pinned wrestler.
    int amount = 0;
};

/// Stolen charge on its way. Both meters have changed already, and nothing waits for the flight.
struct MeterFlight {
    MeterPlace from;
    MeterPlace to;
    GemType color = GemType::None;
    int amount = 0;
};

/// What the owner of a running move is asked to pick, and what he has picked so far.
struct MoveSelection {
    const PlayerState* owner = nullptr;
    /// The help's title is `Form->Name`, and its message `GetParsedInstructions`.
    const AbilityItem* move = nullptr;
    CellSelection cells;
};
