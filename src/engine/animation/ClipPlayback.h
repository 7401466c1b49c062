#pragma once

#include "engine/animation/AnimationClip.h"
#include "engine/scene/SceneObject.h"

/// One clip running on one object: its time, its next event, and the objects that its tracks move.
class ClipPlayback {
public:
    /// Events stay valid as long as this is held, whatever is played meanwhile.
    using HeldEvent = std::shared_ptr<const ClipEvent>;

    /// How much of the motion shows, from 0 to 1. It outlasts the clip.
    float weight = 1;

    /// `newClip` may be null: then only time passes.
    void Start(std::shared_ptr<const AnimationClip> newClip, float blendSeconds, SceneObject& object);
    /// Appends the events that it passes.
    void Advance(float seconds, std::vector<HeldEvent>& reached);
    void MoveObjects() const;

    const std::shared_ptr<const AnimationClip>& GetClip() const { return clip; }
    /// Seconds since the start, over all rounds.
    float GetTime() const { return static_cast<float>(time); }
    /// 1 at the clip's end, and counting on from there.
    float GetProgress() const { return clip && clip->length > 0 ? GetTime() / clip->length : 1; }
    /// From 0 to 1.
    float GetBlend() const { return time < blend ? GetTime() / blend : 1; }

private:
    struct Moved {
        Ref<SceneObject> object;
        Vec3 start{0};
    };

    std::shared_ptr<const AnimationClip> clip;
    /// One for each track.
    std::vector<Moved> moved;
    double time = 0;
    float blend = 0;
    size_t eventsPassed = 0;
};
