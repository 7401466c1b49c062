#include "resources/loading/QelMemoryManager.h"

#include "engine/app/LowMemory.h"
#include "engine/scene/World.h"
#include "resources/loading/QelResourceManager.h"

namespace {

Routine UnloadUnusedAssets(Ref<QelResourceManager> resources) {
    co_await NextFrame();  // what was destroyed in this frame lets go of its pictures at the frame's end
    co_await Until([resources] { return !resources || resources->GetCurrentlyLoadingCount() == 0; });
    Neighbour<IBundleSource>().UnloadQueuedAssetBundles();
    Sprite::ReleaseUnused();
}

}  // namespace

void QelMemoryManager::OnCreate() {
    QelSingleton::OnCreate();
    WorldService<LowMemory>().reported.Connect(this, &QelMemoryManager::UnloadUnusedAssetsAsync);
}

void QelMemoryManager::UnloadUnusedAssetsAsync() {
    if (!IsBusy()) unloading = StartRoutine(UnloadUnusedAssets(QelResourceManager::FindInstance()));
}
