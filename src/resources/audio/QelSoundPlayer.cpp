/*
 * Chooses an audio source for each effect, then lets the static `PlaySound` set it up and start
 * it. Ordinary sounds take a source from the pool, whose limits may refuse one; loops, shared
 * one-shots and interface one-shots have sources of their own, added when first needed. A missing
 * clip or source ends quietly in `PlaySound`, so callers pass on what they get without testing it.
 * Clips registered by packages and abilities last until the front end scene loads.
 */
#include "resources/audio/QelSoundPlayer.h"

#include "core/util/ElementAt.h"
#include "core/util/QelRandom.h"
#include "engine/scene/Scenes.h"
#include "engine/storage/Preferences.h"
#include "engine/templates/Fields.h"
#include "resources/audio/QelMusicController.h"

COMPONENT(QelSoundPlayer);
COMPONENT(QelSoundPlayer_FrontEnd);

namespace {

constexpr std::string_view sfxVolumeKey = "SFX_Volume";
constexpr std::string_view frontEndScene = "FrontEndScene";

float ChoosePitch(bool random) {
    constexpr float lowest = 0.5f;
    constexpr float highest = 1.5f;
    return random ? QelRandom::GetValue(lowest, highest) : 1;
}

void StopWhereAssigned(const std::vector<Ref<AudioSource>>& sources, const AudioClip& clip) {
    for (const Ref<AudioSource> source : sources) {
        // An empty clip must match nothing, or it would stop the sources whose clip
        // `GetAvailableSource` has cleared.
        if (clip && source->GetClip() == clip) source->Stop();
    }
}

}  // namespace

void SoundArray::Describe(Fields& f) {
    FIELDS(f, groupName, sounds);
}

void SFXPitchGroup::Describe(Fields& f) {
    FIELDS(f, groupName, startPitch, pitch, pitchMax, pitchStep);
}

void QelSoundPlayer::Describe(Fields& f) {
    Singleton::Describe(f);
    FIELDS(f, errorSound, clickSound1, clickSound2, expLoopSound, impactSoundsForRandom, genericSoundList,
           soundArrayList, enableSoundArrayList, sfxPitchGroupList);
}

void QelSoundPlayer_FrontEnd::Describe(Fields& f) {
    QelSoundPlayer::Describe(f);
    FIELDS(f, frontEndSoundList);
}

void QelSoundPlayer::OnCreate() {
    Singleton::OnCreate();
    // Sources already on the object join the pool, so they are reused before more are added.
    pool.Track(GetObject().GetComponents<AudioSource>());
    QelMusicController::SetSfxVolume(QelMusicController::LinearToDecibel(GetVolumeInSetting()));
}

void QelSoundPlayer::OnSceneLoaded() {
    if (Scenes::GetCurrentName() != frontEndScene) return;
    // `PackageSoundInit` keeps the first list for an id, so a new list can take effect only after
    // this.
    packageClips.clear();
    InitAbilityDict();
}

float QelSoundPlayer::GetVolumeInSetting() {
    return std::clamp(Preferences::GetFloat(sfxVolumeKey, 1), 0.f, 1.f);
}

void QelSoundPlayer::SetVolumeInSetting(float level) {
    Preferences::SetFloat(sfxVolumeKey, level);
    // Reads the saved value back to get it clamped: a level of 2 is applied as 1, which is 0
    // decibels.
    QelMusicController::SetSfxVolume(QelMusicController::LinearToDecibel(GetVolumeInSetting()));
}

void QelSoundPlayer::PlayOneShot(const AudioClip& clip, bool randomPitch) {
    PlayOneShotWithPitchControl(clip, ChoosePitch(randomPitch));
}

void QelSoundPlayer::Play(const AudioClip& clip, bool randomPitch) {
    PlaySound(clip, {.pitch = ChoosePitch(randomPitch)});
}

void QelSoundPlayer::PlayOneShotWithPitchControl(const AudioClip& clip, float pitchAdjust) {
    // A source from the pool, not the shared one-shot source, so that this pitch does not carry
    // over to other one-shots there.
    PlaySound(GetAvailableSource(clip, GetObject()), clip,
              {.oneshot = true, .pitch = pitchAdjust == 0 ? 1 : pitchAdjust});
}

void QelSoundPlayer::StopSound(const AudioClip& clip) {
    StopWhereAssigned(pool.GetSources(), clip);
}

// Reaches only the pool's sources; loops and the shared one-shot sources keep their pitch.
void QelSoundPlayer::ResetRandomPitch() {
    for (const Ref<AudioSource> source : pool.GetSources()) source->SetPitch(1);
}

Ref<AudioSource> QelSoundPlayer::PlaySound(Ref<AudioSource> source, const AudioClip& clip, SoundOptions options) {
    if (!source || !clip) return nullptr;
    // The source is returned untouched: the new pitch and looping are not applied to what is
    // already playing.
    if (options.dontPlayIfAlreadyPlaying && source->GetClip() == clip && source->IsPlaying()) return source;

    source->SetEnabled(true);
    // Looping and pitch are set on each start, so nothing remains from the source's previous use.
    source->SetLooping(options.loop && !options.oneshot);
    source->SetPitch(options.pitch);
    if (options.oneshot) {
        // The clip is not assigned to the source, which is why `StopSound` cannot find a one-shot.
        source->PlayOneShot(clip);
    } else {
        source->SetClip(clip);
        source->Play();
    }
    return source;
}

