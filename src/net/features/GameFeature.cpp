#include "net/features/GameFeature.h"

#include "engine/scene/ComponentClass.h"

COMPONENT(GameFeatureManager);

namespace {

std::vector<GameFeatureManager::Factory>& GetFactories() {
    static std::vector<GameFeatureManager::Factory> factories;
    return factories;
}

}  // namespace

bool GameFeatureManager::Register(Factory factory) {
    GetFactories().push_back(factory);
    return true;
}

void GameFeatureManager::Initialize() {
    if (std::exchange(isInitialized, true)) return;
    for (const Factory make : GetFactories()) {
        if (const Ref<GameFeature> feature = make(GetObject())) features.push_back(feature);
    }
    // The id decides among equals, because the order of registration is up to the linker.
    std::ranges::sort(features, {}, [](Ref<GameFeature> feature) {
        return std::pair(-feature->LoadingPriority(), feature->GetFeatureId());
    });
}
