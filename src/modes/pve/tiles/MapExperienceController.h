#pragma once

#include "engine/base/Color.h"
#include "engine/canvas/Sprite.h"
#include "engine/scene/Component.h"

class Image;
class Label;
class UITweenController;

/// A reward that pops up over the map, flies to where it is counted, and then destroys itself.
class MapExperienceController : public Component {
public:
    enum class RewardType { FactionXP, HardCurrency };

    /// It lies above the shared bars, and pops up after `wait` seconds.
    static void CreateMapExpPresentation(float wait, int amount, RewardType type);

    void Describe(Fields& f) override;

private:
    Routine Fly(float wait, RewardType type);

    Ref<SceneObject> reward;
    Ref<Label> textAmount;
    Ref<Image> imageItem;
    SpritePtr FactionXPSprite;
    SpritePtr HardCurrencySprite;
    Color FactionXPTextColor;
    Color HardCurrencyTextColor;
    Ref<UITweenController> showTween;
    Ref<UITweenController> hideTween;
    float transitionWaitTime = 0;
};
