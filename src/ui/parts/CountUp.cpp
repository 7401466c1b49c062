/*
 * Counts by running a ramp from 0 to 1 and deriving both the number and the label's scale from its
 * fraction. Set ends at the same place by showing fraction 1 directly.
 */
#include "ui/parts/CountUp.h"

#include <numbers>

#include "core/text/FillText.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "ui/framework/tweens/Ramp.h"

COMPONENT(CountUp);

namespace {

constexpr float hopGrowth = 0.15f;
/// The hop takes this fraction of the counting time.
constexpr float hopFraction = 0.35f;

}  // namespace

void CountUp::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, pattern, seconds);
}

void CountUp::OnDisable() {
    if (shown) Set(goal);
}

void CountUp::Set(int64_t number) {
    counting.Stop();
    start = goal = number;
    ShowProgress(1);
}

void CountUp::CountTo(int64_t number) {
    if (!IsActiveAndEnabled() || number == shown) return Set(number);
    counting.Stop();
    // A new count starts from the number on show, even in mid-count, and the very first one from
    // 0.
    start = shown.value_or(0);
    goal = number;
    Write(start);
    counting = StartRoutine(Ramp(0, 1, seconds, {this, &CountUp::ShowProgress}));
}

void CountUp::ShowProgress(float fraction) {
    // The square makes the count slow down towards its goal: from 0 to 100, half the time already
    // shows 75.
    const double wayLeft = (1.0 - fraction) * (1.0 - fraction);
    Write(goal - std::llround(static_cast<double>(goal - start) * wayLeft));
    // Half a sine wave: the scale peaks at 1.15 and is back at 1 when the hop's fraction ends.
    const float hop = fraction < hopFraction ? std::sin(std::numbers::pi_v<float> * fraction / hopFraction) : 0;
    GetTransform().SetLocalScale(Vec3(Vec2(1 + hopGrowth * hop), 1));
}

void CountUp::Write(int64_t number) {
    if (std::exchange(shown, number) != number) GetComponent<Label>()->SetText(FillText(pattern, {number}));
}
