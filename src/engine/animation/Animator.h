#pragma once

#include "engine/animation/AnimationDriver.h"
#include "engine/animation/AnimatorController.h"
#include "engine/animation/StateBehaviour.h"

/// Leads one model through the states of a shared controller, with values and clips of its own.
/// An unknown parameter, state or slot is logged and otherwise ignored.
class Animator : public AnimationDriver {
public:
    /// Its object's other components are ready by the time that it starts the first clip.
    static constexpr int executionOrder = 100;

    void Describe(Fields& f) override;
    void OnCreate() override { StartLayers(); }

    const std::shared_ptr<const AnimatorController>& GetController() const { return controller; }

    /// It stays set until a transition uses it.
    void SetTrigger(std::string_view name) { SetValue(name, 1); }
    void ResetTrigger(std::string_view name) { SetValue(name, 0); }
    void SetBool(std::string_view name, bool value) { SetValue(name, value); }
    void SetFloat(std::string_view name, float value) { SetValue(name, value); }
    bool GetBool(std::string_view name) const { return GetValue(name) != 0; }
    float GetFloat(std::string_view name) const { return static_cast<float>(GetValue(name)); }

    /// What this model plays in a slot; null if there is no such slot.
    std::shared_ptr<const AnimationClip> GetClip(std::string_view slot) const;
    /// Null brings back the controller's clip. A state that is playing the slot starts over.
    void SetOverride(std::string_view slot, std::shared_ptr<const AnimationClip> clip);

    /// Goes to a state without a transition; its first moment shows at once.
    void Play(std::string_view state, size_t layer = 0, float blendSeconds = 0);
    /// Empty without a controller.
    AnimatorStateInfo GetState(size_t layer = 0) const;

    /// How far a layer overrides those below it, from 0 to 1; that of the first is always 1. At 0 it runs unseen.
    void SetLayerWeight(size_t layer, float weight);
    float GetLayerWeight(size_t layer) const { return layer < layers.size() ? GetPlayback(layer).weight : 0; }

protected:
    void Advance(float seconds) override;
    void Tell() override;

private:
    using Behaviours = std::vector<std::shared_ptr<StateBehaviour>>;
    using Hook = void (StateBehaviour::*)(Animator&, const AnimatorStateInfo&);

    struct LayerRun {
        size_t state = 0;
        /// For each state.
        std::vector<Behaviours> behaviours;
    };
    struct Notice {
        std::shared_ptr<StateBehaviour> behaviour;
        Hook hook;
        AnimatorStateInfo state;
    };

    /// Unless they run already.
    void StartLayers();
    std::optional<size_t> FindParameter(std::string_view name) const;
    double GetValue(std::string_view name) const;
    double GetValue(size_t parameter) const;
    void SetValue(std::string_view name, double value);
    const AnimatorController::State& GetCurrent(size_t layer) const;
    const AnimatorController::Transition* FindTransition(size_t layer) const;
    void Change(size_t layer, size_t state, float blend);
    void StartCurrentClip(size_t layer, float blend);
    void Notify(size_t layer, Hook hook);

    std::shared_ptr<const AnimatorController> controller;

    AnimatorController::Clips overrides;
    /// Those that were set, by parameter. Others may set some before this is created.
    std::map<size_t, double> values;
    std::vector<size_t> usedTriggers;
    std::vector<LayerRun> layers;
    std::vector<Notice> notices;
};
