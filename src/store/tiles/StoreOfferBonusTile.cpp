#include "store/tiles/StoreOfferBonusTile.h"

#include "engine/templates/Fields.h"
#include "engine/templates/Templates.h"
#include "engine/text/Label.h"
#include "inventory/tiles/ItemInfo.h"
#include "inventory/tiles/ItemTileScript.h"
#include "loot/bags/GrabBagPopup.h"

COMPONENT(StoreOfferBonusTile);

void StoreOfferBonusTile::Add(Ref<SceneObject> list, const RewardEntry& item, bool isGift) {
    const Ref<StoreOfferBonusTile> line = Instantiate<StoreOfferBonusTile>("store/bonus-line", list);
    line->itemTile->noRedirect = true;
    line->itemTile->Populate(item, ItemNumberOrientation::None,
                             {.onClick = GrabBagPopup::MakeInfoClick(*line, item, isGift ? "!!STORE_EXTRA_GIFT" : "")});
    line->ItemDescription->SetText(item.GetItemName());
    line->ItemCount->SetText(ItemInfo::FormatCount(item));
    line->giftMark->SetActive(isGift);
}

void StoreOfferBonusTile::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, itemTile, ItemDescription, ItemCount, giftMark);
}
