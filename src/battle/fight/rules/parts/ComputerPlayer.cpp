/*
 * Makes the computer's choices within a turn, in a fixed order of calls: the turn's reset, a
 * possible tag, moves until the answer is -1, then the tap. The slot bits, the moves left and the
 * target flag carry over between these calls. Queued forced taps switch off tags and moves for as
 * long as the queue holds one.
 */
#include "battle/fight/rules/parts/ComputerPlayer.h"

#include "battle/fight/rules/Fight.h"
#include "battle/fight/rules/abilities/MoveRunner.h"
#include "battle/fight/rules/abilities/computer/AILevelData.h"
#include "battle/fight/rules/abilities/computer/MoveScorer.h"
#include "battle/fight/rules/parts/TapSearch.h"

namespace {

/// The player has to sit through them.
constexpr int mostMovesPerTurn = 2;

}  // namespace

void ComputerPlayer::OnBeginTurn() {
    usedSlots = 0;
    movesLeft = mostMovesPerTurn;
    hasChosenTarget = false;
}

void ComputerPlayer::ConsiderTag() {
    const PlayerType side = fight.state.currentSide;
    TeamInfo& team = fight.state.teams.Get(side);
    // While either wrestler in the ring is held, nobody is tagged.
    if (!forcedAIMoves.empty() || team.tagCooldown > 0 || fight.holds.GetHeld()) return;
    // It lets no finisher wait on the apron.
    if (team.GetActive().IsFinisherReady() && !fight.state.testers.forcesTags) return;
    const int best = fight.targets.GetBestTeammateIndex(side, fight.state.testers.forcesTags);
    if (best < 0) return;
    fight.targets.BringIntoRing(*team.players[best], TagRecord::Cause::Tagged);
    // Without a cooldown it would tag to and fro within one turn.
    team.tagCooldown = std::max(team.tagCooldown, 1);
    // The bits stood for the slots of the wrestler who has left the ring, so the newcomer starts
    // with none used. The moves left are not renewed: a tag buys no extra moves.
    usedSlots = 0;
}

int ComputerPlayer::ChooseMove() {
    PlayerState& me = fight.GetActive(fight.state.currentSide);
    if (!forcedAIMoves.empty() || movesLeft < 1 || me.IsStunned()) return -1;
    std::vector<int> slots = me.GetUseableAbilitySlots();
    std::erase_if(slots,
                  [&](int slot) { return (usedSlots >> slot & 1) != 0 || !runner.CanUse(me, *me.AbilitySet[slot]); });
    if (slots.empty()) return -1;

    // The exchange sets the flag and gives its old value, so the target is chosen once a turn, and
    // before the scorers rate the moves against it.
    if (!std::exchange(hasChosenTarget, true)) fight.targets.SetNewTarget(me);
    const auto rate = [&](const AbilityState& move) { return MoveScorer::Rate(fight, me, move); };
    const int slot = slots.size() == 1 ? slots.front() : me.GetBestAbilitySlot(slots, rate, fight.GetRandom());
    // Slot 2 sets the bit of value 4, which the filter above finds by shifting right by 2.
    usedSlots |= 1u << slot;
    --movesLeft;
    return slot;
}

PossibleMove ComputerPlayer::ChooseTap() {
    while (!forcedAIMoves.empty()) {
        const CellIndex cell = forcedAIMoves.front();
        // The cell is taken off before the search, so one that lies in no possible move is dropped
        // and the next is tried. When none fits, the normal search decides.
        forcedAIMoves.pop_front();
        for (const PossibleMove& move : fight.game.GetPossibleMoves()) {
            if (move.cells.Contains(cell)) return {move.cells, cell, cell};
        }
    }
    return TapSearch::FindTap(fight, AILevelData::GetAILookaheadLevel(fight.GetActive(fight.state.currentSide)));
}
