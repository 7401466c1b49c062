#pragma once

#include <array>
#include <map>
#include <optional>

#include "engine/base/Callback.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"

struct Touch;

/// Recognises swipes anywhere on the screen, at most one for each touch. Screens change their tabs with it.
/// A touch that meets the closed input gate or a modal popup is no swipe.
class ActionInputController : public Component {
public:
    enum class ActionType { Up, Right, Down, Left };

    void Describe(Fields& f) override;

    void SetCallback(ActionType type, Callback<ActionType> callback);

    void OnDisable() override { strokes.clear(); }
    void OnFrame() override;

private:
    /// A finger's way since it last changed its direction.
    struct Stroke {
        std::optional<ActionType> direction;
        float inches = 0;
        float seconds = 0;

        void Add(Vec2 move, float frameTime);
    };

    void Follow(const Touch& touch);

    float totalDistanceInInchesToPickup = 100;
    float inchesPerFrameToPickup = 0.1f;

    std::array<Callback<ActionType>, 4> callbacks;
    /// By finger, for those that may still swipe.
    std::map<int, Stroke> strokes;
};
