#pragma once

#include <optional>
#include <string>

struct ContractRecord;

/// What a contract's row in the store says about its bags.
struct CashContractTerms {
    int bagCount = 0;
    float DropIntervalInHours = 0;
};

/// The player's running subscription, which drops a bag at a fixed interval until its schedule is used up. The
/// server sends it at every start, so it is not saved. Times are Unix seconds.
struct GRCashContract {
    std::string CashContractID;
    /// None when the store has no such contract, which then counts as finished.
    std::optional<CashContractTerms> data;
    uint32_t ContractStartTime = 0;
    /// It is 0 until the first bag is claimed.
    uint32_t LastTimeClaimed = 0;
    int BagCountAlreadyClaimed = 0;
    bool isActive = true;

    /// None for a contract that the store does not know.
    static std::optional<GRCashContract> FromServer(const ContractRecord& contract);
    /// Whether the player has no running contract and holds a token for one. The offers of contracts are then removed.
    static bool IsReadyToStartCashContract();

    bool IsContractFinished() const;
    bool CheckBaseBagAvailability() const;
    /// In seconds from now.
    int GetNextBagAvailableTime() const;
    bool IsBagReadyToOpen() const;
    /// Counts the bag at once; the server's reply to the claim overwrites that.
    void OpenBag();
    double GetTimeSinceLastTimeClaimed() const;
};
