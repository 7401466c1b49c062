#include "battle/fight/controller/PendingFight.h"

#include "battle/fight/rules/FightSetup.h"
#include "battle/level/LevelBoards.h"
#include "core/util/QelRandom.h"
#include "inventory/BoostController.h"
#include "inventory/ConsumableSelectionManager.h"
#include "inventory/tables/ConsumableData.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/tables/QuestData.h"
#include "profile/PlayerInfoScript.h"

namespace {

const GameStateData& GetPendingBattle() {
    return PlayerInfoScript::Instance()->StateData;
}

std::vector<FightSetup::LineUp> MakeWaves() {
    const QuestData* quest = GetPendingBattle().GetMatchMode() == MatchMode::PVE ? Campaign::GetActiveQuest() : nullptr;
    std::vector<FightSetup::LineUp> waves = quest ? quest->BuildWaves() : std::vector<FightSetup::LineUp>();
    waves.resize(std::max<size_t>(waves.size(), 1));
    waves.front().assign(GetPendingBattle().OpponentWrestlers.begin(), GetPendingBattle().OpponentWrestlers.end());
    return waves;
}

std::vector<FightSetup::Consumable> GetConsumables() {
    std::vector<FightSetup::Consumable> consumables;
    if (GetPendingBattle().IsPVP) return consumables;
    for (const std::string& id : GRPlayerData::Current().SelectedConsumableIDs) {
        if (const ConsumableData* row = ConsumableDataManager::Instance().GetData(id, AllowNull))
            consumables.push_back({row, ConsumableSelectionManager::GetBattleAmount(*row)});
    }
    return consumables;
}

}  // namespace

FightSetup PendingFight::MakeSetup() {
    const GameStateData& battle = GetPendingBattle();
    const auto& quest = battle.CurrentActiveQuest;
    return {.board = FightSetup::LoadBoard(LevelBoards::ReadContent()),
            .seed = QelRandom::GetBits(),
            .users = {battle.PlayerWrestlers.begin(), battle.PlayerWrestlers.end()},
            .waves = MakeWaves(),
            .conditions = {.mode = battle.GetMatchMode(),
                           .opponentFactors = quest ? quest->AIStatsFactors : BattleQuest::unscaled},
            .buffs = BoostController::MakeBuffSetup(battle.PlayerWrestlers, battle.OpponentWrestlers),
            .consumables = GetConsumables()};
}
