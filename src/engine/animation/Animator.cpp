/*
 * Runs a controller's state machine, with one current state per layer, and plays each state's clip
 * through the layers of `AnimationDriver`. `StartLayers` must run before a layer can play; `Play`
 * and `SetLayerWeight` call it themselves. `Advance` takes at most one transition per layer, moves
 * the clips and uses up triggers. State behaviours are not called on the spot: `Notify` queues the
 * calls, and `Tell` makes them after the drivers have advanced.
 */
#include "engine/animation/Animator.h"

#include "engine/templates/Fields.h"

COMPONENT(Animator);

void Animator::Describe(Fields& f) {
    AnimationDriver::Describe(f);
    FIELDS(f, controller);
    ACTIONS(f, SetTrigger, ResetTrigger);
}

void Animator::StartLayers() {
    // A second call does nothing once there are layers. Without a controller the list stays empty,
    // which the size checks in the other methods rely on.
    if (!controller || !layers.empty()) return;
    for (size_t layer = 0; layer < controller->layers.size(); ++layer) {
        LayerRun run;
        for (const auto& state : controller->layers[layer].states) {
            Behaviours& behaviours = run.behaviours.emplace_back();
            for (const JsonDocument& json : state.behaviours)
                behaviours.push_back(StateBehaviour::Create(json.GetRoot()));
        }
        // The layer has to be in the list before the calls below, which look up its state there.
        // `SetLayerWeight` calls `StartLayers` again, which returns at once because the list is no
        // longer empty.
        layers.push_back(std::move(run));
        StartCurrentClip(layer, 0);
        SetLayerWeight(layer, controller->layers[layer].weight);
        Notify(layer, &StateBehaviour::OnEnter);
    }
    Show();
}

std::optional<size_t> Animator::FindParameter(std::string_view name) const {
    const std::optional<size_t> parameter = controller ? controller->FindParameter(name) : std::nullopt;
    if (!parameter) Log::Warning("{} has no parameter {}", GetLogName(), name);
    return parameter;
}

double Animator::GetValue(std::string_view name) const {
    const std::optional<size_t> parameter = FindParameter(name);
    return parameter ? GetValue(*parameter) : 0;
}

double Animator::GetValue(size_t parameter) const {
    const auto set = values.find(parameter);
    return set == values.end() ? controller->parameters[parameter].start : set->second;
}

void Animator::SetValue(std::string_view name, double value) {
    if (const std::optional<size_t> parameter = FindParameter(name)) values[*parameter] = value;
}

std::shared_ptr<const AnimationClip> Animator::GetClip(std::string_view slot) const {
    if (!controller || !controller->clips.contains(slot)) return nullptr;
    const auto own = overrides.find(slot);
    // An override of null falls back to the controller's clip, so `SetOverride` with null undoes a
    // replacement.
    return own != overrides.end() && own->second ? own->second : controller->clips.find(slot)->second;
}

void Animator::SetOverride(std::string_view slot, std::shared_ptr<const AnimationClip> clip) {
    if (!GetClip(slot)) return Log::Warning("{} has no slot {}", GetLogName(), slot);
    // This is stored before the layers restart, because `StartCurrentClip` finds the clip through
    // `GetClip`.
    overrides[std::string(slot)] = std::move(clip);
    for (size_t layer = 0; layer < layers.size(); ++layer) {
        if (GetCurrent(layer).slot == slot) StartCurrentClip(layer, 0);
    }
}

void Animator::Play(std::string_view state, size_t layer, float blendSeconds) {
    StartLayers();
    const auto found = layer < layers.size() ? controller->layers[layer].FindState(state) : std::nullopt;
    if (!found) return Log::Warning("{} has no state {} in layer {}", GetLogName(), state, layer);
    // The state starts over even if it is already the current one.
    Change(layer, *found, blendSeconds);
    Show();
}

AnimatorStateInfo Animator::GetState(size_t layer) const {
    if (layer >= layers.size()) return {};
    const ClipPlayback& playback = GetPlayback(layer);
    return {GetCurrent(layer).name, layer, playback.GetClip() ? playback.GetClip()->length : 0, playback.GetProgress()};
}

