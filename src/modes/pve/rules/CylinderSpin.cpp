#include "modes/pve/rules/CylinderSpin.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "modes/pve/rules/CylinderView.h"

namespace {

/// Glides advance in fixed steps, so that they go equally far at any frame rate.
constexpr float stepSeconds = 1.0f / 60;
constexpr float slowestSpeed = 0.01f;
constexpr float snapDistance = 0.05f;

}  // namespace

void CylinderSpin::SetAngle(float degrees) {
    angle = degrees;
    speed = dragged = 0;
    isDragging = false;
    move.reset();
}

void CylinderSpin::BeginDrag() {
    SetAngle(angle);
    isDragging = true;
}

void CylinderSpin::Drag(float degrees) {
    if (!isDragging) return;
    angle += degrees;
    dragged += degrees;
    isDragging = !(degrees < 0 ? angle < MinClamp : angle > MaxClamp);
}

void CylinderSpin::Push(float degrees) {
    move.reset();
    speed += degrees * (1 - SpeedDecay) / SpeedDecay;
}

void CylinderSpin::MoveTo(float target) {
    SetAngle(angle);
    move = Move{angle, target, CylinderView::GetMoveSeconds(target - angle)};
}

void CylinderSpin::Advance(float seconds) {
    if (seconds <= 0) return;
    if (move) return AdvanceMove(seconds);
    if (isDragging || dragged != 0) speed = std::exchange(dragged, 0.0f) * stepSeconds / seconds;
    if (isDragging) return;
    // Rounding keeps frames of about one step from taking none and two in turn.
    for (unsteppedSeconds += seconds; unsteppedSeconds > stepSeconds / 2; unsteppedSeconds -= stepSeconds) Step();
}

void CylinderSpin::AdvanceMove(float seconds) {
    move->elapsed += seconds;
    const float left = 1 - std::min(move->elapsed / move->seconds, 1.0f);
    angle = std::lerp(move->to, move->from, left * left * left);
    if (left == 0) move.reset();
}

void CylinderSpin::Step() {
    speed *= IsBeyondLimits() ? SpeedDecay2 : SpeedDecay;
    if (std::abs(speed) < slowestSpeed) speed = 0;
    angle += speed;
    if (speed != 0 || !IsBeyondLimits()) return;
    const float limit = angle < MinClamp ? MinClamp : MaxClamp;
    angle = std::abs(limit - angle) < snapDistance ? limit : std::lerp(angle, limit, LerpRatio);
}
