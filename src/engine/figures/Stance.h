#pragma once

#include <array>

#include "engine/clay/ClayModel.h"
#include "engine/clay/Pose.h"

/// Makes a pose fit one figure and its surroundings: feet on the floor, face towards the camera, and the cape clear
/// of legs and floor. All places are in the figure's own space, where the floor is at height 0.
class Stance {
public:
    /// The pose as it is, for those who fit it step by step.
    Stance(const ClayModel& model, const Pose& pose);
    /// `wind` is added to the cape's direction.
    Stance(const ClayModel& model, const Pose& pose, Vec3 cameraPlace, Vec3 wind);

    /// Relative to the parent bone.
    Quat GetTurn(int bone) const { return turns[bone]; }
    /// Relative to the figure.
    Vec3 GetPlace(int bone) const { return joints[bone].place; }
    /// Of a point in a bone's frame.
    Vec3 GetPlace(int bone, Vec3 point) const { return joints[bone].place + joints[bone].turn * point; }
    Quat GetTurnInFigure(int bone) const { return joints[bone].turn; }
    /// How far the lowest point is above the floor.
    float GetClearance() const { return GetLowest(false); }

    void Raise(float height);
    void TurnInFigure(int bone, Quat turn);
    void LookAt(Vec3 cameraPlace, float share);
    /// Bends an arm or a leg until the point `tip` beyond the joint of its `end` bone is as near to `target` as it
    /// gets. The elbow or knee goes towards `bend`.
    void Reach(int end, float tip, Vec3 target, Vec3 bend);
    /// Does nothing for a figure without a cape.
    void HangCape(Vec3 direction);

private:
    struct Joint {
        Vec3 place{0};
        Quat turn = noRotation;
    };

    void FollowParent(int bone);
    void FollowFrom(int first);
    void Land(const Pose& pose);
    Vec3 AvoidBody(Vec3 tip, Quat turn) const;
    Vec3 GetCenter(int bone, Vec4 bumper) const { return GetPlace(bone, Vec3(bumper)); }
    float GetLowest(bool solesOnly) const;

    const ClayModel& model;
    const std::vector<Skeleton::Bone>& bones;
    std::array<Quat, Skeleton::maxBones> turns;
    std::array<Joint, Skeleton::maxBones> joints;
};
