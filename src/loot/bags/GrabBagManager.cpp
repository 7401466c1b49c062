#include "loot/bags/GrabBagManager.h"

#include "engine/base/Tolerating.h"
#include "engine/routines/Waits.h"
#include "engine/scene/ComponentClass.h"
#include "frontend/carousel/EventCarousel.h"
#include "inventory/chests/ChestManager.h"
#include "loot/tables/GrabBagData.h"
#include "net/api/YKMultiplayer.h"
#include "net/protocol/LootRecords.h"
#include "profile/StackCountManager.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"

COMPONENT(GrabBagManager);

namespace {

/// Reads records that travel as JSON texts. What cannot be read adds nothing.
template <class Record>
std::vector<Record> ReadRecords(const std::vector<std::string>& texts) {
    std::vector<Record> records;
    for (const std::string& text : texts) {
        const std::optional<JsonValue> json = ParseJson(text);
        Tolerating("One of the server's bags", [&] {
            if (json && json->is_object()) records.push_back(Record::FromJson(json->get_object()));
        });
    }
    return records;
}

int CountTokensOf(const std::vector<const GrabBagData*>& bags) {
    std::set<const CurrencyData*> tokens;
    for (const GrabBagData* bag : bags) {
        if (bag->Currency && bag->Currency->CurrencyCategory == CurrencyCategoryEnum::BagToken)
            tokens.insert(bag->Currency);
    }
    int count = 0;
    for (const CurrencyData* token : tokens) count += GRResourceData::Current().GetCurrencyAmount(token->ID);
    return count;
}

int CountBagTokens() {
    return CountTokensOf(GrabBagDataManager::Instance().GetDatabase());
}
BADGE(Stack_Inventory, CountBagTokens);

}  // namespace

const GrabBag* GrabBagManager::FindOffer(std::string_view bagId) const {
    const auto found = purchaseableGrabBags.find(bagId);
    const bool isOffered = found != purchaseableGrabBags.end() && found->second.Sale.IsOpen();
    return isOffered ? &found->second : nullptr;
}

void GrabBagManager::RequestPurchasableBags(RequestBagsFilter filter, Completion received, bool isStore) {
    StartRoutine(RefreshOffers(filter, std::move(received), isStore));
}

Routine GrabBagManager::RefreshOffers(RequestBagsFilter filter, Completion received, bool isStore) {
    const auto op = MakeOp(GetPurchasableBagsRequest{filter == RequestBagsFilter::Token, isStore});
    op->tellsRefusal = false;
    co_await op->SendAndBlock();
    if (!op->succeeded) co_return received.Fail();
    ReplaceOffers(filter, op->reply.bags);
    received.Done();
}

ServerOp GrabBagManager::GetBagsOnSale() {
    const auto op = MakeOp(GetPurchasableBagsRequest{});
    op->callback = Callback<bool, const JsonObject&>(this, [this, &reply = op->reply](bool success, const JsonObject&) {
        if (success) ReplaceOffers(RequestBagsFilter::Currency, reply.bags);
    });
    return op;
}

void GrabBagManager::ReplaceOffers(RequestBagsFilter filter, const std::vector<std::string>& records) {
    const bool isToken = filter == RequestBagsFilter::Token;
    std::erase_if(purchaseableGrabBags, [=](const auto& offer) { return offer.second.useToken == isToken; });
    if (isToken) tokenGrabBags.clear();

    for (const auto& record : ReadRecords<GrabBagPurchasableData>(records)) {
        // The stock of a token bag is what the player holds.
        const GrabBag bag(record);
        if (!bag.Data || bag.useToken != isToken) continue;
        const bool hasKnownPrice = bag.Data->Currency || (!isToken && bag.Data->Cost == 0);
        if (!hasKnownPrice || (!isToken && bag.Stock < 1)) continue;
        purchaseableGrabBags.insert_or_assign(bag.ID, bag);
        if (isToken) tokenGrabBags[bag.Data->Currency->ID].push_back(bag);
    }
    offersChanged.Raise();
    EventCarousel::RefreshEventCarousel();
}

