/*
 * Turns a reward entry into something visible: a tile made from one of three templates, or a
 * sprite put into an image that the caller already has. Currency icons are looked up by id in the
 * currency table, which may lack the id.
 */
#include "profile/ItemManager.h"

#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "icons/SharedSpritesHolder.h"
#include "profile/tables/CurrencyData.h"

COMPONENT(ItemManager);

void ItemManager::Describe(Fields& f) {
    Singleton::Describe(f);
    FIELDS(f, posterTile, currencyTile, skinTile);
}

Ref<RewardTile> ItemManager::PopulateItemPanel(Ref<SceneObject> parent, const RewardEntry& reward,
                                               const RewardTileOptions& options) const {
    const InventoryItem& item = reward.ItemRewarded;
    if (!item.Poster && !item.Currency && !item.Skin) return nullptr;
    // A poster wins over a skin and a skin over a currency, so an item that carries several still
    // gets one tile. The check above leaves only a currency for the last choice.
    const Ref<RewardTile> tile = (item.Poster ? posterTile : item.Skin ? skinTile : currencyTile).Instantiate(parent);
    tile->Populate(reward, options);
    return tile;
}

int ItemManager::LoadItemSpriteToImage(Ref<Image> image, const RewardEntry& reward) {
    SharedSpritesHolder::LoadMapRewardSpriteToImage(image, reward);
    if (image && reward.ItemRewarded.Currency) image->GetObject().SetActive(true);
    return reward.Amount;
}

std::string ItemManager::GetIconTexture(std::string_view currencyId) const {
    const CurrencyData* currency = CurrencyDataManager::Instance().GetData(currencyId, AllowNull);
    return currency ? currency->IconTexture : "";
}
