#pragma once

#include <optional>

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

struct Ray;

/// Lets pointers hit a thing in 3-D: a box in its object's space, seen through the camera that draws its layer.
class BoxCollider : public Component {
public:
    void Describe(Fields& f) override;

    /// How far along the ray it enters the box.
    std::optional<float> Intersect(const Ray& ray) const;

    Vec3 center{0};
    Vec3 size{1};
};
