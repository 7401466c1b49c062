#pragma once

#include "engine/canvas/Sprite.h"
#include "engine/scene/Component.h"

class Image;
class Label;
struct BoardLook;

/// The sign of a modifier on its gem, with its strength beside it when that is above 1. The modifier's row names the
/// picture.
class PZGameGemModifierIcon : public Component {
public:
    /// False for a gem without a modifier, and for a trap that the opponent has hidden.
    static bool IsShownOn(const BoardLook& look);

    void Describe(Fields& f) override;

    void Show(const BoardLook& look);
    /// Empty for none.
    void SetSprite(SpritePtr sprite);
    void SetAlpha(float alpha);

private:
    Ref<Image> modifierIcon;
    Ref<Label> counterLabel;
};
