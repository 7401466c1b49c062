#pragma once

#include "core/params/MinMaxVal.h"
#include "core/tables/DataManager.h"
#include "profile/rules/ItemDataStrings.h"
#include "superstars/tables/SSGroupData.h"
#include "superstars/tables/WrestlerStat.h"

class AbilityData;
class CurrencyData;
class EraAndStableData;
class IWrestlerOwner;
class PowerData;

/// A form: one wrestler at one rarity, with stats, moves, memberships and prices.
class WrestlerData : public LoadableData {
public:
    static constexpr int INNATE_PER_WRESTLER = 10;
    static constexpr int MAX_CARD_TO_LEARN = 5;
    static constexpr int MAX_LOADOUT = 5;
    static constexpr int MAX_STABLE_COUNT = 6;

    std::string SSGroupID;
    /// This is never null. A form whose group has no row gets an empty one.
    const SSGroupData* SSGroup = nullptr;
    int Rarity = 1;
    /// The highest rarity to which a wrestler who started as this form can be promoted.
    int EvoMaxRarity = 1;
    int MaxRarityAfterEvo = 5;
    /// The class, era, stable, tier and rarity that the form belongs to. Slots may be null.
    std::array<const EraAndStableData*, MAX_STABLE_COUNT> Stables{};

    int MaxLevel = 2;
    /// Each stat at level 1 and at `MaxLevel`.
    PerStat<MinMaxVal> statRanges;
    /// At 1 the stats grow evenly with the level; at 0 the later levels bring more.
    float GrowthFactor = 0;
    /// The health that comes back in a second.
    float HpRecoveryRate = 0;

    /// The number of moves that can be equipped.
    int AbilitySlot = 3;
    std::array<const AbilityData*, INNATE_PER_WRESTLER> InnateCards{};
    std::array<int, INNATE_PER_WRESTLER> InnateCardUnlockLevels{};
    const AbilityData* PassiveAbility = nullptr;
    int PassiveAbilityUnlockLevel = 1;
    std::string PowerID;
    /// The power on the board, whose colour is the wrestler's class.
    const PowerData* MossbedPower = nullptr;

    const CurrencyData* ShardType = nullptr;
    int UnlockShardCost = 0;
    int UnlockSCCost = 0;
    int PromotionShardCost = 0;
    int PromotionSCCost = 0;
    /// The prices of recruiting and of promoting. Without a column of their own they are the soft currency above.
    std::vector<ItemDataStrings> UnlockCurrency;
    std::vector<ItemDataStrings> PromoteCurrency;
    /// The price of ending this wrestler's work as a trainer.
    const CurrencyData* ContractBreakCurrency = nullptr;
    int ContractBreakCost = 0;

    // No rule reads these two.
    int WrestlerSellValue = 0;
    std::string EvoParameter;

    void Populate(const JsonObject& row) override;

    const std::string& Name() const { return SSGroup->Name; }
    /// The paths of the models of the default look.
    std::string Template() const;
    std::string EntranceTemplate() const;

    /// The colour of the class that the form belongs to, or else that of its first move.
    GemType GetCharacterClass() const;
    int GetMaxStatForGemType(GemType color) const { return statRanges.Get(GetStatOfGemType(color)).max; }
    /// The first membership of each kind, or null.
    const EraAndStableData* GetClassData() const { return FindMembership("Color"); }
    const EraAndStableData* GetEraData() const { return FindMembership("Era"); }
    const EraAndStableData* GetTierData() const { return FindMembership("Tier_"); }
    const EraAndStableData* GetRarityData() const { return FindMembership("Rarity_"); }

    bool hasEnoughCurrencyForUnlock(const IWrestlerOwner& player) const;
    bool hasEnoughCurrencyForPromote(const IWrestlerOwner& player) const;

private:
    void ReadStats(const JsonObject& row);
    void ReadMoves(const JsonObject& row);
    void ReadPrices(const JsonObject& row);
    const EraAndStableData* FindMembership(std::string_view prefix) const;
};

class WrestlerDataManager : public DataManager<WrestlerDataManager, WrestlerData> {
public:
    WrestlerDataManager();

    // Each of these gives null when the group has no such form.
    const WrestlerData* GetForm(std::string_view groupID, int rarity) const;
    /// A form of the game's highest rarity never counts as the lowest.
    const WrestlerData* GetLowestForm(std::string_view groupID) const;
    const WrestlerData* GetHighestForm(std::string_view groupID) const;

    /// Whether the player holds the shards with which the group's lowest form is recruited.
    bool CanActivateNow(std::string_view groupID, const IWrestlerOwner& player) const;

    /// The talent that a wrestler's level brings, and that of one equipped move.
    static int GetLevelPower(int rarity, int level);
    static int GetMovePower(int rarity, int moveLevel);

private:
    void PostLoad() override;
    void OnUnload() override { formsByGroup.clear(); }

    StringMap<std::vector<const WrestlerData*>> formsByGroup;
};
