#pragma once

#include "engine/base/Math.h"

/// What a gesture does to a picture at one moment.
struct GesturePose {
    /// In heights of the picture; y is up.
    Vec2 offset{0};
    Vec2 scale{1};
    float degrees = 0;
    /// From 0, as painted, to 1, a white shape.
    float flash = 0;
};

/// One short piece of body language of something on the board or its HUD, as a function of time. Until it starts it
/// holds its first pose, and afterwards its last.
struct Gesture {
    enum class Kind {
        None,
        Land,
        Wiggle,
        Hop,
        Dent,
        Bump,
        Appear,
        Charge,
        Spin,
        QuarterTurn,
        // These end with nothing to see.
        Pop,
        Vanish
    };

    /// From the start of a pop until the piece bursts.
    static constexpr float squashSeconds = 0.08f;

    Kind kind = Kind::None;
    double startTime = 0;
    float seconds = 0;

    /// With the usual length of its kind.
    static Gesture Start(Kind kind, double time);
    /// How much of `seconds` has passed since `startTime`, from 0 to 1.
    static float GetShare(double time, double startTime, double seconds);

    bool IsOver(double time) const { return time >= startTime + seconds; }
    GesturePose GetPose(double time) const;
};
