#include "battle/fight/controller/PendingFight.h"

#include "battle/fight/MatchKind.h"
#include "battle/fight/rules/FightSetup.h"
#include "battle/level/LevelBoards.h"
#include "core/util/QelRandom.h"
#include "inventory/BoostController.h"
#include "inventory/ConsumableSelectionManager.h"
#include "inventory/tables/ConsumableData.h"
#include "profile/PlayerInfoScript.h"

namespace {

std::vector<FightSetup::Consumable> GetConsumables() {
    std::vector<FightSetup::Consumable> consumables;
    for (const std::string& id : GRPlayerData::Current().SelectedConsumableIDs) {
        if (const ConsumableData* row = ConsumableDataManager::Instance().GetData(id, AllowNull))
            consumables.push_back({row, ConsumableSelectionManager::GetBattleAmount(*row)});
    }
    return consumables;
}

}  // namespace

FightSetup PendingFight::MakeSetup() {
    const GameStateData& battle = GameStateData::Current();
    FightSetup setup{.board = FightSetup::LoadBoard(LevelBoards::ReadContent()),
                     .seed = QelRandom::DrawGameSeed(),
                     .users = {battle.PlayerWrestlers.begin(), battle.PlayerWrestlers.end()},
                     .waves = {{battle.OpponentWrestlers.begin(), battle.OpponentWrestlers.end()}},
                     .buffs = BoostController::MakeBuffSetup(battle.PlayerWrestlers, battle.OpponentWrestlers),
                     .consumables = GetConsumables()};
    battle.GetKind().Stage(setup);
    setup.terms.hasLootBoxes = battle.GetKind().HasLootBoxes();
    return setup;
}
