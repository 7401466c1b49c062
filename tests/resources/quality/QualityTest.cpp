/*
 * Checks how the quality tier is chosen and what it changes in a scene. The first tests feed in
 * device figures, a device list or saved options and read the answers of the static questions. The
 * later ones force the tier or call the low-end manager, then look at particles, lights, cameras
 * and heavy objects. The tier manager is a shared instance, so the tests that loop over devices or
 * options destroy it after each case.
 */
#include "engine/effects/ParticleSystem.h"
#include "engine/figures/ClayRenderer.h"
#include "engine/graphics/RenderTexture.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/CameraView.h"
#include "engine/rendering/Light.h"
#include "engine/storage/Preferences.h"
#include "resources/quality/DeviceInfo.h"
#include "resources/quality/LowEndManager.h"
#include "resources/quality/QelLODConfigManager.h"
#include "resources/quality/QelLODManager.h"
#include "support/Eventually.h"
#include "support/LogCapture.h"
#include "support/SceneTest.h"

namespace {

using QualityTest = SceneTest;

TEST_F(QualityTest, AnyOneWeaknessMakesADeviceLowEnd) {
    // Each row holds a device, whether it is low end, and whether its processor counts as high.
    // The rows sit on the limits: a width of 512, 1024 MB or 2000 MHz is still low, and one more
    // of each is not. With 1023 MB of graphics memory the second answer is lost, but the device is
    // not low end.
    const std::tuple<DeviceInfo, bool, bool> cases[] = {
        {{}, false, true},
        {{.screenWidth = 512}, true, false},
        {{.memoryMB = 1024}, true, false},
        {{.processorMHz = 2000}, true, false},
        {{.screenWidth = 513, .memoryMB = 1025, .processorMHz = 2001, .graphicsMemoryMB = 1024}, false, true},
        {{.hasGraphicsCard = false}, true, false},
        {{.graphicsMemoryMB = 1023}, false, false},
    };
    for (const auto& [device, isLowEnd, isHighCPU] : cases) {
        WorldService<DeviceInfo>() = device;
        EXPECT_EQ(QelLODManager::IsLowEndDevice(), isLowEnd);
        EXPECT_EQ(QelLODManager::IsHighCPU(), isHighCPU);
        // Without this the next device could be judged by a manager that was set up for the
        // previous one.
        Destroy(QelLODConfigManager::Instance()->GetObject());
    }
}

TEST_F(QualityTest, ABadRowOfTheDeviceListCostsOnlyThatRow) {
    const LogCapture log;
    QelLODConfigManager& tiers = *QelLODConfigManager::Instance();
    tiers.ParseDeviceList("<html>Not found</html>");
    tiers.ParseDeviceList(R"([{"D": "Other", "T": "Low"}, {"D": "Desktop", "T": "Medium"}, {"T": "Low"}])");
    // The row for this device says Medium. Neither the Low of another device nor the Low of a row
    // without a name may reach it.
    EXPECT_FALSE(QelLODManager::IsDeviceLowEnd());
    // The two unusable rows come first, so the last one takes effect only if reading goes on after
    // them. Its name matches in capitals too.
    tiers.ParseDeviceList(R"([7, {"D": 7}, {"D": "DESKTOP", "T": "Low"}])");
    tiers.SetCurrentLODConfig();
    EXPECT_EQ(QelLODManager::GetHiLowResFolderName(), "_lowrez");
    EXPECT_EQ(log.warnings.size(), 3u);
}

TEST_F(QualityTest, SavedOptionsHoldFromTheFirstQuestionOn) {
    for (const auto& [key, value] :
         {std::pair("forceLowEndDevice", 1), {"forcingLODLevel", 1}, {"forcingLODLevel", 9}}) {
        Preferences::DeleteAll();
        Preferences::SetInt(key, value);
        EXPECT_TRUE(QelLODManager::IsLowEndDevice()) << key;
        // The saved option changes the overall answer, while the question about the device itself
        // still gets the device's own answer.
        EXPECT_FALSE(QelLODManager::IsDeviceLowEnd());
        Destroy(QelLODConfigManager::Instance()->GetObject());
    }
}

TEST_F(QualityTest, TheLowTierDrawsLessAndCanBeLeftAgain) {
    Build(R"({"class": "Figure", "file": "art/wrestlers/figures-3d.json", "modelName": "robot"})");
    const Ref<ParticleSystem> sparks =
        Build(R"({"class": "ParticleSystem", "burst": 10})")->GetComponent<ParticleSystem>();
    const auto hasRim = [] {
        return std::ranges::any_of(FindAll<ClayRenderer>(), [](auto clay) { return clay->UsesDepthTexture(); });
    };
    // The figure's renderers may take a while to appear, so each attempt runs frames before it
    // asks again.
    ASSERT_TRUE(Eventually([&] { return RunFrames(), hasRim(); }));

    // Low comes first, so that the second round proves the way back to the full burst and the rim.
    for (const bool isLow : {true, false}) {
        QelLODManager::SetLowEndForced(isLow);
        // Particles left from the round before would be counted as well if they were not cleared.
        sparks->Clear();
        sparks->Play();
        RunFrames(2);
        EXPECT_EQ(sparks->GetSwarm().GetParticles().size(), isLow ? 4u : 10u);
        EXPECT_EQ(hasRim(), !isLow);
    }
}

TEST_F(QualityTest, ALightenedSceneKeepsItsMainLight) {
    const Ref<SceneObject> scene = Build(R"({"children": [{"name": "Ring MAIN", "class": "Light"},
        {"name": "Fill", "class": "Light"}, {"name": "Smoke", "class": "ParticleSystem"}]})");
    LowEndManager::Instance()->Init();
    EXPECT_TRUE(FindAll<Light>()[0]->IsEnabled());
    EXPECT_FALSE(FindAll<Light>()[1]->IsEnabled());
    EXPECT_FALSE(scene->FindByName("Smoke")->IsActiveSelf());

    scene->FindByName("Smoke")->SetActive(true);
    // The smoke was switched on again after the first call, and a repeated call has to respect
    // that.
    LowEndManager::Instance()->Init();
    EXPECT_TRUE(scene->FindByName("Smoke")->IsActiveSelf());
}

