#pragma once

#include "core/Singleton.h"
#include "core/util/PlayerType.h"
#include "engine/base/Callback.h"
#include "engine/base/Math.h"
#include "engine/canvas/Sprite.h"
#include "engine/sound/AudioClip.h"
#include "engine/templates/TemplateRef.h"

class Flight;
class HealthBarNotch;
class HealthBarNotchIcon;
class HealthGauge;

/// Turns the health that is left after a win into loot: the bar runs down notch by notch, each notch sends a trunk to
/// a row, and the trunks then fly onto the board. No fight has this phase while its tuning values are 0.
class HealthCountdownView : public Singleton<HealthCountdownView> {
public:
    struct Plan {
        /// From 0 to 1. Only whole notches count.
        float health = 0;
        int notchCount = 0;
        int maxLootGemCount = 0;
        /// The points of the world that the trunks fly to. A trunk without one is dropped.
        std::vector<Vec2> cells;
        /// Hears the place in `cells` at which a trunk has landed.
        Callback<size_t> gemLanded = {};
    };

    void Describe(Fields& f) override;

    /// It ends when the last trunk has landed.
    Routine Play(Plan plan);
    /// Takes the next free place of the row, if there is one, and flies a trunk there.
    void LaunchFXForLootIcon(SceneObject& source, PlayerType owner);

private:
    void StartHealthCountdown(const Plan& plan);
    void Fly(Vec2 from, Vec2 to, Callback<> landed);
    bool IsLaunchFXDone() const;

    Ref<HealthGauge> gauge;
    Ref<SceneObject> notchRow, healthCountdownLootIconParent, flightLayer;
    TemplateRef<HealthBarNotch> healthBarNotchTemplate;
    TemplateRef<Flight> healthCountdownFxTemplate;
    SpritePtr trunk;
    AudioClip LootFlySound;

    std::vector<Ref<HealthBarNotchIcon>> notchIcons, lootIcons;
    size_t healthCountdownLootIconCount = 0;
    std::vector<Ref<Flight>> flights;
};
