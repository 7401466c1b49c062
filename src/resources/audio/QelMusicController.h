#pragma once

#include "core/Singleton.h"
#include "engine/base/Callback.h"
#include "engine/base/Hold.h"
#include "engine/sound/AudioSource.h"

/// Tracks by their names in BGM/.
struct PlayList {
    std::string id;
    std::vector<std::string> list;
    /// Each track repeats in place of giving way to the next.
    bool loop = false;

    void Describe(Fields& f);
};

/// For a component that plays music while the game starts up. The controller's placeholder waits for it, and any
/// other track stops it.
class IStartUpMusic {
public:
    virtual bool IsMusicPlaying() const = 0;
    virtual void StopMusic() = 0;

protected:
    ~IStartUpMusic() = default;
};

/// Plays the background music on the audio source of its object, and owns the music's volume; a scene places it with
/// the template "audio/Music". Tracks load in the background, and a newer request always wins over an older one.
class QelMusicController : public Singleton<QelMusicController> {
public:
    /// Ready before the music that plays when its scene is created.
    static constexpr int executionOrder = -10;

    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnFrame() override;
    void OnProgramResumed() override;

    static float LinearToDecibel(float linear);
    /// The saved volume of the music, 0 to 1.
    static float GetVolumeInSetting();
    /// Whether the game's music gives way to another program's.
    static bool IsMusicDisabled();
    static void UpdateMusicStatus();
    /// From 0 to 1; saved.
    static void SetMusicVolume(float level);
    /// In decibels; not saved.
    static void SetSfxVolume(float decibels);

    /// Does nothing if that list is the current one. Without rotation, its first track repeats.
    void StartPlayListMusic(int playListIndex, bool rotatePlaylist);
    void PlayMusic(const AudioClip& clip);
    void PlayVictoryMusic(bool win);
    void PlayRecruitMusic();
    /// Hands the clip to `loaded`, unless a newer request comes first. Without a callback, plays it.
    void LoadRecruitMusicClip(Callback<AudioClip> loaded = {});
    void PlayTestMusic();

    /// These fade the music's level, out and in; the track plays on unheard.
    void StopMusic();
    void RestartMusic();
    void RestartMusicIfNotPlaying() { RestartMusic(); }

    /// The music fades away for as long as anybody keeps such a hold, to make room for a presentation's own.
    Hold LowerMusicVolume();
    /// These stop the track, and start it again.
    void StopMusicImmediately();
    void PlayMusicImmediately();

    /// -1 while no list is playing.
    int GetCurrentPlayListIndex() const { return currentPlaylistIndex; }
    Ref<AudioSource> GetMusicSource() const { return audioSource; }

    /// A shuffle that leaves no name in its place.
    static void RandomizeStringArray(std::vector<std::string>& names);

private:
    using ClipLoaded = std::function<void(AudioClip)>;

    void LoadPlaceholder();
    void LoadCurrentTrack(bool loop);
    void AdvancePlayList();
    void LoadAndPlay(std::string_view track);
    void Load(std::string_view track, ClipLoaded loaded);
    bool IsLoading() const;
    void StopLoading();
    void StartClip(const AudioClip& clip);
    bool CanStartAgain() const;
    PlayList* FindPlayList(int index);
    Routine Fade(bool fadeIn);

    std::string placeHolderMusicName;
    /// While this is set, lists do not advance.
    bool playPlaceHolderMusic = true;
    std::vector<PlayList> playLists;
    bool randomPlayList = false;

    Ref<AudioSource> audioSource;
    int currentPlaylistIndex = -1;
    size_t currentSoundIndex = 0;
    size_t missingTracksInARow = 0;
    bool placeholderIsDue = true;
    /// Cleared by a stop and by the victory music, after which silence is meant.
    bool musicPlaying = true;
    int loadId = 0;
    RoutineHandle fading;
    int loweringCount = 0;
};
