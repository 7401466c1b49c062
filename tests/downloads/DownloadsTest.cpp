#include "core/language/Language.h"
#include "core/tables/ContentFolder.h"
#include "downloads/GRAssetBundleDownloader.h"
#include "downloads/QelAssetBundleManager.h"
#include "downloads/QelOBBDownloader.h"
#include "downloads/QelWWWManager.h"
#include "downloads/screens/GRAssetBundleDownloaderUI.h"
#include "engine/files/Assets.h"
#include "engine/files/AtomicFile.h"
#include "engine/storage/Preferences.h"
#include "engine/storage/UserFolder.h"
#include "net/transport/JVSettings.h"
#include "resources/loading/IAlertService.h"
#include "resources/loading/QelResourceManager.h"
#include "support/Eventually.h"
#include "support/LogCapture.h"
#include "support/OnlineTest.h"
#include "support/TextTables.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr std::string_view trackFile = "sounds/BGM/Defeat_01.json";

/// A player who presses "retry" only when the test says so.
class PatientPlayer : public Component, public IAlertService {
public:
    void ShowAlert(std::string title, std::string, std::string, Completion closed) override {
        alerts.push_back(title);
        retry = closed;
    }

    std::vector<std::string> alerts;
    Completion retry;
};

class DownloadsTest : public OnlineTest {
protected:
    DownloadsTest() { Language::ReloadLanguage(); }

    /// Starts as the asset-loader scene does, after ending what an earlier start has left.
    void Launch() {
        if (downloader) Destroy(downloader->GetObject());
        Build(R"({"use": "downloads/downloader", "nextSceneToLoad": ""})");
        downloader = GRAssetBundleDownloader::Instance();
        bundles = QelAssetBundleManager::Instance();
    }
    bool IsThrough() const { return downloader->currentLoadProgress == downloader->totalLoadProgress; }
    void LaunchAndWait() {
        Launch();
        ASSERT_TRUE(RunUntil([&] { return IsThrough(); }));
    }

    /// Gives how the load has ended.
    Outcome Load(const BundleRequest& bundle) {
        std::optional<Outcome> outcome;
        bundles->LoadAssetBundle(bundle, Completion([&](Outcome how) { outcome = how; }));
        EXPECT_TRUE(RunUntil([&] { return outcome.has_value(); }, 100));
        return outcome.value_or(Outcome::Dropped);
    }

    const LogCapture log;
    const ResourceRequest track = QelResourceManager::MakeLooseRequest("BGM/Defeat_01");
    Ref<PatientPlayer> player = SceneObject::Create("Player")->AddComponent<PatientPlayer>();
    Ref<GRAssetBundleDownloader> downloader;
    Ref<QelAssetBundleManager> bundles;
};

TEST_F(DownloadsTest, ASecondStartDownloadsNothingAndWaitsForNothing) {
    LaunchAndWait();
    EXPECT_TRUE(downloader->IsMusicPlaying());
    EXPECT_EQ(Load(track.bundle), Outcome::Done);
    EXPECT_EQ(bundles->GetDownloadCount(), 2);

    Launch();
    EXPECT_FALSE(Assets::Find(trackFile));
    RunFrames(6);
    EXPECT_TRUE(IsThrough());
    EXPECT_FALSE(downloader->IsMusicPlaying());
    EXPECT_EQ(Load(track.bundle), Outcome::Done);
    EXPECT_TRUE(Assets::Find(trackFile));
    EXPECT_EQ(bundles->GetDownloadCount(), 0);
    EXPECT_THAT(log.warnings, IsEmpty());
}

TEST_F(DownloadsTest, AnotherVersionOfTheGameStartsWithAnEmptyCache) {
    LaunchAndWait();
    Preferences::SetString("GRAssetBundleDownloader_ClientVersionString", "0.1");
    LaunchAndWait();
    EXPECT_EQ(bundles->GetDownloadCount(), 1);
}

TEST_F(DownloadsTest, EachFailureOfTheStartUpIsShownOnceAndRetryGoesOn) {
    const struct {
        ServerFault fault;
        const char* pathPart;
        const char* alert;
    } cases[] = {
        {ServerFault::Rubbish, "gr_ODL_version", "Download failed (80)"},
        {ServerFault::Busy, "gr_ODL_version", "Download failed (80)"},
        {ServerFault::Half, "overture", "Download failed (1)"},
        {ServerFault::Rubbish, "overture", "Download failed (1)"},
        {ServerFault::Escape, "overture", "Download failed (1)"},
    };
    for (const auto& [fault, pathPart, alert] : cases) {
        SCOPED_TRACE(fmt::format("{} at {}", GetEnumName(fault), pathPart));
        std::filesystem::remove_all(UserFolder::Locate("cache"));
        server.Spoil({.fault = fault, .pathPart = pathPart});
        Launch();
        RunSeconds(1);
        EXPECT_THAT(std::exchange(player->alerts, {}), ElementsAre(alert));
        EXPECT_FALSE(std::filesystem::exists(UserFolder::Locate("cache/bundles")));
        player->retry.Done();
        EXPECT_TRUE(RunUntil([&] { return IsThrough(); }));
    }
}

