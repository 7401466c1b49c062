/*
 * Copies a tester's switches into a running fight and picks the next wrestlers to look at. Bend
 * assigns the on/off flags as they stand, so a later call with a switch turned off also takes it
 * back. CycleDebugWrestlers goes on from call to call, because the object remembers which groups
 * each of its cycles has shown.
 */
#include "devtools/WrestlerAnimDebug.h"

#include "battle/GameStateData.h"
#include "battle/fight/rules/Fight.h"
#include "superstars/tables/WrestlerData.h"

namespace {

constexpr size_t teamSize = 3;

/// In the table's order.
std::vector<const WrestlerData*> FindCandidates(CharacterType type) {
    // The top rarity is that of the whole table, not of the asked type, so a type without a form
    // of that rarity gets an empty list.
    int topRarity = 0;
    const auto& forms = WrestlerDataManager::Instance().GetDatabase();
    for (const WrestlerData* form : forms) topRarity = std::max(topRarity, form->Rarity);
    std::vector<const WrestlerData*> candidates;
    for (const WrestlerData* form : forms) {
        if (form->Rarity == topRarity && form->SSGroup->CharacterType == type) candidates.push_back(form);
    }
    return candidates;
}

}  // namespace

void WrestlerAnimDebug::Bend(Fight& fight) const {
    fight.state.playerControlTypes.back() = SuspendAI ? PlayerControlType::Human : PlayerControlType::CPU;
    fight.state.testers = {.forcesTags = ForceAITagUsage, .chargesComputer = ForceAIAbilityUsage};
    for (PlayerState* player : fight.state.teams.AllPlayers) {
        player->cantLose = DisableDamage;
        player->cantBePinned = DisablePinMeter;
        player->cantBreakPin = MakeHardToBreakPin;
        // A slot of the set can be empty, and each move has its own maximum to be filled to.
        for (std::optional<AbilityState>& move : player->AbilitySet) {
            if (MaxOutDebugWrestlers && move) fight.meters.FillAbilityMeter(*player, *move, move->MaxFillAmount);
        }
    }
}

void WrestlerAnimDebug::CycleDebugWrestlers(GameStateData& battle, CharacterType opponentType) {
    battle.PlayerWrestlers = {};
    battle.OpponentWrestlers = {};
    ShowNext(CharacterType::Human, CycledP1, DebugP1Wrestlers);
    if (opponentType == CharacterType::Zombie) {
        ShowNext(CharacterType::Zombie, CycledP2K, DebugP2Wrestlers);
    } else {
        ShowNext(CharacterType::Human, CycledP2J, DebugP2Wrestlers);
    }
}

void WrestlerAnimDebug::ShowNext(CharacterType type, Cycle& cycle, Side& side) {
    for (size_t slot = 0; slot < teamSize; ++slot) side[slot].SS.clear();
    const std::vector<const WrestlerData*> candidates = FindCandidates(type);
    const auto isNew = [&](const WrestlerData* form) { return std::ranges::count(cycle, form->SSGroupID) == 0; };
    // Once all groups were shown the round starts again: with groups A and B, three calls show A,
    // B, A. No candidates at all also clears the cycle, and then the side stays without a
    // wrestler.
    if (std::ranges::none_of(candidates, isNew)) cycle.clear();
    const auto next = std::ranges::find_if(candidates, isNew);
    if (next == candidates.end()) return;
    cycle.push_back((*next)->SSGroupID);
    side[0] = {(*next)->ID};
}
