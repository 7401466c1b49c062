#pragma once

#include "core/tables/DataManager.h"
#include "core/util/NamedEnum.h"

NAMED_ENUM(CurrencyCategoryEnum, NormalCurrency, GachaToken, Stamina, HealthPack, PVP, InventorySlot, PlayerRankXP, Gem,
           BagToken, FightCardToken, Consumable, Faction, CashContractToken, SkinShardToken, Gear, CharacterShard,
           CharacterXPCurrency, AbilityToken);

/// The currencies that the game's own logic names.
namespace CurrencyIds {
inline constexpr char SoftCurrency[] = "SoftCurrency";
inline constexpr char HardCurrency[] = "HardCurrency";
inline constexpr char HealthPack[] = "HealthPack";
inline constexpr char WrestlerInventorySlot[] = "WrestlerInventorySlot";
inline constexpr char PlayerRankXP[] = "PlayerRankXP";
inline constexpr char PVPCurrency[] = "PVPCurrency";
inline constexpr char FightCardGenericTicket[] = "FightCardGenericTicket";
inline constexpr char SimTicket[] = "SimTicket";
inline constexpr char AllianceCurrency[] = "AllianceCurrency";
inline constexpr char FactionToken[] = "FactionToken";
inline constexpr char SkinShardToken[] = "SkinShardToken";
inline constexpr char QuestGachaToken[] = "QuestGachaToken";
inline constexpr char PremiumGachaToken[] = "PremiumGachaToken";
inline constexpr char PVPGachaToken[] = "PVPGachaToken";
}  // namespace CurrencyIds

/// A countable thing that the player can hold: money, tokens, shards, gear, consumables. The amounts are the profile's.
class CurrencyData : public LoadableData {
public:
    std::string CurrencyNameUnlocalized;
    CurrencyCategoryEnum CurrencyCategory = CurrencyCategoryEnum::NormalCurrency;
    std::string IconTexture;
    /// What may be paid instead of this currency, and how much of it for one unit.
    const CurrencyData* AlternateCurrency = nullptr;
    int AlternateCurrencyCost = 0;
    /// A hidden currency stays out of the inventory screen.
    bool isHidden = false;
    int RegenerationTimeInMin = 0;
    int RegenerationMax = 0;
    std::string RegenerationType;
    /// The worth of one unit in hard currency.
    float HCValue = 0;
    /// A text key.
    std::string Description;
    /// The superstar group that a character shard activates; the superstar table sets it.
    std::string CharacterShardGroupId;

    void Populate(const JsonObject& row) override;

    /// The name in the current language.
    std::string CurrencyName() const;
    /// The name of one unit; `CurrencyName` where the texts have none.
    std::string GetSingularName() const;
    /// The name that goes with an amount: "Diamond" with 1 or -1, "Diamonds" with any other.
    std::string CurrencyName(int amount) const;
};

class CurrencyDataManager : public DataManager<CurrencyDataManager, CurrencyData> {
public:
    CurrencyDataManager() : DataManager("db_Currency.json") {}

    /// Does nothing for an unknown currency.
    void SetCharacterShardGroup(std::string_view currencyId, std::string groupId);
};