TEST_F(DownloadsTest, WhatTheServerCannotGiveIsDoneWithoutAfterASecondTry) {
    for (const char* pathPart : {"overture", "Android/Android"}) {
        SCOPED_TRACE(pathPart);
        std::filesystem::remove_all(UserFolder::Locate("cache"));
        server.Spoil({.fault = ServerFault::Rubbish, .pathPart = pathPart, .times = 20});
        Launch();
        RunSeconds(1);
        player->retry.Done();
        EXPECT_TRUE(RunUntil([&] { return IsThrough(); }));
        EXPECT_THAT(std::exchange(player->alerts, {}), ElementsAre("Download failed (1)"));
    }
}

TEST_F(DownloadsTest, WithoutAServerOrDiskSpaceThePlayerCanTryAgain) {
    server.Kill();
    Launch();
    bundles->minimumDiskSpace = std::numeric_limits<uintmax_t>::max();
    RunSeconds(1);
    server.Start();
    player->retry.Done();
    RunSeconds(1);
    EXPECT_THAT(player->alerts, ElementsAre(testing::Not(testing::HasSubstr("Download")), "Download failed"));
    EXPECT_FALSE(IsThrough());

    bundles->minimumDiskSpace = 0;
    player->retry.Done();
    EXPECT_TRUE(RunUntil([&] { return IsThrough(); }));
}

TEST_F(DownloadsTest, ADamagedCopyOfAManifestIsFetchedAgain) {
    LaunchAndWait();
    for (const char* file : {"Android", "Android.GrindleEtag"}) {
        ASSERT_TRUE(WriteFileAtomically(UserFolder::Locate("cache/ManifestCache") / file, "\1"));
        LaunchAndWait();
        EXPECT_THAT(player->alerts, IsEmpty()) << file;
    }
}

TEST_F(DownloadsTest, ALoadThatIsStoppedLeavesTheDownloadToTheNext) {
    LaunchAndWait();
    server.Spoil({.fault = ServerFault::Delay, .pathPart = "defeat", .number = 2});
    QelResourceManager& resources = *QelResourceManager::Instance();
    const int stopped = resources.StartLoadResourceRoutine<AudioClip>(track, {});
    RunSeconds(1);
    resources.StopLoadResourceRoutine(stopped, false);

    AudioClip heard;
    resources.StartLoadResourceRoutine<AudioClip>(track, {&resources, [&](AudioClip clip) { heard = clip; }});
    EXPECT_TRUE(Eventually([&] { return RunFrames(), static_cast<bool>(heard); }));
    EXPECT_EQ(bundles->GetDownloadCount(), 2);

    RunSeconds(QelAssetBundleManager::idleSeconds + 1);
    EXPECT_FALSE(bundles->IsAssetBundleLoaded(track.bundle.name));
}

TEST_F(DownloadsTest, AStalledDownloadStartsAgainThreeTimesAndThenFails) {
    LaunchAndWait();
    server.Spoil({.fault = ServerFault::Delay, .pathPart = "defeat", .number = 60, .times = 7});
    EXPECT_EQ(Load(track.bundle), Outcome::Failed);
    EXPECT_EQ(Load(track.bundle), Outcome::Done);
}

TEST_F(DownloadsTest, AManifestOutlivesAFailedRevalidation) {
    LaunchAndWait();
    World::GetClock().SkipRealTime(QelAssetBundleManager::revalidationSeconds);
    server.Spoil({.fault = ServerFault::Busy, .pathPart = "Android/Android", .times = 2});
    EXPECT_EQ(Load(QelResourceManager::MakeLooseRequest("gems/red").bundle), Outcome::Done);
    RunSeconds(1);
    EXPECT_EQ(log.warnings.size(), 2u);
    EXPECT_EQ(Load(track.bundle), Outcome::Done);
    EXPECT_TRUE(bundles->HoldsResource(QelResourceManager::FixPath(track.path, false, track.bundle.type)));
}

