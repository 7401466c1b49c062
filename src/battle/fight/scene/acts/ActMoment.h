#pragma once

#include <string_view>

#include "engine/base/EnumNames.h"
#include "engine/base/Math.h"

/// A moment of an act that the ring shows or sounds.
struct ActMoment {
    enum class Kind {
        /// A blow lands on the partner.
        Hit,
        /// The partner is driven into the mat.
        Slam,
        /// A hold tightens.
        Squeeze,
        /// A body or a foot comes down on the mat and hurts nobody.
        Thud,
        /// A limb or a body cuts the air.
        Swing,
        /// A hand takes hold, slaps another or taps the mat.
        Slap,
        /// Somebody goes high up, so the camera should make room.
        Lift,
        /// Somebody bounces off the ropes.
        Ropes,
        /// The pose that the public has waited for; a move without a partner takes effect here.
        Flourish
    };

    /// Whether a share of the damage lands now.
    bool IsHit() const { return kind == Kind::Hit || kind == Kind::Slam || kind == Kind::Squeeze; }
    bool IsLastHit() const { return IsHit() && hitIndex == hitCount - 1; }

    Kind kind = Kind::Hit;
    /// In the world.
    Vec3 place{0};
    /// From 1 for a jab to 4 for a finisher.
    int strength = 1;
    /// Which of the act's hits this is, from 0.
    int hitIndex = 0;
    int hitCount = 1;
};
ENUM_NAMES(ActMoment::Kind, Hit, Slam, Squeeze, Thud, Swing, Slap, Lift, Ropes, Flourish);
