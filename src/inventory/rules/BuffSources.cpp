#include "inventory/rules/BuffSources.h"

#include "battle/fight/rules/buffs/BuffMath.h"
#include "battle/fight/rules/tables/TrainerBuffDescData.h"
#include "inventory/rules/BoostItem.h"
#include "superstars/rules/TrainerBuffs.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/EraAndStableData.h"
#include "superstars/tables/RPSData.h"
#include "superstars/tables/looks/SkinData.h"

namespace {

constexpr std::string_view colorAdvantageKey = "RPS";
constexpr PlayerType bothSides[] = {PlayerType::User, PlayerType::Opponent};

std::span<const WrestlerPtr> UpToFirstGap(std::span<const WrestlerPtr> lineUp) {
    return {lineUp.begin(), std::ranges::find(lineUp, nullptr)};
}

const BoostData* FindBoost(std::string_view id) {
    return BoostDataManager::Instance().GetData(id, AllowNull);
}

/// The boost of the last step of the wrestler's skin collection that is reached; the default look counts too.
const BoostData* FindSkinBoost(const WrestlerItem& wrestler) {
    const std::string groupID = SkinDataManager::Instance().GetSkinBoostGroupID(wrestler.Form->SSGroupID);
    if (groupID.empty()) return nullptr;
    const SkinBoostsData* reached = nullptr;
    for (const SkinBoostsData* step : SkinBoostsDataManager::Instance().GetBoostsOfGivenBoostGroupID(groupID)) {
        if (step->SkinCount <= std::ssize(wrestler.acquiredSkinIDs) + 1) reached = step;
    }
    return reached ? FindBoost(reached->BoostID) : nullptr;
}

void AddGearBuffs(BuffTable& table, const WrestlerItem& wrestler) {
    for (const BoostItem* boost : wrestler.PersistentBuffs()) {
        BuffData buff(*boost);
        buff.Source = BuffSource::Gear;
        table.Merge("Gear" + boost->ID, std::move(buff));
    }
}

void AddWeaponBuffs(BuffTable& table, const WrestlerItem& wrestler) {
    for (const WeaponPtr& weapon : wrestler.WeaponSet) {
        if (!weapon) continue;
        const std::vector<WeaponEffectItem>& effects = weapon->EffectItems();
        for (int index = 0; index < std::ssize(effects); ++index) {
            const std::optional<BuffData>& buff = effects[index].buffEffect;
            if (buff && weapon->IsEffectActive(index, wrestler)) table.Merge("Weapon" + buff->BuffID, *buff);
        }
    }
}

BuffTable GatherBuffs(const WrestlerItem& wrestler, const BuffSetup& setup, PlayerType sideType) {
    const BuffSetup::Side& side = setup.Get(sideType);
    BuffTable table;
    if (side.link) table.Replace(side.link->ID, BuffData(*side.link));
    for (const BoostData* boost : GetWrestlerBoosts(wrestler, side, setup.mode)) {
        table.Merge(boost->ID, BuffData(BoostItem(*boost)));
    }
    AddGearBuffs(table, wrestler);
    AddWeaponBuffs(table, wrestler);
    const TrainerType filter = GetTrainerFilterTypeByGameMode(sideType, setup.mode);
    for (const BuffData& buff : TrainerBuffs::GetFilteredBuff(TrainerBuffs::GetActiveBuff(wrestler, true), filter)) {
        table.Merge("Trainer" + buff.BuffID, buff);
    }
    return table;
}

BuffTables GatherBuffs(const BuffSetup& setup) {
    BuffTables tables;
    for (const PlayerType side : bothSides) {
        for (const WrestlerPtr& wrestler : UpToFirstGap(setup.Get(side).lineUp)) {
            const std::string& groupID = wrestler->Form->SSGroupID;
            if (!tables.Find(side, groupID)) tables.Add(side, groupID, GatherBuffs(*wrestler, setup, side));
        }
    }
    return tables;
}

/// The wrestler must have a class, as one who is strong against anybody does.
BuffData MakeColorAdvantage(const WrestlerItem& wrestler) {
    const EraAndStableData& colorClass = *wrestler.GetClassData();
    const TrainerBuffDescData* texts = TrainerBuffDescDataManager::Instance().GetData("RPS_Dmg_Perc", AllowNull);
    BuffData buff;
    buff.SetRPSBuffData(RPSDataManager::Instance().GetRPSBonus(colorClass.ID) * 0.01f, texts ? texts->desc : "",
                        texts ? texts->descAI : "", colorClass.LogoTexture);
    return buff;
}

int GetCurrentHealth(const WrestlerItem& wrestler, bool storedHealth) {
    return storedHealth ? wrestler.health.CurrentHP : wrestler.GetCurrentHP();
}

}  // namespace

std::vector<const BoostData*> ParseTrophyBoosts(std::string_view trophyBoost) {
    std::vector<const BoostData*> boosts;
    for (const std::string& id : SplitTrimmed(trophyBoost, ';')) {
        const BoostData* boost = FindBoost(id);
        if (boost && std::ranges::count(boosts, boost) == 0) boosts.push_back(boost);
    }
    return boosts;
}

