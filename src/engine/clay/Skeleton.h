#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"

/// The joints that bend a clay figure. Parents stand before their children.
struct Skeleton {
    static constexpr int maxBones = 40;
    static constexpr int none = -1;
    static constexpr float usualBlend = 14;

    struct Bone {
        std::string name;
        int parent = none;
        /// The same bone on the other side; itself for a bone in the middle.
        int twin = none;
        /// A helper stands in the joint of its leader and takes half its turn, which keeps the joint round.
        int leader = none;
        Vec3 offset{0};
        /// Its turn in the pose in which the clay is meshed.
        Quat rest = noRotation;
        bool isLimb = false;
        /// Spheres in its frame, with the radius in w, that stay above the floor and out of the cape.
        std::vector<Vec4> bumpers;
        /// The figure stands on its bumpers.
        bool isSole = false;
        /// Over what distance its flesh blends into its parent's.
        float blend = usualBlend;
        /// The share of a move by which it trails behind the hips.
        float late = 0;
    };

    int Find(std::string_view name) const;
    /// Throws when there is no such bone.
    int Get(std::string_view name) const;
    int GetCount() const { return static_cast<int>(bones.size()); }
    /// From the bone's frame to the figure's, in the rest pose.
    Mat4 GetRestMatrix(int bone) const;

    std::vector<Bone> bones;
};

/// The same turn seen in a mirror that swaps left and right.
inline Quat Mirror(Quat turn) {
    return {turn.w, turn.x, -turn.y, -turn.z};
}

inline Vec3 Mirror(Vec3 point) {
    return {-point.x, point.y, point.z};
}

/// Turns by `turn`, then moves by `offset`.
inline Mat4 MakeJointMatrix(Vec3 offset, Quat turn) {
    Mat4 matrix = glm::mat4_cast(turn);
    matrix[3] = Vec4(offset, 1);
    return matrix;
}
