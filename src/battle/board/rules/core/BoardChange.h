#pragma once

#include <array>
#include <cstdint>

#include "battle/board/rules/core/CellSet.h"
#include "battle/board/rules/core/Hit.h"

struct BoardTemplate;

/// Names a piece for its whole life and is never used again on the same board. 0 is no piece.
using BlockSerial = int;

/// All that decides how a piece or a tile looks at one moment. `BoardTemplate::GetPicture` turns it into a picture.
struct BoardLook {
    enum Link : uint8_t { Up = 1, Down = 2, Right = 4, Left = 8 };

    const BoardTemplate* boardTemplate = nullptr;
    /// A text that lives for ever, such as "out"; null for the usual pose.
    const char* pose = nullptr;
    GemType gemType = GemType::None;
    /// The colour that an obstacle or a tile answers to.
    GemType color = GemType::None;
    GemModifier modifier = GemModifier::None;
    /// The player whose modifier it is, or -1.
    int8_t modifierOwner = -1;
    /// Of an item: its place among the level's spawn items, or -1.
    int16_t spawnItemIndex = -1;
    /// Hits left, or the strength of a modifier. Negative: it cannot be broken.
    int counter = 0;
    int startingCounter = 0;
    /// Counterclockwise.
    int16_t degrees = 0;
    /// The sides on which it joins one of its kind.
    uint8_t links = 0;
    /// For what is made of coloured parts: the `GemType` value at each place, 0 where none is left.
    std::array<uint8_t, 9> partColors{};

    bool operator==(const BoardLook&) const = default;
};

/// One entry of a board's record. The rules have already made the change; who shows it starts at `time` and is done
/// at `endTime`, both on the board's clock. Cells of large pieces are their top left ones.
struct BoardChange {
    enum class Kind : uint8_t {
        // Pieces: `piece` is set. All but Fell and Moved have a `look`.
        Entered,    ///< falls from `startRow` above the board to `to`
        Appeared,   ///< is there at `to`; slides out of `from` when that is a cell
        Fell,       ///< one straight or diagonal leg; a piece that is still falling goes on without a stop
        Moved,      ///< glides from `from` to `to`; `motion` says why
        Changed,    ///< has another look: colour, pose, modifier
        Damaged,    ///< took a hit of `cause` and stays
        Destroyed,  ///< by `cause`, for `value` points; `to` is a cell when its match makes a power gem there
        Removed,    ///< left without a hit: replaced or thrown away
        Shaken,     ///< refuses a touch

        // Tiles and groups, at `from`, with a `look`.
        TileLaid,  ///< at `to`; flies in from `from` when that is a cell
        TileDamaged,
        TileDestroyed,  ///< for `value` points

        // Moves and their effects.
        Matched,        ///< `value` gems of `look.gemType`, tapped at `from`
        PowerCharging,  ///< `effect` winds up at `from` until `endTime`; `look` is its gem's
        PowerFired,     ///< `effect` spreads from `from`, one cell in `stepTime`
        Trail,          ///< flies to `to` from the colour clear at `from`, or from outside; `look` is the gem's
        Effect,         ///< an obstacle's or tile's own, named `look.pose`, from `from` to `to`
        Collected,      ///< `look` leaves `from` for goal number `value`, or for the bag when that is -1

        // The turn.
        ShuffleAnnounced,  ///< no move is left; the pieces start to move at `endTime`
        TurnEnded,         ///< `value` turns are played, and all that they set off is over
    };

    enum class Motion : uint8_t { Swap, Shuffle, Merge, Turn, Step };

    Kind kind{};
    Motion motion{};
    BlockSerial piece = 0;
    CellIndex from = noCell;
    CellIndex to = noCell;
    DestroyType cause = DestroyType::None;
    PowerEffectType effect = PowerEffectType::None;
    int value = 0;
    float startRow = 0;
    float stepTime = 0;
    double time = 0;
    double endTime = 0;
    BoardLook look;
};
