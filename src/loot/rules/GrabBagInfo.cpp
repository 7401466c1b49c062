#include "loot/rules/GrabBagInfo.h"

#include "core/text/FillText.h"
#include "profile/tables/CurrencyData.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/WrestlerData.h"

namespace GrabBagInfo {
namespace {

PoolItemType GetPosterType(const PosterData& poster) {
    if (poster.WrestlerID.empty()) return PoolItemType::Invalid;
    switch (poster.AbilityColor) {
    case GemType::Blue: return PoolItemType::PosterWrestlerAcrobat;
    case GemType::Red: return PoolItemType::PosterWrestlerPowerhouse;
    case GemType::Yellow: return PoolItemType::PosterWrestlerShowboat;
    case GemType::Black: return PoolItemType::PosterWrestlerStriker;
    case GemType::Green: return PoolItemType::PosterWrestlerTechnician;
    case GemType::Purple: return PoolItemType::PosterWrestlerTrickster;
    default: return PoolItemType::PosterWrestler;
    }
}

PoolItemType GetCurrencyType(const CurrencyData& currency) {
    if (currency.ID == CurrencyIds::HardCurrency) return PoolItemType::CurrencyHard;
    return currency.ID == CurrencyIds::SoftCurrency ? PoolItemType::CurrencySoft : PoolItemType::Currency;
}

/// Whether an item of this kind shares its group only with copies of itself.
bool IsGroupedById(PoolItemType type) {
    return type == PoolItemType::Currency || type == PoolItemType::Skin;
}

bool BelongsTo(const PoolGroup& group, const PoolItemData& item) {
    return group.type == item.type &&
           (!IsGroupedById(item.type) || group.items[0].inventory.GetItemID() == item.inventory.GetItemID());
}

}  // namespace

PoolItemData::PoolItemData(const GrabBagPoolData& row) : inventory(row.GenerateInventoryItem()) {
    if (const PosterData* poster = inventory.Poster) {
        type = GetPosterType(*poster);
        val = poster->WrestlerToRecruit ? poster->WrestlerToRecruit->Rarity : 0;
    } else if (inventory.Currency) {
        type = GetCurrencyType(*inventory.Currency);
        val = row.GetAmount();
    } else if (inventory.Skin) {
        type = PoolItemType::Skin;
        val = 1;
    }
}

// An outfit is shown as itself, and so is a currency that has no mystery of its own.
const GrabBagMysteryData* PoolGroup::FindMystery() const {
    return IsGroupedById(type) ? nullptr : GrabBagMysteryDataManager::Instance().GetMysteryData(type);
}

std::string PoolGroup::GetTitle() const {
    const InventoryItem& first = items[0].inventory;
    const GrabBagMysteryData* mystery = FindMystery();
    return mystery && !first.Currency ? mystery->Title : first.GetItemName();
}

std::string PoolGroup::GetDescription() const {
    const GrabBagMysteryData* mystery = FindMystery();
    return mystery ? mystery->Description : items[0].inventory.GetItemDescription();
}

std::string PoolGroup::GetPicture() const {
    const GrabBagMysteryData* mystery = FindMystery();
    return mystery ? mystery->TextureName : items[0].inventory.GetIconPath();
}

std::string PoolGroup::GetRangeText() const {
    if (type == PoolItemType::Skin) return {};
    const int least = items.front().val;
    const int most = items.back().val;
    const std::string range =
        least == most ? FillText("{0}", {most}) : FillText("!!GRAB_BAG_POOL_ITEM_GENERIC", {least, most});
    return FillText(items[0].inventory.Poster ? "!!GRAB_BAG_POOL_POSTER" : "!!GRAB_BAG_POOL_AMOUNT",
                    {range, items[0].inventory.GetItemName(most)});
}

std::vector<PoolGroup> GeneratePool(const GrabBagData& bag, int limitedPools) {
    std::vector<PoolGroup> groups;
    const std::span<const std::string> pools = bag.BagPoolIDs;
    const size_t count = limitedPools < 0 ? pools.size() : std::min<size_t>(limitedPools, pools.size());
    for (const std::string& poolId : pools.first(count)) {
        for (const auto& [row, weight] : GrabBagPoolDataManager::Instance().GetPoolDataListByWeightID(poolId)) {
            const PoolItemData item(*row);
            if (item.type == PoolItemType::Invalid) continue;
            const auto group =
                std::ranges::find_if(groups, [&](const PoolGroup& known) { return BelongsTo(known, item); });
            (group == groups.end() ? groups.emplace_back(PoolGroup{item.type}) : *group).items.push_back(item);
        }
    }
    for (PoolGroup& group : groups) {
        std::ranges::sort(group.items, {},
                          [](const PoolItemData& item) { return std::pair(item.val, item.inventory.GetItemID()); });
    }
    return groups;
}

}  // namespace GrabBagInfo
