#pragma once

#include <optional>
#include <string>
#include <vector>

#include "battle/fight/scene/acts/ActMoment.h"
#include "engine/clay/Pose.h"

/// A ball on a body that can be gripped, struck or leant on.
struct BodyPlace {
    int bone = 0;
    /// In the bone's frame, on a figure of the ordinary build.
    Vec3 point{0};
    float radius = 0;
    /// It lies half way between the bone and its twin.
    bool isBetween = false;
};

/// Keeps a hand or a foot on a place of the partner, or of the performer himself.
struct ActGrip {
    BodyPlace limb;
    BodyPlace target;
    bool isOwn = false;
    /// From the middle of the place to where it is held. Without it, it is held from the nearest side.
    std::optional<Vec3> side;
};

/// Moves a whole body until one of its places touches one of the partner's.
struct ActLink {
    enum class Kind {
        /// He walks up to it.
        Meet,
        /// He stands as far away as his hand or foot reaches.
        Strike,
        /// He leaves the floor, and between two such keys he is carried along.
        Ride
    };

    Kind kind = Kind::Meet;
    BodyPlace own;
    BodyPlace other;
    /// From the partner's place to his own, in sums of their radii.
    Vec3 side{-1, 0, 0};
};

/// One body at one moment of an act. It is made for a performer on the left: +x is towards his opponent, and +z
/// towards the public.
struct ActKey {
    /// What `spot` is measured from: where the key before left him, his mark, or half way to his partner's mark.
    enum class Anchor { Before, Mark, Middle };
    enum class Ease { Smooth, In, Out, Linear, Jump };

    float time = 0;
    Pose pose;
    /// Of the whole body, in degrees: the turn from the public to the opponent, the tilt onto his own face, and the
    /// roll towards the opponent as the public sees it.
    Vec3 angles{0};
    Anchor anchor = Anchor::Before;
    Vec3 spot{0};
    /// The height of his hips. Without it he rests on the floor.
    std::optional<float> air;
    std::optional<ActLink> link;
    std::vector<ActGrip> grips;
    /// The model in his near hand.
    std::string prop;

    // These four shape the way to this key.
    Ease ease = Ease::Smooth;
    /// Whole turns on top of the change of `angles`.
    Vec3 spins{0};
    float hop = 0;
    float shake = 0;

    std::optional<ActMoment::Kind> moment;
    /// From here on a thrown wrestler gets up, unless he was knocked down.
    bool beginsRecovery = false;
};

/// Something that one body does, or two together: an entry of a file in animations/acts.
struct Act {
    std::string name;
    /// In seconds.
    float length = 0;
    bool loops = false;
    bool isPaired = false;
    int hitCount = 0;
    /// Of its last hit.
    int strength = 1;
    /// The leader's keys and the partner's, each sorted by time.
    std::array<std::vector<ActKey>, 2> parts;

    /// What follows in place of the rest.
    std::string then;
    /// What is performed in its place on a partner who is down.
    std::string ifDown;
    /// It begins with the partner on the mat. For any other act he has to get up first.
    bool findsHimDown = false;
    /// A gait that loops covers so many units a second. Any other covers its whole way between the times `travel`.
    float pace = 0;
    Vec2 travel{0};
};

/// Lays `keys` into a part from `time` on, in place of what it had there.
void Splice(std::vector<ActKey>& part, const std::vector<ActKey>& keys, float time);
