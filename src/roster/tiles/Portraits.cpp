#include "roster/tiles/Portraits.h"

#include "engine/canvas/Image.h"
#include "resources/loading/QelResourceManager.h"
#include "superstars/rules/WrestlerItem.h"

void ShowPortrait(Ref<Image> image, const std::string& path) {
    const SpritePtr atHand = Sprite::Find(path);
    if (!atHand) return ShowPicture(path, image);
    QelResourceManager::Instance()->RemoveOdlLoadingIcon(image);
    image->SetSprite(atHand);
    image->SetEnabled(true);
    image->SetAlpha(1);
}

void ShowPortrait(Ref<Image> image, const WrestlerItem& wrestler) {
    ShowPortrait(image, wrestler.PortraitTextureODL());
}
