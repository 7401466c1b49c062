/*
 * Finds the picture for an item, a reward or a currency and puts it into an image. Special
 * pictures are tried first, and whatever has none ends at the overload for inventory items.
 */
#include "icons/ItemIcons.h"

#include "engine/canvas/Image.h"
#include "loot/rules/RewardEntry.h"
#include "resources/loading/QelResourceManager.h"
#include "resources/loading/ShowPicture.h"
#include "superstars/tables/PosterData.h"

void ItemIcons::LoadItemTextureToImage(Ref<Image> image, const InventoryItem& item, Callback<SpritePtr> loaded) {
    if (!image) return;
    const Ref<QelResourceManager> resources = QelResourceManager::Instance();
    const std::string path = item.GetIconPath();
    if (path.empty()) return ShowPicture(path, image, {.loaded = std::move(loaded)});
    // The callback is copied, not moved, because it may be needed below: 0 means that no load was
    // started, so nobody else would report the picture.
    const bool isShownAlready = resources->LoadOnDemandLooseTextureToImage(path, image, {.loaded = loaded}) == 0;
    if (isShownAlready) loaded(image->GetSprite());
}

void ItemIcons::LoadItemTextureToImage(Ref<Image> image, const RewardEntry& reward, Callback<SpritePtr> loaded) {
    if (!image) return;
    const SpritePtr icon =
        reward.iconOverride.empty() ? nullptr : QelResourceManager::LoadResource<SpritePtr>(reward.iconOverride);
    if (!icon) return LoadItemTextureToImage(image, reward.ItemRewarded, std::move(loaded));

    // This picture is set without a request, so a loading icon left by an earlier one has to be
    // removed by hand.
    QelResourceManager::Instance()->RemoveOdlLoadingIcon(image);
    image->SetSprite(icon);
    image->SetEnabled(true);
    image->GetObject().SetActive(true);
    loaded(icon);
}

void ItemIcons::LoadTileIcon(Ref<Image> image, const RewardEntry& reward) {
    const PosterData* poster = reward.ItemRewarded.Poster;
    // An icon override goes before the portrait.
    if (!poster || poster->PortraitTexture.empty() || !reward.iconOverride.empty())
        return LoadItemTextureToImage(image, reward);
    ShowPicture(poster->PortraitTexture, image);
}

void ItemIcons::LoadTextureToImage(Ref<Image> image, const CurrencyData& currency) {
    LoadItemTextureToImage(image, InventoryItem(&currency));
}
