#pragma once

#include "engine/canvas/Sprite.h"
#include "engine/scene/Component.h"
#include "loot/rules/RewardEntry.h"

class Image;
class Label;
class UITweenController;

/// A prize with its amount, 108 x 120, that pops up whenever it is filled. It can lie on a slot and have rays behind
/// it, and it takes no taps.
class ItemTileSimple : public Component {
public:
    /// It has no item after a fill with a picture.
    RewardEntry entry;

    static Ref<ItemTileSimple> CreateItemTileSimple(Ref<SceneObject> parent);

    void Describe(Fields& f) override;

    void Populate(const RewardEntry& reward, bool showBacking = true, bool showGlow = false);
    /// A count below 1 is not shown.
    void Populate(std::string imagePath, int count, bool showBacking, bool showGlow);
    void Populate(SpritePtr sprite, int count);

private:
    void Show(std::string amount, bool showBacking, bool showGlow);

    Ref<SceneObject> backing;
    Ref<SceneObject> glow;
    Ref<Image> itemImage;
    Ref<Label> itemAmountText;
    Ref<UITweenController> showTween;
};
