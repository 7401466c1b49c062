#include "roster/tiles/NeededItemTile.h"

#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "inventory/tiles/ItemTileScript.h"
#include "profile/SamplePlayer.h"
#include "profile/inventory/GRResourceData.h"
#include "roster/UpgradePrompts.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

void FillSample(NeededItemTile& tile) {
    MakeSamplePlayer();
    tile.Show("Gear_Boots_1", 12);
}

}  // namespace

SCREEN("frontEnd_needed_item_tile", NeededItemTile, FillSample);

void NeededItemTile::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, item, amounts, spendTween);
}

void NeededItemTile::Show(const std::string& currencyId, int needed, Callback<> onClick) {
    Callback<Ref<SceneObject>> onTap;
    if (onClick) onTap = {this, [onClick](Ref<SceneObject>) { onClick(); }};
    item->Populate(InventoryItem(currencyId), ItemNumberOrientation::None, 0, onTap);
    amounts->SetText(UpgradePrompts::FormatHeld(GRResourceData::Current().GetCurrencyAmount(currencyId), needed));
}

void NeededItemTile::PlaySpend() {
    spendTween->Play();
}
