/*
 * Hands out audio sources for a scene object, reusing idle ones and limiting how many are tracked.
 * The list is kept with the latest used source at the front, and both reuse and removal rely on
 * that order. GetSources drops destroyed sources before the list is read.
 */
#include "resources/audio/AudioSourcePool.h"

#include <limits>

namespace {

// A negative limit means no limit, while 0 is reached from the start.
bool IsReached(int limit, int count) {
    return limit >= 0 && count >= limit;
}

bool IsPlayingLoop(Ref<AudioSource> source) {
    return source->IsLooping() && source->IsPlaying();
}

}  // namespace

void AudioSourcePool::Track(std::vector<Ref<AudioSource>> present) {
    sources.insert(sources.end(), present.begin(), present.end());
}

Ref<AudioSource> AudioSourcePool::GetAvailableSource(const AudioClip& clip, SceneObject& object, const Limits& limits) {
    // A negative threshold becomes infinity, so no playing time is too long to count.
    const float threshold = limits.alreadyPlayingTimeThreshold < 0 ? std::numeric_limits<float>::infinity()
                                                                   : limits.alreadyPlayingTimeThreshold;
    int playing = 0;
    int justStarted = 0;
    Ref<AudioSource> oldestIdle;
    for (const Ref<AudioSource> source : GetSources()) {
        if (&source->GetObject() != &object) continue;
        playing += source->IsPlaying();
        justStarted += source->IsPlayingBefore(clip, threshold);
        // The list runs from the latest used to the oldest, so the last idle source found is the
        // one that has rested longest in it.
        if (!source->IsPlaying()) oldestIdle = source;
    }
    // Both limits come before the reuse, so a request can be refused although an idle source is
    // there.
    if (IsReached(limits.maxPlayingCount, playing)) return nullptr;
    if (IsReached(limits.maxPlayingCountThisFrame, justStarted)) return nullptr;
    if (!oldestIdle) return limits.allocateNew ? AllocateTrackedAudioSource(object) : nullptr;

    // Moving the source to the front marks it as the latest used.
    std::erase(sources, oldestIdle);
    sources.insert(sources.begin(), oldestIdle);
    return oldestIdle;
}

Ref<AudioSource> AudioSourcePool::AllocateTrackedAudioSource(SceneObject& object) {
    const Ref<AudioSource> source = object.AddComponent<AudioSource>();
    sources.insert(sources.begin(), source);
    EnforceMaxTrackedAudioSources();
    return source;
}

const std::vector<Ref<AudioSource>>& AudioSourcePool::GetSources() {
    std::erase_if(sources, [](Ref<AudioSource> source) { return !source; });
    return sources;
}

void AudioSourcePool::EnforceMaxTrackedAudioSources() {
    while (GetSources().size() > maxTrackedAudioSources) {
        // The newest source is about to be used, and so is never the one to go.
        const auto newest = sources.rend() - 1;
        // The search runs from the oldest source and passes over playing loops. If it meets
        // nothing else before the newest, the oldest loop has to go. The outer loop ends because
        // GetSources drops the destroyed source on the next check.
        const auto oldestPlain = std::find_if_not(sources.rbegin(), newest, IsPlayingLoop);
        Destroy(oldestPlain == newest ? sources.back() : *oldestPlain);
    }
}
