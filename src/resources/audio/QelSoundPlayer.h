#pragma once

#include "core/Singleton.h"
#include "core/util/PlayerType.h"
#include "resources/audio/AudioSourcePool.h"

/// Alternatives for one generic sound.
struct SoundArray {
    std::string groupName;
    std::vector<AudioClip> sounds;

    void Describe(Fields& f);
};

/// Hands out pitches that climb step by step and then start again.
struct SFXPitchGroup {
    std::string groupName;
    float startPitch = 1;
    float pitch = 1;
    float pitchMax = 3;
    float pitchStep = 0.1f;

    void Describe(Fields& f);
    void ResetPitch() { pitch = startPitch; }
    void IncrementPitch() { pitch += pitchStep; }
    void SetOriginal() { startPitch = pitch; }
};

/// How `PlaySound` plays a clip.
struct SoundOptions {
    /// Beside what the source is playing, and never looped.
    bool oneshot = false;
    bool loop = false;
    bool dontPlayIfAlreadyPlaying = false;
    float pitch = 1;
};

/// Plays every sound effect; a scene places it with the template "audio/Sound". What cannot be played is skipped
/// without a word, and the operations that answer with a source then answer with none.
class QelSoundPlayer : public Singleton<QelSoundPlayer> {
public:
    /// Ready before the sounds that play when their scene is created.
    static constexpr int executionOrder = -10;

    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnSceneLoaded() override;

    /// The saved volume of the effects, 0 to 1.
    static float GetVolumeInSetting();
    /// Saves the volume and applies it.
    static void SetVolumeInSetting(float level);

    void PlayOneShot(const AudioClip& clip, bool randomPitch = false);
    void Play(const AudioClip& clip, bool randomPitch = false);
    /// A pitch of 0 stands for 1.
    void PlayOneShotWithPitchControl(const AudioClip& clip, float pitchAdjust);
    /// Stops it where it was played other than as a one-shot.
    void StopSound(const AudioClip& clip);
    void ResetRandomPitch();

    static Ref<AudioSource> PlaySound(Ref<AudioSource> source, const AudioClip& clip, SoundOptions options);
    /// The sound ends with `object`; without one, it plays on the player's own.
    Ref<AudioSource> PlaySound(Ref<SceneObject> object, const AudioClip& clip, SoundOptions options);
    Ref<AudioSource> PlaySound(const AudioClip& clip, SoundOptions options);
    Ref<AudioSource> PlayGUISound(const AudioClip& clip, SoundOptions options);

    void PlayLoopSound(const AudioClip& clip);
    void StopLoopSound(const AudioClip& clip);
    void PlayExpBarSound(bool trigger);

    void PlayErrorSound() { PlayOneShot(errorSound); }
    void PlayClickSound1() { PlayOneShot(clickSound1); }
    void PlayClickSound2() { PlayOneShot(clickSound2); }
    void PlayRandomImpactSound() { PlayAnyOf(impactSoundsForRandom); }
    void PlayIndexedGenericSound(int index, float pitchAdjust = 0);

    /// The group's next pitch; 1 if there is no such group.
    float GetSFXPitch(int index);
    void ResetSFXPitchList();

    /// A wrestler's own sounds; the first list for an id stays.
    void PackageSoundInit(const std::string& ssGroupId, std::vector<AudioClip> clips);
    void PlayPackageSound(std::string_view ssGroupId, int nth);
    void InitAbilityDict() { abilityClips.clear(); }
    void AbilityPackageSoundInit(PlayerType side, int abilityIndex, std::vector<AudioClip> clips);
    void PlayAbilitySoundFromPackage(PlayerType side, int abilityIndex, int nth);

private:
    Ref<AudioSource> GetAvailableSource(const AudioClip& clip, SceneObject& object);
    Ref<AudioSource> GetOrAdd(Ref<AudioSource>& source);
    void PlayAnyOf(const std::vector<AudioClip>& clips);

    AudioClip errorSound;
    AudioClip clickSound1;
    AudioClip clickSound2;
    AudioClip expLoopSound;
    std::vector<AudioClip> impactSoundsForRandom;
    std::vector<AudioClip> genericSoundList;
    std::vector<SoundArray> soundArrayList;
    bool enableSoundArrayList = false;
    std::vector<SFXPitchGroup> sfxPitchGroupList;

    AudioSourcePool pool;
    std::vector<Ref<AudioSource>> loopAudioSources;
    Ref<AudioSource> defaultAudioSource;
    Ref<AudioSource> guiAudioSource;
    std::map<std::string, std::vector<AudioClip>, std::less<>> packageClips;
    std::map<std::pair<PlayerType, int>, std::vector<AudioClip>> abilityClips;
};

/// The front end's sound player, which also carries the sounds of its screens.
class QelSoundPlayer_FrontEnd : public QelSoundPlayer {
public:
    void Describe(Fields& f) override;

    std::vector<AudioClip> frontEndSoundList;
};
