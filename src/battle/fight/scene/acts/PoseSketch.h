#pragma once

#include "engine/clay/Pose.h"

struct ClayModel;

/// A pose as the files of acts describe it: by where hands and feet are, not by the angles of the joints.
/// Everything is in the frame of an upright body that faces +z; docs/acts.md explains the words.
struct PoseSketch {
    struct Limb {
        /// Outwards, up and forwards: a fist from its shoulder, a sole from the floor below the body.
        Vec3 end;
        /// Where the elbow or the knee points.
        Vec3 bend;
    };

    /// Takes over what `json` says and keeps the rest.
    void Read(JsonView json);
    /// Its offset is that of the hips.
    Pose Solve(const ClayModel& model) const;

    Vec3 hips{0};
    // These three are degrees of nod, lean and turn.
    Vec3 body{0};
    Vec3 chest{0};
    Vec3 head{0};
    // The left one comes first.
    std::array<Limb, 2> arms{{{{40, -125, 20}, {1, -0.7f, -0.5f}}, {{40, -125, 20}, {1, -0.7f, -0.5f}}}};
    std::array<Limb, 2> legs{{{{45, 0, 0}, {0.4f, 0, 1}}, {{45, 0, 0}, {0.4f, 0, 1}}}};
    /// Degrees by which both hands turn about the forearms.
    float wrists = 0;
    /// As in `ActKey`.
    Vec3 angles{25, 0, 0};
    float towardsCamera = 0.55f;
    std::string_view face = "ready";
};
