/*
 * Moves the playing voices on in time and works out gain and cutoff for each mixer group. Play
 * shares the voice with its caller, and Advance drops it from the list once it has stopped
 * playing. Volume and cutoff of a group lie side by side in the parameters, whose order must
 * therefore follow MixerGroup.
 */
#include "engine/sound/AudioMixer.h"

#include "engine/scene/World.h"

namespace {

size_t GetVolumeIndex(MixerGroup group) {
    return size_t(group) * 2;
}

size_t GetCutoffIndex(MixerGroup group) {
    return GetVolumeIndex(group) + 1;
}

void AdvanceVoice(Voice& voice, float seconds) {
    // A negative pitch counts as zero, so time never runs backwards.
    voice.time += seconds * std::max(voice.pitch, 0.f);
    if (voice.time < voice.clip.GetLength()) return;
    if (voice.loop) {
        // Keeps the overshoot, so the loop stays in time: 2.5 in a clip of 2 seconds goes on at
        // 0.5.
        voice.time = std::fmod(voice.time, voice.clip.GetLength());
    } else {
        voice.playing = false;
    }
}

}  // namespace

AudioMixer& AudioMixer::Get() {
    return WorldService<AudioMixer>();
}

std::shared_ptr<Voice> AudioMixer::Play(Voice voice) {
    // Without a clip the caller still gets a voice, but it never enters the list.
    voice.playing = bool(voice.clip);
    const auto started = std::make_shared<Voice>(std::move(voice));
    if (started->playing) voices.push_back(started);
    return started;
}

void AudioMixer::Advance(float realSeconds) {
    for (const std::shared_ptr<Voice>& voice : voices) AdvanceVoice(*voice, realSeconds);
    std::erase_if(voices, [](const std::shared_ptr<Voice>& voice) { return !voice->playing; });
}

bool AudioMixer::SetParameter(std::string_view name, float value) {
    const auto found = std::ranges::find(parameters, name, &Parameter::name);
    // NaN is refused because it would spread through the sums in GetGain.
    if (found == parameters.end() || std::isnan(value)) return false;
    found->value = value;
    return true;
}

std::optional<float> AudioMixer::GetParameter(std::string_view name) const {
    const auto found = std::ranges::find(parameters, name, &Parameter::name);
    return found == parameters.end() ? std::nullopt : std::optional(found->value);
}

float AudioMixer::GetGain(MixerGroup group) const {
    float decibels = parameters[GetVolumeIndex(MixerGroup::Master)].value;
    if (group != MixerGroup::Master) decibels += parameters[GetVolumeIndex(group)].value;
    // Adding decibels multiplies gains: -6 for Master and -14 for the group make -20, a gain of
    // 0.1 if that is above the silent limit.
    return decibels <= silentDecibels ? 0 : std::pow(10.f, decibels / 20);
}

float AudioMixer::GetCutoff(MixerGroup group) const {
    return std::min(parameters[GetCutoffIndex(MixerGroup::Master)].value, parameters[GetCutoffIndex(group)].value);
}
