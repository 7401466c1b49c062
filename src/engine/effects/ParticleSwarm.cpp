/*
 * Simulates particles in steps: `Advance` moves the living and removes the dead, then `Emit` adds
 * new ones from a burst and a steady rate. Random values come from one generator seeded in
 * `Start`, so the order of draws is part of the result. `Start` must come before the first
 * emission.
 */
#include "engine/effects/ParticleSwarm.h"

#include "engine/templates/Fields.h"

void ParticleSettings::Describe(Fields& f) {
    FIELDS(f, delay, burst, rate, duration, loop, area, gap, onEdge, towardsCenter, radius, direction, spread, lifetime,
           speed, size, angle, eitherAngle, spin, flipX, flipY, colors, gravity, drag);
}

void ParticleSwarm::Start(unsigned seed) {
    // Seeds that follow each other would give this simple generator similar first draws; the
    // sequence mixes them.
    std::seed_seq scrambled{seed};
    random.seed(scrambled);
    emitting = true;
    burstIsDue = true;
    time = -settings.delay;
    bornCount = 0;
    owed = 0;
}

void ParticleSwarm::Advance(float seconds, Vec3 origin) {
    // Flying first means that newborns do not age or move in the step of their birth.
    Fly(seconds);
    if (emitting) Emit(seconds, origin);
    lastOrigin = origin;
}

void ParticleSwarm::Fly(float seconds) {
    // An exponential makes the slowing independent of the frame rate: two half steps keep as much
    // speed as one whole step.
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
    // Time within the delay earns nothing: from -0.1, a step of 0.3 ends at 0.2 and counts only
    // 0.2 seconds.
    const float before = std::max(time, 0.0f);
    time += seconds;
    if (time < 0) return;

    if (std::exchange(burstIsDue, false)) {
        // Otherwise the first particles would be strewn from where an earlier run stopped.
        lastOrigin = origin;
        // Rounding up turns a burst of 3 at density 0.25 into 1.
        const int burst = std::ceil(settings.burst * density);
        // Each gets a slice of the spread, so that a burst is never lopsided.
        for (int i = 0; i < burst; ++i) Add(origin, (i + Draw({0.15f, 0.85f})) / burst);
    }

    const float until = settings.loop ? time : std::min(time, settings.duration);
    // At 30 a second and 60 frames a second each frame adds 0.5, so one is born every second
    // frame.
    owed += settings.rate * rateFactor * density * (until - before);
    // A fast emitter leaves them along its way, not in one clump for each frame.
    for (; owed >= 1; --owed) Add(glm::mix(lastOrigin, origin, Draw({0, 1})), Draw({0, 1}));

    if (time < settings.duration) return;
    // The overshoot stays on the clock: a loop of 1 second that reaches 1.2 goes on from 0.2, with
    // the rate for that 0.2 already counted.
    time -= settings.duration;
    emitting = burstIsDue = settings.loop;
}

void ParticleSwarm::Add(Vec3 origin, float share) {
    // Counted before the limit is checked, so births dropped for lack of room are included.
    ++bornCount;
    if (particles.size() == mostParticles) return;
    // With direction 90 and spread 360, shares of 0, 0.5 and 1 give -90, 90 and 270 degrees.
    const float radians = glm::radians(settings.direction + settings.spread * (share - 0.5f));
    const Vec2 heading{std::cos(radians), std::sin(radians)};
    const Vec2 place = DrawPlace();
    const Color color = settings.colors.empty() ? Color::White() : settings.colors[random() % settings.colors.size()];
    // The fields are evaluated in this order, so moving one that draws changes the flight for a
    // given seed.
    particles.push_back({
        .origin = origin,
        .offset = place + heading * settings.radius,
        .velocity = heading * Draw(settings.speed) * speedFactor,
        .lifetime = Draw(settings.lifetime),
        .size = Draw(settings.size) * sizeFactor,
        .angle = DrawAngle(),
        .spin = Draw(settings.spin),
        .flip = {settings.flipX && Draw({0, 1}) < 0.5f ? -1 : 1, settings.flipY && Draw({0, 1}) < 0.5f ? -1 : 1},
        .color = color * startColor,
    });
}

float ParticleSwarm::Draw(Vec2 range) {
    return glm::mix(range.x, range.y, std::uniform_real_distribution<float>()(random));
}

Vec2 ParticleSwarm::DrawPlace() {
    constexpr int mostTries = 10;
    const auto draw = [this](int axis) {
        const float reach = settings.area[axis] / 2;
        float place = Draw({-reach, reach});
        // After ten redraws the place is taken as it is, so a gap too wide for the box cannot hang
        // the loop.
        for (int tries = 0; tries < mostTries && std::abs(place - lastPlace[axis]) < settings.gap[axis]; ++tries)
            place = Draw({-reach, reach});
        return place;
    };
    // Remembered before the moves to the edge or the middle, so the gap applies to the places as
    // drawn.
    lastPlace = {draw(0), draw(1)};
    Vec2 place = lastPlace;
    if (settings.onEdge) {
        // One axis is pinned to a side and the other keeps its draw; each side is equally likely,
        // however long it is.
        const int axis = Draw({0, 1}) < 0.5f ? 0 : 1;
        place[axis] = std::copysign(settings.area[axis] / 2, Draw({-1, 1}));
    }
    if (settings.towardsCenter > 0) place *= 1 - settings.towardsCenter * Draw({0, 1});
    return place;
}

float ParticleSwarm::DrawAngle() {
    if (!settings.eitherAngle) return Draw(settings.angle);
    // Chance decides while the balance is from -1 to 1; beyond that the rarer end is forced, which
    // keeps it between -2 and 2.
    const bool isLower = angleBalance < -1 || (angleBalance <= 1 && Draw({0, 1}) < 0.5f);
    angleBalance += isLower ? 1 : -1;
    return isLower ? settings.angle.x : settings.angle.y;
}
