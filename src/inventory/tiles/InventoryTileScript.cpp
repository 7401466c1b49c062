/*
 * Fills one tile of the inventory with an item's picture, name, amount and countdown. Populate
 * keeps a copy of the entry, which GetEntry hands out afterwards.
 */
#include "inventory/tiles/InventoryTileScript.h"

#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/ItemIcons.h"
#include "inventory/tiles/ItemInfo.h"
#include "inventory/tiles/RegrowthCountdown.h"
#include "profile/SamplePlayer.h"
#include "profile/tables/CurrencyData.h"
#include "ui/framework/menus/StackBubble.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

void FillSample(InventoryTileScript& tile) {
    MakeSamplePlayer();
    tile.Populate({CurrencyDataManager::Instance().GetData(CurrencyIds::HealthPack), 4});
}

}  // namespace

SCREEN("frontEnd_inventory_tile", InventoryTileScript, FillSample);

void InventoryTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, ItemImage, ItemName, ItemAmount, StackSpawner, timer);
}

void InventoryTileScript::Populate(const InventoryEntry& newEntry) {
    entry = newEntry;
    // The entry must carry a currency, as it is read here without a test.
    const CurrencyData& currency = *entry.currency;
    GetObject().SetName(currency.ID);
    ItemIcons::LoadTextureToImage(ItemImage, currency);
    ItemImage->SetEffect(entry.amount > 0 ? PictureEffect::None : PictureEffect::Grey);
    ItemName->SetText(currency.CurrencyName(entry.amount));
    // The number appears in one place. With an amount of 4, a bag's token gets an empty label and
    // a badge count of 4, and another item gets the label and a badge count of 0.
    ItemAmount->SetText(entry.bag ? "" : ItemInfo::FormatAmount(entry.amount));
    StackSpawner->SetCount(entry.bag ? entry.amount : 0, true);
    timer->Show(&currency);
}
