#pragma once

#include <optional>

/// The angle of the campaign's map in degrees, and all that changes it: a finger, the glide after it has lifted, the
/// way back from beyond a limit, and a move to a quest.
class CylinderSpin {
public:
    float MinClamp = 3;
    float MaxClamp = 260;
    /// The fraction of its speed that a glide keeps in each step, inside the limits and outside.
    float SpeedDecay = 0.7f;
    float SpeedDecay2 = 0.3f;
    /// The fraction of the way back to a limit that one step covers.
    float LerpRatio = 0.2f;

    float GetAngle() const { return angle; }
    bool IsMovingToFocus() const { return move.has_value(); }
    /// Stops everything.
    void SetAngle(float degrees);

    /// A finger stops a glide or a move.
    void BeginDrag();
    /// Does nothing once the drag has ended, which it does by itself beyond a limit.
    void Drag(float degrees);
    void EndDrag() { isDragging = false; }
    /// Lets it glide about so far.
    void Push(float degrees);
    /// The move takes a time that suits the distance. A target beyond a limit is left again afterwards.
    void MoveTo(float target);

    void Advance(float seconds);

private:
    struct Move {
        float from;
        float to;
        float seconds;
        float elapsed = 0;
    };

    bool IsBeyondLimits() const { return angle < MinClamp || angle > MaxClamp; }
    void AdvanceMove(float seconds);
    void Step();

    float angle = 0;
    /// In degrees for each step.
    float speed = 0;
    bool isDragging = false;
    /// The finger has turned the map by this much since the last frame.
    float dragged = 0;
    float unsteppedSeconds = 0;
    std::optional<Move> move;
};