TEST_F(DownloadsTest, DownloadsBeyondTheLimitWaitTheirTurn) {
    server.Spoil({.fault = ServerFault::Delay, .pathPart = "version", .number = 3, .times = QelWWWManager::mostAtOnce});
    std::vector<WWWInfo> downloads(QelWWWManager::mostAtOnce + 1);
    std::vector<RoutineHandle> routines;
    for (WWWInfo& www : downloads)
        routines.push_back(World::StartRoutine(QelWWWManager::Download(JVSettings::odlVersionUrl, "", &www)));
    RunSeconds(1);
    EXPECT_TRUE(routines.back().IsActive());
    routines.front().Stop();
    RunFrames(3);
    EXPECT_EQ(downloads.back().response.status, 200);
    for (RoutineHandle& routine : routines) routine.Stop();
}

TEST_F(DownloadsTest, TheRequiredSuperstarsPackagesAreInsistedOn) {
    const TextTables emptiedAtTheEnd;
    Tables::LoadAll(ContentFolder::Demo());
    LaunchAndWait();
    server.Spoil({.fault = ServerFault::Half, .pathPart = "odb/characters"});
    downloader->LoadCharacterAssetBundles();
    RunSeconds(1);
    EXPECT_THAT(player->alerts, ElementsAre("Download failed (3)"));
    EXPECT_TRUE(downloader->IsBusyDownloadingCharacterAssetBundles());

    player->retry.Done();
    EXPECT_TRUE(RunUntil([&] { return !downloader->IsBusyDownloadingCharacterAssetBundles(); }));
    EXPECT_TRUE(Assets::Find("templates/AnimPackage/Comet/Comet.json"));
    bundles->UnloadQueuedAssetBundles();
    EXPECT_FALSE(Assets::Find("templates/AnimPackage/Comet/Comet.json"));
}

TEST(VersionFileTest, NamesAbsoluteAndRelativeFolders) {
    constexpr std::string_view ownUrl = "http://localhost/files/version.json";
    const VersionFile version = VersionFile::Parse(
        R"({"odl_url_base": "http://127.0.0.1/loose", "odl_change_list": 12, "odb_url_base": "odb/", "odb_change_list": "b"})",
        ownUrl);
    EXPECT_EQ(version.odlAssetBundleURL, "http://127.0.0.1/loose/12/");
    EXPECT_EQ(version.odbAssetBundleURL, "http://localhost/files/odb/b/");
    EXPECT_EQ(version.deviceListURL, "");
    for (const char* broken : {"", "[]", R"({"odl_url_base": "a", "odb_url_base": "b", "odl_change_list": 1})"})
        EXPECT_ANY_THROW(VersionFile::Parse(broken, ownUrl)) << broken;
}

TEST(DownloadProgressTest, EachPhaseFillsItsShareOfTheBar) {
    using enum ABLoadingPhase;
    EXPECT_FLOAT_EQ(GRAssetBundleDownloaderUI::GetProgress(InitialAB, {2, 4}), 0.05f);
    EXPECT_FLOAT_EQ(GRAssetBundleDownloaderUI::GetProgress(DataLoading, {40, 80}), 0.5f);
    EXPECT_FLOAT_EQ(GRAssetBundleDownloaderUI::GetProgress(CharacterODB, {0, 0}), 0.9f);
    EXPECT_FLOAT_EQ(GRAssetBundleDownloaderUI::GetProgress(SceneLoading, {}), 1);
}

class FakeExpansionStore : public Component, public IExpansionFileStore {
public:
    std::optional<std::filesystem::path> GetExpansionFolder() const override { return folder; }
    bool HasMainFile(const std::filesystem::path&) const override { return hasFile; }
    void Fetch() override { ++fetchCount; }

    std::optional<std::filesystem::path> folder;
    bool hasFile = false;
    int fetchCount = 0;
};

TEST_F(DownloadsTest, TheStartUpWaitsForAnExpansionFileButNotForEver) {
    const Ref<FakeExpansionStore> store = SceneObject::Create("Store")->AddComponent<FakeExpansionStore>();
    Launch();
    RunSeconds(1);
    EXPECT_THAT(player->alerts, ElementsAre("OBB download failed."));

    store->folder = "storage";
    player->retry.Done();
    RunSeconds(QelOBBDownloader::timeLimit * 1.1);
    EXPECT_EQ(player->alerts.size(), 2u);
    EXPECT_EQ(store->fetchCount, 1);

    player->retry.Done();
    RunSeconds(1);
    store->hasFile = true;
    EXPECT_TRUE(RunUntil([&] { return IsThrough(); }));
}

}  // namespace
