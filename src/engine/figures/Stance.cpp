#include "engine/figures/Stance.h"

namespace {

constexpr float mostHeadTurn = glm::radians(70.0f);
/// A knee or a fist may press this far into the floor before it lifts the figure.
constexpr float floorGive = 6;
/// How far each link of a cape turns from the line of the back towards where the cape wants to hang.
constexpr std::array capeFreedom{0.35f, 0.75f, 0.95f, 1.0f};
constexpr float capeHeightAboveFloor = 4;
/// The least and the most of its length that a limb spans.
constexpr float mostFolded = 0.3f;
constexpr float mostStretched = 0.998f;

/// A `share` of the shortest turn between two directions.
Quat TurnTowards(Vec3 from, Vec3 to, float share = 1, float mostAngle = glm::pi<float>()) {
    const float angle = std::acos(std::clamp(glm::dot(from, to), -1.0f, 1.0f));
    return glm::angleAxis(std::min(angle * share, mostAngle), GetDirection(glm::cross(from, to)));
}

}  // namespace

Stance::Stance(const ClayModel& model, const Pose& pose)
    : model(model), bones(model.skeleton.bones), turns(pose.turns) {
    joints[0] = {bones[0].offset + pose.offset, turns[0]};
    FollowFrom(1);
}

Stance::Stance(const ClayModel& model, const Pose& pose, Vec3 cameraPlace, Vec3 wind) : Stance(model, pose) {
    if (model.head != Skeleton::none) LookAt(cameraPlace, pose.towardsCamera);
    Land(pose);
    HangCape(GetDirection(pose.capeDirection + wind));
}

void Stance::FollowFrom(int first) {
    for (int bone = first; bone < model.skeleton.GetCount(); ++bone) {
        const int leader = bones[bone].leader;
        if (leader != Skeleton::none) turns[bone] = glm::slerp(bones[bone].rest, turns[leader], 0.5f);
        FollowParent(bone);
    }
}

void Stance::FollowParent(int bone) {
    const Joint& parent = joints[bones[bone].parent];
    joints[bone] = {parent.place + parent.turn * bones[bone].offset, parent.turn * turns[bone]};
}

void Stance::TurnInFigure(int bone, Quat turn) {
    joints[bone].turn = turn;
    turns[bone] = glm::inverse(joints[bones[bone].parent].turn) * turn;
}

void Stance::LookAt(Vec3 cameraPlace, float share) {
    const Joint& head = joints[model.head];
    const Vec3 gaze = head.turn * Vec3(0, 0, 1);
    TurnInFigure(model.head,
                 TurnTowards(gaze, GetDirection(cameraPlace - head.place), share, mostHeadTurn) * head.turn);
}

void Stance::Reach(int end, float tip, Vec3 target, Vec3 bend) {
    const Vec3 down{0, -1, 0};
    const int lower = bones[end].parent;
    const int upper = bones[lower].parent;
    const float upperLength = glm::length(bones[lower].offset);
    const float lowerLength = glm::length(bones[end].offset) + tip;
    const Vec3 start = joints[upper].place;
    const Vec3 axis = GetDirection(target - start);
    const float whole = upperLength + lowerLength;
    const float distance = std::clamp(glm::distance(target, start), mostFolded * whole, mostStretched * whole);

    const float along = (upperLength * upperLength - lowerLength * lowerLength + distance * distance) / (2 * distance);
    const float aside = std::sqrt(std::max(upperLength * upperLength - along * along, 0.0f));
    const Vec3 toMiddle = axis * along + GetDirection(bend - axis * glm::dot(bend, axis)) * aside;
    TurnInFigure(upper, TurnTowards(joints[upper].turn * down, GetDirection(toMiddle)) * joints[upper].turn);
    // The lower half starts from straight, so that it gathers no twist.
    const Quat straight = joints[upper].turn;
    TurnInFigure(lower, TurnTowards(straight * down, GetDirection(axis * distance - toMiddle)) * straight);
    FollowFrom(upper);
}

void Stance::Raise(float height) {
    for (Joint& joint : joints) joint.place.y += height;
}

float Stance::GetLowest(bool solesOnly) const {
    std::optional<float> lowest;
    for (int bone = 0; bone < model.skeleton.GetCount(); ++bone) {
        if (solesOnly && !bones[bone].isSole) continue;
        for (const Vec4 bumper : bones[bone].bumpers) {
            const float height = GetCenter(bone, bumper).y - bumper.w;
            lowest = std::min(lowest.value_or(height), height);
        }
    }
    return lowest.value_or(0);
}

void Stance::Land(const Pose& pose) {
    const float body = GetLowest(false);
    const float drop = std::min(pose.onSoles * GetLowest(true) + pose.onBody * body, body + floorGive);
    Raise(-drop);
}

void Stance::HangCape(Vec3 direction) {
    if (!model.cape) return;
    const Vec3 down{0, -1, 0};
    const Quat back = joints[bones[model.capeBones.front()].parent].turn;
    const float length = glm::length(bones[model.capeBones.back()].offset);
    for (size_t link = 0; link < model.capeBones.size(); ++link) {
        const int bone = model.capeBones[link];
        FollowParent(bone);
        const Vec3 start = joints[bone].place;
        const Quat free =
            TurnTowards(back * down, direction, capeFreedom[std::min(link, capeFreedom.size() - 1)]) * back;
        Vec3 tip = AvoidBody(start + free * down * length, free);
        tip.y = std::max(tip.y, capeHeightAboveFloor);
        TurnInFigure(bone, TurnTowards(free * down, GetDirection(tip - start)) * free);
    }
}

/// Moves the end of a cape's link backwards until it is behind every bumper at its level.
Vec3 Stance::AvoidBody(Vec3 tip, Quat turn) const {
    constexpr float halfWidth = 130;
    constexpr float halfHeight = 70;
    float push = 0;
    for (int bone = 0; bone < model.skeleton.GetCount(); ++bone) {
        for (const Vec4 bumper : bones[bone].bumpers) {
            const Vec3 place = glm::inverse(turn) * (GetCenter(bone, bumper) - tip);
            const float nearness = 1 - std::max(std::abs(place.x) / halfWidth, std::abs(place.y) / halfHeight);
            push = std::max(push, (bumper.w - place.z) * std::clamp(2 * nearness, 0.0f, 1.0f));
        }
    }
    return tip - turn * Vec3(0, 0, push);
}
