#include "battle/fight/rules/Fight.h"

#include "battle/board/tables/GemData.h"
#include "battle/fight/rules/FightSetup.h"
#include "battle/fight/rules/buffs/DropRates.h"
#include "battle/fight/rules/sparring/AIvsAILog.h"
#include "engine/base/Log.h"
#include "inventory/tables/ConsumableData.h"

namespace {

const FightSetup& Checked(const FightSetup& setup) {
    const auto isEmpty = [](const FightSetup::LineUp& lineUp) {
        return std::ranges::count(lineUp, nullptr) == std::ssize(lineUp);
    };
    if (!setup.board) Throw("A fight needs a board");
    if (isEmpty(setup.users) || setup.waves.empty() || std::ranges::any_of(setup.waves, isEmpty))
        Throw("A fight needs a wrestler on each side, in every wave");
    return setup;
}

CombatConditions WithBuffs(CombatConditions conditions, const FightBuffs& buffs) {
    conditions.buffs = &buffs.GetTables();
    return conditions;
}

}  // namespace

Fight::Fight(const FightSetup& setup, BattleHooks* hooks)
    : buffs(std::make_unique<FightBuffs>(Checked(setup).MakeBuffSetup(0))),
      state(setup.users, setup.waves.front(), WithBuffs(setup.conditions, *buffs), setup.terms),
      game(setup.board, {.seed = setup.seed, .hooks = hooks}),
      pinMeter(state, cues, setup.pinMeterNotchCount) {
    state.playerControlTypes = setup.controlTypes;
    for (const auto& [row, count] : setup.consumables) {
        if (!row) continue;
        const AbilityState ability(AbilityItem(row->ConsumableAbility, false, true), {});
        state.teams.Get(PlayerType::User).Consumables.push_back({row->ID, count, ability});
    }
    targets.RefreshTargets();
    UpdateFightBoost(true);
}

// The board's routines may point at the other parts, which go before the board does.
Fight::~Fight() {
    game.StopGame();
    GemDataManager::Instance().ClearWeightBonuses();
}

void Fight::GrantExtraTurn() {
    state.IncrementExtraTurnCount(1);
    if (log) ++log->GetStats(GetActive(state.currentSide)).extraTurnsAwarded;
}

void Fight::UpdateFightBoost(bool isFirstFill) {
    const PlayerState& user = GetActive(PlayerType::User);
    const PlayerState& opponent = GetActive(PlayerType::Opponent);
    buffs->UpdateFightBoosts(*user.Wrestler, *opponent.Wrestler);
    UpdateDropRate(user.GetBuffs(), opponent.GetBuffs(), isFirstFill);
    meters.UpdateBoostRelatedValue();
}
