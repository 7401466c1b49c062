#include "engine/effects/ParticleSwarm.h"

#include "engine/templates/Fields.h"

void ParticleSettings::Describe(Fields& f) {
    FIELDS(f, delay, burst, rate, duration, loop, area, radius, direction, spread, lifetime, speed, size, angle, spin,
           colors, gravity, drag);
}

void ParticleSwarm::Start(unsigned seed) {
    std::seed_seq scrambled{seed};
    random.seed(scrambled);
    emitting = true;
    burstIsDue = true;
    time = -settings.delay;
    owed = 0;
}

void ParticleSwarm::Advance(float seconds, Vec3 origin) {
    Fly(seconds);
    if (emitting) Emit(seconds, origin);
    lastOrigin = origin;
}

void ParticleSwarm::Fly(float seconds) {
    const float keptSpeed = std::exp(-settings.drag * seconds);
    for (Particle& particle : particles) {
        particle.age += seconds;
        particle.velocity.y -= settings.gravity * seconds;
        particle.velocity *= keptSpeed;
        particle.offset += particle.velocity * seconds;
        particle.angle += particle.spin * seconds;
    }
    std::erase_if(particles, [](const Particle& particle) { return particle.age >= particle.lifetime; });
}

void ParticleSwarm::Emit(float seconds, Vec3 origin) {
    const float before = std::max(time, 0.0f);
    time += seconds;
    if (time < 0) return;

    if (std::exchange(burstIsDue, false)) {
        lastOrigin = origin;
        const int burst = std::ceil(settings.burst * density);
        // Each gets a slice of the spread, so that a burst is never lopsided.
        for (int i = 0; i < burst; ++i) Add(origin, (i + Draw({0.15f, 0.85f})) / burst);
    }

    const float until = settings.loop ? time : std::min(time, settings.duration);
    owed += settings.rate * rateFactor * density * (until - before);
    // A fast emitter leaves them along its way, not in one clump for each frame.
    for (; owed >= 1; --owed) Add(glm::mix(lastOrigin, origin, Draw({0, 1})), Draw({0, 1}));

    if (time < settings.duration) return;
    time -= settings.duration;
    emitting = burstIsDue = settings.loop;
}

void ParticleSwarm::Add(Vec3 origin, float share) {
    if (particles.size() == mostParticles) return;
    const float radians = glm::radians(settings.direction + settings.spread * (share - 0.5f));
    const Vec2 heading{std::cos(radians), std::sin(radians)};
    const Vec2 placeInArea{Draw({-0.5f, 0.5f}), Draw({-0.5f, 0.5f})};
    const Color color = settings.colors.empty() ? Color::White() : settings.colors[random() % settings.colors.size()];
    particles.push_back({
        .origin = origin,
        .offset = placeInArea * settings.area + heading * settings.radius,
        .velocity = heading * Draw(settings.speed) * speedFactor,
        .lifetime = Draw(settings.lifetime),
        .size = Draw(settings.size) * sizeFactor,
        .angle = Draw(settings.angle),
        .spin = Draw(settings.spin),
        .color = color * startColor,
    });
}

float ParticleSwarm::Draw(Vec2 range) {
    return glm::mix(range.x, range.y, std::uniform_real_distribution<float>()(random));
}
