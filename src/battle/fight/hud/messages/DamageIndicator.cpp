/*
 * Shows a number that bumps, waits, then rises and fades, all timed by `riseTime`. `Setup` must
 * come before `ShowAmount`, which reads the sign chosen there; each further amount bumps the
 * number again and puts off the rise.
 */
#include "battle/fight/hud/messages/DamageIndicator.h"

#include "core/text/QelLocalization.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"

COMPONENT(DamageIndicator);

namespace {

// The seconds count from the last hit.
constexpr double staySeconds = 0.75;
constexpr double riseSeconds = 0.3;
constexpr float riseHeight = 24;

}  // namespace

void DamageIndicator::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, body, damageLabel, reasonLabel, dealtColor, sufferedColor, healedColor);
}

void DamageIndicator::Setup(Kind kind, Vec2 place, float fontSize, std::string_view reason) {
    sign = kind == Kind::Healed ? "+" : kind == Kind::Suffered ? "−" : "";
    damageLabel->SetColor(kind == Kind::Healed ? healedColor : kind == Kind::Dealt ? dealtColor : sufferedColor);
    damageLabel->SetFontSize(fontSize);
    reasonLabel->SetText(reason);
    GetRect().SetAnchoredPosition(place);
}

void DamageIndicator::ShowAmount(int amount) {
    // The sign comes from the kind alone, so 120 and -120 look the same.
    damageLabel->SetText(std::string(sign) + QelLocalization::GetFormattedNumber(std::abs(amount)));
    gesture = Gesture::Start(Gesture::Kind::Bump, World::GetClock().GetTime());
    riseTime = gesture.startTime + staySeconds;
    GetObject().SetActive(true);
    // Poses the number at once, since a reused one still has the height and opacity of its last
    // fade.
    OnFrame();
}

void DamageIndicator::MakeWay() {
    // Puts the start of the rise 0.15 seconds into the past, so half its time is already over. A
    // number further on keeps its earlier start.
    riseTime = std::min(riseTime, World::GetClock().GetTime() - riseSeconds / 2);
}

void DamageIndicator::OnFrame() {
    const double now = World::GetClock().GetTime();
    const float risen = Gesture::GetShare(now, riseTime, riseSeconds);
    damageLabel->GetTransform().SetLocalScale(Vec3(gesture.GetPose(now).scale, 1));
    body->GetRect().SetAnchoredPosition({0, riseHeight * risen});
    // The square keeps it readable at first: half risen, it still has an opacity of 0.75.
    body->SetAlpha(1 - risen * risen);
    if (risen == 1) GetObject().SetActive(false);
}
