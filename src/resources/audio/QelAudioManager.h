#pragma once

#include "core/QelSingleton.h"
#include "resources/audio/QelSoundPlayer.h"

/// Sound that outlasts a scene: volume fades of single sources, and interface sounds on sources of its own.
class QelAudioManager : public QelSingleton<QelAudioManager> {
public:
    /// A fade of one source, and what is played when it is over.
    struct MusicFadeInfo {
        Ref<AudioSource> audioSourceToFade;
        /// Seconds for the whole way between 0 and 1.
        float fadeTime = 0;
        bool fadeIn = false;

        Ref<AudioSource> audioSourceToPlay;
        AudioClip audioClip;
        float musicVolume = 1;
        SoundOptions options;
    };

    void OnFrame() override;

    /// Makes sure that the scene has a listener, on its main camera or else on its first one.
    static void CreateListener();

    Ref<AudioSource> PlayGUISound(const AudioClip& clip, SoundOptions options);
    static void StopSound(Ref<AudioSource> source);

    /// Takes the place of a fade that the source already has.
    void FadeOutAndPlay(MusicFadeInfo fade);
    void FadeOut(Ref<AudioSource> source, float fadeOutTime);
    void FadeIn(Ref<AudioSource> source, float fadeInTime);
    void StopFade(Ref<AudioSource> source);

private:
    AudioSourcePool pool;
    Ref<AudioSource> guiAudioSource;
    std::vector<MusicFadeInfo> musicFadeList;
};
