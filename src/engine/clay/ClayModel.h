#pragma once

#include <optional>
#include <vector>

#include "engine/clay/ClayPart.h"

/// One figure's clay in its rest pose, with all measures worked out: what the mesher starts from.
/// It faces +z with its feet at 0; +x is its left.
struct ClayModel {
    Skeleton skeleton;
    /// What is listed later lies on top. The first part is the skin: the others bend as it does.
    std::vector<ClayPart> parts;
    /// Where the skin is inside this part, it wears its colour.
    std::optional<ClayPart> paint;
    std::optional<Tones> cape;
    /// The bones that the cape hangs on, from the top.
    std::vector<int> capeBones;
    /// The widths of the trunk, the limbs and the head; 1 is the ordinary build.
    float trunkSize = 1;
    float limbSize = 1;
    float headSize = 1;
    /// Scales the finished figure.
    float scale = 1;
    int head = Skeleton::none;
    Vec3 headCenter{0};
};
