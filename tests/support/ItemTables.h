#pragma once

#include <gmock/gmock.h>

#include "core/time/ServerClock.h"
#include "loot/rules/RewardEntry.h"
#include "loot/tables/GachaWeightTable.h"
#include "support/TextTables.h"

/// Small tables with an item of each kind and a pool, already loaded. The clock stands at noon on 1 June 2024.
/// "Twin" is both a poster and a currency, and "Snack" both a consumable and a boost.
class ItemTables : public TextTables {
public:
    ItemTables() {
        files["db_Currency.json"] = R"([
            {"CurrencyID": "SoftCurrency", "CurrencyName": "Coins", "IconTexture": "currency/coin"},
            {"CurrencyID": "HardCurrency", "CurrencyName": "Diamonds", "IconTexture": "currency/diamond", "HCValue": 1},
            {"CurrencyID": "Shard", "CurrencyCategory": "CharacterShard"}, {"CurrencyID": "Tape"}, {"CurrencyID": "Twin"}])";
        files["db_SkinVisual.json"] = R"([{"a0": "Gala", "a8": "Gala dress", "a10": "icons/roster"}])";
        files["db_Skins.json"] = R"([{"SkinID": "Skin", "SSGroupID": "SS_oma", "SkinVisualsID": "Gala"}])";
        files["db_SSGroup.json"] = R"([{"ID": "SS_oma", "a1": "The Avalanche"}, {"ID": "SS_yeti"}])";
        files["db_Wrestler.json"] = R"([{"ID": "CH_oma", "e8": "SS_oma", "a0": "3"},
                                        {"ID": "CH_yeti", "e8": "SS_yeti", "f1": "Shard"}])";
        files["db_Poster.json"] = R"([{"PosterID": "Twin", "Rarity": 1},
            {"PosterID": "Poster_oma", "PosterName": "Oma", "WrestlerToUnlock": "CH_oma", "Rarity": 3,
             "PosterTexture": "wrestlers/oma-portrait"}])";
        files["db_Weapon.json"] = R"([{"ID": "Chair", "a0": "Folding chair", "a1": "Folds.", "a5": "Red"}])";
        files["db_Consumables.json"] = R"([
            {"ID": "Snack", "CurrencyID": "Tape", "AbilityID": "Eat"},
            {"ID": "Broom", "CurrencyID": "Tape", "AbilityID": "Eat"}])";
        files["db_ConsumableAbility.json"] = R"([{"ID": "Eat"}])";
        files["db_Boost_Tesk.json"] = R"([{"ID": "Snack", "Name": "Pep"}])";
        files["db_GachaPoolsV2.json"] = R"([
            {"id": "Pool", "drops": [{"Poster": "Poster_oma", "Skin": "Skin", "weight": 3}, {"weight": 9}]},
            {"id": "NoPool", "drops": [{"Poster": "Twin", "weight": 0}]},
            {"id": "Pool", "drops": [{"Skin": "Skin", "weight": 1}]}])";
        Tables::Load(GachaPoolDataManager::Instance(), *this);
    }

    /// Loads one more table from this text, after what it depends on.
    template <class Manager>
    const Manager& Load(std::string rows) {
        Manager& table = Manager::Instance();
        files[table.GetFileName()] = std::move(rows);
        table.Unload();
        Tables::Load(table, *this);
        return table;
    }

    DateTime now = *QZUtils::TryParseDateTime("2024-06-01 12:00");

private:
    const Hold clock = QZUtils::HoldDeviceClock([this] { return now; });
};

/// The rewards as "id:amount".
inline std::vector<std::string> DescribeRewards(const std::vector<RewardEntry>& rewards) {
    std::vector<std::string> texts;
    for (const RewardEntry& reward : rewards) texts.push_back(reward.GetItemID() + ":" + std::to_string(reward.Amount));
    return texts;
}