void Animator::SetLayerWeight(size_t layer, float weight) {
    StartLayers();
    if (layer >= layers.size()) return Log::Warning("{} has no layer {}", GetLogName(), layer);
    // Layer 0 ignores the call and keeps its weight.
    if (layer > 0) SetClipWeight(layer, std::clamp(weight, 0.0f, 1.0f));
}

const AnimatorController::State& Animator::GetCurrent(size_t layer) const {
    return controller->layers[layer].states[layers[layer].state];
}

void Animator::Advance(float seconds) {
    for (size_t layer = 0; layer < layers.size(); ++layer) {
        // The choice rests on the progress before this frame's time is added. The clip then
        // advances by the whole frame, at the new state's speed if the state has changed.
        const AnimatorController::Transition* transition = FindTransition(layer);
        if (transition) {
            for (const auto& condition : transition->conditions) {
                // Only the triggers of a transition that is taken are used up; others stay set.
                if (controller->parameters[condition.parameter].isTrigger) usedTriggers.push_back(condition.parameter);
            }
            Change(layer, transition->target, transition->blend);
        }
        AdvanceClip(layer, seconds * GetCurrent(layer).speed);
        if (!transition) Notify(layer, &StateBehaviour::OnUpdate);
    }
    // Only now, so that one trigger can move several layers.
    for (const size_t trigger : usedTriggers) values[trigger] = 0;
    usedTriggers.clear();
    Show();
}

const AnimatorController::Transition* Animator::FindTransition(size_t layer) const {
    const auto isMet = [&](const auto& condition) { return condition.IsMet(GetValue(condition.parameter)); };
    const auto isTrigger = [&](const auto& condition) { return controller->parameters[condition.parameter].isTrigger; };
    const auto isDue = [&](const AnimatorController::Transition& transition) {
        // Without an exit time the conditions alone decide, and without conditions the exit time
        // does: 0.9 holds the transition back at a progress of 0.8.
        return GetPlayback(layer).GetProgress() >= transition.exitTime.value_or(0) &&
               std::ranges::all_of(transition.conditions, isMet);
    };
    for (const auto& transition : controller->layers[layer].fromAnyState) {
        // A lasting value would start its own state over in every frame; a trigger does so once.
        const bool mayEnter =
            transition.target != layers[layer].state || std::ranges::any_of(transition.conditions, isTrigger);
        if (mayEnter && isDue(transition)) return &transition;
    }
    const auto& own = GetCurrent(layer).transitions;
    // The state's own transitions get their turn only when none from any state is due, and the
    // first due one in the list wins.
    const auto found = std::ranges::find_if(own, isDue);
    return found == own.end() ? nullptr : &*found;
}

void Animator::Change(size_t layer, size_t state, float blend) {
    // `Notify` reads the current state, so the exit is noted before the change, and the entry
    // after the new clip has started.
    Notify(layer, &StateBehaviour::OnExit);
    layers[layer].state = state;
    StartCurrentClip(layer, blend);
    Notify(layer, &StateBehaviour::OnEnter);
}

void Animator::StartCurrentClip(size_t layer, float blend) {
    StartClip(layer, GetClip(GetCurrent(layer).slot), blend, controller->layers[layer].bones);
}

void Animator::Notify(size_t layer, Hook hook) {
    for (const auto& behaviour : layers[layer].behaviours[layers[layer].state]) {
        // `GetState` is taken now, so the behaviour later hears the length and progress of this
        // moment.
        notices.push_back({behaviour, hook, GetState(layer)});
    }
}

void Animator::Tell() {
    AnimationDriver::Tell();
    // What the behaviours bring about is told in the next frame.
    const Ref<Animator> self = this;
    const size_t count = notices.size();
    for (size_t i = 0; i < count && self; ++i) {
        // This is a copy, since a behaviour that calls `Play` adds to `notices`, which may move
        // its elements.
        const Notice notice = notices[i];
        Guarded(this, "A state behaviour", [&] { (*notice.behaviour.*notice.hook)(*this, notice.state); });
    }
    // If 3 notices were waiting and 2 came in meanwhile, the first 3 go and the 2 stay.
    notices.erase(notices.begin(), notices.begin() + static_cast<std::ptrdiff_t>(count));
}
