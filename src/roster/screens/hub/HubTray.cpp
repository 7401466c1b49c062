#include "roster/screens/hub/HubTray.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"

COMPONENT(HubTray);

namespace {

/// The fraction of the remaining way that the tray would make in a second.
constexpr float slideRate = 18;
/// A part fades while the tray moves this far.
constexpr float fadeDistance = 48;
constexpr float arrowClearance = 58;

void Fade(CanvasGroup& group, float alpha) {
    group.SetAlpha(std::clamp(alpha, 0.0f, 1.0f));
    group.SetBlocksRaycasts(alpha >= 1);
}

}  // namespace

void HubTray::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, headroom, lowParts, highParts, topParts, arrows);
}

void HubTray::OnCreate() {
    usualHeight = GetRect().GetSizeDelta().y;
    usualArrowHeight = arrows->GetAnchoredPosition().y;
}

float HubTray::GetMostExtra() const {
    const float screenHeight = GetObject().GetParent()->GetRect().GetSize().y;
    return screenHeight - headroom - GetRect().GetAnchoredPosition().y - usualHeight;
}

void HubTray::OnFrame() {
    const float target = std::min(wantedExtra, GetMostExtra());
    if (shownExtra == target) return;
    const float left = (shownExtra - target) * std::exp(-slideRate * World::GetClock().GetFrameTime());
    shownExtra = std::abs(left) < 1 ? target : target + left;
    Place();
}

void HubTray::Place() {
    GetRect().SetSizeDelta({GetRect().GetSizeDelta().x, usualHeight + shownExtra});
    const float top = GetRect().GetAnchoredPosition().y + usualHeight + shownExtra;
    arrows->SetAnchoredPosition({0, std::max(usualArrowHeight, top + arrowClearance)});

    const float toTheTop = (GetMostExtra() - shownExtra) / fadeDistance;
    Fade(*lowParts, 1 - shownExtra / fadeDistance);
    Fade(*highParts, toTheTop - 1);
    Fade(*topParts, 1 - toTheTop);
}
