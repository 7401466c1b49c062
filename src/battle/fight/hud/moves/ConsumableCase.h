#pragma once

#include "engine/canvas/Sprite.h"
#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"
#include "engine/templates/TemplateRef.h"

class FightDirector;
class Flight;
class Image;
class Label;
class PlayerState;
class UITweenController;

/// The gold middle of the strap. It is the case with the player's consumables, or the portrait of the opponent whose
/// moves the strap is showing.
class ConsumableCase : public Component {
public:
    /// There are none between two players, and none before the first-time flow is over.
    static bool AllowsConsumables(const FightDirector& fight);

    void Describe(Fields& f) override;

    void ShowCase(const FightDirector& fight);
    void ShowPortrait(const PlayerState& opponent);
    void PlayRefusal();
    /// The picture leaps out of the case, and bursts over the ring.
    Routine PlayUseConsumableAnimation(SpritePtr picture);

private:
    Ref<Image> icon, portrait;
    Ref<SceneObject> badge, flightLayer;
    Ref<Label> count;
    Ref<Transform> burstPoint;
    Ref<UITweenController> hopTween, refusalTween;
    SpritePtr caseIcon, plainIcon;
    TemplateRef<Flight> flightTemplate;
    AudioClip flightSound, DestroySound;
    /// In degrees and in seconds.
    float totalRotation = 360;
    float totalTime = 0.55f;
};
