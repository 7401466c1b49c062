#include "engine/sound/AudioClip.h"
#include "resources/ResourceTest.h"
#include "resources/loading/QelMemoryManager.h"
#include "resources/loading/TempCache.h"
#include "resources/quality/QelLODManager.h"
#include "support/LogCapture.h"

namespace {

using enum AssetBundleType;
using Prototype = Ref<SceneObject>;

class ResourceLoadsTest : public ResourceTest {
protected:
    int StartLoose(std::string path, bool retry = false) {
        return resources.StartLoadResourceRoutine(QelResourceManager::MakeLooseRequest(path, retry), Listen());
    }
};

TEST_F(ResourceLoadsTest, PathsInBundlesFollowTierAndType) {
    QelLODManager::SetLowEndForced(true);
    const std::tuple<const char*, AssetBundleType, const char*> cases[] = {
        {"UI/Icons/Coin", None, "Assets/_hirez/Resources/UI/Icons/Coin"},
        {"UI/Gems/Red", None, "Assets/_lowrez/Resources/UI/Gems/Red"},
        {"Store/Banner", OnDemandLoose, "Assets/_lowrez/OnDemandLoose/Resources/Store/Banner"},
        {"Characters/Hero", OnDemandBundle, "Assets/_hirez/ODB/Resources/Characters/Hero"},
        {"Intro", Streaming, "Assets/_lowrez/Resources/Intro"},
        {"Assets/Resources/Coin", None, "Assets/_hirez/Resources/Coin"},
        {"Assets/Other/Coin", OnDemandLoose, "Assets/Other/Coin"},
    };
    for (const auto& [path, type, full] : cases) EXPECT_EQ(QelResourceManager::FixPath(path, false, type), full);

    const std::pair<const char*, const char*> lowNames[] = {
        {"UI/Gems/Red", "UI/Gems/low_Red"}, {"UI/low_Red", "UI/low_Red"}, {"Red", "low_Red"}, {"low_Red", "low_Red"}};
    for (const auto& [name, low] : lowNames) EXPECT_EQ(QelResourceManager::GetResourceName(name, true), low);
}

TEST_F(ResourceLoadsTest, OnlyALowEndDeviceGetsLowVariantsAndLightenedTemplates) {
    WriteAsset("templates/tile.json", R"({"name": "Rich"})");
    WriteAsset("templates/low_tile.json", R"({"name": "Cheap"})");
    WriteAsset("templates/hall.json", R"({"children": [{"name": "Fog", "tag": "DestroyInLow"},
                                                       {"name": "Rain", "tag": "DestroyInLow", "active": false}]})");
    const auto isOn = [](const char* part) {
        return QelResourceManager::LoadResource<Prototype>("hall")->FindByName(part)->IsActiveSelf();
    };
    for (const bool isLow : {false, true, false}) {
        QelLODManager::SetLowEndForced(isLow);
        EXPECT_EQ(QelResourceManager::LoadResource<Prototype>("tile")->GetName(), isLow ? "Cheap" : "Rich");
        EXPECT_EQ(isOn("Fog"), !isLow);
        EXPECT_FALSE(isOn("Rain"));
        EXPECT_FALSE(QelResourceManager::LoadResource<Prototype>("nothing"));
    }
}

TEST_F(ResourceLoadsTest, BundleModeSwitchesOffOnlyByForce) {
    resources.SetUsingAssetBundles(true, true);
    EXPECT_FALSE(resources.IsUsingAssetBundles());
    resources.useLocalResources = false;
    resources.SetUsingAssetBundles(true, false);
    resources.SetUsingAssetBundles(false, false);
    EXPECT_TRUE(resources.LoadSSFromODB());
    resources.SetUsingAssetBundles(false, true);
    EXPECT_FALSE(resources.LoadSSFromODB());
}

TEST_F(ResourceLoadsTest, EveryLoadCallsBackOnceAndLater) {
    EXPECT_EQ(StartLoose("gems/red"), 1);
    EXPECT_EQ(StartLoose("gems/missing"), 2);
    EXPECT_EQ(heard, Names{});
    RunFrames(3);
    EXPECT_EQ(heard, (Names{"gems/red", "none"}));
    EXPECT_FALSE(resources.IsLoading(2));
}

TEST_F(ResourceLoadsTest, ABrokenFileIsLoggedAndEndsTheWait) {
    WriteAsset("art/broken.png", "\x89PNG and no more");
    const LogCapture log;
    const RoutineHandle waiter = World::StartRoutine(resources.EnumerateLoadResourceRoutine(StartLoose("broken")));
    EXPECT_TRUE(waiter.IsActive());
    RunFrames(3);
    EXPECT_EQ(heard, Names{"broken"}) << "a picture that shows nothing";
    EXPECT_EQ(waiter.GetState(), RoutineState::Finished);
    EXPECT_EQ(log.errors.size(), 1u);
}

