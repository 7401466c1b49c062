#pragma once

#include <map>

#include "engine/base/Completion.h"
#include "engine/base/Event.h"
#include "engine/routines/Routine.h"
#include "store/tables/OffersData.h"

class CashContractData;
class QZServerOp;
struct ContractOfferRecord;

/// The contracts that the server lets the player buy now. They decide which offers of that type the store may show.
class GRCashContractOffers {
public:
    struct ContractOffer {
        std::string contractId;
        bool isRenewal = false;
        /// In Unix seconds; 0 for never.
        int64_t expireTime = 0;

        /// It is null if the table lacks the contract.
        const CashContractData* GetContractData() const;
        /// In seconds; the highest int for an offer without an end.
        int GetTimeLeft() const;
        /// Whether the package grants the contract's token.
        bool IsSoldAs(const StoreData* package) const;
        /// The first running offer that sells it, or null.
        OfferPtr findActiveOfferData() const;
    };

    /// Renewals come first.
    std::vector<ContractOffer> validOffers;

    /// The player's. It is empty until the server has said.
    static GRCashContractOffers& Current();

    void SyncData(const std::map<std::string, ContractOfferRecord>& offers);
    void ClearOffers() { validOffers.clear(); }
    /// A player who holds a token has a contract to start, and is offered no other. Tells whether he holds one.
    bool RemoveOffersForOwnedTokens();

    /// Every offer of another type is valid.
    bool IsOfferValid(const OffersData& offer) const;
    // Each of these gives null if there is none.
    const ContractOffer* GetOffer(const OffersData& offer) const;
    const ContractOffer* GetOffer(std::string_view contractId) const;
    const ContractOffer* FindRenewalOffer() const;
    const ContractOffer* FindAnyValidOffer() const;
    /// It is 0 without a renewal.
    int GetRenewalTimeLeft() const { return FindRenewalOffer() ? FindRenewalOffer()->GetTimeLeft() : 0; }

private:
    const ContractOffer* Find(const std::function<bool(const ContractOffer&)>& matches) const;
};

/// The requests of cash contracts. Their replies change `GRPlayerData::CashContract` and the contract offers.
namespace CashContracts {

/// Raised after every such reply.
Event<>& Changed();
/// The request has not run.
std::shared_ptr<QZServerOp> GetPlayerCashContracts();
/// Starts a contract with a token that the player holds, unless one is running. `started` fails otherwise.
void CashContractTryAutoConsumeToken(Completion started = {});
/// Asks for the player's contracts when the notices before have been shown, and starts the one whose token he holds.
void ForceRefreshCashContract();
/// Does the same, but only while home is on top.
void RefreshCashContractInfo();
/// Claims the next bag of the running contract and blocks input meanwhile. Gives no `rewards` if it is refused, and an
/// empty list if the server does not tell what the bag has held.
Routine Claim(std::optional<std::vector<RewardEntry>>* rewards);

}  // namespace CashContracts
