#include "engine/widgets/ScrollAxis.h"

#include <algorithm>
#include <cmath>

namespace {

// Rates are per second: a speed falls to 1/e of itself in 1/rate seconds.
constexpr float flickFriction = 2.5f;
constexpr float pushFriction = 16;
constexpr float springRate = 16;
constexpr float velocityFollowRate = 25;

constexpr float restingSpeed = 4;
constexpr float restingDistance = 0.1f;
/// Far down a very long list, floats cannot tell places apart that are nearer than this share of the offset.
constexpr float coarseness = 1e-6f;
constexpr float stretchiness = 0.55f;

/// How far content follows a finger that pulls it beyond an end: never as far as the view is long.
float Stretch(float pull, float viewLength) {
    const float eased = std::abs(pull) * stretchiness;
    return pull == 0 ? 0 : std::copysign(eased * viewLength / (eased + viewLength), pull);
}

float FindPull(float stretch, float viewLength) {
    return stretch * viewLength / (stretchiness * std::max(viewLength - std::abs(stretch), 1.0f));
}

}  // namespace

void ScrollAxis::JumpTo(float place) {
    Shift(Limit(place) - offset);
    velocity = 0;
}

void ScrollAxis::Shift(float distance) {
    offset += distance;
    dragStart += distance;
    measuredOffset += distance;
}

void ScrollAxis::BeginDrag() {
    dragStart = Limit(offset) + FindPull(GetOvershoot(), viewLength);
    measuredOffset = offset;
    velocity = 0;
    pushed = false;
}

void ScrollAxis::Drag(float travel) {
    const float wanted = dragStart + travel;
    offset = Limit(wanted);
    if (movement == MovementType::Elastic) offset += Stretch(wanted - offset, viewLength);
}

void ScrollAxis::MeasureVelocity(float seconds) {
    if (seconds <= 0) return;
    velocity = std::lerp((offset - measuredOffset) / seconds, velocity, std::exp(-velocityFollowRate * seconds));
    measuredOffset = offset;
}

void ScrollAxis::Glide(float seconds) {
    if (movement == MovementType::Elastic && GetOvershoot() != 0) return SpringBack(seconds);

    const float friction = pushed ? pushFriction : flickFriction;
    const float kept = std::exp(-friction * seconds);
    offset += velocity * (1 - kept) / friction;
    velocity *= kept;
    const bool hitsEnd = movement == MovementType::Clamped && GetOvershoot() != 0;
    if (hitsEnd) offset = Limit(offset);
    if (!hitsEnd && std::abs(velocity) >= restingSpeed) return;
    velocity = 0;
    pushed = false;
}

void ScrollAxis::Push(float distance) {
    const float left = pushed ? velocity / pushFriction : 0;
    velocity = (Limit(offset + left + distance) - offset) * pushFriction;
    pushed = true;
}

float ScrollAxis::GetOvershoot() const {
    return offset - Limit(offset);
}

float ScrollAxis::Limit(float wanted) const {
    return movement == MovementType::Unrestricted ? wanted : std::clamp(wanted, 0.0f, std::max(range, 0.0f));
}

// A critically damped spring, solved exactly so that long frames cannot make it swing.
void ScrollAxis::SpringBack(float seconds) {
    const float end = Limit(offset);
    const float distance = offset - end;
    const float drive = velocity + springRate * distance;
    const float decay = std::exp(-springRate * seconds);
    offset = end + (distance + drive * seconds) * decay;
    velocity = (velocity - springRate * drive * seconds) * decay;
    const float nearEnough = std::max(restingDistance, end * coarseness);
    if (std::abs(offset - end) > nearEnough || std::abs(velocity) > restingSpeed) return;
    offset = end;
    velocity = 0;
}
