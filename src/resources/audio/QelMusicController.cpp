/*
 * Loads tracks by name and plays them on one audio source. `Load` cancels the request before it,
 * and `StartClip` silences start-up music before the new clip plays. `OnFrame` asks for the
 * placeholder, moves a play list on when its track has ended, and eases the source's volume while
 * holds exist. The saved setting and the fades act on a mixer parameter instead, so lowering the
 * music and fading it do not overwrite each other.
 */
#include "resources/audio/QelMusicController.h"

#include "core/util/QelCSUtils.h"
#include "core/util/QelRandom.h"
#include "engine/scene/World.h"
#include "engine/storage/Preferences.h"
#include "engine/templates/Fields.h"
#include "resources/loading/QelMemoryManager.h"
#include "resources/loading/QelResourceManager.h"

COMPONENT(QelMusicController);

namespace {

constexpr std::string_view musicVolumeKey = "Music_Volume";
constexpr float loweringSeconds = 0.6f;
constexpr std::string_view musicDisabledKey = "Music_Disabled";
constexpr std::string_view musicParameter = "musicVol";
constexpr std::string_view sfxParameter = "sfxVol";
constexpr std::string_view recruitTrack = "Music_01";
constexpr float silence = -144;
constexpr float fadeSeconds = 1;

// `Fade` asks for this again in each frame, so a setting changed during a fade-in still decides
// where it ends.
float GetWantedDecibels() {
    if (QelMusicController::IsMusicDisabled()) return silence;
    return QelMusicController::LinearToDecibel(QelMusicController::GetVolumeInSetting());
}

/// The tracks of all play lists in the order of their last start. It outlasts the scenes, so that each battle has
/// other music than the one before.
std::vector<std::string> startedTracks;

/// Lower for a track that has not been heard for longer.
std::ptrdiff_t GetLastStart(const std::string& track) {
    // With A and then B started, and C not yet, the values are 0, 1 and -1, which sorts them as C,
    // A, B.
    const auto found = std::ranges::find(startedTracks, track);
    return found == startedTracks.end() ? -1 : found - startedTracks.begin();
}

void RememberStart(const std::string& track) {
    // Removing the old entry first keeps each name in the list once, at the place of its latest
    // start.
    std::erase(startedTracks, track);
    startedTracks.push_back(track);
}

bool IsStartUpMusicPlaying() {
    return std::ranges::any_of(FindAll<IStartUpMusic>(), &IStartUpMusic::IsMusicPlaying);
}

}  // namespace

void PlayList::Describe(Fields& f) {
    FIELDS(f, id, list, loop);
}

void QelMusicController::Describe(Fields& f) {
    Singleton::Describe(f);
    FIELDS(f, placeHolderMusicName, playPlaceHolderMusic, playLists, randomPlayList);
}

void QelMusicController::OnCreate() {
    Singleton::OnCreate();
    audioSource = GetObject().GetOrAddComponent<AudioSource>();
    audioSource->SetGroup(MixerGroup::Music);
    UpdateMusicStatus();
}

void QelMusicController::OnFrame() {
    if (placeholderIsDue && playPlaceHolderMusic && !IsStartUpMusicPlaying()) LoadPlaceholder();
    // A load can take several frames in which the source is idle. Without the `IsLoading` test,
    // each of them would skip another track.
    if (musicPlaying && !playPlaceHolderMusic && !audioSource->IsPlaying() && !IsLoading()) AdvancePlayList();

    const float gap = (loweringCount > 0 ? 0.f : 1.f) - audioSource->GetVolume();
    const float step = World::GetClock().GetRealFrameTime() / loweringSeconds;
    // The clamp makes the last step land exactly on the goal. With a frame of 0.03 seconds a step
    // is 0.05, so the whole way takes about 20 frames.
    if (gap != 0) audioSource->SetVolume(audioSource->GetVolume() + std::clamp(gap, -step, step));
}

Hold QelMusicController::LowerMusicVolume() {
    // Holds are counted because they can overlap; the volume rises again only after the last one
    // is gone. The hold checks `self` since it may outlive the controller.
    ++loweringCount;
    return Hold([self = Ref(this)] {
        if (self) --self->loweringCount;
    });
}

void QelMusicController::OnProgramResumed() {
    // Music that was stopped on purpose has cleared `musicPlaying` and stays silent here.
    if (musicPlaying && CanStartAgain()) audioSource->Play();
}

float QelMusicController::LinearToDecibel(float linear) {
    // The logarithm has no finite value at 0, so that case gets a fixed level. 1 gives 0 decibels
    // and 0.5 about -6.
    return linear <= 0 ? silence : 20 * std::log10(linear);
}

