#pragma once

#include <vector>

#include "battle/fight/rules/abilities/MoveShows.h"
#include "engine/base/Completion.h"
#include "engine/canvas/Sprite.h"
#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"
#include "engine/templates/TemplateRef.h"

class Flight;
class Image;
class Label;

/// Shows what a move is about to act on: its sign swells over the board, and copies of it fly off and are stamped on
/// each cell, plate or meter. It stands beside the `BattleHudVFXController`. The sequence runs by the clock, so it
/// ends whatever becomes of a stamp.
class BattleHudAbilityEffectsController : public Component {
public:
    /// The HUD names these two places. A stamp without a place is left out.
    Ref<Transform> pinMeterHandle;
    Ref<Transform> pinCount;
    bool DisableStampEffect = false;

    void Describe(Fields& f) override;

    /// The stamps go with the answer. A sequence that is still running is ended first.
    void ShowStamps(const MoveStamps& stamps, Completion done);
    /// Ends the sequence, and answers.
    void Skip();

private:
    std::vector<Vec2> FindTargets(const MoveStamps& stamps) const;
    Routine StampEffectSequenceCo(SpritePtr sign, std::vector<Vec2> targets);
    void LaunchStamp(const SpritePtr& sign, Vec2 target, float delay);

    Ref<SceneObject> stampLayer, startEffect;
    Ref<Image> GemIcon;
    Ref<Label> amountText;
    TemplateRef<Flight> StampEffectFlyTemplate;
    TemplateRef<> StampEffectStampTemplate;
    SpritePtr plainSign;
    AudioClip BurstSound, stampSound;
    // These are in seconds. Many stamps follow each other faster, so that all have left after `longestVolley`.
    float startSeconds = 0.45f;
    float MinimumFlyTime = 0.2f;
    float FlyInterval = 0.12f;
    float longestVolley = 0.6f;
    float DestroyDelayAfterStamp = 0.35f;
    float TargetScale = 0.67f;

    RoutineHandle sequence;
    Completion pendingDone;
};
