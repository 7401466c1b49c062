#pragma once

#include "engine/effects/ParticleSystem.h"

/// Particles that decorate a screen for as long as it is open. Beyond what any `ParticleSystem` does, they can be
/// running already when they are first seen, be paused, and end after a number of particles.
class FauxParticleSystem : public ParticleSystem {
public:
    /// No particle is born; the living fly on.
    bool isPaused = false;

    void Describe(Fields& f) override;
    void Play() override;

protected:
    void Advance(float seconds) override;

private:
    /// It starts as if it had run for one lifetime.
    bool WarmUp = false;
    /// After so many particles it emits no more, and switches its object off when they have died. It is -1 for no
    /// limit.
    int DieOutCount = -1;
};
