/*
 * Takes the game from its launch to the first scene. The expansion file, the version file, the
 * device's list of bundles and the first music track are loaded in turn, then resources are
 * switched to bundles and the next scene starts. The expansion file, the version file and the
 * bundles are asked for again, with an alert in between, until they arrive, so a failure holds up
 * the start but does not skip a step. The packages of the required wrestlers follow on request,
 * one after the other, and the progress counters tell how far both stages are.
 */
#include "downloads/GRAssetBundleDownloader.h"

#include "core/events/QelDebug.h"
#include "core/text/QelLocalization.h"
#include "downloads/QelAssetBundleManager.h"
#include "downloads/QelOBBDownloader.h"
#include "downloads/QelWWWManager.h"
#include "engine/files/Assets.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "frontend/loading/LoadingAnimPanelController.h"
#include "frontend/loading/SlideShowController.h"
#include "net/transport/JVSettings.h"
#include "resources/bundles/BundleNames.h"
#include "resources/bundles/ODBPackageInfo.h"
#include "resources/loading/IAlertService.h"
#include "resources/loading/QelResourceManager.h"
#include "resources/quality/QelLODManager.h"
#include "services/analytics/GRAnalyticsManager.h"
#include "services/analytics/TechnicalEvents.h"
#include "superstars/tables/SSGroupData.h"
#include "superstars/tables/lineups/RequiredWrestlerData.h"
#include "superstars/tables/looks/SkinVisualData.h"
#include "tutorial/tables/TipsData.h"
#include "ui/framework/scenes/QelSceneManager.h"
#include "ui/framework/screens/ITutorial.h"

COMPONENT(GRAssetBundleDownloader);

namespace {

// An alert's title ends with one of these, which tells the support where the start-up has stopped.
constexpr int startUpBundleError = 1;
constexpr int characterBundleError = 3;
constexpr int versionFileError = 80;

/// Ends when the player has pressed "retry".
Routine ShowMessage(std::string title, std::string body) {
    QelDebug::LogCriticalError(title + " - " + body);
    const std::string button = QelLocalization::Get("!!BUTTON_RETRY");
    // The lambda refers to the routine's own variables. They stay alive because the routine waits
    // here until the alert has closed.
    co_await Answer([&](Completion closed) { Neighbour<IAlertService>().ShowAlert(title, body, button, closed); });
    co_await NextFrame();  // an alert that closes at once must not make the downloads spin
}

// The code stands in brackets after the title, so a version file that fails to load gives a title
// ending in "(80)".
Routine ShowDownloadError(int errorCode) {
    return ShowMessage(fmt::format("{} ({})", QelLocalization::Get("!!ERROR_LOADING_ASSETS_TITLE"), errorCode),
                       QelLocalization::Get("!!ERROR_LOADING_ASSETS_BODY"));
}

Routine ShowConnectionError() {
    const std::string title = QelLocalization::Get("!!WARNING_CONNECTIONERROR");
    const std::string body = QelLocalization::Get("!!WARNING_CONNECTIONERROR_DESC");
    Analytics::TrackErrorNotification("no_connection", "", title, body);
    // The texts are passed by value, so the routine that is returned keeps its own and does not
    // depend on the variables here.
    return ShowMessage(title, body);
}

// Without the settings file or the entry, the path is empty. It is copied into a string because
// the document ends with this function.
std::string ReadFirstMusicPath() {
    const std::optional<JsonDocument> settings = Assets::TryReadJson("asset_bundle_settings.json");
    return std::string(settings ? settings->GetRoot()["first_music_path"].AsText("") : "");
}

/// Empty for a row whose group is unknown, and for a kind of asset that has no package.
std::string GetPackageName(const RequiredWrestlerData& row) {
    const SSGroupData* group = SSGroupDataManager::Instance().GetData(row.ID, AllowNull);
    const SkinVisualData* skin = group ? group->DefaultSkinData : nullptr;
    if (!skin) return {};
    const std::string model = BundleNames::GetCharacterAssetBundleName(skin->SkinGroup, skin->Template);
    const std::string allInOne =
        BundleNames::GetBundleNameByPackageType(ODBPackageType::ALLINONE, group->AllInOnePackageName);
    // Both `_Tex` kinds start from the name of their plain counterpart and turn it into that of
    // its variant.
    switch (row.AssetBundleType) {
        using enum AssetBundleAssetType;
    case Character: return model;
    case Character_Tex: return BundleNames::GetHiLoVariantAssetBundleName(model);
    case AllInOne: return allInOne;
    case AllInOne_Tex: return BundleNames::GetHiLoVariantAssetBundleName(allInOne);
    default: return {};
    }
}

std::vector<std::string> ListCharacterPackages() {
    std::vector<std::string> names;
    for (const RequiredWrestlerData* row : RequiredWrestlerDataManager::Instance().GetDatabase()) {
        std::string name = GetPackageName(*row);
        // Several rows can lead to the same package, which must be loaded and counted only once.
        // The names "a", "b", "a" and an empty one give "a" and "b", in the order of the table.
        if (!name.empty() && std::ranges::count(names, name) == 0) names.push_back(std::move(name));
    }
    return names;
}

}  // namespace

