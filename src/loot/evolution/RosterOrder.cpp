#include "loot/evolution/RosterOrder.h"

#include "loot/evolution/EvoSequenceController.h"
#include "modes/pve/ItemFinder.h"
#include "net/protocol/PromotionRecords.h"
#include "net/transport/QZServerOp.h"
#include "profile/CurrencyManager.h"
#include "profile/EconomyEvents.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "services/analytics/rules/GRAnalyticsTransaction.h"
#include "store/IStore.h"
#include "store/tables/StoreData.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/PosterData.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/ITutorial.h"

namespace {

/// Returns the smallest package that gives at least the whole cost, or null.
const StoreData* FindConversion(const RewardEntry& cost) {
    const StoreData* best = nullptr;
    for (const StoreData* package : StoreDataManager::Instance().GetDatabase()) {
        const bool isEnough = package->CurrencyConvertTo == cost.GetItemID() && package->CurrencyCountTo >= cost.Amount;
        if (isEnough && (!best || package->CurrencyCountTo < best->CurrencyCountTo)) best = package;
    }
    return best;
}

void OfferOtherCurrency(const RewardEntry& cost) {
    const StoreData* package = FindConversion(cost);
    if (package && HasNeighbour<IStore>()) {
        const Completion confirmed([package](Outcome outcome) {
            if (outcome == Outcome::Done) CurrencyManager::ConvertCurrency(package->ID);
        });
        return Neighbour<IStore>().ShowConversionItemConfirmModal(*package, confirmed);
    }
    ItemFinder::OpenFindPopup(cost.GetItemID());
}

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
    for (const ItemDataStrings& price : IsPromotion() ? form->PromoteCurrency : form->UnlockCurrency) {
        const CurrencyData* currency = price.GetCurrencyData();
        if (currency && price.CurrencyAmount > 0) fees.emplace_back(InventoryItem(currency), price.CurrencyAmount);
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

bool RosterOrder::OfferWhatIsLacking(const RewardEntry& cost) const {
    const Ref<SimplePopupController> popups = SimplePopupController::Instance();
    if (cost.GetItemID() == CurrencyIds::SoftCurrency) {
        popups->ShowNotEnoughSoftCurrency("!!NEED_MONEY_DESCRIPTION", cost.Amount, true, "!!NEED_MONEY_TITLE");
    } else if (cost.GetItemID() == CurrencyIds::HardCurrency) {
        popups->ShowNotEnoughHardCurrency("!!NEED_MONEY_DESCRIPTION", cost.Amount, true, "!!NEED_MONEY_TITLE");
    } else {
        OfferOtherCurrency(cost);
        return false;
    }
    popups->StartStorePurchaseObserverForCharacterActivate(static_cast<int>(mode), form->ID);
    return true;
}

void RosterOrder::Place(Completion placed) const {
    if (!IsPromotion() && !Neighbour<ITutorial>().IsFTUEComplete()) {
        ActivateLocally(*this);
        return placed.Done();
    }

    GRResourceData& inventory = GRResourceData::Current();
    const std::vector<RewardEntry> fees = GetFees();
    const int cost = fees.empty() ? 0 : fees[0].Amount;
    const MessageCallback answered = [placed](bool success, const JsonObject&) {
        placed.Finish(success ? Outcome::Done : Outcome::Failed);
    };
    if (mode == ActivatePromoteMode::Activate) return inventory.UnlockWrestler(form->ID, cost, answered);
    if (mode == ActivatePromoteMode::PosterActivate)
        return GRResourceData::RecruitWrestler(GetToken().GetItemID(), cost, answered);

    if (const WrestlerPtr owned = inventory.GetWrestler(form->ID)) Analytics::TakeCharacterStatsSnapshot(*owned);
    Analytics::SetCharacterUpgradeCost(cost);
    MakeOp(EvoWrestlerRequest{form->ID}, answered)->ExecuteBlocking();
}
