#pragma once

#include <optional>
#include <string_view>

#include "core/util/PlayerType.h"
#include "engine/canvas/Sprite.h"
#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"

class Image;
class Label;
class UITweenController;

/// A compact health bar with its numbers and a heart: `{"use": "screens/all_healthBar"}`.
class HealthBarScript : public Component {
public:
    /// An opponent's bar is teal, not green, until he is badly hurt. Call `Init` after changing either of these.
    bool isAlly = true;
    bool isShowHealthIcon = true;

    /// The bar covers `parent`.
    static Ref<HealthBarScript> CreateHealthBar(Ref<SceneObject> parent, bool isAlly, bool isShowIcon);

    void Describe(Fields& f) override;
    void OnCreate() override { Init(); }

    void Init();
    /// A text, if one is given, replaces the numbers.
    void SetHealth(float current, float full, std::string_view overrideText = {});

private:
    Ref<Image> allyBar, opponentBar;
    Ref<Label> text;
    Ref<SceneObject> icon;
};

/// One mark on the health bar of a fight.
class HealthBarNotch : public Component {
public:
    void Describe(Fields& f) override;
    void Init(bool notchInvisible);

private:
    Ref<Image> notchImage;
};

/// The loot gem on a notch of a fight's health bar, or in the row that collects them: "roster/loot-notch".
class HealthBarNotchIcon : public Component {
public:
    enum class State { Hidden, Shown, Maxed };

    struct Options {
        /// In place of showing itself, the icon sends its gem to the loot row. It does that once in its life.
        bool launchFX = false;
        bool hideConnector = false;
    };

    /// The side whose loot this is.
    PlayerType owner = PlayerType::User;

    void Describe(Fields& f) override;

    /// The state that it already has changes nothing but the owner.
    void Init(State newState, PlayerType newOwner, Options options);
    void Hide() { Init(State::Hidden, owner, {}); }
    /// Whether one of its tweens is playing.
    bool IsBusy() const;
    bool IsVisible() const;
    Transform& GetLootGemTransform() const;
    void LaunchAddFX();

private:
    Ref<SceneObject> iconImage, connectorImage, maxText;
    Ref<UITweenController> showTween, showMaxedTween;
    AudioClip LootIconSound;
    std::optional<State> state;
    bool launchedFX = false;
};
