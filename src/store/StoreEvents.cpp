#include "store/StoreEvents.h"

#include <fmt/ranges.h>

#include "core/time/ServerClock.h"
#include "core/util/Strings.h"
#include "engine/storage/Preferences.h"
#include "profile/EconomyEvents.h"
#include "profile/account/GRPlayerData.h"
#include "profile/account/OfPlayer.h"
#include "profile/tables/CurrencyData.h"
#include "services/analytics/GRAnalyticsManager.h"
#include "store/offers/OffersDataManager.h"
#include "store/tables/CashContractData.h"
#include "store/tables/StoreData.h"

namespace Analytics {

namespace {

using Ids = std::vector<std::string>;

void AddText(JsonObject& event, std::string_view key, std::string_view text) {
    if (!text.empty()) event[key] = text;
}

JsonObject DescribeProposal(std::string_view id, std::string_view type, const StoreData& package,
                            const Proposal& proposal) {
    JsonObject event{{"proposal_id", id},
                     {"location", GetEnumName(proposal.context.location)},
                     {"type", type},
                     {"action", GetEnumName(proposal.action)},
                     {"context", proposal.context.context},
                     {"cost_currency", package.CurrencyConvertFrom},
                     {"cost_currency_quantity", -package.GetCostCurrencyQuantity()},
                     {"benefit_currency_quantity", package.GetBenefitCurrencyQuantity()}};
    if (proposal.order >= 0) event["position"] = proposal.order + 1;
    if (proposal.action == ProposalActionType::complete) AddText(event, "transaction_id", proposal.transactionId);
    AddText(event, "sku", package.ProductID_Google);
    AddText(event, "iap_id", package.ProductID_Google);
    AddText(event, "benefit_currency", package.CurrencyConvertTo);
    return event;
}

void TrackPackage(std::string_view type, const StoreData& package, const Proposal& proposal) {
    JsonObject event = DescribeProposal(package.ID, type, package, proposal);
    AddText(event, "header", package.Tagline);
    AddText(event, "description", package.Description);
    GRAnalyticsManager::Instance()->TrackEvent("offer", std::move(event));
}

std::optional<int64_t> GetLengthInSeconds(const OffersData& offer) {
    if (offer.LimitedTimeOffer()) return int64_t{offer.DurationInMin} * 60;
    const OffersData::Window window = offer.GetStartEndTime().value_or(OffersData::Window());
    if (!window.start || !window.end) return std::nullopt;
    return std::chrono::duration_cast<std::chrono::seconds>(*window.end - *window.start).count();
}

Ids ListOffers(bool (*isWanted)(const OffersData&)) {
    Ids ids;
    for (const OfferPtr& offer : OffersDataManager::Instance()->GetOffers()) {
        if (isWanted(*offer)) ids.push_back(offer->ID);
    }
    return ids;
}

// The device remembers the ids, because the server stops listing an offer one day.
void AddToAttribute(std::string_view attribute, std::string_view preference, const Ids& newIds, bool forceUpdate) {
    Ids ids = SplitTrimmed(Preferences::GetString(OfPlayer(preference)), ';');
    std::erase(ids, "");
    std::ranges::copy_if(newIds, std::back_inserter(ids),
                         [&](const std::string& id) { return std::ranges::count(ids, id) == 0; });
    if (forceUpdate) UpdateSegmentationVariables();
    if (ids.empty()) return;
    const std::string text = fmt::to_string(fmt::join(ids, ";"));
    Preferences::SetString(OfPlayer(preference), text);
    SetUserAttributeForRemoteVars(attribute, JsonValue(text), false);
}

}  // namespace

void TrackProposal_Offer(const OffersData& offer, const Proposal& proposal) {
    const StoreData* package = offer.GetPackage();
    if (!package) return;
    JsonObject event = DescribeProposal(offer.ID, "offer", *package, proposal);
    const std::optional<int64_t> length = GetLengthInSeconds(offer);
    const int64_t remaining = length ? offer.GetTimeLeftInSec() : INT32_MAX;
    event["time_initial"] = length.value_or(INT32_MAX);
    if (remaining >= 0) event["time_remaining"] = remaining;
    AddText(event, "special_id", offer.ID);
    AddText(event, "header", offer.StoreItemTagline);
    AddText(event, "description", offer.StoreItemDescription);
    AddText(event, "featured_item", offer.GetFeaturedItem());
    GRAnalyticsManager::Instance()->TrackEvent("offer", std::move(event));
}

void TrackProposal_Cash(const StoreData& package, const Proposal& proposal) {
    TrackPackage("cash", package, proposal);
}

void TrackProposal_Gold(const StoreData& package, const Proposal& proposal) {
    const auto gives = [&](CurrencyCategoryEnum category) {
        return package.CurrencyConvertToReward && package.CurrencyConvertToReward->IsCurrencyType(category);
    };
    if (gives(CurrencyCategoryEnum::FightCardToken)) return TrackPackage("fight_card", package, proposal);
    TrackPackage(gives(CurrencyCategoryEnum::HealthPack) ? "health" : "gold", package, proposal);
}

void TrackOfferContents(const OffersData& offer) {
    GRAnalyticsManager::Instance()->TrackEvent(
        "offer_contents", {{"offer_id", offer.ID}, {"item_name", offer.StoreItemName}, {"quantity", offer.stock}});
}

void TrackPiggyBankAction(std::string_view action, std::string_view transactionId, std::string_view context) {
    const OfferPtr bank = OffersDataManager::Instance()->GetRunningBankOffer();
    if (!bank) return;
    JsonObject event{{"action", action},
                     {"piggybank_balance", bank->CurrentFill},
                     {"piggybank_time_remaining", bank->GetBankSecondsLeft()}};
    AddText(event, "context", context);
    AddText(event, "transaction_id", transactionId);
    GRAnalyticsManager::Instance()->TrackEvent("piggybank", std::move(event));
}

void TrackCashContractClaim(const GRCashContract& before, const GRCashContract& after) {
    const CashContractData* row = CashContractDataManager::Instance().GetData(after.CashContractID, AllowNull);
    if (!row) return;
    const int64_t availableSince = before.LastTimeClaimed == 0
                                       ? before.ContractStartTime
                                       : before.LastTimeClaimed + row->GetDropIntervalInSeconds();
    GRAnalyticsManager::Instance()->TrackEvent(
        "contract", {{"type", "collect"},
                     {"game_sku", row->Currency ? row->Currency->ID : ""},
                     {"timer", after.GetNextBagAvailableTime()},
                     {"time_to_collect", std::max<int64_t>(QZUtils::EpochTime() - availableSince, 0)},
                     {"grab_bags_collected", after.BagCountAlreadyClaimed},
                     {"grab_bags_max", row->NumDrops()}});
}

void TrackRemoteVarsSeenOffer(bool forceUpdate) {
    const Ids seen = ListOffers([](const OffersData& offer) { return offer.IsOfferInteracted(); });
    AddToAttribute("lp.offer_seen", "offer_seen_list", seen, forceUpdate);
}

void TrackRemoteVarsPurchasedOffer(bool forceUpdate) {
    Ids bought = ListOffers([](const OffersData& offer) { return offer.OfferLastPurchaseDate.has_value(); });
    std::ranges::copy(GRPlayerData::Current().Trackers.GetPurchasedIDs(), std::back_inserter(bought));
    AddToAttribute("lp.offer_purchased", "offer_purchased_list", bought, forceUpdate);
}

void TrackRemoteVarsOfferStock(bool forceUpdate) {
    const Ids ids = ListOffers([](const OffersData& offer) { return offer.showStock; });
    if (forceUpdate) UpdateSegmentationVariables();
    if (!ids.empty())
        SetUserAttributeForRemoteVars("lp.offer_stock", JsonValue(fmt::to_string(fmt::join(ids, ";"))), false);
}

}  // namespace Analytics