TEST_F(ResourceLoadsTest, StoppingLooseLoadsSparesTheOthers) {
    StartLoose("gems/red");
    const int spared = resources.StartLoadResourceRoutine({.path = "gems/blue"}, Listen());
    resources.ForceStopAllResourceRoutines(true);
    EXPECT_FALSE(resources.IsLoading(spared));
    RunFrames(3);
    EXPECT_EQ(heard, Names{"gems/blue"});
}

TEST_F(ResourceLoadsTest, WhatABundleBringsComesByTheSamePath) {
    FakeBundleSource& server = AddServer();
    server.heldPath = QelResourceManager::FixPath("gems/red", false, OnDemandLoose);
    StartLoose("gems/red");
    StartLoose("Store/Banner");
    RunFrames(3);
    EXPECT_EQ(server.requested, Names{"ondemandloose/store/banner.high"});
    EXPECT_EQ(server.queuedUnloads, Names{});

    WriteAsset("art/Store/Banner.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 8 8"/>)");
    server.FinishDownloads(Outcome::Done);
    RunFrames(2);
    EXPECT_EQ(heard, (Names{"gems/red", "Store/Banner"}));
    EXPECT_EQ(server.queuedUnloads, server.requested);
}

TEST_F(ResourceLoadsTest, WithLocalResourcesOnlyPackagesAreDownloaded) {
    FakeBundleSource& server = AddServer();
    resources.useLocalResources = true;
    StartLoose("gems/red");
    resources.StartLoadResourceRoutine({.path = "gems/blue", .bundle = {"odb/blue", OnDemandBundle}}, Listen());
    RunFrames(3);
    EXPECT_EQ(server.requested, Names{"odb/blue"});
}

TEST_F(ResourceLoadsTest, FailedDownloadsShareOnePromptAndRetryUntilTheyCome) {
    FakeBundleSource& server = AddServer();
    const LogCapture log;
    StartLoose("gems/red", true);
    StartLoose("gems/blue", true);
    StartLoose("gems/green", false);
    RunFrames(2);
    for (const size_t round : {1, 2}) {
        server.FinishDownloads(Outcome::Failed);
        RunFrames(3);
        ASSERT_EQ(server.alerts.size(), round);
        EXPECT_TRUE(server.downloads.empty());
        server.openAlert.Done();
        RunFrames(4);
        EXPECT_EQ(server.downloads.size(), 2u);
    }
    EXPECT_THAT(server.alerts[0], testing::EndsWith("\nondemandloose/gems/red.high"));
    server.FinishDownloads(Outcome::Done);
    RunFrames(2);
    EXPECT_THAT(heard, testing::UnorderedElementsAre("gems/green", "gems/red", "gems/blue"));
}

TEST_F(ResourceLoadsTest, LoadsAndTheReleaseOfMemoryWaitForEachOther) {
    FakeBundleSource& server = AddServer();
    StartLoose("gems/red");
    RunFrames(2);
    QelMemoryManager::Instance()->UnloadUnusedAssetsAsync();
    QelMemoryManager::Instance()->UnloadUnusedAssetsAsync();
    StartLoose("gems/blue");
    RunFrames(3);
    EXPECT_EQ(server.unloadCount, 0);
    EXPECT_EQ(server.requested.size(), 1u);
    EXPECT_EQ(resources.GetCurrentlyLoadingCount(), 1);

    server.FinishDownloads(Outcome::Done);
    RunFrames(4);
    EXPECT_EQ(server.unloadCount, 1);
    EXPECT_EQ(server.requested.size(), 2u);
}

TEST_F(ResourceLoadsTest, MusicThatIsBeingSynthesisedHoldsUpNoReleaseAndSoNoPicture) {
    const Hold speakers = AudioClip::PrepareOnLoad();
    resources.StartLoadResourceRoutine<AudioClip>({.path = "BGM/MX_Battle"}, {});
    RunFrames(2);
    QelMemoryManager::Instance()->UnloadUnusedAssetsAsync();
    StartLoose("gems/red");
    RunFrames(4);
    EXPECT_EQ(heard, Names{"gems/red"});
}

TEST_F(ResourceLoadsTest, TheTemporaryCacheKeepsToItsFolder) {
    TempCache::SaveTempCacheData("manifest", "one");
    TempCache::SaveTempCacheData("odl/manifest", "two");
    TempCache::SaveTempCacheData("../outside", "three");
    EXPECT_EQ(TempCache::LoadTempCacheData("manifest"), "one");
    EXPECT_FALSE(std::filesystem::exists(UserFolder::Locate("cache/outside")));

    TempCache::PurgeAllTempCacheData();
    EXPECT_EQ(TempCache::LoadTempCacheData("manifest"), std::nullopt);
    EXPECT_EQ(TempCache::LoadTempCacheData("odl/manifest"), "two");
}

}  // namespace
