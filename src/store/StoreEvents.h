#pragma once

#include <string>

#include "core/util/NamedEnum.h"

class OffersData;
class StoreData;
struct GRCashContract;

NAMED_ENUM(ProposalLocationType, store, roster, loot, map, pvp, battle, faction, home);
NAMED_ENUM(ProposalActionType, load, open, accept, decline, complete);

/// Where the player is asked to buy something, and what for.
struct ProposalContext {
    ProposalLocationType location = ProposalLocationType::home;
    std::string context = "unknown";
};

// What the store puts in front of the player, and what he does with it. A purchase reports its own `complete`.
namespace Analytics {

struct Proposal {
    ProposalContext context;
    ProposalActionType action = ProposalActionType::load;
    /// The tile's index, or -1.
    int order = -1;
    std::string transactionId = {};
};

void TrackProposal_Offer(const OffersData& offer, const Proposal& proposal);
/// A package for money, and one for another currency.
void TrackProposal_Cash(const StoreData& package, const Proposal& proposal);
void TrackProposal_Gold(const StoreData& package, const Proposal& proposal);
void TrackOfferContents(const OffersData& offer);

/// It is about the running bank, and sends nothing without one. Only "claim" has an id and a context.
void TrackPiggyBankAction(std::string_view action, std::string_view transactionId = {}, std::string_view context = {});
/// Takes the contract as it was before the claim, and as it is afterwards.
void TrackCashContractClaim(const GRCashContract& before, const GRCashContract& after);

// These tell the segmentation which offers the player has seen and bought, and which show a stock.
void TrackRemoteVarsSeenOffer(bool forceUpdate);
void TrackRemoteVarsPurchasedOffer(bool forceUpdate);
void TrackRemoteVarsOfferStock(bool forceUpdate);

}  // namespace Analytics
