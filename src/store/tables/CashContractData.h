#pragma once

#include "core/tables/DataManager.h"
#include "loot/rules/RewardEntry.h"

class GrabBagData;

/// A contract that is bought once and then pays out one bag after another.
class CashContractData : public LoadableData {
public:
    struct CashContractReward {
        /// It is null only if no step of the contract names a known bag.
        const GrabBagData* BaseBagData = nullptr;
        std::vector<RewardEntry> BonusItems = {};
    };

    /// The token that a purchase grants, and that starts the contract.
    const CurrencyData* Currency = nullptr;
    float DropIntervalInHours = 0;
    /// In the order of their payout.
    std::vector<CashContractReward> RewardsSchedule;
    /// The contract that is offered as a renewal after this one, and for how long.
    std::string NextContractID;
    float NextContractTimeoutInDays = 0;

    // These are paths of pictures.
    std::string HostIcon;
    std::string LastBonusTexture;
    std::string DetailsBagImage;
    std::string SideBarAttractIcon;

    // These are text keys.
    std::string ContractName;
    std::string SpeechTextDescription;
    std::string SpeechTextDropComing;
    std::string SpeechTextFinal;
    std::string TitleEveryDrop;
    std::string DescriptionEveryDrop;
    std::string TitleFirstDrop;
    std::string DescriptionFirstDrop;
    std::string TitleLastDrop;
    std::string DescriptionLastDrop;
    std::string DropReceivedText;
    std::string TotalBagCountText;
    /// It is shown as it stands; "0%" and an empty text mean no discount.
    std::string DiscountText;

    void Populate(const JsonObject& row) override;

    int NumDrops() const { return static_cast<int>(RewardsSchedule.size()); }
    int64_t GetDropIntervalInSeconds() const { return static_cast<int64_t>(DropIntervalInHours * 60 * 60); }
};

class CashContractDataManager : public DataManager<CashContractDataManager, CashContractData> {
public:
    CashContractDataManager();

    /// The first contract that this token starts, or null.
    const CashContractData* GetFromCurrencyId(std::string_view currencyId) const;
};
