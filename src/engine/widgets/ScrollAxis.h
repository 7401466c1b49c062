#pragma once

#include "engine/base/EnumNames.h"

/// What a scroll view does at the ends of its content.
enum class MovementType { Unrestricted, Elastic, Clamped };
ENUM_NAMES(MovementType, Unrestricted, Elastic, Clamped);

/// The motion of a scroll view along one axis: following a finger, gliding on and springing back.
/// `offset` is 0 at the start of the content and `range` at its end.
struct ScrollAxis {
    float offset = 0;
    float velocity = 0;
    /// By how much the content is longer than the view.
    float range = 0;
    float viewLength = 0;
    MovementType movement = MovementType::Elastic;

    /// Stands still there, or at the nearer end.
    void JumpTo(float place);
    /// Somebody else has moved the content; a drag or a glide goes on from there.
    void Shift(float distance);
    void BeginDrag();
    /// `travel` is the finger's way since the drag began. Beyond the ends the content lags more and more.
    void Drag(float travel);
    /// Call each frame of a drag: it measures the speed with which the content is let go.
    void MeasureVelocity(float seconds);
    /// Call each frame without a drag.
    void Glide(float seconds);
    /// Glides by `distance`, on top of what is left of earlier pushes, but not beyond the ends.
    void Push(float distance);

    /// How far the content is pulled beyond its start (negative) or its end (positive).
    float GetOvershoot() const;
    bool IsResting() const { return velocity == 0 && GetOvershoot() == 0; }

private:
    float Limit(float wanted) const;
    void SpringBack(float seconds);

    float dragStart = 0;
    float measuredOffset = 0;
    /// A push dies down faster than a flick, so that the wheel feels direct.
    bool pushed = false;
};
