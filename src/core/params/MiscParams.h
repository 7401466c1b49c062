#pragma once

#include <limits>

#include "core/params/TuningRows.h"
#include "core/params/TuningSeries.h"
#include "core/tables/DataManager.h"

/// The game's tuning values: `MiscParams::TagCooldown()`. The plain ones are listed in MiscParamsKeys.inc.
/// Each is read once, when the table loads; before that, and for a table without rows, all are 0 or empty.
class MiscParams : public DataManager<MiscParams, DummyData> {
public:
    using TextList = std::vector<std::string>;

    /// A pile of flying coins in a reward's animation.
    struct TravelCoin {
        int coinAmount = 0;
        float coinScale = 0;
        int coinValue = 0;

        bool operator==(const TravelCoin&) const = default;
    };

    /// The answer of a price or a requirement that the table does not give.
    static constexpr int NotAvailable = std::numeric_limits<int>::max();
    static constexpr int RARITY_STAR_UI_COUNT = 6;
    static constexpr int MaxLevelUpCap = std::numeric_limits<int>::max();
    static constexpr int MinLoadScreenSecs = 0;
    // The battle's health countdown, in its present form, has no notches and takes no loot limit from here.
    static constexpr int HealthCountdownPercentage = 0;
    static constexpr int HealthCountdownMaxLootGems = 0;

    MiscParams();
    ~MiscParams();

    static const std::vector<CoinBucket>& CoinBuckets() { return GetSeries().coinBuckets; }
    /// For each price tier of extra moves, the number of earlier purchases from which it applies.
    static const std::vector<int>& BuyMoveCounts() { return GetSeries().buyMoveCounts; }

    // By rarity, from 1 at position 0. The highest int means "not available".
    static const std::vector<int>& ResurrectCost() { return GetSeries().resurrectCost; }
    static const std::vector<int>& ResurrectCostIncrease() { return GetSeries().resurrectCostIncrease; }
    static const std::vector<int>& InjuryRecoveryCost() { return GetSeries().injuryRecoveryCost; }
    static const std::vector<int>& InjuryMinute() { return GetSeries().injuryMinute; }
    static const std::vector<MinMaxVal>& Power_RangeForCharacterLevel() { return GetSeries().powerFromLevel; }
    static const std::vector<MinMaxVal>& Power_RangeForMove() { return GetSeries().powerFromMove; }

    /// By trainer slot. No key raises any of them above 0.
    static const std::vector<int>& TrainerSlotPlayerLevelRequirement() { return GetSeries().trainerSlotLevels; }

    // By loot drop of a battle.
    static const std::array<int, 3>& PVPFameDropReq() { return GetSeries().pvpFameDropReq; }
    static const std::array<int, 3>& PVPFameDropBonuses() { return GetSeries().pvpFameDropBonuses; }
    static const std::array<int, 3>& LootBoxHealBonus() { return GetSeries().lootBoxHealBonus; }

    // By difficulty; the first is always offered.
    static const std::vector<bool>& DifficultyAvailabilityPVEMain() { return GetSeries().difficultiesMain; }
    static const std::vector<bool>& DifficultyAvailabilityPVEMission() { return GetSeries().difficultiesMission; }
    static const std::vector<bool>& DifficultyAvailabilityPVEDaily() { return GetSeries().difficultiesDaily; }

    // By colour: black, red, blue, green, yellow, purple. The other gem types have none.
    static const TuningSeries::TextPerGemType& GrabBagID_TP_Upsell() { return GetSeries().trainingPointUpsells; }

    static const TextList& FirstPlayableCharacters() { return GetSeries().firstPlayableCharacters; }
    /// The bonus of a cascade, from the second match at position 0.
    static const std::vector<float>& ComboMultipliers() { return GetSeries().comboMultipliers; }
    /// The next refill: the table's date, and from then on the same time every week.
    static DateTime FightCardTicketRestoreDate();
    static int SpecialQuestPreviewDays() { return SpecialQuestPreviewHours() * 24; }

    /// How many coins fly for an amount.
    static int GetTravelCoinCount(int realCount);
    /// The piles in which an amount flies, the largest coins first.
    static std::vector<TravelCoin> GetTravelCoinCount2(int realCount);

    // A rarity counts from 1. One outside the table gives `NotAvailable`.
    static int GetResurrectionCost(int rarity, int resurrectCount);
    static int GetRecoveryFromInjuryCost(int rarity);
    static int GetInjuryMinute(int rarity);
    /// The health that earns a quest's star, counted from 0.
    static int GetStarHPReq(int star);
    static float GetMatchComboMultiplier(int comboCount);

    /// The player's rank level that opens a slot, counted from 0.
    static int GetTrainerSlotRequirement(int slot);
    static bool IsTrainerSlotLocked(int slot, int rankLevel) { return rankLevel < GetTrainerSlotRequirement(slot); }
    /// The open slots among the first three.
    static int GetTrainerSlotCount(int rankLevel);
    static int GetPlayerLevelForRequiredTrainerCount(int trainerCount);

    /// For the keys that name items, rewards and store rows, which `ItemParams` reads.
    static const TuningRows& GetRows() { return Instance().tuningRows; }

#define PARAM(key, Name, Type, fallback) \
    static const Type& Name() {          \
        return Instance().plain.Name;    \
    }
#include "core/params/MiscParamsKeys.inc"
#undef PARAM

private:
    struct PlainValues {
#define PARAM(key, Name, Type, fallback) Type Name{};
#include "core/params/MiscParamsKeys.inc"
#undef PARAM
    };

    static const TuningSeries& GetSeries() {
        return Instance().series;
    }

    void ParseRows(const JsonArray& jsonRows) override;
    void OnUnload() override;

    TuningRows tuningRows;
    PlainValues plain;
    TuningSeries series;
};
