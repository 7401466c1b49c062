#pragma once

#include "engine/scene/Component.h"

class Label;
class UITweenController;

/// What a fight has earned for the player's faction: it pops up over the map, flies to the faction's tab, and then
/// destroys itself.
class MapExperienceController : public Component {
public:
    /// It lies above the shared bars, and pops up after `wait` seconds.
    static void CreateMapExpPresentation(float wait, int amount);

    void Describe(Fields& f) override;

private:
    Routine Fly(float wait);

    Ref<SceneObject> reward;
    Ref<Label> textAmount;
    Ref<UITweenController> showTween;
    Ref<UITweenController> hideTween;
    float transitionWaitTime = 0;
};
