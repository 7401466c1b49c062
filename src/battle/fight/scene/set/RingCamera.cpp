#include "battle/fight/scene/set/RingCamera.h"

#include "engine/rendering/Camera.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "ui/framework/screens/ITutorial.h"

COMPONENT(RingCamera);

namespace {

/// Radians a second; they differ so that the picture does not swing along a line.
constexpr Vec2 cameraShakeRate{130, 97};
constexpr float driftSeconds = 3;
/// The shots are made for fighters of this build.
constexpr float usualBuild = 1.03f;
constexpr float closestSizeScale = 0.87f;
/// The pace at which the camera makes room for somebody who would leave the picture.
constexpr float rescuePace = 24;
/// It reaches that pace when he is so many screen units too far out.
constexpr float worstTrespass = 24;

Vec2 GetLowMargin(Vec4 margins) {
    return {margins.x, margins.w};
}

Vec2 GetHighMargin(Vec4 margins) {
    return {margins.z, margins.y};
}

}  // namespace

void CameraShot::Describe(Fields& f) {
    FIELDS(f, yaw, pitch, drift, width, foot, footHeight, pace);
}

CameraShot CameraShot::GetMirrored() const {
    CameraShot mirrored = *this;
    mirrored.yaw = -yaw;
    mirrored.drift = -drift;
    mirrored.foot.x = -foot.x;
    return mirrored;
}

void RingCamera::Glide::Approach(float goal, float pace, float seconds) {
    // This is the exact step of a critically damped spring, so a long frame cannot throw it off.
    const float gap = value - goal;
    const float push = (speed + gap * pace) * seconds;
    const float decay = std::exp(-pace * seconds);
    value = goal + (gap + push) * decay;
    speed = (speed - push * pace) * decay;
}

void RingCamera::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, shots, widthOfView, margins, shake);
}

void RingCamera::OnCreate() {
    cameras = GetObject().GetComponentsInChildren<Camera>();
    SetShot(Shot::Rest);
}

void RingCamera::SetShot(Shot name, bool isMirrored) {
    const CameraShot& named = shots[static_cast<size_t>(name)];
    const CameraShot next = isMirrored ? named.GetMirrored() : named;
    if (std::exchange(shot, next) != next) secondsInShot = 0;
}

void RingCamera::SetRest(const CameraShot& value) {
    shots[static_cast<size_t>(Shot::Rest)] = value;
}

void RingCamera::UpdateWrestlerSizeParameters(float tallest) {
    sizeScale = std::clamp(tallest / usualBuild, closestSizeScale, 1.0f);
}

void RingCamera::Keep(Subject subject, Vec3 place, float radius) {
    const Quat toView = glm::inverse(GetTurn());
    const Vec3 middle = GetFocus();
    const Vec3 seen = toView * (place - middle);
    const float perspective = distance / std::max(distance - seen.z, distance / 2);
    const Vec2 flat = Vec2(seen) * perspective + Vec2(toView * (middle - shot.foot));
    Extent& extent = extents[static_cast<size_t>(subject)];
    extent.low = glm::min(extent.low, flat - radius * perspective);
    extent.high = glm::max(extent.high, flat + radius * perspective);
}

void RingCamera::DoCameraShake(float strength, float delay) {
    if (Neighbour<ITutorial>().IsAnyTutorialActive()) return;
    shakeStrength = strength;
    sinceShake = -delay;
}

Camera& RingCamera::GetCamera() const {
    return *cameras.front();
}

bool RingCamera::Sees(Vec3 place, float radius) const {
    const Vec3 seen = GetTransform().InverseTransformPoint(place);
    return std::abs(seen.x) - radius < -seen.z * std::tan(glm::radians(widthOfView / 2));
}

void RingCamera::OnLateFrame() {
    const float seconds = World::GetClock().GetFrameTime();
    const Vec2 size = glm::max(GetCamera().GetScreenRect().size, Vec2(1));
    secondsInShot += seconds;
    sinceShake += seconds;
    constexpr float forEver = 1000;
    Travel(size, std::exchange(isCut, false) ? forEver : seconds);
    Place(size);
    extents = {};
}

RingCamera::Framing RingCamera::FindFraming(Vec2 size) const {
    Framing framing{.scale = shot.width * sizeScale / size.x};
    for (size_t first = 0; first < extents.size(); ++first) {
        for (size_t last = 0; last < extents.size(); ++last) {
            const Vec2 room = glm::max(size - GetLowMargin(margins[first]) - GetHighMargin(margins[last]), size / 4.0f);
            const Vec2 needed = (extents[last].high - extents[first].low) / room;
            framing.scale = std::max({framing.scale, needed.x, needed.y});
        }
    }
    framing.middle.y = (0.5f - shot.footHeight) * size.y * framing.scale;
    for (size_t i = 0; i < extents.size(); ++i) {
        framing.middle =
            glm::max(framing.middle, extents[i].high - (size / 2.0f - GetHighMargin(margins[i])) * framing.scale);
        framing.middle =
            glm::min(framing.middle, extents[i].low + (size / 2.0f - GetLowMargin(margins[i])) * framing.scale);
    }
    return framing;
}

float RingCamera::GetTrespass(Vec2 size) const {
    const Vec2 middle(glm::inverse(GetTurn()) * (GetFocus() - shot.foot));
    Vec2 worst(0);
    for (size_t i = 0; i < extents.size(); ++i) {
        worst = glm::max(worst, (extents[i].high - middle) / scale.value - (size / 2.0f - GetHighMargin(margins[i])));
        worst = glm::max(worst, (middle - extents[i].low) / scale.value - (size / 2.0f - GetLowMargin(margins[i])));
    }
    return std::max(worst.x, worst.y);
}

void RingCamera::Travel(Vec2 size, float seconds) {
    const Framing goal = FindFraming(size);
    const float drifted = shot.drift * glm::smoothstep(0.0f, driftSeconds, secondsInShot);
    yaw.Approach(shot.yaw + drifted, shot.pace, seconds);
    pitch.Approach(shot.pitch, shot.pace, seconds);

    const float pace = glm::mix(shot.pace, rescuePace, glm::smoothstep(0.0f, worstTrespass, GetTrespass(size)));
    scale.Approach(goal.scale, pace, seconds);
    const Vec3 middle = shot.foot + GetTurn() * Vec3(goal.middle, 0);
    for (int axis = 0; axis < 3; ++axis) focus[axis].Approach(middle[axis], pace, seconds);
}

void RingCamera::Place(Vec2 size) {
    const float spread = std::tan(glm::radians(widthOfView / 2));
    distance = scale.value * size.x / 2 / spread;
    const Vec2 swing =
        glm::cos(cameraShakeRate * sinceShake) * shake.Evaluate(sinceShake) * shakeStrength * scale.value;
    GetTransform().SetLocalRotation(GetTurn());
    GetTransform().SetLocalPosition(GetFocus() + GetTurn() * Vec3(swing, distance));
    for (const Ref<Camera>& camera : cameras)
        camera->fieldOfView = glm::degrees(2 * std::atan(spread * size.y / size.x));
}
