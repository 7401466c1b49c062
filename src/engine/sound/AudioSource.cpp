/*
 * Starts voices in the mixer on behalf of one scene object and keeps them in step with its
 * settings. A started voice goes into the voices list, and the clip's own voice is remembered
 * separately too, so that looping and replacing the clip leave one-shots alone. The setters for
 * volume, pitch, looping and group store the value and push it out through UpdateVoices, which
 * also forgets the voices that have ended.
 */
#include "engine/sound/AudioSource.h"

#include "engine/scene/LiveComponents.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"

COMPONENT(AudioListener);
COMPONENT(AudioSource);

void AudioSource::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, clip, volume, pitch, loop, group, playOnEnable, positional);
    ACTIONS(f, Play, Stop);
}

void AudioSource::OnEnable() {
    if (playOnEnable) Play();
}

// The pan depends on where this object and the listener are, so it is refreshed without a setter
// being called.
void AudioSource::OnLateFrame() {
    if (positional) UpdateVoices();
}

void AudioSource::Play() {
    StopClip();
    voice = StartVoice(clip);
    UpdateVoices();
}

void AudioSource::PlayOneShot(AudioClip shot) {
    StartVoice(std::move(shot));
    UpdateVoices();
}

void AudioSource::Stop() {
    // The mixer shares these voices, so they must be told to stop before they are let go.
    for (const std::shared_ptr<Voice>& each : voices) each->playing = false;
    voices.clear();
    voice = nullptr;
}

bool AudioSource::IsPlaying() const {
    return std::ranges::any_of(voices, &Voice::playing);
}

bool AudioSource::IsPlayingBefore(const AudioClip& wanted, float seconds) const {
    return std::ranges::any_of(voices, [&](const std::shared_ptr<Voice>& each) {
        return each->playing && each->clip == wanted && each->time < seconds;
    });
}

void AudioSource::SetClip(AudioClip newClip) {
    if (newClip != clip) StopClip();
    clip = std::move(newClip);
}

void AudioSource::SetVolume(float newVolume) {
    volume = std::clamp(newVolume, 0.f, 1.f);
    UpdateVoices();
}

void AudioSource::SetPitch(float newPitch) {
    pitch = newPitch;
    UpdateVoices();
}

void AudioSource::SetLooping(bool looping) {
    loop = looping;
    UpdateVoices();
}

void AudioSource::SetGroup(MixerGroup newGroup) {
    group = newGroup;
    UpdateVoices();
}

std::shared_ptr<Voice> AudioSource::StartVoice(AudioClip sound) {
    // The clip's voice then becomes null, which the rest of the class reads as not playing.
    if (!IsActiveAndEnabled()) return nullptr;
    return voices.emplace_back(AudioMixer::Get().Play({.clip = std::move(sound)}));
}

void AudioSource::StopClip() {
    if (voice) std::exchange(voice, nullptr)->playing = false;
}

void AudioSource::UpdateVoices() {
    std::erase_if(voices, [](const std::shared_ptr<Voice>& each) { return !each->playing; });
    for (const std::shared_ptr<Voice>& each : voices) {
        each->volume = volume;
        each->pitch = pitch;
        each->group = group;
        each->pan = GetPan();
        each->loop = loop && each == voice;
    }
}

float AudioSource::GetPan() const {
    const Ref<AudioListener> listener = positional ? FindFirst<AudioListener>() : nullptr;
    if (!listener) return 0;
    const Vec3 offset = listener->GetTransform().InverseTransformPoint(GetTransform().GetPosition());
    // An offset of (3, 0, 4) gives 3 / 5 = 0.6. The test for zero also avoids a division by zero
    // when both objects are in the same place.
    return offset.x == 0 ? 0 : offset.x / glm::length(offset);
}
