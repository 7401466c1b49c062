#include "core/motion/Shake.h"

#include <glm/gtc/noise.hpp>

#include "core/util/QelRandom.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"

namespace EngineUtils {
namespace {

struct Access {
    Vec3 (Transform::*get)() const;
    void (Transform::*set)(Vec3);
};

/// In the order of `TransformProperty`.
constexpr std::array<Access, 5> accesses = {{{&Transform::GetPosition, &Transform::SetPosition},
                                             {&Transform::GetLocalPosition, &Transform::SetLocalPosition},
                                             {&Transform::GetEulerAngles, &Transform::SetEulerAngles},
                                             {&Transform::GetLocalEulerAngles, &Transform::SetLocalEulerAngles},
                                             {&Transform::GetLocalScale, &Transform::SetLocalScale}}};

Vec3 DrawSamplePlaces() {
    constexpr float reach = 1000;
    return {QelRandom::GetValue(-reach, reach), QelRandom::GetValue(-reach, reach), QelRandom::GetValue(-reach, reach)};
}

Vec3 SampleNoise(Vec3 places, float elapsed, bool allowNegative) {
    Vec3 noise;
    for (int axis = 0; axis < 3; ++axis) {
        const float sign = allowNegative && places[axis] > 0 ? -1 : 1;
        noise[axis] = sign * (glm::perlin(Vec2(places[axis] + elapsed)) + 1) / 2;
    }
    return noise;
}

}  // namespace

Routine ShakeRoutine(Ref<Transform> transform, TransformProperty property, float strength, int frames, float velocity,
                     bool allowNegative, std::function<void(Vec3)> onStep) {
    if (!transform) co_return;
    const Access access = accesses.at(static_cast<size_t>(property));
    const Vec3 base = std::invoke(access.get, *transform);
    const Hold restore([transform, access, base] {
        if (transform) std::invoke(access.set, *transform, base);
    });

    const Vec3 places = DrawSamplePlaces();
    float elapsed = 0;
    for (int left = frames; left > 0 && strength > 0 && transform; --left) {
        const float amplitude = strength * static_cast<float>(left) / static_cast<float>(frames);
        const Vec3 value = base + SampleNoise(places, elapsed, allowNegative) * amplitude;
        elapsed += World::GetClock().GetFrameTime() * velocity;
        std::invoke(access.set, *transform, value);
        if (onStep) onStep(value);
        co_await NextFrame();
    }
}

}  // namespace EngineUtils
