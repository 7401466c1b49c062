#pragma once

#include "engine/scene/Component.h"

class Animator;
class Effect;
class SetView;
class UITweenController;

/// A trunk of prizes as a clay figure in a rectangle of a screen: `{"use": "loot/box", "model": "gold"}`. The templates
/// in Props/GachaBox/ are the kinds of trunk that events and chests name.
class GachaBoxScript : public Component {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;

    /// One of the cast of art/loot/boxes-3d.json.
    void SetModel(std::string name);

    /// It drops onto the stage.
    Routine Show();
    /// It rattles, and bursts open. This ends as the lid flies up, when the light and the first prize should come.
    Routine Open();
    /// It stands open at once, for whoever skips.
    void SetOpen();
    /// Throws out a prize, with a new burst of light.
    void PopItem();
    /// Its light goes out, because nothing is left in it.
    void Finish();

    /// Starts the light anew, or switches it off. The glints around a closed trunk then live out their time.
    void BoxOpenVFX_Switch(bool isOn);

    /// The middle of its opening, from which prizes rise.
    SceneObject& GetMouth() const { return *mouth; }

private:
    Animator& GetAnimator() const;

    std::string model;
    Ref<SetView> view;
    Ref<SceneObject> mouth;
    Ref<Effect> idleEffect;
    Ref<SceneObject> light;
    Ref<UITweenController> dropTween;
    Ref<UITweenController> strainTween;
    Ref<UITweenController> lightTween;
};
