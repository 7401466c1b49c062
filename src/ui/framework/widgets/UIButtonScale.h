#pragma once

#include <optional>

#include "engine/input/PointerEvent.h"
#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"

/// Shrinks its object, and others along with it, while it is pressed: the answer of a tile, which has no plate to sink.
class UIButtonScale : public Component, public IPressHandler {
public:
    void Describe(Fields& f) override;

    /// From 0, at rest, to 1, fully pressed.
    float GetCurrentScaleState() const { return currentScaleState; }
    void SetCurrentScaleState(float state);
    void SetAdditionalScaleObjects(std::vector<Ref<Transform>> objects);

    void OnCreate() override;
    void OnDisable() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

private:
    struct RestScale {
        Ref<Transform> transform;
        Vec3 scale;
    };

    void StoreRestScales();
    void MoveTo(float goal);
    Routine Move(float goal);

    float targetScale = 0.9f;
    float duration = 0.1f;
    /// The tile plays this when its button is tapped.
    AudioClip sound;
    std::vector<Ref<Transform>> additionalScaleObjects;
    bool onlyScaleAdditionalObjects = false;

    std::vector<RestScale> restScales;
    float currentScaleState = 0;
    std::optional<int> pointerId;
    RoutineHandle moving;
};
