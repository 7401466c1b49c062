#include "resources/bundles/ODBManager.h"

#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "engine/templates/Templates.h"
#include "resources/bundles/AnimationPackage.h"
#include "resources/bundles/BundleNames.h"
#include "resources/loading/QelResourceManager.h"

COMPONENT(ODBManager);

namespace {

/// In seconds. Whatever a package brings has something to stand in for it, so nobody waits long for a slow server.
constexpr double longestWait = 8;

/// A package in a template is only read, so its prototype serves and no copy is made.
Ref<AnimationPackage> FindPackage(const ODBPackageInfo& info) {
    if (info.pkgType != ODBPackageType::LEAFNODE && info.pkgType != ODBPackageType::GENERIC_ANIM) {
        const auto prototype = QelResourceManager::LoadResource<Ref<SceneObject>>(
            fmt::format("AnimPackage/{0}/{0}", info.animPackageName));
        return prototype ? prototype->GetComponent<AnimationPackage>() : nullptr;
    }
    if (!info.wrestlerObj) return nullptr;
    for (const Ref<AnimationPackage> package : info.wrestlerObj->GetComponents<AnimationPackage>()) {
        if (package->GetPackageType() == info.pkgType) return package;
    }
    return nullptr;
}

}  // namespace

void ODBManager::LoadODBPackageFromResource(Ref<Animator> character, Ref<Animator> camera, const ODBPackageInfo& info) {
    const Ref<AnimationPackage> package = FindPackage(info);
    if (!package) return;
    if (character) package->LoadAnimationPackage(*character, info.playerType, false);
    if (camera) package->LoadAnimationPackage(*camera, info.playerType, true);
    info.applied(*package);
}

Routine ODBManager::LoadODBPackageCo(Ref<Animator> character, Ref<Animator> camera, ODBPackageInfo info) {
    co_await LoadBundle(info.bundleName);
    LoadODBPackageFromResource(character, camera, info);
}

Routine ODBManager::LoadTemplate(std::string path, ODBPackageType type) {
    if (Templates::Find(path)) co_return;
    const std::string name = BundleNames::GetBundleNameByPackageType(type, path.substr(path.rfind('/') + 1));
    const std::vector<RoutineHandle> download{World::StartRoutine(LoadBundle(name))};
    co_await AwaitBriefly(download);
    if (!Templates::Find(path)) Log::Warning("There is no template {}, and no package has brought it", path);
}

Routine ODBManager::AwaitBriefly(std::vector<RoutineHandle> loads) {
    const double end = World::GetClock().GetRealTime() + longestWait;
    co_await Until([&loads, end] {
        return World::GetClock().GetRealTime() > end || std::ranges::none_of(loads, &RoutineHandle::IsActive);
    });
}

Routine ODBManager::LoadBundle(std::string name, Outcome* outcome) {
    const BundleRequest bundle{.name = std::move(name), .type = AssetBundleType::OnDemandBundle};
    co_await Answer([&bundle](Completion loaded) { QelResourceManager::Instance()->LoadAssetBundle(bundle, loaded); },
                    outcome);
}
