#pragma once

#include "engine/canvas/Sprite.h"
#include "engine/scene/Component.h"

class Image;
class Label;
struct BoardLook;

/// The sign of a modifier on its gem, with its strength when that is above 1, and a frame that tells whose it is. The
/// modifier's row names the sign's picture. An obstacle has only the number, while it has more hits left than its
/// drawing shows.
class PZGameGemModifierIcon : public Component {
public:
    /// False for a piece that has nothing to tell, and for a trap that the opponent has hidden.
    static bool IsShownOn(const BoardLook& look);

    void Describe(Fields& f) override;

    void Show(const BoardLook& look);
    /// Empty for none.
    void SetSprite(SpritePtr sprite);
    void SetAlpha(float alpha);

private:
    Ref<Image> frame;
    Ref<Image> modifierIcon;
    Ref<Image> counterPill;
    Ref<Label> counterLabel;
    /// Its layers are named `own`, `rival`, and after the modifiers that dress the whole gem.
    std::string frameDrawing;
};
