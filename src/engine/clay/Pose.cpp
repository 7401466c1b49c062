/*
 * Turns degrees from JSON into joint rotations, and derives mirrored and blended poses from
 * finished ones. A pose and its skeleton share bone indices, so both poses of a blend must belong
 * to the skeleton passed in.
 */
#include "engine/clay/Pose.h"

#include "engine/base/JsonView.h"

namespace {

/// The face changes early in a move: it tells what the body is about to do.
constexpr float faceChange = 0.3f;

Quat Turn(float degrees, Vec3 axis) {
    return glm::angleAxis(glm::radians(degrees), axis);
}

// The rightmost turn acts first: twist, then outward, then forward. A limb hanging along -y swings
// to +z at {90, 0, 0} and to +x at {0, 90, 0}.
Quat GetLeftTurn(Vec3 degrees) {
    return Turn(-degrees.x, {1, 0, 0}) * Turn(degrees.y, {0, 0, 1}) * Turn(degrees.z, {0, 1, 0});
}

}  // namespace

Quat GetMiddleTurn(Vec3 degrees) {
    return Turn(degrees.z, {0, 1, 0}) * Turn(-degrees.y, {0, 0, 1}) * Turn(degrees.x, {1, 0, 0});
}

glm::mat3 MakeSquash(float scale, Vec3 direction) {
    const float across = 1 / std::sqrt(scale);
    return glm::mat3(across) + glm::outerProduct(direction, direction) * (scale - across);
}

void Pose::ReadTurns(JsonView json, const Skeleton& skeleton) {
    for (const auto& [name, value] : json.GetMembers()) {
        // Names without a capital are skipped, so the same object can hold other settings. Bones
        // that are not named keep their turns.
        if (!std::isupper(static_cast<unsigned char>(name.front()))) continue;
        const Vec3 degrees = value.AsVec3();
        if (name.starts_with("LR_")) {
            // Dropping the first letter makes "LR_Thigh" into "R_Thigh"; its twin takes the left
            // turn.
            const int right = skeleton.Get(name.substr(1));
            turns[right] = Mirror(GetLeftTurn(degrees));
            turns[skeleton.bones[right].twin] = GetLeftTurn(degrees);
        } else if (name.starts_with("L_")) {
            turns[skeleton.Get(name)] = GetLeftTurn(degrees);
        } else if (name.starts_with("R_")) {
            turns[skeleton.Get(name)] = Mirror(GetLeftTurn(degrees));
        } else {
            turns[skeleton.Get(name)] = GetMiddleTurn(degrees);
        }
    }
}

Pose Pose::GetMirrored(const Skeleton& skeleton) const {
    Pose mirrored = *this;
    // Reads from this pose, not the copy, or the second of two twins would get back its own turn.
    // Every bone needs a valid twin.
    for (int bone = 0; bone < skeleton.GetCount(); ++bone)
        mirrored.turns[bone] = Mirror(turns[skeleton.bones[bone].twin]);
    mirrored.offset = Mirror(offset);
    mirrored.capeDirection = Mirror(capeDirection);
    const glm::mat3 flip{-1, 0, 0, 0, 1, 0, 0, 0, 1};
    mirrored.squash = flip * squash * flip;
    return mirrored;
}

Pose Pose::GetBlended(const Pose& target, float share, const Skeleton& skeleton) const {
    if (share >= 1) return target;
    Pose blended = *this;
    for (int bone = 0; bone < skeleton.GetCount(); ++bone) {
        // With `late` 0.5, a share of 0.2 gives 0 and 0.5 gives 0.25; at 1 the lag is gone, so all
        // bones arrive together.
        const float delayed = std::max(0.0f, share - skeleton.bones[bone].late * (1 - share));
        blended.turns[bone] = glm::slerp(turns[bone], target.turns[bone], delayed);
    }
    blended.offset = glm::mix(offset, target.offset, share);
    blended.squash = squash + (target.squash - squash) * share;
    blended.onSoles = glm::mix(onSoles, target.onSoles, share);
    blended.onBody = glm::mix(onBody, target.onBody, share);
    blended.towardsCamera = glm::mix(towardsCamera, target.towardsCamera, share);
    blended.capeDirection = glm::mix(capeDirection, target.capeDirection, share);
    blended.face = share < faceChange ? face : target.face;
    return blended;
}
