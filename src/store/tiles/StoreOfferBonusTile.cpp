#include "store/tiles/StoreOfferBonusTile.h"

#include "engine/templates/Fields.h"
#include "engine/templates/Templates.h"
#include "engine/text/Label.h"
#include "inventory/tiles/ItemInfo.h"
#include "inventory/tiles/ItemTileScript.h"
#include "loot/bags/GrabBagPopup.h"

COMPONENT(StoreOfferBonusTile);

Ref<StoreOfferBonusTile> StoreOfferBonusTile::Add(Ref<SceneObject> list, const RewardEntry& item) {
    const Ref<StoreOfferBonusTile> line = Instantiate<StoreOfferBonusTile>("store/bonus-line", list);
    line->itemTile->noRedirect = true;
    line->itemTile->Populate(item, ItemNumberOrientation::None, {.onClick = GrabBagPopup::MakeInfoClick(*line, item)});
    line->ItemDescription->SetText(item.GetItemName());
    line->ItemCount->SetText(ItemInfo::FormatCount(item));
    return line;
}

void StoreOfferBonusTile::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, itemTile, ItemDescription, ItemCount, giftMark);
}

void StoreOfferBonusTile::MarkAsGift() {
    giftMark->SetActive(true);
}
