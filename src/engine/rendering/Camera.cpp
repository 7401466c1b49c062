/*
 * Turns a camera's settings and its object's pose into matrices, and converts points between world
 * and screen. `GetHalfExtent` is the scale behind the orthographic projection and both
 * conversions, so they agree. The drawing itself is left to `ScenePainter`.
 */
#include "engine/rendering/Camera.h"

#include "engine/graphics/Display.h"
#include "engine/graphics/GlContext.h"
#include "engine/graphics/RenderTexture.h"
#include "engine/rendering/ScenePainter.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"

ENUM_NAMES(Camera::Clear, Color, Depth, Nothing);
COMPONENT(Camera);

void Camera::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, orthographic, orthographicSize, fieldOfView, nearClip, farClip, depth, cullingMask, viewport, clear,
           background);
}

Ref<Camera> Camera::FindForLayer(int layer) {
    Camera* first = nullptr;
    for (Component* component : LiveComponents::Of<Camera>()) {
        auto* camera = static_cast<Camera*>(component);
        if (!camera->IsActiveAndEnabled() || !camera->DrawsLayer(layer)) continue;
        // Among equal depths the one that comes first in the live list stays. Without a match the
        // result is null.
        if (!first || camera->depth < first->depth) first = camera;
    }
    return first;
}

Rect Camera::GetScreenRect() const {
    return {viewport.min * Display::GetUnitSize(), viewport.size * Display::GetUnitSize()};
}

float Camera::GetAspect() const {
    const Vec2 size = target ? Vec2(target->GetSize()) : GetScreenRect().size;
    // An empty area counts as square, so that nothing is divided by 0.
    return size.x > 0 && size.y > 0 ? size.x / size.y : 1;
}

Mat4 Camera::GetViewMatrix() const {
    const Transform& transform = GetTransform();
    // The inverse of the object's pose without its scale, so a scaled object does not distort the
    // view.
    return glm::translate(glm::mat4_cast(glm::inverse(transform.GetRotation())), -transform.GetPosition());
}

Mat4 Camera::GetProjectionMatrix() const {
    if (!orthographic) return glm::perspective(glm::radians(fieldOfView), GetAspect(), nearClip, farClip);
    const Vec2 half = GetHalfExtent(0);
    return glm::ortho(-half.x, half.x, -half.y, half.y, nearClip, farClip);
}

Vec2 Camera::GetHalfExtent(float distance) const {
    // A perspective view widens with distance: at 60 degrees and a distance of 10, half the height
    // is 10 * tan 30° = 5.8. An orthographic one ignores the distance, which is why the projection
    // can pass 0.
    const float height = orthographic ? orthographicSize : distance * std::tan(glm::radians(fieldOfView) / 2);
    return {height * GetAspect(), height};
}

Vec3 Camera::WorldToScreenPoint(Vec3 world) const {
    const Vec3 seen = GetViewMatrix() * Vec4(world, 1);
    // The camera looks along -z, so the sign is turned to make distances ahead positive. A point
    // behind it comes out with a negative z.
    const float distance = -seen.z;
    const Vec2 half = GetHalfExtent(distance);
    // At distance 0 a perspective view has no extent, and the point is put in the middle of the
    // screen.
    const Vec2 fromCenter = half.y == 0 ? Vec2(0) : Vec2(seen) / half;
    const Rect screen = GetScreenRect();
    return {screen.GetCenter() + fromCenter * screen.size / 2.0f, distance};
}

Vec3 Camera::ScreenToWorldPoint(Vec3 screenPoint) const {
    const Rect screen = GetScreenRect();
    const Vec2 fromCenter = screen.IsEmpty() ? Vec2(0) : (Vec2(screenPoint) - screen.GetCenter()) * 2.0f / screen.size;
    const Vec3 seen{fromCenter * GetHalfExtent(screenPoint.z), -screenPoint.z};
    return GetTransform().GetPosition() + GetTransform().TransformDirection(seen);
}

Ray Camera::ScreenPointToRay(Vec2 screenPoint) const {
    // Taking a point on both the near and the far plane suits either projection: an orthographic
    // camera gets parallel rays with different origins.
    const Vec3 near = ScreenToWorldPoint({screenPoint, nearClip});
    return {near, glm::normalize(ScreenToWorldPoint({screenPoint, farClip}) - near)};
}

void Camera::Render() {
    // Checked before the window, so a missing target also throws in a program without one.
    if (!target) Throw("Only a camera with a target texture can be asked to render");
    if (GlContext::Exists()) WorldService<ScenePainter>().PaintTarget(*this);
}

RenderTexture& Camera::GetDepthTarget(Int2 size) {
    // Kept from frame to frame until another size is asked for, which replaces the texture.
    if (!depthTarget || depthTarget->GetSize() != size) {
        depthTarget = std::make_shared<RenderTexture>(size, RenderTexture::Settings{.depthOnly = true});
    }
    return *depthTarget;
}
