#include "battle/board/view/pieces/Gesture.h"

#include <numbers>

namespace {

using BlockGesture = Gesture::Kind;

constexpr float halfTurn = std::numbers::pi_v<float>;
constexpr float popSeconds = 0.2f;

float GetUsualSeconds(BlockGesture kind) {
    switch (kind) {
    case BlockGesture::None: return 0;
    case BlockGesture::Wiggle: return 0.4f;
    case BlockGesture::Hop: return 0.7f;
    case BlockGesture::Pop: return popSeconds;
    case BlockGesture::Vanish: return 0.15f;
    default: return 0.28f;
    }
}

/// Swings so many times to both sides while it dies away.
float Swing(float share, float count) {
    return std::sin(2 * halfTurn * count * share) * (1 - share);
}

/// Flatter and wider, with its feet where they were.
GesturePose Squash(float amount) {
    return {.offset = {0, -amount * 0.42f}, .scale = {1 + amount * 0.8f, 1 - amount}};
}

GesturePose Hop(float share) {
    const float height = std::abs(std::sin(2 * halfTurn * share));
    GesturePose pose = Squash(0.1f * std::sin(halfTurn * share) * (1 - 2 * height));
    pose.offset.y += 0.2f * height;
    return pose;
}

GesturePose Pop(float share) {
    constexpr float burst = Gesture::squashSeconds / popSeconds;
    if (share < burst) return Squash(0.25f * std::sqrt(share / burst));
    const float gone = (share - burst) / (1 - burst);
    return {.scale = Vec2(1.1f * (1 - gone)), .flash = 0.4f};
}

/// Overshoots by a third.
GesturePose Appear(float share) {
    const float left = 1 - share;
    return {.scale = Vec2(1 + left * left * (3.5f - 4.5f * left)), .flash = left * left};
}

GesturePose Charge(float share, float seconds) {
    constexpr float tremblesPerSecond = 14;
    const float tremble = std::sin(2 * halfTurn * tremblesPerSecond * share * seconds);
    const float swell = 0.35f + 0.6f * std::min(seconds, 1.f);
    return {.scale = Vec2(1 + swell * std::sqrt(share)), .degrees = 16 * tremble, .flash = 0.6f * share * share};
}

GesturePose Spin(float share, float seconds) {
    const float turns = 2 * seconds * share * share;
    const float swell = 0.4f * std::min(share * 4, 1.f) + 0.5f * seconds * share * share;
    return {.scale = Vec2(1 + swell), .degrees = -360 * turns, .flash = std::pow(share, 8.f)};
}

}  // namespace

Gesture Gesture::Start(BlockGesture kind, double time) {
    return {kind, time, GetUsualSeconds(kind)};
}

float Gesture::GetShare(double time, double startTime, double seconds) {
    return seconds > 0 ? static_cast<float>(std::clamp((time - startTime) / seconds, 0.0, 1.0)) : 1;
}

GesturePose Gesture::GetPose(double time) const {
    const float share = GetShare(time, startTime, seconds);
    if (share == 1 && kind < BlockGesture::Pop) return {};
    switch (kind) {
    case BlockGesture::None: return {};
    case BlockGesture::Land: return Squash(0.16f * Swing(std::pow(share, 0.75f), 1));
    case BlockGesture::Wiggle: return {.degrees = 20 * Swing(share, 3)};
    case BlockGesture::Hop: return Hop(share);
    case BlockGesture::Dent:
        return {.scale = Vec2(1 - 0.2f * Swing(share, 1)),
                .degrees = 9 * Swing(share, 2),
                .flash = std::max(0.8f - 3 * share, 0.f)};
    case BlockGesture::Bump: return {.scale = Vec2(1 + 0.26f * Swing(std::sqrt(share), 1))};
    case BlockGesture::Appear: return Appear(share);
    case BlockGesture::Charge: return Charge(share, seconds);
    case BlockGesture::Spin: return Spin(share, seconds);
    case BlockGesture::QuarterTurn: return {.degrees = -90 * glm::smoothstep(0.f, 1.f, share)};
    case BlockGesture::Pop: return Pop(share);
    case BlockGesture::Vanish: return {.scale = Vec2(1 - share * share)};
    }
    return {};
}
