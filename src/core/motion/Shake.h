#pragma once

#include <functional>

#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "engine/routines/Routine.h"

class Transform;

namespace EngineUtils {

/// Rotations are shaken as Euler angles in degrees.
enum class TransformProperty { WorldPosition, LocalPosition, WorldRotation, LocalRotation, LocalScale };

/// Adds smooth noise to a property, fading from `strength` to nothing over `frames` frames, and puts the first value
/// back however it ends. `velocity` is the speed of the noise. With `allowNegative` each axis draws a sign, which it
/// keeps. `onStep` hears each value.
Routine ShakeRoutine(Ref<Transform> transform, TransformProperty property, float strength, int frames, float velocity,
                     bool allowNegative, std::function<void(Vec3)> onStep = {});

}  // namespace EngineUtils
