/*
 * Keeps the effects last told for each combatant and compares them with the present ones on every
 * call. Changes are found by comparison, so several between two calls reach the stage as one.
 */
#include "battle/fight/rules/parts/StatusWatcher.h"

#include "battle/fight/rules/Fight.h"

namespace {

/// The last of the present effects that no old one accounts for; -1 when all have merely run down.
int FindAdded(std::vector<StatusLine> old, const std::vector<StatusLine>& present) {
    // `old` is a copy, because each old line is struck out once it has accounted for a present
    // one; two equal effects need two old lines.
    int added = -1;
    for (int index = 0; index < std::ssize(present); ++index) {
        const StatusLine& line = present[index];
        const auto before = std::ranges::find_if(old, [&](const StatusLine& each) {
            return each.type == line.type && each.amount == line.amount && each.color == line.color &&
                   each.turnsLeft >= line.turnsLeft;
        });
        if (before == old.end()) added = index;
        if (before != old.end()) old.erase(before);
    }
    return added;
}

}  // namespace

void StatusWatcher::TellChanges() {
    if (!fight.cues.HasStage()) return;
    for (const PlayerState* player : fight.state.teams.AllPlayers) {
        const std::vector<StatusLine> present =
            player->Eliminated() ? std::vector<StatusLine>() : player->statusEffects.GetLines();
        // A combatant seen for the first time starts with an empty list, so his first effects are
        // told as well.
        const std::vector<StatusLine> old = std::exchange(told[player], present);
        if (present != old) fight.cues.Tell(&FightStage::ShowStatus, {player, present, FindAdded(old, present)});
    }
}

void StatusWatcher::ForgetOpponents() {
    // This reads the players through the keys, so it must run while the opponents still exist.
    std::erase_if(told, [](const auto& entry) { return entry.first->Type == PlayerType::Opponent; });
}
