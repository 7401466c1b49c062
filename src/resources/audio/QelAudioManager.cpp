/*
 * Moves the volume of sources a little each frame and plays a follow-up clip once a fade is over.
 * `FadeOut` and `FadeIn` are `FadeOutAndPlay` without a follow-up, so a new fade first drops the
 * one its source already had. `OnFrame` then steps the list and removes what is finished.
 * Interface sounds bypass the list and go straight to `QelSoundPlayer::PlaySound`.
 */
#include "resources/audio/QelAudioManager.h"

#include "engine/rendering/Camera.h"
#include "engine/scene/World.h"

COMPONENT(QelAudioManager);

namespace {

using MusicFadeInfo = QelAudioManager::MusicFadeInfo;

/// False once there is nothing left to fade.
bool Step(const MusicFadeInfo& fade) {
    const Ref<AudioSource> source = fade.audioSourceToFade;
    const float target = fade.fadeIn ? 1 : 0;
    if (!source || fade.fadeTime <= 0 || source->GetVolume() == target) return false;
    // The time is for the whole way: with 2 seconds and a frame of 0.02, a step is 0.01, and a
    // fade that begins at 0.5 takes one second.
    const float step = World::GetClock().GetFrameTime() / fade.fadeTime;
    source->SetVolume(source->GetVolume() + (fade.fadeIn ? step : -step));
    return true;
}

void PlayWhatFollows(const MusicFadeInfo& fade) {
    // Without a source to play, this gives none, so a plain fade just ends. The volume is set
    // afterwards because the source may be the one that has just faded to 0.
    const Ref<AudioSource> source = QelSoundPlayer::PlaySound(fade.audioSourceToPlay, fade.audioClip, fade.options);
    if (source) source->SetVolume(fade.musicVolume);
}

}  // namespace

void QelAudioManager::OnFrame() {
    // The list must not change while it is being filtered, so nothing called from here may start
    // or stop a fade.
    std::erase_if(musicFadeList, [](const MusicFadeInfo& fade) {
        if (Step(fade)) return false;
        PlayWhatFollows(fade);
        return true;
    });
}

void QelAudioManager::CreateListener() {
    if (FindFirst<AudioListener>()) return;
    const std::vector<Ref<Camera>> cameras = FindAll<Camera>();
    if (cameras.empty()) return;
    const auto main =
        std::ranges::find_if(cameras, [](Ref<Camera> camera) { return camera->GetObject().GetTag() == "MainCamera"; });
    (main != cameras.end() ? *main : cameras.front())->GetObject().AddComponent<AudioListener>();
}

Ref<AudioSource> QelAudioManager::PlayGUISound(const AudioClip& clip, SoundOptions options) {
    options.dontPlayIfAlreadyPlaying = false;
    if (!options.oneshot)
        return QelSoundPlayer::PlaySound(pool.GetAvailableSource(clip, GetObject(), {}), clip, options);
    if (!guiAudioSource) guiAudioSource = GetObject().AddComponent<AudioSource>();
    return QelSoundPlayer::PlaySound(guiAudioSource, clip, options);
}

void QelAudioManager::StopSound(Ref<AudioSource> source) {
    if (!source) return;
    source->Stop();
    source->SetLooping(false);
}

void QelAudioManager::FadeOutAndPlay(MusicFadeInfo fade) {
    const Ref<AudioSource> next = fade.audioSourceToPlay;
    // This comes before `StopFade`, so that asking again for the playing track leaves a running
    // fade alone.
    if (fade.options.dontPlayIfAlreadyPlaying && next && next->GetClip() == fade.audioClip && next->IsPlaying()) return;
    StopFade(fade.audioSourceToFade);
    musicFadeList.push_back(std::move(fade));
}

void QelAudioManager::FadeOut(Ref<AudioSource> source, float fadeOutTime) {
    FadeOutAndPlay({.audioSourceToFade = source, .fadeTime = fadeOutTime});
}

void QelAudioManager::FadeIn(Ref<AudioSource> source, float fadeInTime) {
    FadeOutAndPlay({.audioSourceToFade = source, .fadeTime = fadeInTime, .fadeIn = true});
}

// The volume stays where the fade has brought it, and the fade's follow-up is dropped unplayed.
void QelAudioManager::StopFade(Ref<AudioSource> source) {
    std::erase_if(musicFadeList, [source](const MusicFadeInfo& fade) { return fade.audioSourceToFade == source; });
}