float QelMusicController::GetVolumeInSetting() {
    return std::clamp(Preferences::GetFloat(musicVolumeKey, 1), 0.f, 1.f);
}

bool QelMusicController::IsMusicDisabled() {
    return Preferences::GetInt(musicDisabledKey) != 0;
}

void QelMusicController::UpdateMusicStatus() {
    // Saved first, because `GetWantedDecibels` reads the preference back.
    Preferences::SetInt(musicDisabledKey, QelCSUtils::IsMusicPlaying() ? 1 : 0);
    AudioMixer::Get().SetParameter(musicParameter, GetWantedDecibels());
}

void QelMusicController::SetMusicVolume(float level) {
    // The level is saved as given and clamped on reading: 1.5 is applied as 1.
    Preferences::SetFloat(musicVolumeKey, level);
    AudioMixer::Get().SetParameter(musicParameter, GetWantedDecibels());
}

void QelMusicController::SetSfxVolume(float decibels) {
    AudioMixer::Get().SetParameter(sfxParameter, decibels);
}

void QelMusicController::StartPlayListMusic(int playListIndex, bool rotatePlaylist) {
    PlayList* playList = FindPlayList(playListIndex);
    if (!playList || playListIndex == currentPlaylistIndex) return;
    // Set before the load, since `LoadCurrentTrack` finds its list and track through these fields.
    currentPlaylistIndex = playListIndex;
    currentSoundIndex = 0;
    missingTracksInARow = 0;
    if (randomPlayList) {
        RandomizeStringArray(playList->list);
        // The sort is stable, so tracks that have not been started keep their shuffled order at
        // the front. The others follow, the longest unheard first.
        std::ranges::stable_sort(playList->list, {}, GetLastStart);
    }
    LoadCurrentTrack(!rotatePlaylist);
}

void QelMusicController::PlayMusic(const AudioClip& clip) {
    if (!clip) return;
    // A load still under way would otherwise replace this clip when it arrives.
    StopLoading();
    placeholderIsDue = false;
    StartClip(clip);
    QelMemoryManager::Instance()->UnloadUnusedAssetsAsync();
}

void QelMusicController::PlayVictoryMusic(bool win) {
    // With no current list, the same list can be started again later. Clearing `musicPlaying`
    // keeps `OnFrame` and `OnProgramResumed` from playing anything after the jingle.
    currentPlaylistIndex = -1;
    musicPlaying = false;
    audioSource->SetLooping(false);
    LoadAndPlay(win ? "Victory_01" : "Defeat_01");
}

void QelMusicController::PlayRecruitMusic() {
    currentPlaylistIndex = -1;
    LoadAndPlay(recruitTrack);
}

void QelMusicController::LoadRecruitMusicClip(Callback<AudioClip> loaded) {
    // The callback also runs when the track is missing, and then gets an empty clip.
    if (loaded) return Load(recruitTrack, loaded);
    Load(recruitTrack, [this](AudioClip clip) { StartClip(clip); });
}

void QelMusicController::PlayTestMusic() {
    LoadAndPlay("MX_Frontend");
}

void QelMusicController::StopMusic() {
    // Two fades at once would both write the same mixer parameter.
    fading.Stop();
    fading = StartRoutine(Fade(false));
}

void QelMusicController::RestartMusic() {
    fading.Stop();
    fading = StartRoutine(Fade(true));
}

void QelMusicController::StopMusicImmediately() {
    if (!musicPlaying || !audioSource->IsPlaying() || IsLoading()) return;
    audioSource->Stop();
    // Otherwise `OnFrame` would take the silence for the end of a track and move the list on.
    musicPlaying = false;
}

void QelMusicController::PlayMusicImmediately() {
    if (musicPlaying || !CanStartAgain()) return;
    audioSource->Play();
    musicPlaying = true;
}

void QelMusicController::RandomizeStringArray(std::vector<std::string>& names) {
    // The partner comes from below `i`, not from `i` itself, which is what moves each name. Two
    // names simply swap; one name or none is left alone.
    for (int i = int(names.size()) - 1; i > 0; --i) std::swap(names[i], names[QelRandom::GetRandomIndex(i)]);
}

void QelMusicController::LoadPlaceholder() {
    // `Load` clears `placeholderIsDue`, so `OnFrame` asks for this only once. If the track is
    // missing, the first play list takes over.
    Load(placeHolderMusicName, [this](AudioClip clip) {
        if (clip) return StartClip(clip);
        StartPlayListMusic(0, true);
    });
}