void GRAssetBundleDownloader::Describe(Fields& f) {
    Singleton::Describe(f);
    FIELDS(f, nextSceneToLoad, bundles, musicAudioSource, progressScreen);
}

void GRAssetBundleDownloader::OnCreate() {
    Singleton::OnCreate();
    // `LoadLevel` changes the scene at the end of the start-up. Without this line the music and
    // the later character downloads would go with the old scene.
    World::KeepAcrossScenes(GetObject());
    Analytics::ReportStartupTime("LAUNCH");
    QelMusicController::UpdateMusicStatus();
    musicAudioSource->SetGroup(MixerGroup::Music);
}

void GRAssetBundleDownloader::OnFirstFrame() {
    if (const auto title = LoadingAnimPanelController::Instance()) title->ShowAnimPanel();
    StartRoutine(DownloadStartUpBundles());
}

Routine GRAssetBundleDownloader::DownloadStartUpBundles() {
    // The time that is reported at the end covers the whole start-up, including the waits for the
    // player to press "retry".
    const double startTime = World::GetClock().GetRealTime();
    Analytics::ReportStartupTime("DOWNLOAD_READY");
    bundles->PrepareCache(JVSettings::clientVersion);

    // The order counts: the version file tells the base URLs that later downloads need. The
    // progress rises by one after each of the four steps, so repeated attempts within a step do
    // not move it.
    co_await EnsureExpansionFile();
    ++currentLoadProgress;
    co_await LearnBaseURLs();
    ++currentLoadProgress;
    co_await bundles->LoadDeviceList();
    ++currentLoadProgress;
    GRAnalyticsManager::Instance()->SetProperty("asset_bundle", QelLODManager::IsLowEndDevice() ? "low" : "high");
    co_await LoadFirstTrack();
    ++currentLoadProgress;

    const Ref<QelResourceManager> resources = QelResourceManager::Instance();
    // Both settings have to be in place before `LoadLevel`, since the next scene is to get its
    // resources from bundles.
    resources->useLocalResources = false;
    resources->SetUsingAssetBundles(true, false);
    Analytics::ReportStartupTime("DOWNLOAD_ASSETBUNDLE");
    Analytics::TrackLoadingEnds(static_cast<float>(World::GetClock().GetRealTime() - startTime), "StartupAssetBundles");
    QelSceneManager::Instance()->LoadLevel(nextSceneToLoad);
}

Routine GRAssetBundleDownloader::EnsureExpansionFile() {
    for (std::string error;;) {
        co_await QelOBBDownloader::DownloadOBB(&error);
        // An empty error means success. Any other is shown as the body of the alert, and then the
        // download is tried again.
        if (error.empty()) co_return;
        co_await ShowMessage("OBB download failed.", error);
    }
}

Routine GRAssetBundleDownloader::LearnBaseURLs() {
    for (WWWInfo www;;) {
        co_await bundles->ReadVersionFile(JVSettings::odlVersionUrl, &www);
        if (www.error.empty()) co_return;
        Log::Warning("The version file did not load: {}", www.error);
        // An unreachable server gets the alert about the connection, which has no code. Other
        // errors get the one with the code of the version file. After either, the loop reads the
        // file again.
        if (www.IsUnreachable()) {
            co_await ShowConnectionError();
        } else {
            co_await ShowDownloadError(versionFileError);
        }
    }
}

