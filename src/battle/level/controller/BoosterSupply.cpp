#include "battle/level/controller/BoosterSupply.h"

#include "battle/board/tables/LevelData.h"
#include "battle/fight/controller/BattleServerController.h"
#include "battle/level/controller/TempPlayer.h"
#include "battle/level/rules/tables/PowerupData.h"
#include "core/gates/FeatureSwitches.h"
#include "inventory/tables/ConsumableData.h"
#include "loot/rules/RewardEntry.h"
#include "loot/rules/ShardUnlocks.h"
#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"
#include "superstars/tables/PosterData.h"

namespace {

bool SpendPowerup(std::string_view id) {
    TempPlayer& player = TempPlayer::Instance();
    if (player.GetPowerupCount(id) <= 0) return false;
    player.AddPowerup(id, -1);
    player.Save();
    return true;
}

}  // namespace

std::optional<Booster> BoosterSupply::FindBooster(std::string_view id) {
    if (!FeatureSwitches::Boosts_Active()) {
        const PowerupData* row = PowerupDataManager::Instance().GetData(id, AllowNull);
        return row ? std::optional(Booster::From(*row)) : std::nullopt;
    }
    const ConsumableData* consumable = ConsumableDataManager::Instance().GetData(id, AllowNull);
    if (!consumable || !consumable->GetTriggerScript()) return std::nullopt;
    return Booster::From(*consumable->GetTriggerScript());
}

std::vector<Booster> BoosterSupply::TakePreGameBoosters() {
    std::vector<Booster> boosters;
    if (FeatureSwitches::Boosts_Active()) {
        for (const std::string& id : GRResourceData::Current().SelectedPreMatchConsumabelIDs) {
            if (std::optional<Booster> booster = FindBooster(id)) boosters.push_back(std::move(*booster));
        }
        return boosters;
    }
    for (const std::string& id : TempPlayer::Instance().selectedPreGamePowerupIDs) {
        const PowerupData* row = PowerupDataManager::Instance().GetData(id, AllowNull);
        if (row && row->PreGame && SpendPowerup(id)) boosters.push_back(Booster::From(*row));
    }
    return boosters;
}

void BoosterSupply::Pay(const Booster& booster, Completion paid) {
    if (booster.consumableId.empty()) return SpendPowerup(booster.id) ? paid.Done() : paid.Fail();
    BattleServerController::UseConsumable(booster.consumableId, std::move(paid));
}

bool BoosterSupply::IsNeedlessDrop(const RewardEntry& reward) {
    if (!reward.IsCharacterShard()) return false;
    const PosterData* poster = ShardUnlocks::FindPoster(reward.GetItemID());
    if (!poster) return false;
    const GRResourceData& inventory = GRResourceData::Current();
    return inventory.GetPosterCount(poster) > 0 || inventory.OwnsWrestlerOf(*poster);
}

bool BoosterSupply::IsUsefulIn(const LevelData& level, std::string_view boosterId) {
    const std::optional<Booster> booster = FindBooster(boosterId);
    if (!booster || booster->script != "AddShard") return true;
    return std::ranges::any_of(level.LevelSpawnItems, [](const SpawnItemsData* group) {
        return std::ranges::any_of(group->SpawnItems, [](const SpawnItemsData::SpawnItem& item) {
            return item.reward.IsCharacterShard() && !IsNeedlessDrop(item.reward);
        });
    });
}
