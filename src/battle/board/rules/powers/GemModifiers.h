#pragma once

#include <memory>
#include <vector>

#include "battle/board/rules/core/CellSet.h"
#include "battle/board/tables/BoxedValue.h"

class AbilityItem;
class PZGameBlock;
class PZGameBoard;
struct Hit;

/// A modifier to be put on gems.
struct GemMark {
    int ownerPlayerIndex = -1;
    GemModifier modifier = GemModifier::None;
    BoxedValue param1;
    BoxedValue param2;
    std::shared_ptr<const AbilityItem> move;

    /// False when the piece cannot take it.
    bool PutOn(PZGameBlock& block) const;
};

/// What a destroyed gem gives the player who destroyed it.
struct GemYield {
    /// How many times it deals the damage of its colour, and how many times it charges the moves of its colour.
    int damage = 1;
    int charge = 1;
    /// The health that he gains from nowhere, and the health that he takes from his target.
    int healing = 0;
    int stolenHealth = 0;

    bool operator==(const GemYield&) const = default;
};

/// What gem modifiers do on the board. What they do to wrestlers is the fight's business; docs/moves.md lists both.
namespace GemModifiers {

GemYield GetYield(GemModifier modifier, int strength);
/// A modifier that does not act on this player changes nothing.
GemYield GetYield(const PZGameBlock& block, int playerIndex);
/// The other cells that a gem with this modifier clears. They may reach past the board.
CellSet GetReach(GemModifier modifier, CellIndex cell);
/// The gems that could take this modifier.
CellSet GetReceivers(const PZGameBoard& board, GemModifier modifier);

/// Tells whether a reinforcement has taken this blow in place of its gem.
bool AbsorbHit(PZGameBlock& block, const Hit& hit);
/// Starts the clear of a gem that has just been destroyed, if its modifier has one.
void SetOff(const PZGameBlock& block, const Hit& hit);

/// Gives each wild card another of the colours that lie on the board.
void ChangeRandomColorGems(PZGameBoard& board);
/// Lowers this player's countdowns and locks by one turn. Locks that have run out are taken off, and countdowns given.
CellSet CountDown(PZGameBoard& board, int playerIndex);
/// Gives a submission gem the mark that its hold leaves behind, or none. The mark belongs to the hold's move.
void ReplaceSubmissionMark(PZGameBlock& gem, GemMark replacement);
/// Lowers the submission gems that count down, and replaces the marks of those that have run out.
void CountDownSubmissionGems(PZGameBoard& board, const GemMark& replacement);

}  // namespace GemModifiers
