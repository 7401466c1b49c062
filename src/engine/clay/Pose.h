#pragma once

#include <array>

#include "engine/clay/Skeleton.h"

class JsonView;

/// How a figure stands at one moment: every joint's turn, its face, and what it rests on.
struct Pose {
    Pose() { turns.fill(noRotation); }

    /// Reads the joints' turns out of an object like {"Head": [nod, lean, turn], "LR_Thigh": [forward, outward,
    /// twist]}.
    void ReadTurns(JsonView json, const Skeleton& skeleton);
    /// With left and right swapped.
    Pose GetMirrored(const Skeleton& skeleton) const;
    /// A `share` of the way to `target`. The hips lead and the outer joints follow.
    Pose GetBlended(const Pose& target, float share, const Skeleton& skeleton) const;

    std::array<Quat, Skeleton::maxBones> turns;
    /// Moves the root bone.
    Vec3 offset{0};
    /// Scales the whole figure along some direction.
    glm::mat3 squash{1};
    /// How far the figure sinks until its soles touch the floor, and until any joint does. With neither it flies.
    float onSoles = 1;
    float onBody = 0;
    /// The share of the way to the camera that the head turns.
    float towardsCamera = 0.6f;
    Vec3 capeDirection{0, -1, -0.12f};
    /// The expression's place in the figure file's list.
    int face = 0;
};

/// The turn of a bone in the middle of the body, from degrees of nod, lean and turn.
Quat GetMiddleTurn(Vec3 degrees);
/// Scales along a direction and keeps the volume.
glm::mat3 MakeSquash(float scale, Vec3 direction);
