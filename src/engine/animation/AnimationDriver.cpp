/*
 * Runs the animation step of a frame for the active drivers and passes on the events that their
 * clips reach. `RunAll` first calls `Advance` on the drivers, where `AdvanceClip` gathers events
 * in `reached`, and then `Tell`, which empties that list. `StartClip` and `Show` keep the
 * playbacks and the object's `ClipTarget` in step, layer by layer.
 */
#include "engine/animation/AnimationDriver.h"

#include "engine/animation/ClipTarget.h"
#include "engine/scene/World.h"
#include "engine/templates/Calls.h"
#include "engine/templates/Fields.h"

namespace {

/// Kept from frame to frame, so that the step allocates nothing.
struct RunningDrivers {
    std::vector<Ref<AnimationDriver>> list;
};

Argument GetArgument(const ClipEvent& event) {
    // The first value that is set wins, in the order text, object, float, int: a float of 0.5
    // beside an int of 3 sends 0.5, while a float of 0 gives way to the int.
    if (!event.text.empty()) return event.text;
    if (!event.object.empty()) return event.object;
    if (event.floatValue != 0) return event.floatValue;
    return event.intValue;
}

}  // namespace

void AnimationDriver::RunAll() {
    auto& drivers = WorldService<RunningDrivers>().list;
    drivers.clear();
    for (Component* driver : LiveComponents::Of<AnimationDriver>()) {
        // The loops below walk this list of references, so a driver that appears or vanishes
        // meanwhile does not disturb them.
        if (driver->IsActiveAndEnabled()) drivers.push_back(static_cast<AnimationDriver*>(driver));
    }
    const Clock& clock = World::GetClock();
    for (const Ref<AnimationDriver> driver : drivers) {
        if (!driver) continue;
        Guarded(driver.Get(), "Animating", [&] {
            driver->Advance(driver->speed * (driver->usesRealTime ? clock.GetRealFrameTime() : clock.GetFrameTime()));
        });
    }
    for (const Ref<AnimationDriver> driver : drivers) {
        if (driver) driver->Tell();
    }
}

void AnimationDriver::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, speed, usesRealTime);
}

void AnimationDriver::SetSpeed(float value) {
    // A loop tells the events of every round that it passes, and at an endless speed that would never end.
    constexpr float highestSpeed = 1000;
    // Negative values and NaN both end up as 0.
    speed = value > 0 ? std::min(value, highestSpeed) : 0;
}

void AnimationDriver::Tell() {
    const Ref<AnimationDriver> self = this;
    for (const ClipPlayback::HeldEvent& event : reached) {
        if (self) clipEventReached.Raise(*event);
        if (self) SendMessage(GetObject(), event->name, GetArgument(*event));
    }
    reached.clear();
}

void AnimationDriver::StartClip(size_t layer, std::shared_ptr<const AnimationClip> clip, float blend,
                                std::span<const std::string> bones) {
    if (layer >= playbacks.size()) playbacks.resize(layer + 1);
    // This must come before the move below, which leaves `clip` empty.
    if (ClipTarget* target = GetComponent<ClipTarget>()) target->BeginClip(layer, clip.get(), bones);
    playbacks[layer].Start(std::move(clip), blend, GetObject());
}

void AnimationDriver::Show() {
    ClipTarget* target = GetComponent<ClipTarget>();
    if (target && target->IsHidden()) return;
    for (size_t layer = 0; layer < playbacks.size(); ++layer) {
        const ClipPlayback& playback = playbacks[layer];
        if (playback.weight == 0) continue;
        if (target) target->SampleClip(layer, playback.GetTime(), playback.GetBlend(), playback.weight);
        playback.MoveObjects();
    }
    if (target) target->ShowPose();
}
