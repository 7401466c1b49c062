#pragma once

#include "engine/scene/Component.h"

/// A value that moves by itself. Whoever shows it reads it as an offset.
class QelMotion1D : public Component {
public:
    virtual float GetPosition() const = 0;
    virtual void Reset() = 0;
};

/// Swings back to 0 after a kick: the bounce of board pieces, goal icons and panels.
class QelSpring : public QelMotion1D {
public:
    /// The pull toward 0 for each unit of displacement.
    float springConstant = 55;
    /// The braking for each unit of velocity.
    float springDampening = 0.87f;

    void Describe(Fields& f) override;
    void OnPhysicsStep() override;

    void AddForce(float force) { velocity += force; }
    float GetPosition() const override { return position; }
    void SetPosition(float displacement) { position = displacement; }
    void Reset() override { position = velocity = 0; }
    void Step(float seconds);

private:
    float position = 0;
    float velocity = 0;
};
