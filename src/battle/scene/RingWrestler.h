#pragma once

#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"

class Animator;
class Figure;
class RingCamera;

/// One wrestler in the `Ring`. His clips' events make his blows land on the opponent: burst, freeze and shake.
/// Alone in the ring, he hits the air.
class RingWrestler : public Component {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnFrame() override;
    void OnLateFrame() override;

    /// `move` is a trigger of animations/wrestler.json: "Punch", "Hook", "Kick", "Throw", "Victory", "Defeat",
    /// "Submit", "Stand" or "Guard".
    void Perform(std::string_view move);
    /// Whether a move is asked for or under way. One that repeats, like cheering, does not count.
    bool IsBusy() const;
    Figure& GetFigure() const;
    Animator& GetAnimator() const;

    /// At the moment of contact.
    Event<> blowLanded;

private:
    void OnContact(std::string bone);
    void OnGrab();
    void OnSlam();
    bool HasOpponent() const { return opponent && opponent->IsActiveAndEnabled(); }
    void LandBlow(std::string_view effect, Vec3 place, const AudioClip& sound);

    Ref<RingWrestler> opponent;
    Ref<RingCamera> camera;
    /// Drawn after the one who is hit and before the one who hits.
    Ref<SceneObject> effects;
    Ref<SceneObject> shadow;
    AudioClip swingSound;
    AudioClip hitSound;
    AudioClip slamSound;

    Ref<Figure> figure;
    Ref<Animator> animator;
    std::string lastMove;
    float frozenSeconds = 0;
};