// The name is taken by value because the routine has to keep it while it waits for the player.
Routine GRAssetBundleDownloader::WaitForDiskSpace(std::string bundleName) {
    const std::string title = QelLocalization::Get("!!ERROR_LOADING_ASSETS_TITLE");
    const std::string body = QelLocalization::Get("!!ERROR_LOADING_ASSETS_BODY_NO_SPACE");
    // The space is measured again after each alert, so the player can make room and press "retry".
    // If there is room at once, no alert appears.
    while (bundles->IsDiskSpaceFull()) {
        Analytics::ReportStartupTime("DISK_FULL : Before " + bundleName);
        co_await ShowMessage(title, body);
    }
}

// The track entertains a player who has downloads to wait for, so it plays only when it had to be downloaded itself.
Routine GRAssetBundleDownloader::LoadFirstTrack() {
    const ResourceRequest track = QelResourceManager::MakeLooseRequest(ReadFirstMusicPath());
    // A full disk is dealt with before the download, so that the player reads about the missing
    // space and not about a general loading error.
    co_await WaitForDiskSpace(track.bundle.name);
    Analytics::ReportStartupTime("BUNDLE_DL_START : " + track.bundle.name);
    co_await InsistOnBundle(track.bundle, startUpBundleError);

    if (bundles->GetDownloadCount() > 0) {
        musicAudioSource->SetClip(QelResourceManager::LoadResource<AudioClip>(track.path));
        musicAudioSource->Play();
    }
    // The bundle is unloaded whether the track plays or not, but only after the clip has been
    // taken from it.
    bundles->UnloadAssetBundle(track.bundle.name);
}

Routine GRAssetBundleDownloader::InsistOnBundle(BundleRequest bundle, int errorCode) {
    // Anything but `Done` counts as a failure and leads to the alert, followed by another attempt.
    // The routine therefore ends only with the bundle loaded, and callers need no check of their
    // own.
    for (Outcome outcome = Outcome::Failed;;) {
        co_await Answer([&](Completion loaded) { bundles->LoadAssetBundle(bundle, loaded); }, &outcome);
        if (outcome == Outcome::Done) co_return;
        co_await ShowDownloadError(errorCode);
    }
}

void GRAssetBundleDownloader::LoadCharacterAssetBundles() {
    // A call during the downloads changes nothing. Once they have ended, another call goes through
    // the list again.
    if (!loadingCharacters.IsActive()) loadingCharacters = StartRoutine(LoadCharacters(ListCharacterPackages()));
}

Routine GRAssetBundleDownloader::LoadCharacters(std::vector<std::string> bundleNames) {
    // The total is set before the first download, so with five packages the progress runs from 0
    // of 5 to 5 of 5. An empty list leaves both counters at 0.
    totalCharLoadProgress = static_cast<int>(bundleNames.size());
    charLoadProgress = 0;
    // A new player's first fight needs the packages at once. Anyone else only needs them in the cache.
    const bool isNewPlayer = !Neighbour<ITutorial>().IsFTUEComplete();
    const bool showsTips = isNewPlayer && !bundleNames.empty();
    if (showsTips) SlideShowController::Start(TipsType::BeforeFTUE);

    for (const std::string& name : bundleNames) {
        const BundleRequest package{.name = name, .type = AssetBundleType::OnDemandBundle};
        // The packages are loaded one at a time, so one that fails holds up those after it until a
        // retry succeeds.
        co_await InsistOnBundle(package, characterBundleError);
        if (!isNewPlayer) bundles->QueueUnload(name);
        ++charLoadProgress;
    }
    // The slide show is stopped only if it was started here, so one that belongs to another part
    // of the game goes on.
    if (showsTips) SlideShowController::Stop();
}

// The screen is destroyed and not just switched off, so it cannot be shown again afterwards.
void GRAssetBundleDownloader::HideProgress() {
    if (progressScreen) Destroy(*progressScreen);
}

bool GRAssetBundleDownloader::IsMusicPlaying() const {
    return musicAudioSource->IsPlaying();
}

void GRAssetBundleDownloader::StopMusic() {
    musicAudioSource->Stop();
    // Taking the clip away lets go of the track. To play it again, it would have to be loaded and
    // set anew.
    musicAudioSource->SetClip({});
}
