#pragma once

#include <optional>
#include <vector>

#include "engine/clay/ClayPart.h"

/// The three builds, for those who frame a figure or place it beside another.
enum class BodySize { Small, Medium, Large };

/// One figure's clay in its rest pose, with all measures worked out: what the mesher starts from.
/// It faces +z with its feet at 0; +x is its left.
struct ClayModel {
    BodySize GetBodySize() const {
        constexpr float leastMedium = 0.98f;
        constexpr float leastLarge = 1.15f;
        if (trunkSize < leastMedium) return BodySize::Small;
        return trunkSize < leastLarge ? BodySize::Medium : BodySize::Large;
    }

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