TEST_F(QualityTest, ACameraOfTheScreenIsShownScaledUpAtItsFirstResolution) {
    const Ref<Camera> camera = Build(R"({"class": "Camera"})")->GetComponent<Camera>();
    LowEndManager::SetResolution(0.5f);
    // The first factor wins: 320 by 569 is the size for 0.5, and 0.85 would have given a larger
    // target.
    LowEndManager::SetResolution(0.85f);
    RunFrames(2);
    EXPECT_EQ(camera->target->GetSize(), Int2(320, 569));
    Destroy(camera->GetObject());
    RunFrames(2);
    EXPECT_FALSE(FindFirst<CameraView>());
}

TEST_F(QualityTest, HeavyObjectsGoOnALowEndDeviceOnly) {
    for (const bool isLow : {false, true}) {
        QelLODManager::SetLowEndForced(isLow);
        // The cape starts inactive, so on a better device the script has to switch it on, not
        // merely leave it alone.
        const Ref<SceneObject> set =
            Build(R"({"children": [{"name": "Fog"}, {"name": "Crowd"}, {"name": "Cape", "active": false}],
            "components": [{"class": "HideLowrezObjectScript", "objectsToHide": ["Fog"]},
                           {"class": "HideLowrezObjectScript", "objectsToHide": ["Crowd"], "shouldDestroy": true},
                           {"class": "HideWrestlerMeshForLowRez", "meshToHide": ["Cape"]}]})");
        RunFrames();
        EXPECT_EQ(set->FindByName("Fog")->IsActiveSelf(), !isLow);
        // The crowd is destroyed rather than hidden, so the search by name finds nothing on a
        // low-end device.
        EXPECT_EQ(!set->FindByName("Crowd"), isLow);
        EXPECT_EQ(set->FindByName("Cape")->IsActiveSelf(), !isLow);
    }
}

}  // namespace
