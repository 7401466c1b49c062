#include "net/features/GameFeature.h"

#include "engine/base/Log.h"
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

JsonObject GameFeatureManager::SaveClientPlayerData() const {
    JsonObject section = loadedSection;
    for (const Ref<GameFeature> feature : features) {
        JsonObject data;
        feature->SaveClientPlayerData(data);
        section.erase(feature->GetFeatureId());
        if (!data.empty()) section[feature->GetFeatureId()] = std::move(data);
    }
    return section;
}

void GameFeatureManager::LoadClientPlayerData(const JsonObject& section) {
    loadedSection = section;
    for (const Ref<GameFeature> feature : features) {
        const JsonValue* data = section.if_contains(feature->GetFeatureId());
        if (!data || !data->is_object()) continue;
        try {
            feature->LoadClientPlayerData(data->get_object());
        } catch (const std::exception& error) {
            const std::string name = fmt::format("{}.unreadable", feature->GetFeatureId());
            Log::Warning("The save's {} cannot be read: {}", feature->GetFeatureId(), error.what());
            if (!loadedSection.contains(name)) loadedSection[name] = *data;
        }
    }
}
