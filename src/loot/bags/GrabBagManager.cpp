#include "loot/bags/GrabBagManager.h"

#include "engine/scene/ComponentClass.h"
#include "inventory/chests/ChestManager.h"
#include "loot/tables/GrabBagData.h"
#include "net/api/YKMultiplayer.h"
#include "net/protocol/LootRecords.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"

COMPONENT(GrabBagManager);

void GrabBagManager::RequestPurchasableBags(RequestBagsFilter, Completion received, bool) {
    received.Done();
}

void GrabBagManager::RequestGrabBagBuyOpen(std::string, int, bool, Claimant, Completion answered) {
    answered.Fail();
}

void GrabBagManager::TryOpenChests(const std::vector<RewardEntry>&, Claimant, Completion opened) {
    opened.Done();
}

std::vector<const GrabBagData*> GrabBagManager::GetCurrentGrabBagsLocal() {
    std::vector<const GrabBagData*> bags;
    for (const GrabBagData* bag : GrabBagDataManager::Instance().GetDatabase()) {
        if (bag->ShowInStore && bag->IsInSaleWindow()) bags.push_back(bag);
    }
    return bags;
}

const GrabBagData* GrabBagManager::GetFirstGrabBagInfoByTokenID(std::string_view tokenId) {
    return GrabBagDataManager::Instance().Find([tokenId](const GrabBagData& bag) {
        return bag.IsInSaleWindow() && bag.Currency && bag.Currency->ID == tokenId;
    });
}
