#pragma once

#include <functional>

#include "core/QelSingleton.h"
#include "core/tables/Tables.h"

/// A part of the game that joins the start-up by itself, with tables and requests of its own. It lives from the loading
/// of the feature gates until the app reloads. Its source has the line `GAME_FEATURE(Class);`.
class GameFeature : public Component {
public:
    /// Asks the server for something that the feature needs before the game opens. A step that fails is run again
    /// when the player retries.
    using LoadStep = std::function<void(Completion done)>;

    /// A feature behind a gate hides this with its own.
    static bool IsFeatureActive() { return true; }

    /// Also the first part of the feature's endpoints and message types.
    virtual std::string_view GetFeatureId() const = 0;
    /// Features with a higher one load first.
    virtual int LoadingPriority() const { return 0; }
    virtual Tables::List GetDataManagers() const { return {}; }
    virtual std::vector<LoadStep> GetServerLoadSteps() { return {}; }
};

/// Makes the game features that are switched on, and hands them out.
class GameFeatureManager : public QelSingleton<GameFeatureManager> {
public:
    /// Adds the feature to `owner` if it is active.
    using Factory = Ref<GameFeature> (*)(SceneObject& owner);

    /// Called by `GAME_FEATURE`.
    static bool Register(Factory factory);

    /// Needs the feature gates. Only the first call does anything.
    void Initialize();
    /// By loading priority, the highest first.
    const std::vector<Ref<GameFeature>>& GetFeatures() const { return features; }
    /// Empty while the feature is off.
    template <std::derived_from<GameFeature> Feature>
    static Ref<Feature> Find() {
        return FindFirst<Feature>();
    }

private:
    std::vector<Ref<GameFeature>> features;
    bool isInitialized = false;
};

#define GAME_FEATURE(Feature)                                                                          \
    COMPONENT(Feature);                                                                                \
    [[maybe_unused]] static const bool registeredFeature##Feature =                                    \
        GameFeatureManager::Register([](SceneObject& owner) -> Ref<GameFeature> {                      \
            return Feature::IsFeatureActive() ? Ref<Feature>(owner.AddComponent<Feature>()) : nullptr; \
        })
