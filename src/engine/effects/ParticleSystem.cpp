/*
 * Draws a `ParticleSwarm` as textured quads in the object's plane. `Play` seeds the swarm,
 * `Advance` steps it with the object's world position, and `BuildMesh` reads the particles without
 * changing them. Curves over life are applied only while drawing, so they do not affect the
 * flight.
 */
#include "engine/effects/ParticleSystem.h"

#include "engine/graphics/RenderQuality.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"

COMPONENT(ParticleSystem);

namespace {

/// Seen from its edge, a fluttering particle keeps this share of its height; a thinner one would flicker.
constexpr float thinnest = 0.3f;

/// Every play looks different, and every run of the program the same.
struct Seeds {
    unsigned next = 0;
};

float GetFactor(const Curve& curve, const Particle& particle) {
    // An empty curve leaves the value unchanged.
    return curve.IsEmpty() ? 1 : curve.Evaluate(particle.age / particle.lifetime);
}

}  // namespace

void ParticleSystem::Describe(Fields& f) {
    Emitter::Describe(f);
    swarm.settings.Describe(f);
    FIELDS(f, sizeOverLife, alphaOverLife, alignToMotion, flutter, worldSpace);
    ACTIONS(f, Play, Stop);
}

void ParticleSystem::Play() {
    swarm.Start(WorldService<Seeds>().next++);
}

void ParticleSystem::Clear() {
    swarm.Clear();
    MarkMeshDirty();
}

void ParticleSystem::Advance(float seconds) {
    // Read at each step, so a change of quality reaches a running system at its next births.
    swarm.density = WorldService<RenderQuality>().particleShare;
    swarm.Advance(seconds, GetTransform().GetPosition());
}

void ParticleSystem::BuildMesh(CanvasMesh& mesh) {
    if (!sprite || swarm.GetParticles().empty()) return;
    const float largest = swarm.settings.size.y * swarm.sizeFactor;
    // One patch serves all particles, so it is asked for at the largest width: a sprite of 64 x
    // 128 with a largest size of 32 asks for 32 x 64.
    const TexturePatch patch = sprite->GetPatch(sprite->GetSize() * (largest / sprite->GetSize().x));
    for (const Particle& particle : swarm.GetParticles()) {
        // The birthplace is converted again at each build, so particles stay behind when the
        // object moves; without `worldSpace` they move with it.
        const Vec2 start = worldSpace ? Vec2(GetTransform().InverseTransformPoint(particle.origin)) : Vec2(0);
        const Color shown = particle.color * GetOpaqueColor().WithAlpha(GetFactor(alphaOverLife, particle));
        mesh.Add(GetCorners(particle, start + particle.offset), patch, shown);
    }
}

CanvasMesh::Corners ParticleSystem::GetCorners(const Particle& particle, Vec2 center) const {
    // Aligned particles ignore `angle` and `spin`.
    const float turn =
        alignToMotion ? std::atan2(particle.velocity.y, particle.velocity.x) : glm::radians(particle.angle);
    Vec2 right = Vec2(std::cos(turn), std::sin(turn)) * particle.size * GetFactor(sizeOverLife, particle) / 2.0f;
    // A quarter turn of `right`, scaled by the sprite's proportions: size 32 on a 64 x 128 sprite
    // gives half extents of 16 and 32.
    Vec2 up = Vec2(-right.y, right.x) * (sprite->GetSize().y / sprite->GetSize().x);
    // `flutter` is in cycles per second: at 2 and no turn, the height is full at birth and at its
    // minimum after 1/8 second.
    if (flutter > 0) up *= std::max(std::abs(std::cos(turn + glm::two_pi<float>() * flutter * particle.age)), thinnest);
    // Negating an axis swaps the corners while the patch keeps their order, which mirrors the
    // picture.
    right *= particle.flip.x;
    up *= particle.flip.y;
    return {center - right - up, center - right + up, center + right + up, center + right - up};
}
