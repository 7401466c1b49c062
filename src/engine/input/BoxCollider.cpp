/*
 * Intersects a ray with the box by carrying the ray into the object's own space, where the box
 * lies along the axes, and narrowing the stretch of the ray that is inside on all three.
 */
#include "engine/input/BoxCollider.h"

#include "engine/rendering/Camera.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"

void BoxCollider::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, center, size);
}
COMPONENT(BoxCollider);

std::optional<float> BoxCollider::Intersect(const Ray& ray) const {
    const Vec3 origin = GetTransform().InverseTransformPoint(ray.origin);
    // Not normalised, so the result counts in lengths of the ray's direction whatever the object's
    // scale, and hits on different objects can be compared.
    const Vec3 direction = GetTransform().InverseTransformPoint(ray.origin + ray.direction) - origin;
    if (direction == Vec3(0)) return std::nullopt;

    // Starting at 0 makes a ray from inside the box hit at 0 and rules out boxes behind it.
    float enters = 0;
    float leaves = std::numeric_limits<float>::max();
    for (int axis = 0; axis < 3; ++axis) {
        const float toCenter = center[axis] - origin[axis];
        if (direction[axis] == 0) {
            if (std::abs(toCenter) > size[axis] / 2) return std::nullopt;
            continue;
        }
        // With center 5, size 2, origin 0 and direction 1, reach is 1 and the ray is inside from 4
        // to 6.
        const float reach = std::abs(size[axis] / 2 / direction[axis]);
        enters = std::max(enters, toCenter / direction[axis] - reach);
        leaves = std::min(leaves, toCenter / direction[axis] + reach);
    }
    return enters <= leaves ? std::optional(enters) : std::nullopt;
}
