/*
 * Plays one fight from line-ups, consumables and a seed that are fixed here, and returns its
 * director after the fight has run to the end. The sample player is made before the fight is set
 * up, and the move meters are charged after the director is built but before it starts.
 */
#include "battle/SampleFight.h"

#include "battle/LevelBoards.h"
#include "battle/rules/fight/Fight.h"
#include "battle/rules/fight/FightDirector.h"
#include "battle/rules/fight/FightSetup.h"
#include "inventory/tables/ConsumableData.h"
#include "profile/SamplePlayer.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

FightSetup::LineUp MakeLineUp(std::initializer_list<const char*> formIds) {
    FightSetup::LineUp lineUp;
    for (const char* id : formIds) lineUp.push_back(std::make_shared<WrestlerItem>(id));
    return lineUp;
}

/// The first move of each is full, and the others less and less.
void ChargeMoves(const BattleTeams& teams) {
    for (PlayerState* player : teams.AllPlayers) {
        for (std::optional<AbilityState>& move : player->AbilitySet) {
            // Index counts from 0, so with a maximum of 12 the first three moves get 12, 6 and 4.
            // An empty ability slot is skipped.
            if (move) move->FillAbilityMeter(move->MaxFillAmount / (move->Index + 1));
        }
    }
}

}  // namespace

std::shared_ptr<FightDirector> MakeSampleFight() {
    MakeSamplePlayer();
    const ConsumableDataManager& consumables = ConsumableDataManager::Instance();
    const auto fight = std::make_shared<FightDirector>(FightSetup{
        .board = FightSetup::LoadBoard(LevelBoards::GetContent()),
        .seed = 1,
        .users = MakeLineUp({"CH_mothwing_5", "CH_oma_5", "CH_comet_5"}),
        .waves = {MakeLineUp({"CH_lobster_5", "CH_yeti_5", "CH_phantom_5"})},
        .consumables = {{consumables.GetData("Consumable_Multiply"), 3},
                        {consumables.GetData("Consumable_Kickout"), 1}},
    });
    ChargeMoves(fight->GetFight().state.teams);
    fight->Start();
    fight->RunToEnd();
    return fight;
}
