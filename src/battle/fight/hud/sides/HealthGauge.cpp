#include "battle/fight/hud/sides/HealthGauge.h"

#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "ui/framework/screens/OptionalFields.h"

COMPONENT(HealthGauge);
MAY_BE_LEFT_OUT(HealthGauge, number);

namespace {

constexpr float snapDistance = 0.002f;

}  // namespace

void HealthGauge::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, bars, fill, trail, number, HealthBarLerpSpeed, DamageBarDelay, DamageBarSpeed);
}

void HealthGauge::SetHealth(int currentHP, int maxHP, bool animate) {
    currentHP = std::clamp(currentHP, 0, std::max(maxHP, 0));
    if (animate && currentHP < health) trailDelayLeft = DamageBarDelay;
    health = currentHP;
    full = maxHP;
    if (animate) return;
    ShowFill(GetTarget());
    trail->SetFillAmount(shownFraction);
}

void HealthGauge::Mirror() {
    bars->SetLocalScale({-1, 1, 1});
}

void HealthGauge::OnFrame() {
    const float step = World::GetClock().GetFrameTime();
    const float target = GetTarget();
    const float eased = glm::mix(shownFraction, target, std::min(step * HealthBarLerpSpeed, 1.f));
    ShowFill(std::abs(target - eased) < snapDistance ? target : eased);

    trailDelayLeft = std::max(trailDelayLeft - step, 0.f);
    const float drained = trailDelayLeft > 0 ? 0 : step * DamageBarSpeed;
    trail->SetFillAmount(std::max(trail->GetFillAmount() - drained, shownFraction));
}

void HealthGauge::ShowFill(float fraction) {
    shownFraction = fraction;
    fill->SetFillAmount(fraction);
    const int counted = fraction == GetTarget() ? health : static_cast<int>(std::ceil(fraction * full));
    if (!number || std::exchange(shownNumber, counted) == counted) return;
    number->SetText(counted > 0 ? QelLocalization::GetFormattedNumber(counted)
                                : QelLocalization::Get("!!CHARACTER_UI_KO"));
}
