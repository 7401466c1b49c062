/*
 * Interpolates by the elapsed share of real time; with zero `seconds` the loop is skipped, so
 * nothing divides by zero.
 */
#include "ui/framework/tweens/Ramp.h"

#include "engine/routines/Waits.h"
#include "engine/scene/World.h"

Routine Ramp(float from, float to, float seconds, Callback<float> apply) {
    for (float elapsed = 0; elapsed < seconds && apply; elapsed += World::GetClock().GetRealFrameTime()) {
        apply(glm::mix(from, to, elapsed / seconds));
        co_await NextFrame();
    }
    apply(to);
}
