#pragma once

#include "battle/board/rules/core/GemType.h"
#include "core/Singleton.h"
#include "engine/base/Color.h"
#include "engine/canvas/Sprite.h"

enum class IconGemSpriteType { None = -1, Normal, LineClear, AreaClear, ColorClear };

/// The gems' pictures and colours for whatever shows a gem away from the board: the HUD, goals, move lists. The pieces
/// on the board, with their effects, come from the board's own templates.
class SharedSpritesHolderDW : public Singleton<SharedSpritesHolderDW> {
public:
    void Describe(Fields& f) override;

    /// Colours 0 to 6, power gems 7 to 16, Item 17, Chest 18; anything else, Rainbow too, is 6.
    static int GetGemTypeIndex(GemType type);

    /// By the index of `SharedSpritesHolder`, so Loot and Rainbow get the gem of any colour.
    SpritePtr GetGemSprite(GemType type) const;
    /// A colour's shape alone, empty and full, for the gauge of a move.
    SpritePtr GetGemOutlineIconSprite(GemType type) const;
    SpritePtr GetGemFillIconSprite(GemType type) const;
    /// A gem as the power that it is about to become; the plain one where that style has no picture.
    SpritePtr GetIconGemSprite(GemType type, IconGemSpriteType style = IconGemSpriteType::Normal) const;
    SpritePtr GetObjectiveSprite(GemType type) const { return GetIconGemSprite(type); }
    /// White for what is neither a class colour, Loot nor Rainbow.
    Color GetGemColor(GemType type) const;

private:
    std::vector<SpritePtr> gemIcons;
    std::vector<SpritePtr> gemSpritesOutline;
    std::vector<SpritePtr> gemSpritesFill;
    std::vector<Color> gemColors;
    std::vector<SpritePtr> gemSpritesIcon;
    std::vector<SpritePtr> gemSpritesIconLineClear;
    std::vector<SpritePtr> gemSpritesIconAreaClear;
    std::vector<SpritePtr> gemSpritesIconColorClear;
    SpritePtr gemSpriteEmpty;
};