void QelMusicController::LoadCurrentTrack(bool loop) {
    const PlayList& playList = playLists[currentPlaylistIndex];
    const bool repeats = loop || playList.loop || playList.list.size() == 1;
    // Remembered on request, not on arrival, so a missing track also moves to the back of the
    // order.
    RememberStart(playList.list[currentSoundIndex]);
    Load(playList.list[currentSoundIndex], [this, repeats](AudioClip clip) {
        // A missing track only raises the count. Once the source is idle, `OnFrame` tries the next
        // track while `musicPlaying` is set, and a track that arrives sets the count back to 0.
        missingTracksInARow = clip ? 0 : missingTracksInARow + 1;
        if (!clip) return;
        audioSource->SetLooping(repeats);
        musicPlaying = true;
        StartClip(clip);
    });
}

// Moves to the next track and shuffles at the end of the list. The count of misses ends the
// search: with three tracks, it gives up after six failures in a row.
void QelMusicController::AdvancePlayList() {
    PlayList* playList = FindPlayList(currentPlaylistIndex);
    // Across a shuffle, it can take two passes until every track has been tried.
    if (!playList || missingTracksInARow >= 2 * playList->list.size()) return;

    std::vector<std::string>& tracks = playList->list;
    // A copy, because the shuffle moves the strings about.
    const std::string ended = tracks[currentSoundIndex];
    if (++currentSoundIndex == tracks.size()) {
        RandomizeStringArray(tracks);
        // The shuffle can bring the last track to the front. If A, B, C becomes C, A, B, play goes
        // on with A, so that C is not heard twice in a row.
        currentSoundIndex = tracks.size() > 1 && tracks.front() == ended ? 1 : 0;
    }
    LoadCurrentTrack(false);
}

void QelMusicController::LoadAndPlay(std::string_view track) {
    // The old track ends at once and there is silence until the new one arrives, whereas a play
    // list leaves the old one playing during the load.
    audioSource->Stop();
    Load(track, [this](AudioClip clip) { StartClip(clip); });
}

void QelMusicController::Load(std::string_view track, ClipLoaded loaded) {
    placeholderIsDue = false;
    StopLoading();
    const std::string path = fmt::format("BGM/{}", track);
    // The path is captured by value because the load outlasts this call. Unused assets are
    // unloaded last, when `loaded` has had its chance to replace the old clip.
    const auto arrived = [path, loaded](AudioClip clip) {
        if (!clip) Log::Warning("There is no music \"{}\"", path);
        loaded(clip);
        QelMemoryManager::Instance()->UnloadUnusedAssetsAsync();
    };
    loadId = QelResourceManager::Instance()->StartLoadResourceRoutine<AudioClip>(
        QelResourceManager::MakeLooseRequest(path), {this, arrived});
}

bool QelMusicController::IsLoading() const {
    return QelResourceManager::Instance()->IsLoading(loadId);
}

void QelMusicController::StopLoading() {
    QelResourceManager::Instance()->StopLoadResourceRoutine(loadId, false);
}

void QelMusicController::StartClip(const AudioClip& clip) {
    // A failed load thus leaves the source and any start-up music as they are.
    if (!clip) return;
    for (IStartUpMusic* startUp : FindAll<IStartUpMusic>()) startUp->StopMusic();
    audioSource->SetClip(clip);
    audioSource->Play();
}

bool QelMusicController::CanStartAgain() const {
    return audioSource->GetClip() && !audioSource->IsPlaying() && !IsLoading();
}

// Null for -1, for an index out of range and for an empty list, so callers can rely on at least
// one track.
PlayList* QelMusicController::FindPlayList(int index) {
    const bool hasTracks = index >= 0 && index < std::ssize(playLists) && !playLists[index].list.empty();
    return hasTracks ? &playLists[index] : nullptr;
}

Routine QelMusicController::Fade(bool fadeIn) {
    // Starting from the present level lets a fade take over from an interrupted one without a
    // jump.
    const float initial = *AudioMixer::Get().GetParameter(musicParameter);
    for (float share = 0; share < 1;) {
        co_await NextFrame();
        // The cap makes the last pass write the goal itself. The way is even in decibels: from 0
        // to -144, half the time gives -72.
        share = std::min(share + World::GetClock().GetRealFrameTime() / fadeSeconds, 1.f);
        AudioMixer::Get().SetParameter(musicParameter,
                                       std::lerp(initial, fadeIn ? GetWantedDecibels() : silence, share));
    }
}
