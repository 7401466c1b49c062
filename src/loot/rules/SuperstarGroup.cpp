/*
 * Reads the group from the poster's superstar, or else from the shard currency.
 */
#include "loot/rules/SuperstarGroup.h"

#include "profile/rules/InventoryItem.h"
#include "profile/tables/CurrencyData.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/WrestlerData.h"

std::string_view GetSuperstarGroup(const InventoryItem& item) {
    // A poster without a superstar falls through to the currency check.
    if (item.Poster && item.Poster->WrestlerToRecruit) return item.Poster->WrestlerToRecruit->SSGroupID;
    if (item.IsCurrencyCategory(CurrencyCategoryEnum::CharacterShard)) return item.Currency->CharacterShardGroupId;
    return {};
}
