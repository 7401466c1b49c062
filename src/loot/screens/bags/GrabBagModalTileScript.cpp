/*
 * Shows one group of a bag's possible contents as a picture with a range, and keeps the group from
 * Populate so that a tap can open its details.
 */
#include "loot/screens/bags/GrabBagModalTileScript.h"

#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "inventory/InventoryModals.h"
#include "resources/loading/ShowPicture.h"

COMPONENT(GrabBagModalTileScript);

void GrabBagModalTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, ItemImage, DescriptionText);
    ACTIONS(f, OnClickTile);
}

void GrabBagModalTileScript::Populate(GrabBagInfo::PoolGroup shownGroup) {
    group = std::move(shownGroup);
    ShowPicture(group->GetPicture(), ItemImage, {.fadeInTime = 0});
    DescriptionText->SetText(group->GetRangeText());
}

void GrabBagModalTileScript::OnClickTile() {
    const InventoryItem& first = group->items[0].inventory;
    // The first item speaks for the whole group: if it is a currency, its own loot window opens.
    // Other groups get a general window with their picture, title and description.
    if (first.Currency) return InventoryModals::ShowLoot(*first.Currency, 1);
    InventoryModals::ShowGeneric(group->GetPicture(), group->GetTitle(), group->GetDescription());
}