std::vector<const BoostData*> GetWrestlerBoosts(const WrestlerItem& wrestler, const BuffSetup::Side& side,
                                                MatchMode mode) {
    std::vector<const BoostData*> boosts = side.trophyBoosts;
    if (const BoostData* boost = FindSkinBoost(wrestler)) boosts.push_back(boost);
    for (const SlotBucket& bucket : side.slotBuckets) {
        if (!bucket.CheckSlotIsFilled(wrestler)) continue;
        for (const std::string& id : bucket.BonusIDs) {
            const BoostData* boost = FindBoost(id);
            if (boost && boost->DurationType == Boost_Duration_Type::FightCard) boosts.push_back(boost);
        }
    }
    std::ranges::copy(BoostDataManager::Instance().GetActiveBoosts(*wrestler.Form, mode), std::back_inserter(boosts));
    return boosts;
}

std::vector<BuffData> GetBuffList(std::span<const BoostItem* const> boosts) {
    BuffTable table;
    for (const BoostItem* boost : boosts) table.Merge(boost->ID, BuffData(*boost));
    return {table.GetBuffs().begin(), table.GetBuffs().end()};
}

TrainerType GetTrainerFilterTypeByGameMode(PlayerType side, MatchMode mode) {
    const bool belongsToPlayer = side == PlayerType::User || mode == MatchMode::PVP || mode == MatchMode::FF;
    return belongsToPlayer ? TrainerType::User : TrainerType::AI;
}

BuffTables BuildPreviewBoosts(const BuffSetup& setup) {
    BuffTables tables = GatherBuffs(setup);
    for (const PlayerType side : bothSides) {
        for (const WrestlerPtr& wrestler : UpToFirstGap(setup.Get(side).lineUp)) {
            const auto isBeaten = [&](const WrestlerPtr& other) {
                return other && RPS::IsStrongAgainst(*wrestler->Form, *other->Form);
            };
            if (std::ranges::none_of(setup.Get(!side).lineUp, isBeaten)) continue;
            tables.Find(side, wrestler->Form->SSGroupID)->Replace(colorAdvantageKey, MakeColorAdvantage(*wrestler));
        }
    }
    return tables;
}

FightBuffs::FightBuffs(BuffSetup fightSetup) : setup(std::move(fightSetup)), tables(GatherBuffs(setup)) {
    const auto users = UpToFirstGap(setup.user.lineUp);
    const auto opponents = UpToFirstGap(setup.opponent.lineUp);
    if (!users.empty() && !opponents.empty()) UpdateFightBoosts(*users.front(), *opponents.front());
}

void FightBuffs::UpdateFightBoosts(const WrestlerItem& user, const WrestlerItem& opponent) {
    for (const PlayerType side : bothSides) {
        const WrestlerItem& facing = side == PlayerType::User ? opponent : user;
        tables.SetCombatant(!side, facing.Form->SSGroupID);
        for (const WrestlerPtr& wrestler : UpToFirstGap(setup.Get(side).lineUp)) {
            BuffTable& table = *tables.Find(side, wrestler->Form->SSGroupID);
            table.Remove(colorAdvantageKey);
            if (!RPS::IsStrongAgainst(*wrestler->Form, *facing.Form)) continue;
            BuffData advantage = MakeColorAdvantage(*wrestler);
            if (advantage.Value > 0) table.Replace(colorAdvantageKey, std::move(advantage));
        }
    }
}

std::vector<BuffData> FightBuffs::GetCurrentBuffsInBattle(PlayerType side, const WrestlerItem& wrestler) const {
    return tables.GetBuffs(side, wrestler.Form->SSGroupID);
}

BuffedHealth GetWrestlerHealthBoost(const BuffTables& tables, PlayerType side, const WrestlerItem& wrestler,
                                    bool storedHealth) {
    const CombatantBuffs buffs = tables.For(side, wrestler.Form->SSGroupID);
    const int current = GetCurrentHealth(wrestler, storedHealth);
    const int max = buffs.ApplyHealth(wrestler.HP());
    // Nothing lends health to somebody who is down.
    if (side == PlayerType::User) return {current > 0 ? buffs.ApplyHealth(current) : 0, max};
    return {CombatantBuffs::KeepHealthShare(current, wrestler.HP(), max), max};
}

BuffedHealth GetWrestlerHealthWithTrainerBuffR15(const WrestlerItem& wrestler, bool storedHealth) {
    const std::vector<BuffData> buffs = TrainerBuffs::GetActiveBuff(wrestler, true);
    const int current = GetCurrentHealth(wrestler, storedHealth);
    return {current > 0 ? GetBoostEffectR15(BuffEffectType::Health, buffs, current) : 0,
            GetBoostEffectR15(BuffEffectType::Health, buffs, wrestler.HP())};
}
