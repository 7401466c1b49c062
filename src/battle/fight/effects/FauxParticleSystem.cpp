#include "battle/fight/effects/FauxParticleSystem.h"

#include "engine/templates/Fields.h"

COMPONENT(FauxParticleSystem);

void FauxParticleSystem::Describe(Fields& f) {
    ParticleSystem::Describe(f);
    FIELDS(f, isPaused, WarmUp, DieOutCount);
}

void FauxParticleSystem::Play() {
    ParticleSystem::Play();
    if (!WarmUp || isPaused) return;
    constexpr float step = 1.f / 30;
    for (float time = 0; time < GetSwarm().settings.lifetime.y && IsPlaying(); time += step) Advance(step);
}

void FauxParticleSystem::Advance(float seconds) {
    ParticleSwarm& swarm = GetSwarm();
    swarm.rateFactor = isPaused ? 0 : 1;
    ParticleSystem::Advance(seconds);
    if (DieOutCount < 0 || swarm.GetBornCount() < DieOutCount) return;
    Stop();
    if (!IsPlaying()) GetObject().SetActive(false);
}
