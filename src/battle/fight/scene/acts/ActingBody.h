#pragma once

#include "battle/fight/scene/acts/Act.h"
#include "engine/figures/Stance.h"

class Figure;

/// All that says how and where a body is at one moment, in the units of the acts.
struct Posture {
    Pose pose;
    /// As in `ActKey`.
    Vec3 angles{0};
    Vec3 hips{0};
    /// The height of the floor below him.
    float floor = 0;
};

/// One figure in one posture while an act fits it to the floor and to a partner. It lives for a frame.
class ActingBody {
public:
    /// `cameraPlace` is relative to the figure.
    ActingBody(const ClayModel& model, const Posture& posture, Vec3 cameraPlace);

    Vec3 GetHips() const { return posture.hips; }
    Vec3 GetCenter(const BodyPlace& place) const;
    float GetRadius(const BodyPlace& place) const;
    /// The shoulder or hip from which a hand or a foot hangs.
    Vec3 GetLimbStart(const BodyPlace& limb) const;
    /// Where the middle of a hand or a foot is when it grips.
    Vec3 GetTouch(const ActGrip& grip, const ActingBody& partner) const;
    /// How far its lowest point is above the floor.
    float GetClearance() const { return stance.GetClearance() * model.scale; }

    void Move(Vec3 way);
    void Reach(const BodyPlace& limb, Vec3 target);
    /// Poses the figure, whose object must stand on the floor below the hips.
    void ShowOn(Figure& figure);
    /// With the limbs as they have reached.
    Posture GetPosture() const;

private:
    float GetSize(int bone) const;
    Vec3 ToStage(Vec3 point) const;
    Vec3 GetFoot() const { return {posture.hips.x, posture.floor, posture.hips.z}; }

    const ClayModel& model;
    Posture posture;
    Stance stance;
    /// The squash leaves this point of the stance in place: the lowest, so that feet stay on the floor.
    Vec3 pivot{0};
};
