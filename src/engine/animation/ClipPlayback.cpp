#include "engine/animation/ClipPlayback.h"

#include "engine/base/Log.h"
#include "engine/scene/Transform.h"

namespace {

using Property = ClipTrack::Property;

Vec3 Get(const SceneObject& object, Property property) {
    switch (property) {
    case Property::Position: return object.GetTransform().GetLocalPosition();
    case Property::Rotation: return object.GetTransform().GetLocalEulerAngles();
    case Property::Scale: return object.GetTransform().GetLocalScale();
    case Property::Active: break;
    }
    return Vec3(object.IsActiveSelf() ? 1 : 0);
}

void Set(SceneObject& object, Property property, Vec3 value) {
    switch (property) {
    case Property::Position: return object.GetTransform().SetLocalPosition(value);
    case Property::Rotation: return object.GetTransform().SetLocalEulerAngles(value);
    case Property::Scale: return object.GetTransform().SetLocalScale(value);
    case Property::Active: return object.SetActive(value.x > 0.5f);
    }
}

}  // namespace

void ClipPlayback::Start(std::shared_ptr<const AnimationClip> newClip, float blendSeconds, SceneObject& object) {
    clip = std::move(newClip);
    blend = blendSeconds;
    time = 0;
    eventsPassed = 0;
    moved.clear();
    if (!clip) return;
    for (const ClipTrack& track : clip->tracks) {
        const Ref<SceneObject> found = track.path.empty() ? Ref(object) : object.FindByPath(track.path);
        if (!found) Log::Warning("The clip {} finds no {} in {}", clip->name, track.path, object.GetPath());
        moved.push_back({found, found ? Get(*found, track.property) : Vec3(0)});
    }
}

void ClipPlayback::Advance(float seconds, std::vector<HeldEvent>& reached) {
    time += seconds;
    if (!clip || clip->events.empty()) return;
    for (;; ++eventsPassed) {
        const size_t round = eventsPassed / clip->events.size();
        const ClipEvent& event = clip->events[eventsPassed % clip->events.size()];
        if ((round > 0 && !clip->loops) || static_cast<float>(round) * clip->length + event.time > GetTime()) return;
        reached.emplace_back(clip, &event);
    }
}

void ClipPlayback::MoveObjects() const {
    const float share = GetBlend() * weight;
    for (size_t i = 0; i < moved.size(); ++i) {
        if (!moved[i].object) continue;
        const ClipTrack& track = clip->tracks[i];
        const float clipTime = clip->loops ? std::fmod(GetTime(), clip->length) : GetTime();
        // Angles read back from a turn may describe it in another way, so their free axes stay as they began.
        Vec3 value = track.property == Property::Rotation ? moved[i].start : Get(*moved[i].object, track.property);
        for (int axis = 0; axis < Vec3::length(); ++axis) {
            const Curve& curve = track.curves[axis];
            if (!curve.IsEmpty()) value[axis] = glm::mix(moved[i].start[axis], curve.Evaluate(clipTime), share);
        }
        Set(*moved[i].object, track.property, value);
    }
}
