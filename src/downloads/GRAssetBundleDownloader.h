#pragma once

#include "core/Singleton.h"
#include "resources/audio/QelMusicController.h"
#include "resources/bundles/IBundleSource.h"

class QelAssetBundleManager;

/// Brings the client from its launch to where every asset can be loaded, and then loads the start-up scene. Later it
/// preloads the packages of the superstars that every player needs. Each failure is shown to the player, whose "retry"
/// repeats that step alone. It lives from the asset-loader scene until the app reloads.
class GRAssetBundleDownloader : public Singleton<GRAssetBundleDownloader>, public IStartUpMusic {
public:
    /// The steps are the expansion file, the version file, the list of devices and the first track.
    static constexpr int totalLoadProgress = 4;

    int currentLoadProgress = 0;
    int totalCharLoadProgress = 0;
    int charLoadProgress = 0;

    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnFirstFrame() override;

    /// Called by the connect screen once the tables are in.
    void LoadCharacterAssetBundles();
    bool IsBusyDownloadingCharacterAssetBundles() const { return loadingCharacters.IsActive(); }
    /// Takes the progress bar away for good.
    void HideProgress();

    bool IsMusicPlaying() const override;
    void StopMusic() override;

private:
    Routine DownloadStartUpBundles();
    Routine EnsureExpansionFile();
    Routine LearnBaseURLs();
    Routine WaitForDiskSpace(std::string bundleName);
    Routine LoadFirstTrack();
    Routine LoadCharacters(std::vector<std::string> bundleNames);
    Routine InsistOnBundle(BundleRequest bundle, int errorCode);

    std::string nextSceneToLoad;
    Ref<QelAssetBundleManager> bundles;
    Ref<AudioSource> musicAudioSource;
    Ref<SceneObject> progressScreen;

    RoutineHandle loadingCharacters;
};
