#pragma once

#include "engine/base/Color.h"
#include "engine/scene/Component.h"

struct DrawContext;

/// Shines along its object's -z, or with a range in all directions from its place. A camera takes the oldest four
/// on the layers that it draws.
class Light : public Component {
public:
    void Describe(Fields& f) override;

    void AddTo(DrawContext& context) const;

    Color color;
    float intensity = 1;
    /// 0 for light from far away.
    float range = 0;
};
