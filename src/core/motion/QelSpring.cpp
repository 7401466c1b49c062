#include "core/motion/QelSpring.h"

#include "engine/base/Clock.h"
#include "engine/templates/Fields.h"

void QelSpring::Describe(Fields& f) {
    QelMotion1D::Describe(f);
    FIELDS(f, springConstant, springDampening);
}
COMPONENT(QelSpring);

void QelSpring::OnPhysicsStep() {
    Step(Clock::physicsStep);
}

void QelSpring::Step(float seconds) {
    velocity += seconds * (-position * springConstant - velocity * springDampening);
    position += seconds * velocity;

    // Without this it would tremble unseen for minutes, and keep whatever shows it from ever being still.
    constexpr float unnoticeable = 1e-4f;
    if (std::abs(position) < unnoticeable && std::abs(velocity) < unnoticeable) Reset();
}
