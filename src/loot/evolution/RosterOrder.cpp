#include "loot/evolution/RosterOrder.h"

#include "loot/evolution/EvoSequenceController.h"
#include "modes/pve/ItemFinder.h"
#include "net/protocol/PromotionRecords.h"
#include "net/transport/QZServerOp.h"
#include "profile/EconomyEvents.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "services/analytics/rules/GRAnalyticsTransaction.h"
#include "store/IStoreEntrance.h"
#include "store/Upsell.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/PosterData.h"
#include "ui/framework/screens/ITutorial.h"

namespace {

void ActivateLocally(const RosterOrder& order) {
    GRResourceData& inventory = GRResourceData::Current();
    const GRAnalyticsTransaction transaction("progression", "Superstar Recruit");
    EvoSequenceController::QueueActivatePresentation(order.form->SSGroupID);
    inventory.AddWrestlerLocal(std::make_shared<WrestlerItem>(*order.form), transaction);
    for (const RewardEntry& fee : order.GetFees())
        inventory.ConsumeCurrencyFromInventoryLocal(fee.GetItemID(), fee.Amount, transaction);

    const RewardEntry token = order.GetToken();
    if (const PosterData* poster = token.ItemRewarded.Poster)
        return inventory.RemovePosterLocal(*poster, 1, transaction);
    inventory.ConsumeCurrencyFromInventoryLocal(token.GetItemID(), token.Amount, transaction);
}

}  // namespace

int RosterOrder::CountHeld(const RewardEntry& cost) {
    const GRResourceData& inventory = GRResourceData::Current();
    const PosterData* poster = cost.ItemRewarded.Poster;
    return poster ? inventory.GetPosterCount(poster) : inventory.GetCurrencyAmount(cost.GetItemID());
}

RewardEntry RosterOrder::GetToken() const {
    if (mode == ActivatePromoteMode::PosterActivate)
        return {InventoryItem(PosterDataManager::Instance().GetPosterByWrestlerID(form->ID)), 1};
    return {InventoryItem(form->ShardType), IsPromotion() ? form->PromotionShardCost : form->UnlockShardCost};
}

std::vector<RewardEntry> RosterOrder::GetFees() const {
    std::vector<RewardEntry> fees;
    const RewardEntry token = GetToken();
    for (const ItemDataStrings& price : IsPromotion() ? form->PromoteCurrency : form->UnlockCurrency) {
        const CurrencyData* currency = price.GetCurrencyData();
        // A table may list the shards here too, but they are due only once.
        const bool isToken = currency == token.ItemRewarded.Currency && price.CurrencyAmount == token.Amount;
        if (currency && price.CurrencyAmount > 0 && !isToken)
            fees.emplace_back(InventoryItem(currency), price.CurrencyAmount);
    }
    return fees;
}

// A missing poster is left to the server, because there is nowhere to send the player for it.
std::optional<RewardEntry> RosterOrder::FindShortfall() const {
    if (RewardEntry token = GetToken(); token.ItemRewarded.Currency && !IsHeld(token)) return token;
    for (const RewardEntry& fee : GetFees()) {
        if (!IsHeld(fee)) return fee;
    }
    return {};
}

void RosterOrder::OfferWhatIsLacking(const RewardEntry& cost, Completion bought) const {
    if (cost.IsCharacterShard() || !Upsell::IsSold({cost.GetItemID(), cost.Amount})) {
        ItemFinder::OpenFindPopup(cost.GetItemID());
        return bought.Fail();
    }
    UpsellJob{cost.GetItemID(), cost.Amount}.Start(Completion([order = *this, bought](Outcome outcome) {
        if (outcome == Outcome::Failed)
            Neighbour<IStoreEntrance>().CallAfterVisit([order] { order.OfferIfAffordable(); });
        bought.Finish(outcome);
    }));
}

void RosterOrder::OfferIfAffordable() const {
    const bool isOwned = GRResourceData::Current().GetWrestler(form->ID) != nullptr;
    if (isOwned == IsPromotion() && !FindShortfall()) ActivatePromote::CreateActivatePromoteNotice(mode, form->ID);
}

void RosterOrder::Place(Completion placed) const {
    if (!IsPromotion() && !Neighbour<ITutorial>().IsFTUEComplete()) {
        ActivateLocally(*this);
        return placed.Done();
    }

    GRResourceData& inventory = GRResourceData::Current();
    const std::vector<RewardEntry> fees = GetFees();
    const int cost = fees.empty() ? 0 : fees[0].Amount;
    if (mode == ActivatePromoteMode::Activate) return inventory.UnlockWrestler(form->ID, cost, placed);
    if (mode == ActivatePromoteMode::PosterActivate)
        return GRResourceData::RecruitWrestler(GetToken().GetItemID(), cost, placed);

    if (const WrestlerPtr owned = inventory.GetWrestler(form->ID)) Analytics::TakeCharacterStatsSnapshot(*owned);
    Analytics::SetCharacterUpgradeCost(cost);
    MakeOp(EvoWrestlerRequest{form->ID}, placed)->ExecuteBlocking();
}
