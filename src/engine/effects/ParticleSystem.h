#pragma once

#include "engine/animation/Curve.h"
#include "engine/effects/Emitter.h"
#include "engine/effects/ParticleSwarm.h"

/// Shows a swarm of particles as sprites. In a template, the members of `ParticleSettings` are its fields.
class ParticleSystem : public Emitter {
public:
    void Describe(Fields& f) override;

    void Play() override;
    void Stop() override { swarm.StopEmitting(); }
    void Clear() override;
    bool IsPlaying() const override { return swarm.IsEmitting() || !swarm.GetParticles().empty(); }
    void SetStartColor(Color value) override { swarm.startColor = value; }
    /// For its settings, its factors and its particles.
    ParticleSwarm& GetSwarm() { return swarm; }

protected:
    void Advance(float seconds) override;
    void BuildMesh(CanvasMesh& mesh) override;

private:
    CanvasMesh::Corners GetCorners(const Particle& particle, Vec2 center) const;

    ParticleSwarm swarm;
    /// Factors over the share of a particle's life; an empty curve is 1.
    Curve sizeOverLife;
    Curve alphaOverLife;
    /// The sprite's right side leads.
    bool alignToMotion = false;
    /// Turns over so many times a second, like falling paper.
    float flutter = 0;
    /// The particles stay behind when the object moves.
    bool worldSpace = false;
};