Ref<AudioSource> QelSoundPlayer::PlaySound(Ref<SceneObject> object, const AudioClip& clip, SoundOptions options) {
    if (!object) return PlaySound(clip, options);
    // One-shots can overlap on a single source, so an object needs just one for them; other sounds
    // each need a source from the pool.
    if (!options.oneshot) return PlaySound(GetAvailableSource(clip, *object), clip, options);

    const Ref<AudioSource> own = object->GetOrAddComponent<AudioSource>();
    own->SetGroup(MixerGroup::SFX);
    return PlaySound(own, clip, options);
}

Ref<AudioSource> QelSoundPlayer::PlaySound(const AudioClip& clip, SoundOptions options) {
    return PlaySound(options.oneshot ? GetOrAdd(defaultAudioSource) : GetAvailableSource(clip, GetObject()), clip,
                     options);
}

Ref<AudioSource> QelSoundPlayer::PlayGUISound(const AudioClip& clip, SoundOptions options) {
    options.dontPlayIfAlreadyPlaying = false;
    // Only one-shots use the interface source. Other interface sounds share the pool with the
    // effects and fall under its limits.
    return options.oneshot ? PlaySound(GetOrAdd(guiAudioSource), clip, options) : PlaySound(clip, options);
}

void QelSoundPlayer::PlayLoopSound(const AudioClip& clip) {
    const auto idle = std::ranges::find_if_not(loopAudioSources, &AudioSource::IsPlaying);
    // If all loop sources are busy, an empty entry is appended, and `GetOrAdd` fills it in place
    // through the reference.
    PlaySound(idle != loopAudioSources.end() ? *idle : GetOrAdd(loopAudioSources.emplace_back()), clip, {.loop = true});
}

// Stops each loop source that has the clip, so one call ends a loop that was started twice.
void QelSoundPlayer::StopLoopSound(const AudioClip& clip) {
    StopWhereAssigned(loopAudioSources, clip);
}

void QelSoundPlayer::PlayExpBarSound(bool trigger) {
    if (trigger) {
        PlayLoopSound(expLoopSound);
    } else {
        StopLoopSound(expLoopSound);
    }
}

void QelSoundPlayer::PlayIndexedGenericSound(int index, float pitchAdjust) {
    const std::vector<AudioClip>& alternatives = ElementAt(soundArrayList, index).sounds;
    // The alternatives play at pitch 1; `pitchAdjust` counts only for the plain list.
    if (enableSoundArrayList && !alternatives.empty()) return PlayAnyOf(alternatives);
    PlayOneShotWithPitchControl(ElementAt(genericSoundList, index), pitchAdjust);
}

float QelSoundPlayer::GetSFXPitch(int index) {
    if (index < 0 || index >= std::ssize(sfxPitchGroupList)) return 1;
    SFXPitchGroup& group = sfxPitchGroupList[index];
    // Tested before use, so the highest pitch is still heard. With a start of 1, a step of 0.5 and
    // a maximum of 2, the calls give 1, 1.5, 2 and then 1 again.
    if (group.pitch > group.pitchMax) group.ResetPitch();
    const float pitch = group.pitch;
    group.IncrementPitch();
    return pitch;
}

void QelSoundPlayer::ResetSFXPitchList() {
    for (SFXPitchGroup& group : sfxPitchGroupList) group.ResetPitch();
}

void QelSoundPlayer::PackageSoundInit(const std::string& ssGroupId, std::vector<AudioClip> clips) {
    packageClips.try_emplace(ssGroupId, std::move(clips));
}

void QelSoundPlayer::PlayPackageSound(std::string_view ssGroupId, int nth) {
    const auto found = packageClips.find(ssGroupId);
    if (found != packageClips.end()) PlayOneShot(ElementAt(found->second, nth));
}

void QelSoundPlayer::AbilityPackageSoundInit(PlayerType side, int abilityIndex, std::vector<AudioClip> clips) {
    // Unlike a package's list, a later list for the same side and ability replaces the earlier
    // one.
    abilityClips[{side, abilityIndex}] = std::move(clips);
}

void QelSoundPlayer::PlayAbilitySoundFromPackage(PlayerType side, int abilityIndex, int nth) {
    // A lookup with `find` adds no empty entry for an ability that has no sounds.
    const auto found = abilityClips.find({side, abilityIndex});
    if (found != abilityClips.end()) PlayOneShot(ElementAt(found->second, nth));
}

Ref<AudioSource> QelSoundPlayer::GetAvailableSource(const AudioClip& clip, SceneObject& object) {
    // An empty clip takes no source, so a call that cannot play does not disturb the pool's order
    // of use.
    const Ref<AudioSource> source = clip ? pool.GetAvailableSource(clip, object, {}) : nullptr;
    // Left in place, the source's last clip would let `StopSound` cut off a one-shot that has nothing to do with it.
    if (source) source->SetClip({});
    return source;
}

// Takes the reference by reference, so the new source is stored in the caller's field and found
// there the next time.
Ref<AudioSource> QelSoundPlayer::GetOrAdd(Ref<AudioSource>& source) {
    if (!source) source = GetObject().AddComponent<AudioSource>();
    return source;
}

void QelSoundPlayer::PlayAnyOf(const std::vector<AudioClip>& clips) {
    // An empty list has no valid index to draw, so it is skipped.
    if (!clips.empty()) PlayOneShot(clips[QelRandom::GetRandomIndex(int(clips.size()))]);
}
