#include "battle/fight/scene/acts/ActingBody.h"

#include "engine/figures/Figure.h"

namespace {

/// A hand sinks into what it holds by this share of its radius.
constexpr float gripDepth = 0.45f;
/// How strongly a straight limb prefers to bend its usual way, in units of its bend.
constexpr float usualBend = 8;

Pose PlaceAboveFloor(const ClayModel& model, const Posture& posture) {
    Pose pose = posture.pose;
    const Vec3 angles = posture.angles;
    pose.turns[0] = GetMiddleTurn({0, angles.z, 0}) * GetMiddleTurn({angles.y, 0, angles.x}) * pose.turns[0];
    pose.offset = Vec3(0, (posture.hips.y - posture.floor) / model.scale, 0) - model.skeleton.bones[0].offset;
    return pose;
}

}  // namespace

ActingBody::ActingBody(const ClayModel& model, const Posture& posture, Vec3 cameraPlace)
    : model(model), posture(posture), stance(model, PlaceAboveFloor(model, posture)) {
    stance.LookAt(cameraPlace, posture.pose.towardsCamera);
    pivot.y = stance.GetClearance();
}

float ActingBody::GetSize(int bone) const {
    if (bone == model.head) return model.headSize;
    return model.skeleton.bones[bone].isLimb ? model.limbSize : model.trunkSize;
}

Vec3 ActingBody::ToStage(Vec3 point) const {
    return GetFoot() + (pivot + posture.pose.squash * (point - pivot)) * model.scale;
}

Vec3 ActingBody::GetCenter(const BodyPlace& place) const {
    const float size = GetSize(place.bone);
    const Vec3 point = place.point * Vec3(size, place.bone == model.head ? size : 1, size);
    const Vec3 center = stance.GetPlace(place.bone, point);
    if (!place.isBetween) return ToStage(center);
    return ToStage((center + stance.GetPlace(model.skeleton.bones[place.bone].twin, Mirror(point))) / 2.0f);
}

float ActingBody::GetRadius(const BodyPlace& place) const {
    return place.radius * GetSize(place.bone) * model.scale;
}

Vec3 ActingBody::GetLimbStart(const BodyPlace& limb) const {
    const auto& bones = model.skeleton.bones;
    return ToStage(stance.GetPlace(bones[bones[limb.bone].parent].parent));
}

Vec3 ActingBody::GetTouch(const ActGrip& grip, const ActingBody& partner) const {
    const ActingBody& held = grip.isOwn ? *this : partner;
    const Vec3 center = held.GetCenter(grip.target);
    const float distance = held.GetRadius(grip.target) + GetRadius(grip.limb) * (1 - gripDepth);
    // His own body he touches from where the pose has the hand.
    const Vec3 from = grip.isOwn ? GetCenter(grip.limb) : GetLimbStart(grip.limb);
    return center + GetDirection(grip.side.value_or(from - center)) * distance;
}

void ActingBody::Move(Vec3 way) {
    posture.hips += way;
    stance.Raise(way.y / model.scale);
    pivot.y += way.y / model.scale;
}

void ActingBody::Reach(const BodyPlace& limb, Vec3 target) {
    target.y = std::max(target.y, posture.floor + GetRadius(limb));
    target = pivot + glm::inverse(posture.pose.squash) * ((target - GetFoot()) / model.scale - pivot);

    const auto& bones = model.skeleton.bones;
    const int middle = bones[limb.bone].parent;
    const int upper = bones[middle].parent;
    const Vec3 start = stance.GetPlace(upper);
    const Vec3 axis = GetDirection(stance.GetPlace(limb.bone, limb.point) - start);
    const Vec3 toMiddle = stance.GetPlace(middle) - start;
    const float outwards = glm::sign(bones[upper].offset.x);
    const Vec3 usual = bones[limb.bone].isSole ? Vec3(0, 0, 1) : Vec3(outwards, -1, 0);
    const Vec3 bend =
        toMiddle - axis * glm::dot(toMiddle, axis) + stance.GetTurnInFigure(bones[upper].parent) * usual * usualBend;
    stance.Reach(limb.bone, -limb.point.y, target, bend);
}

void ActingBody::ShowOn(Figure& figure) {
    // The cape hangs from a body that is upright, and lies along one that is level.
    const Quat trunk = stance.GetTurnInFigure(0);
    const Vec3 alongBody = trunk * Pose().capeDirection;
    stance.HangCape(
        GetDirection(glm::mix(alongBody, Vec3(0, -1, 0), 0.1f + 0.7f * std::abs(alongBody.y)) + figure.GetWind()));
    figure.ShowStance(stance, posture.pose.face, posture.pose.squash, pivot);
}

Posture ActingBody::GetPosture() const {
    Posture shown = posture;
    for (int bone = 0; bone < model.skeleton.GetCount(); ++bone) {
        if (model.skeleton.bones[bone].isLimb) shown.pose.turns[bone] = stance.GetTurn(bone);
    }
    return shown;
}
