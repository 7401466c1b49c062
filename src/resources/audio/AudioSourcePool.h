#pragma once

#include "engine/sound/AudioSource.h"

/// Audio sources on any objects, reused least recently used first. Its limits keep a burst of effects cheap and clear.
class AudioSourcePool {
public:
    static constexpr size_t maxTrackedAudioSources = 50;

    /// A negative value lifts that limit.
    struct Limits {
        bool allocateNew = true;
        /// Of one object's sources.
        int maxPlayingCount = 20;
        /// Of one clip, counting those that have played for less than the threshold.
        int maxPlayingCountThisFrame = 1;
        float alreadyPlayingTimeThreshold = 0.01f;
    };

    /// Takes over sources that are already there; the first counts as the most recently used.
    void Track(std::vector<Ref<AudioSource>> present);
    /// An idle or new source on `object`; none if a limit forbids `clip` to start there now.
    Ref<AudioSource> GetAvailableSource(const AudioClip& clip, SceneObject& object, const Limits& limits);
    Ref<AudioSource> AllocateTrackedAudioSource(SceneObject& object);

    /// The most recently used first.
    const std::vector<Ref<AudioSource>>& GetSources();

private:
    void EnforceMaxTrackedAudioSources();

    std::vector<Ref<AudioSource>> sources;
};