void GrabBagManager::RequestGrabBagBuyOpen(std::string bagId, int count, bool isBuy, Claimant claimant,
                                           Completion answered) {
    const bool isKnown =
        isBuy ? FindOffer(bagId) != nullptr : GrabBagDataManager::Instance().GetData(bagId, AllowNull) != nullptr;
    if (!isKnown || opening.IsActive()) return answered.Fail();
    opening = StartRoutine(Open({bagId, !isBuy, count, isBuy}, std::move(claimant), std::move(answered)));
}

Routine GrabBagManager::Open(OpenBagRequest request, Claimant claimant, Completion answered) {
    GRResourceData::Current().OnGoingTransactionSubType = request.bagId;
    // The bars of shards start here, also those of the bags that are still to be shown.
    if (ChestManager::Instance()->Chests.empty()) GRResourceData::Current().TrackCurrentShardAmounts();
    const auto op = MakeOp(request);
    co_await op->SendAndBlock();
    if (!op->succeeded) co_return answered.Fail();

    const auto items = ReadRecords<GrabBagOpenData>(op->reply.items);
    if (!items.empty()) UpdateGrabBag(items[0].bagID, items[0].remainingStock);
    if (claimant) {
        std::optional<GRAnalyticsTransaction> transaction;
        if (op->reply.transaction) transaction = GRAnalyticsTransaction::FromServer(*op->reply.transaction);
        claimant(items, transaction);
    } else {
        ChestManager::Instance()->PushBags(items);
        ChestManager::Instance()->OpenChestUi();
    }
    answered.Done();
}

void GrabBagManager::UpdateGrabBag(std::string_view bagId, int stockRemaining) {
    const auto offer = purchaseableGrabBags.find(bagId);
    if (offer == purchaseableGrabBags.end()) return;
    offer->second.SetStock(stockRemaining);
    if (offer->second.Stock < 1) purchaseableGrabBags.erase(offer);
    offersChanged.Raise();
    EventCarousel::RefreshEventCarousel();
}

void GrabBagManager::TryOpenChests(const std::vector<RewardEntry>& rewards, Claimant claimant, Completion opened) {
    std::vector<const GrabBagData*> bags;
    for (const RewardEntry& reward : rewards) {
        // Coins and diamonds pay for bags too, but are no tokens.
        if (!reward.IsCurrencyType(CurrencyCategoryEnum::BagToken)) continue;
        const GrabBagData* bag = GrabBagDataManager::Instance().GetGrabBagDataByCurrency(reward.GetItemID());
        if (bag && !std::ranges::count(bags, bag)) bags.push_back(bag);
    }
    StartRoutine(OpenAll(std::move(bags), std::move(claimant), std::move(opened)));
}

Routine GrabBagManager::OpenAll(std::vector<const GrabBagData*> bags, Claimant claimant, Completion opened) {
    for (const GrabBagData* bag : bags) co_await OpenAllOf(bag, claimant);
    opened.Done();
}

Routine GrabBagManager::OpenAllOf(const GrabBagData* bag, Claimant claimant) {
    for (int before = std::numeric_limits<int>::max();;) {
        co_await Until([this] { return !opening.IsActive(); });
        const int held = GRResourceData::Current().GetCurrencyAmount(bag->Currency->ID);
        // A refused request leaves the tokens where they are.
        if (held < 1 || held >= before) co_return;
        before = held;
        opening = StartRoutine(Open({bag->ID, true, std::min(held, OpenBagRequest::mostBags), false}, claimant, {}));
        co_await EndOf(opening);
    }
}

std::vector<const GrabBagData*> GrabBagManager::GetCurrentGrabBagsLocal() {
    std::vector<const GrabBagData*> bags;
    for (const GrabBagData* bag : GrabBagDataManager::Instance().GetDatabase()) {
        if (bag->ShowInStore && bag->Sale.IsOpen()) bags.push_back(bag);
    }
    return bags;
}

int GrabBagManager::GetTotalInventoryStackCount() {
    return CountTokensOf(GetCurrentGrabBagsLocal());
}

const GrabBagData* GrabBagManager::GetFirstGrabBagInfoByTokenID(std::string_view tokenId) {
    return GrabBagDataManager::Instance().Find(
        [tokenId](const GrabBagData& bag) { return bag.Sale.IsOpen() && bag.Currency && bag.Currency->ID == tokenId; });
}
