#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"

#include <random>
#include <span>
#include <vector>

class Fields;

/// When particles are born and how they fly in their plane. A `Vec2` that is no place is a range from which each
/// particle draws its value. Angles are degrees, counter-clockwise from the right.
struct ParticleSettings {
    void Describe(Fields& f);

    float delay = 0;
    /// Born at once when the delay is over, and again with each loop.
    int burst = 0;
    /// Born in each second of the duration.
    float rate = 0;
    float duration = 1;
    bool loop = false;

    /// Width and height of the box in which they are born.
    Vec2 area{0};
    /// Each one is born at least so far from the one before, across and up, if the box leaves room for that.
    Vec2 gap{0};
    /// They are born on the box's four sides.
    bool onEdge = false;
    /// Draws them to the middle: at 1, each is born anywhere on the way there.
    float towardsCenter = 0;
    /// How far along its direction each one starts.
    float radius = 0;
    float direction = 90;
    float spread = 360;
    Vec2 lifetime{1};
    Vec2 speed{0};
    /// The width.
    Vec2 size{32};
    Vec2 angle{0};
    /// They take one end of `angle` or the other, and neither much more often.
    bool eitherAngle = false;
    Vec2 spin{0};
    /// Half of them are mirrored, sideways and upside down.
    bool flipX = false;
    bool flipY = false;
    std::vector<Color> colors;

    float gravity = 0;
    /// Speed falls to about a third in 1 / drag seconds.
    float drag = 0;
};

struct Particle {
    /// Where the emitter was in the world at its birth.
    Vec3 origin{0};
    Vec2 offset{0};
    Vec2 velocity{0};
    float age = 0;
    float lifetime = 1;
    float size = 1;
    float angle = 0;
    float spin = 0;
    /// Each is 1, or -1 if it is mirrored.
    Vec2 flip{1};
    Color color;
};

/// The living particles of one emitter as plain data, oldest first. The same seed gives the same flight.
class ParticleSwarm {
public:
    static constexpr size_t mostParticles = 1000;

    ParticleSettings settings;
    // These apply to particles that are born from now on.
    Color startColor;
    /// The share of bursts and rate that is born; a burst never shrinks to nothing.
    float density = 1;
    float rateFactor = 1;
    float speedFactor = 1;
    float sizeFactor = 1;

    /// Emits from the beginning; the living fly on.
    void Start(unsigned seed);
    void StopEmitting() { emitting = false; }
    void Clear() { particles.clear(); }
    void Advance(float seconds, Vec3 origin);

    bool IsEmitting() const { return emitting; }
    /// Since `Start`, with those that have died.
    int GetBornCount() const { return bornCount; }
    std::span<const Particle> GetParticles() const { return particles; }

private:
    void Fly(float seconds);
    void Emit(float seconds, Vec3 origin);
    /// `share` is its place within the spread, from 0 to 1.
    void Add(Vec3 origin, float share);
    float Draw(Vec2 range);
    Vec2 DrawPlace();
    float DrawAngle();

    std::vector<Particle> particles;
    std::minstd_rand random;
    bool emitting = false;
    bool burstIsDue = false;
    /// Since the delay ended or the last loop began.
    float time = 0;
    int bornCount = 0;
    /// The fraction of a particle that the rate still owes.
    float owed = 0;
    Vec3 lastOrigin{0};
    Vec2 lastPlace{0};
    /// How much more often the lower end of `angle` was taken.
    int angleBalance = 0;
};
