/*
 * Follows each finger from its first touch and calls the callback of a direction once the finger
 * has moved fast or far enough that way. `OnFrame` opens and closes the strokes, `Follow` judges
 * them, and `Stroke::Add` starts the count anew when the direction changes.
 */
#include "ui/framework/input/ActionInputController.h"

#include "engine/input/Input.h"
#include "engine/input/InputModule.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "ui/framework/input/InputLock.h"

namespace {

using ActionType = ActionInputController::ActionType;

/// The picture counts as that of a large phone, whatever shows it.
constexpr float unitsPerInch = 170;
/// How far a move may stray from an axis, as a share of its way along it.
constexpr float largestStray = 0.7f;

std::optional<ActionType> FindDirection(Vec2 move) {
    const Vec2 way = glm::abs(move);
    // A move of (10, 6) is right, as 6 is below 7. (10, 8) is too slanted and has no direction,
    // nor has a finger at rest.
    if (way.y < way.x * largestStray) return move.x < 0 ? ActionType::Left : ActionType::Right;
    if (way.x < way.y * largestStray) return move.y < 0 ? ActionType::Down : ActionType::Up;
    return std::nullopt;
}

}  // namespace

void ActionInputController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, totalDistanceInInchesToPickup, inchesPerFrameToPickup);
}
COMPONENT(ActionInputController);

void ActionInputController::SetCallback(ActionType type, Callback<ActionType> callback) {
    callbacks[static_cast<size_t>(type)] = std::move(callback);
}

void ActionInputController::OnFrame() {
    // Forgetting the strokes means that a finger already down must be lifted and set down again
    // before it can swipe.
    if (GetInputModule().IsBlocked() || InputLock::IsBypassed()) return strokes.clear();
    for (const Touch& touch : GetInput().GetTouches()) {
        if (touch.phase == TouchPhase::Began) strokes[touch.fingerId] = {};
        // Comes before the erasing below, so the last move of a lifted finger still counts.
        if (touch.phase != TouchPhase::Cancelled) Follow(touch);
        if (touch.IsLifted()) strokes.erase(touch.fingerId);
    }
}

void ActionInputController::Follow(const Touch& touch) {
    const auto found = strokes.find(touch.fingerId);
    if (found == strokes.end()) return;
    Stroke& stroke = found->second;
    const float frameTime = World::GetClock().GetRealFrameTime();
    stroke.Add(touch.deltaPosition, frameTime);
    if (!stroke.direction) return;

    // The average way per frame, multiplied out to avoid a division by zero seconds. With frames
    // of 0.02 seconds, 0.5 inches in 0.05 seconds make 0.2 per frame, above the default of 0.1.
    const bool isFast = stroke.inches * frameTime > inchesPerFrameToPickup * stroke.seconds;
    if (!isFast && stroke.inches <= totalDistanceInInchesToPickup) return;
    const ActionType direction = *stroke.direction;
    // Erased before the call, so that a touch swipes only once; `direction` is a copy because
    // `stroke` is gone from here on.
    strokes.erase(found);
    callbacks[static_cast<size_t>(direction)](direction);
}

void ActionInputController::Stroke::Add(Vec2 move, float frameTime) {
    const std::optional<ActionType> moveDirection = FindDirection(move);
    if (moveDirection != direction) *this = {moveDirection};
    inches += glm::length(move) / unitsPerInch;
    seconds += frameTime;
}
