#pragma once

#include <functional>

#include "engine/canvas/Sprite.h"
#include "engine/scene/Component.h"

class Image;
class Label;
class UITweenController;

/// One line of the details tab: an icon, a title, a value and what the chosen level-up would add to it.
class RosterSuperstarDetailStatTileController : public Component {
public:
    struct Stat {
        SpritePtr icon;
        /// This is a text key.
        std::string title;
        int value = 0;
        int gain = 0;
        bool isPercentage = false;
        /// With this, the tile has an info button.
        std::function<void(SceneObject& button)> onInfoClick = {};
    };

    void Describe(Fields& f) override;

    void Populate(Stat newStat);
    /// After the delay, counts from `from` up to the stat's value, and then shows its gain. A hidden tile does not.
    void AnimateFrom(int from, float delay, float seconds);
    void OnDisable() override;

private:
    Routine AnimateValue(int from, float delay, float seconds);
    void SetValue(int shownValue, int shownGain);
    void OnClickInfo() { stat.onInfoClick(*infoButton); }

    Ref<Image> icon;
    Ref<Label> title;
    Ref<Label> value;
    Ref<Label> updateValue;
    Ref<SceneObject> infoButton;
    Ref<UITweenController> pulseTween;
    Ref<UITweenController> gainTween;

    Stat stat;
    RoutineHandle counting;
};
