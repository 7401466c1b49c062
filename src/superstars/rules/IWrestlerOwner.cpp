/*
 * Answers questions about a player through the virtual getters alone, so an implementation
 * supplies only its roster and amounts.
 */
#include "superstars/rules/IWrestlerOwner.h"

#include "superstars/rules/WrestlerItem.h"

WrestlerPtr IWrestlerOwner::FindWrestlerOfGroup(std::string_view groupID) const {
    for (const WrestlerPtr& wrestler : GetWrestlers()) {
        if (wrestler->Form->SSGroupID == groupID) return wrestler;
    }
    return nullptr;
}

bool IWrestlerOwner::CanPay(std::span<const ItemDataStrings> price) const {
    // Each entry is compared by itself, and an empty price counts as payable.
    return std::ranges::all_of(price, [this](const ItemDataStrings& item) {
        return GetCurrencyAmount(item.CurrencyID) >= item.CurrencyAmount;
    });
}

const IWrestlerOwner& IWrestlerOwner::Nobody() {
    // Built on the first call and shared by all callers.
    static const IWrestlerOwner nobody;
    return nobody;
}
