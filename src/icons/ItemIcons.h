#pragma once

#include "engine/base/Callback.h"
#include "engine/base/Ref.h"
#include "engine/canvas/Sprite.h"

class CurrencyData;
class Image;
class InventoryItem;
class RewardEntry;

// Puts the pictures of items into images, on demand. A newer request for an image replaces an older one. `loaded`
// hears the picture, or none if the item has no picture; it hears nothing if the request is replaced or there is no
// image.
namespace ItemIcons {

void LoadItemTextureToImage(Ref<Image> image, const InventoryItem& item, Callback<SpritePtr> loaded = {});
/// The reward's icon override, if that names a picture, is shown at once in place of the item's.
void LoadItemTextureToImage(Ref<Image> image, const RewardEntry& reward, Callback<SpritePtr> loaded = {});
/// Like the above, but a poster shows its wrestler's portrait: the whole figure is too small to recognise on a tile.
void LoadTileIcon(Ref<Image> image, const RewardEntry& reward);
void LoadTextureToImage(Ref<Image> image, const CurrencyData& currency);

}  // namespace ItemIcons
