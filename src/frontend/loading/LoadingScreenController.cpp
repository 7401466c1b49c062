#include "frontend/loading/LoadingScreenController.h"

#include "core/gates/FeatureSwitches.h"
#include "core/params/MiscParams.h"
#include "engine/routines/PlayersAnswer.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/templates/Templates.h"
#include "frontend/loading/BusyIcon3DController.h"
#include "frontend/loading/LoadingAnimPanelController.h"
#include "frontend/loading/SlideShowController.h"
#include "net/api/YKWaitIndicator.h"
#include "profile/PlayerInfoScript.h"
#include "resources/bundles/BundleNames.h"
#include "resources/bundles/ODBManager.h"
#include "resources/loading/QelMemoryManager.h"
#include "resources/loading/QelResourceManager.h"
#include "services/analytics/TechnicalEvents.h"
#include "services/platform/IAdverts.h"
#include "superstars/WeaponBundles.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/SSGroupData.h"
#include "superstars/tables/looks/SkinVisualData.h"
#include "tutorial/tables/TipsData.h"
#include "ui/framework/scenes/QelSceneManager.h"
#include "ui/framework/scenes/SceneFlowManager.h"
#include "ui/framework/screens/ITutorial.h"

COMPONENT(LoadingScreenController);

namespace {

using Scene = SceneFlowManager::Scene;

Routine ShowInterstitial() {
    if (!FeatureSwitches::InterstitialAds_Active()) co_return;
    co_await PlayersAnswer([](Completion closed) { Neighbour<IAdverts>().ShowInterstitial("Interstitial", closed); });
}

}  // namespace

void LoadingScreenController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, LoadNextSceneManually, LoadBattleDirectly);
}

void LoadingScreenController::OnCreate() {
    if (HasInstance() && Instance() != this) Instance()->DestroySelf();
    Singleton::OnCreate();
    World::KeepAcrossScenes(GetObject());
    expectedScene = Scenes::GetCurrentName();
}

void LoadingScreenController::OnSceneLoaded() {
    if (std::exchange(expectedScene, "") != Scenes::GetCurrentName()) DestroySelf();
}

void LoadingScreenController::OnFirstFrame() {
    if (LoadNextSceneManually || LoadBattleDirectly) {
        QelMemoryManager::Instance()->UnloadUnusedAssetsAsync();
        const Scene target = LoadBattleDirectly ? Scene::Battle : SceneFlowManager::GetCurrentScene();
        SceneFlowManager::Instance()->LoadScene(target, true, false);
        return;
    }
    if (!BusyIcon3DController::Instance()) Instantiate("frontend/busy-icon");
    StartRoutine(Display());
}

Routine LoadingScreenController::Display() {
    const double startTime = World::GetClock().GetRealTime();
    const Scene target = SceneFlowManager::GetCurrentScene();
    // After the start-up, the title covers all until home stands.
    const Ref<LoadingAnimPanelController> title = LoadingAnimPanelController::Instance();
    if (!title || !title->SHOWING() || target != Scene::FrontEnd) {
        StartSlideShow(target == Scene::Fight ? TipsType::BeforeFight : TipsType::Common);
        co_await RealSeconds(SlideShowController::coverSeconds);
    }

    const bool leadsToBattle = SceneFlowManager::IsBattle(target);
    const Ref<QelResourceManager> resources = QelResourceManager::Instance();
    resources->ForceStopAllResourceRoutines(false);
    if (resources->LoadSSFromODB() && leadsToBattle) PreloadBattle();
    if (target == Scene::FrontEnd && SceneFlowManager::IsBattle(SceneFlowManager::Instance()->GetPreviousScene()))
        co_await ShowInterstitial();

    expectedScene = SceneFlowManager::GetNameFromScene(target);
    co_await Answer([this](Completion loaded) { QelSceneManager::Instance()->LoadLevel(expectedScene, loaded); });
    if (target == Scene::FrontEnd || leadsToBattle) {
        co_await Until([this] { return !mIsLocked; });
        std::vector<RoutineHandle> loads;
        for (const auto& [key, load] : preloads) loads.push_back(load);
        co_await ODBManager::AwaitBriefly(loads);
        ReadyToMoveForward = true;
        if (title) title->DestroyAnimPanel();
    }
    Analytics::TrackLoadingEnds(static_cast<float>(World::GetClock().GetRealTime() - startTime),
                                fmt::format("LoadingScreen_{}", GetEnumName(target)));
    if (leadsToBattle) battleWait = YKWaitIndicator::Instance()->Show();
    if (target == Scene::FrontEnd) Leave();
}

void LoadingScreenController::PreloadBattle() {
    for (const WrestlerPtr& wrestler : GameStateData::Current().PlayerWrestlers) {
        if (!wrestler) continue;
        const SkinVisualData& look = wrestler->Look();
        const SSGroupData& group = *wrestler->Form->SSGroup;
        Preload(look.ID,
                ODBManager::LoadBundle(BundleNames::GetCharacterAssetBundleName(look.SkinGroup, look.Template)));
        if (group.CharacterType == CharacterType::Zombie) {
            const std::string bundleName =
                BundleNames::GetBundleNameByPackageType(ODBPackageType::ALLINONE, group.AllInOnePackageName);
            Preload(look.ID + "_AllInOne", ODBManager::LoadBundle(bundleName));
        } else if (const WeaponPtr held = wrestler->GetEquippedWeapon(true)) {
            Preload(held->Weapon->ID + "_Weapon", WeaponBundles::Load(held->Weapon));
        }
    }
}

void LoadingScreenController::Preload(std::string key, Routine load) {
    if (!preloads.contains(key)) preloads[std::move(key)] = StartRoutine(std::move(load));
}

bool LoadingScreenController::IsPreloadDone() const {
    return std::ranges::none_of(preloads, [](const auto& preload) { return preload.second.IsActive(); });
}

std::string LoadingScreenController::GetUndone() const {
    std::string text;
    for (const auto& [key, load] : preloads) {
        if (load.IsActive()) text += "\n" + key;
    }
    return text;
}

void LoadingScreenController::HideWaitIndicator() {
    const Ref<LoadingScreenController> screen = Instance();
    if (!screen || !screen->battleWait) return;
    screen->battleWait.Release();
    screen->Leave();
}

bool LoadingScreenController::IsFTUEComplete() {
    return std::ranges::any_of(MiscParams::FtueLastBlocks(), [](const std::string& blockId) {
        return !blockId.empty() && Neighbour<ITutorial>().IsDefaultBlockCompleted(blockId);
    });
}

void LoadingScreenController::StartSlideShow(TipsType tipType) {
    SlideShowController::Start(tipType);
    if (const auto icon = BusyIcon3DController::Instance()) icon->EnableBusyIcon(true);
}

void LoadingScreenController::StopSlideShow(Completion hidden) {
    if (const auto icon = BusyIcon3DController::Instance()) icon->EnableBusyIcon(false);
    SlideShowController::Stop(std::move(hidden));
}

void LoadingScreenController::Leave() {
    StopSlideShow(Completion(this, [this](Outcome) { DestroySelf(); }));
}

void LoadingScreenController::DestroySelf() {
    if (const auto icon = BusyIcon3DController::Instance()) icon->EnableBusyIcon(false);
    battleWait.Release();
    Destroy(GetObject());
}
