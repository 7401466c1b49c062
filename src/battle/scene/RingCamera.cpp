#include "battle/scene/RingCamera.h"

#include "engine/rendering/Camera.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"

COMPONENT(RingCamera);

namespace {

/// Radians a second; they differ so that the picture does not swing along a line.
constexpr Vec2 shakeRate{130, 97};
/// Further back the camera also looks higher, where the lifted wrestler is.
constexpr float risePerStep = 0.14f;

}  // namespace

void RingCamera::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, place, target, widthOfView, shake, stepBack);
}

void RingCamera::OnCreate() {
    camera = GetComponent<Camera>();
    Place();
}

void RingCamera::OnLateFrame() {
    sinceShake += World::GetClock().GetFrameTime();
    sinceStepBack += World::GetClock().GetFrameTime();
    Place();
}

void RingCamera::Place() {
    const float back = stepBack.Evaluate(sinceStepBack);
    const Vec3 swing(glm::cos(shakeRate * sinceShake) * shake.Evaluate(sinceShake), 0);
    GetTransform().SetLocalPosition(place + Vec3(0, 0, back) + swing);
    GetTransform().LookAt(target + Vec3(0, back * risePerStep, 0) + swing);
    camera->fieldOfView = glm::degrees(2 * std::atan(std::tan(glm::radians(widthOfView / 2)) / camera->GetAspect()));
}
