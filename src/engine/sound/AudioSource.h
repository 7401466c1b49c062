#pragma once

#include "engine/scene/Component.h"
#include "engine/sound/AudioMixer.h"

/// The ears in the scene: positional sources are heard left or right of its object.
class AudioListener : public Component {};

/// Plays its clip, and any number of one-shots beside it, while it is active and enabled. Volume, pitch and group
/// apply to all of them, also while they play.
class AudioSource : public Component {
public:
    void Describe(Fields& f) override;
    void OnEnable() override;
    void OnLateFrame() override;
    void OnDisable() override { Stop(); }

    /// From the beginning, also if it is playing already.
    void Play();
    void PlayOneShot(AudioClip shot);
    /// Stops the one-shots too.
    void Stop();
    /// The clip or any one-shot.
    bool IsPlaying() const;
    /// Whether `wanted` plays here, as the clip or as a one-shot, at a position below `seconds`.
    bool IsPlayingBefore(const AudioClip& wanted, float seconds) const;

    /// The clip's playing position in seconds; 0 while it is not playing.
    float GetTime() const { return voice && voice->playing ? voice->time : 0; }

    const AudioClip& GetClip() const { return clip; }
    /// Another clip stops the one that is playing.
    void SetClip(AudioClip newClip);
    float GetVolume() const { return volume; }
    void SetVolume(float newVolume);
    void SetPitch(float newPitch);
    bool IsLooping() const { return loop; }
    void SetLooping(bool looping);
    void SetGroup(MixerGroup newGroup);

private:
    std::shared_ptr<Voice> StartVoice(AudioClip sound);
    void StopClip();
    void UpdateVoices();
    float GetPan() const;

    AudioClip clip;
    float volume = 1;
    float pitch = 1;
    bool loop = false;
    MixerGroup group = MixerGroup::SFX;
    bool playOnEnable = false;
    bool positional = false;

    /// The clip's voice is also among all `voices`.
    std::shared_ptr<Voice> voice;
    std::vector<std::shared_ptr<Voice>> voices;
};
