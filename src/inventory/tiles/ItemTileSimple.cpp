#include "inventory/tiles/ItemTileSimple.h"

#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/ItemIcons.h"
#include "inventory/tiles/ItemInfo.h"
#include "resources/loading/QelResourceManager.h"
#include "resources/loading/ShowPicture.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

void FillSample(ItemTileSimple& tile) {
    tile.Populate(RewardEntry("SoftCurrency", 12000), true, true);
}

}  // namespace

SCREEN("frontend_itemtile_simple", ItemTileSimple, FillSample);

Ref<ItemTileSimple> ItemTileSimple::CreateItemTileSimple(Ref<SceneObject> parent) {
    return Instantiate(UITemplates::RequireTemplateComponent<ItemTileSimple>("frontend_itemtile_simple"), parent);
}

void ItemTileSimple::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, backing, glow, itemImage, itemAmountText, showTween);
}

void ItemTileSimple::Populate(const RewardEntry& reward, bool showBacking, bool showGlow) {
    entry = reward;
    itemImage->SetOverrideSprite(nullptr);
    ItemIcons::LoadTileIcon(itemImage, reward);
    Show(ItemInfo::FormatCount(reward), showBacking, showGlow);
}

void ItemTileSimple::Populate(std::string imagePath, int count, bool showBacking, bool showGlow) {
    entry = {};
    itemImage->SetOverrideSprite(nullptr);
    ShowPicture(std::move(imagePath), itemImage);
    Show(count < 1 ? "" : "x" + ItemInfo::FormatAmount(count), showBacking, showGlow);
}

void ItemTileSimple::Populate(SpritePtr sprite, int count) {
    entry = {};
    QelResourceManager::Instance()->RemoveOdlLoadingIcon(itemImage);
    itemImage->SetOverrideSprite(std::move(sprite));
    itemImage->SetEnabled(true);
    Show("x" + ItemInfo::FormatAmount(count), true, false);
}

void ItemTileSimple::Show(std::string amount, bool showBacking, bool showGlow) {
    itemAmountText->GetObject().SetActive(!amount.empty());
    itemAmountText->SetText(std::move(amount));
    backing->SetActive(showBacking);
    glow->SetActive(showGlow);
    showTween->Play();
}
