#pragma once

#include "engine/scene/Component.h"

/// A component below a `CanvasGroup` that hears when the group allows or forbids interaction.
class ICanvasGroupListener {
public:
    virtual void OnCanvasGroupChanged() = 0;
};

/// Fades everything below its object at once, lets pointers pass through it, or switches its widgets off.
class CanvasGroup final : public Component {
public:
    void Describe(Fields& f) override;
    /// False if a group on the object or above it is not interactable.
    static bool AllowsInteraction(SceneObject& object);
    /// The product of the alphas of the groups on the object and above it.
    static float GetInheritedAlpha(const SceneObject& object);

    float GetAlpha() const { return alpha; }
    void SetAlpha(float value);
    bool BlocksRaycasts() const { return blocksRaycasts; }
    void SetBlocksRaycasts(bool value) { blocksRaycasts = value; }
    void SetInteractable(bool value);

    void OnEnable() override { OnSwitched(); }
    void OnDisable() override { OnSwitched(); }

private:
    void OnSwitched();
    void TellListeners();

    float alpha = 1;
    bool blocksRaycasts = true;
    bool interactable = true;
};
