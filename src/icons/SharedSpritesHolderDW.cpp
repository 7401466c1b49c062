#include "icons/SharedSpritesHolderDW.h"

#include "core/util/ElementAt.h"
#include "engine/templates/Fields.h"
#include "icons/SharedSpritesHolder.h"

COMPONENT(SharedSpritesHolderDW);

namespace {

constexpr int levelAnyColorIndex = 6;
constexpr int itemIndex = 17;
constexpr int chestIndex = 18;

}  // namespace

void SharedSpritesHolderDW::Describe(Fields& f) {
    Singleton::Describe(f);
    FIELDS(f, gemIcons, gemSpritesOutline, gemSpritesFill, gemColors, gemSpritesIcon, gemSpritesIconLineClear,
           gemSpritesIconAreaClear, gemSpritesIconColorClear, gemSpriteEmpty);
}

int SharedSpritesHolderDW::GetGemTypeIndex(GemType type) {
    if (IsColoredGem(type) || IsPowerGem(type)) return GetGemSlot(type);
    if (type == GemType::Item) return itemIndex;
    return type == GemType::Chest ? chestIndex : levelAnyColorIndex;
}

SpritePtr SharedSpritesHolderDW::GetGemSprite(GemType type) const {
    return ElementAt(gemIcons, SharedSpritesHolder::GetGemTypeIndex(type));
}

SpritePtr SharedSpritesHolderDW::GetGemOutlineIconSprite(GemType type) const {
    return ElementAt(gemSpritesOutline, SharedSpritesHolder::GetGemTypeIndex(type));
}

SpritePtr SharedSpritesHolderDW::GetGemFillIconSprite(GemType type) const {
    return ElementAt(gemSpritesFill, SharedSpritesHolder::GetGemTypeIndex(type));
}

SpritePtr SharedSpritesHolderDW::GetIconGemSprite(GemType type, IconGemSpriteType style) const {
    const int index = GetGemTypeIndex(type);
    SpritePtr styled;
    switch (style) {
    case IconGemSpriteType::None: styled = gemSpriteEmpty; break;
    case IconGemSpriteType::Normal: break;
    case IconGemSpriteType::LineClear: styled = ElementAt(gemSpritesIconLineClear, index); break;
    case IconGemSpriteType::AreaClear: styled = ElementAt(gemSpritesIconAreaClear, index); break;
    case IconGemSpriteType::ColorClear: styled = ElementAt(gemSpritesIconColorClear, index); break;
    }
    return styled ? styled : ElementAt(gemSpritesIcon, index);
}

Color SharedSpritesHolderDW::GetGemColor(GemType type) const {
    const bool hasColor =
        IsOneOf(type, GemType::Black, GemType::Purple) || type == GemType::Loot || type == GemType::Rainbow;
    return hasColor ? ElementAt(gemColors, GetGemTypeIndex(type)) : Color::White();
}
