#pragma once

#include "engine/animation/AnimationDriver.h"

/// Plays one clip at a time on its object, for things that need no states: a door, a lamp, a camera's sweep.
class ClipPlayer : public AnimationDriver {
public:
    void Describe(Fields& f) override;
    void OnEnable() override;

    /// From its beginning; the first moment shows at once.
    void Play(std::shared_ptr<const AnimationClip> newClip, float blendSeconds = 0);
    /// Plays the template's clip, or the one that was played last.
    void Replay() { Play(clip); }
    /// Everything stays where it is.
    void Stop();
    bool IsPlaying() const { return isPlaying; }
    const std::shared_ptr<const AnimationClip>& GetClip() const { return clip; }
    float GetTime() const { return GetPlayback(0).GetTime(); }

protected:
    void Advance(float seconds) override;

private:
    std::shared_ptr<const AnimationClip> clip;
    bool playsOnEnable = true;

    bool isPlaying = false;
};
