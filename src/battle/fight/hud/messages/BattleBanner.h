#pragma once

#include <string_view>

#include "engine/canvas/Sprite.h"
#include "engine/scene/Component.h"

class CanvasGroup;
class Image;
class Label;

/// Words that slide in, stay for a while and fade: a headline, a move's card or a notice. It runs on game time and
/// locks no input.
class BattleBanner : public Component {
public:
    struct Content {
        std::string_view title;
        /// A banner without a place for these two leaves them out, and one with a place closes the gap.
        std::string_view detail = {};
        SpritePtr picture = {};
    };

    void Describe(Fields& f) override;
    void OnFrame() override;

    /// It comes from the left for the player's side, and wears that side's colour. Without `seconds` it stays until
    /// it is hidden.
    void Show(const Content& content, bool isForPlayer, float seconds = INFINITY);
    void Hide();
    /// This is false from the moment when it begins to fade.
    bool IsShown() const { return age < stay; }
    bool IsGone() const;

private:
    Ref<CanvasGroup> body;
    Ref<Image> ground;
    Ref<Label> title;
    Ref<Label> detail;
    Ref<Image> picture;
    SpritePtr playerGround, opponentGround;
    /// How far to the side it starts, in units.
    float slide = 0;

    float age = 0;
    float stay = 0;
    float direction = 1;
};
