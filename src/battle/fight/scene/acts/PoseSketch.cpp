/*
 * Turns a pose given by the places of fists and soles into a rotation for each bone of a model.
 * Reading lays the JSON over the values already held, so one sketch can be amended by several
 * entries. Solving sets the hips, trunk and wrists first, then bends arms and legs towards their
 * goals and returns the turns found.
 */
#include "battle/fight/scene/acts/PoseSketch.h"

#include "engine/base/JsonView.h"
#include "engine/figures/Stance.h"

namespace {

constexpr float wristToFist = 22;
constexpr float ankleHeight = 26;
/// A foot in the air points its toes by so many degrees.
constexpr float toePoint = 18;

/// Three numbers for its end, and perhaps three more for its bend.
void ReadLimb(JsonView json, PoseSketch::Limb& limb) {
    if (!json) return;
    for (int axis = 0; axis < 3; ++axis) {
        // A given limb replaces its whole end, while bend numbers that are missing keep their old
        // value: [40, -100, 30] moves the fist and leaves the elbow's direction.
        limb.end[axis] = json[axis].AsFloat();
        limb.bend[axis] = json[axis + 3].AsFloat(limb.bend[axis]);
    }
}

void ReadLimbs(JsonView both, JsonView left, JsonView right, std::array<PoseSketch::Limb, 2>& limbs) {
    // An entry for one side wins over the shared one: with "hands" and "L", only the right arm
    // takes "hands".
    ReadLimb(left ? left : both, limbs[0]);
    ReadLimb(right ? right : both, limbs[1]);
}

}  // namespace

void PoseSketch::Read(JsonView json) {
    hips = json["hips"].AsVec3(hips);
    body = json["body"].AsVec3(body);
    chest = json["chest"].AsVec3(chest);
    head = json["head"].AsVec3(head);
    ReadLimbs(json["hands"], json["L"], json["R"], arms);
    ReadLimbs(json["feet"], json["LF"], json["RF"], legs);
    angles = {json["turn"].AsFloat(angles.x), json["tilt"].AsFloat(angles.y), json["roll"].AsFloat(angles.z)};
    wrists = json["wrists"].AsFloat(wrists);
    towardsCamera = json["camera"].AsFloat(towardsCamera);
    face = json["face"].AsText(face);
}

Pose PoseSketch::Solve(const ClayModel& model) const {
    const Skeleton& skeleton = model.skeleton;
    Pose pose;
    for (int bone = 0; bone < skeleton.GetCount(); ++bone) pose.turns[bone] = skeleton.bones[bone].rest;
    pose.offset = hips;
    pose.towardsCamera = towardsCamera;
    pose.turns[0] = GetMiddleTurn(body);
    // Each of the three takes a third, so a nod of 30 degrees bends the back by 10 at each.
    for (const char* bone : {"Spine", "Spine1", "Spine2"}) pose.turns[skeleton.Get(bone)] = GetMiddleTurn(chest / 3.0f);

    pose.turns[skeleton.Get("L_Hand")] = GetMiddleTurn({0, 0, wrists});
    pose.turns[skeleton.Get("R_Hand")] = GetMiddleTurn({0, 0, -wrists});

    Stance stance(model, pose);
    stance.TurnInFigure(model.head, GetMiddleTurn(head));
    for (const int side : {0, 1}) {
        const auto find = [&](const char* left) {
            return side ? skeleton.bones[skeleton.Get(left)].twin : skeleton.Get(left);
        };
        // x counts outwards, so the right side negates it: {40, -125, 20} is used as {-40, -125,
        // 20}.
        const Vec3 outwards(side ? -1 : 1, 1, 1);
        const Limb& arm = arms[side];
        const Limb& leg = legs[side];
        stance.Reach(find("L_Hand"), wristToFist, stance.GetPlace(find("L_UpArm")) + arm.end * outwards,
                     arm.bend * outwards);

        const int foot = find("L_Foot");
        stance.Reach(foot, 0, leg.end * outwards + Vec3(0, ankleHeight, 0), leg.bend * outwards);
        // Needs the calf as the reach has left it, so it must follow that call.
        const Quat pointed = stance.GetTurnInFigure(find("L_Calf")) * GetMiddleTurn({toePoint, 0, 0});
        // Only a height of exactly 0 lays the foot flat; any other lets it follow the calf with
        // pointed toes.
        stance.TurnInFigure(foot, leg.end.y == 0 ? noRotation : pointed);
    }
    for (int bone = 0; bone < skeleton.GetCount(); ++bone) pose.turns[bone] = stance.GetTurn(bone);
    return pose;
}
