#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/base/EnumNames.h"
#include "engine/sound/AudioClip.h"

/// The groups of the mixer. Everything is heard through `Master`.
enum class MixerGroup { Master, SFX, Music };
ENUM_NAMES(MixerGroup, Master, SFX, Music);

/// One clip being played. Whoever started it may change it while it plays.
struct Voice {
    AudioClip clip;
    MixerGroup group = MixerGroup::SFX;
    float volume = 1;
    float pitch = 1;
    /// From -1, left, to 1. Only clips with one channel follow it.
    float pan = 0;
    bool loop = false;
    /// The playing position, in seconds of the clip.
    float time = 0;
    /// Cleared by the mixer at the clip's end, or by the owner to stop it.
    bool playing = true;

    bool WasStopped() const { return !playing && time < clip.GetLength(); }
};

/// Knows what is playing and how loud. It keeps time by the engine's clock, so that sounds last as long without
/// a sound card as with one; `Speakers` make it heard.
class AudioMixer {
public:
    static constexpr float silentDecibels = -80;
    static constexpr float openCutoff = 22000;

    /// The world's mixer.
    static AudioMixer& Get();

    /// `Play({.clip = knock})` is all that a one-shot needs. Without a clip, the voice has already ended.
    std::shared_ptr<Voice> Play(Voice voice);
    void Advance(float realSeconds);
    const std::vector<std::shared_ptr<Voice>>& GetVoices() const { return voices; }

    /// Volumes in decibels are "masterVol", "sfxVol" and "musicVol"; low-pass cutoffs in hertz are "masterLowPass",
    /// "sfxLowPass" and "musicLowPass". Any other name is refused.
    bool SetParameter(std::string_view name, float value);
    std::optional<float> GetParameter(std::string_view name) const;

    /// What the group and the master together make of a voice.
    float GetGain(MixerGroup group) const;
    float GetCutoff(MixerGroup group) const;

private:
    struct Parameter {
        std::string_view name;
        float value;
    };

    /// The volume and the cutoff of each group, in the order of `MixerGroup`.
    std::array<Parameter, 6> parameters = {{
        {"masterVol", 0},
        {"masterLowPass", openCutoff},
        {"sfxVol", 0},
        {"sfxLowPass", openCutoff},
        {"musicVol", 0},
        {"musicLowPass", openCutoff},
    }};
    std::vector<std::shared_ptr<Voice>> voices;
};
