#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

/// Carries the colour of the graphic beside it on over the side pictures of a wide window, so that a popup's veil
/// darkens the curtains too.
class SideVeil : public Component {
public:
    /// Returns all visible veils laid over each other, with the colour premultiplied by the opacity.
    static Vec4 MixAll();
};
