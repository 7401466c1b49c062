#pragma once

#include <optional>
#include <vector>

#include "engine/base/Math.h"
#include "engine/base/Ref.h"

class SceneObject;

/// A component that can keep pointers off its object and all below it. The nearest object with filters decides, and all
/// of them must accept.
class IHitFilter {
public:
    virtual bool AcceptsHits() const = 0;
};

/// What lies under a screen point, front first: the graphics of all canvases, then colliders. The list is good until
/// the next call.
const std::vector<Ref<SceneObject>>& FindHits(Vec2 screenPoint);
Ref<SceneObject> FindFrontHit(Vec2 screenPoint);

/// A screen point in the own space of an object on a canvas.
Vec2 ScreenToLocalPoint(SceneObject& object, Vec2 screenPoint);
/// Where a point of the object's own space shows, on its canvas or through the camera of its layer.
std::optional<Vec2> LocalToScreenPoint(SceneObject& object, Vec3 localPoint);
