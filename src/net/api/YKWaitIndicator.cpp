/*
 * Fades an overlay with a turning plate in and out. It is wanted while a counted hold exists or
 * once `IsShown` has been true for long enough, and each frame moves the alpha towards that state.
 */
#include "net/api/YKWaitIndicator.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"

COMPONENT(YKWaitIndicator);

namespace {

constexpr float secondsUntilShown = 0.5f;
constexpr float secondsToFade = 0.15f;
constexpr float radiansPerSecond = 4.5f;
/// Seen from its edge, the plate keeps this fraction of its width.
constexpr float thickness = 0.1f;

}  // namespace

void YKWaitIndicator::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, overlay, background, plate, defaultBGColor, darkColor);
}

// The returned hold takes its count back when it ends, unless the indicator is gone by then. An
// instant hold skips the fade-in.
Hold YKWaitIndicator::Count(int YKWaitIndicator::*holds) {
    ++(this->*holds);
    if (holds == &YKWaitIndicator::instantHolds) SetAlpha(1);
    return Hold([self = Ref(this), holds] {
        if (self) --((*self).*holds);
    });
}

void YKWaitIndicator::OnFrame() {
    const float seconds = World::GetClock().GetRealFrameTime();
    secondsWaited = IsShown() ? secondsWaited + seconds : 0;
    const bool isWanted = instantHolds + darkHolds > 0 || secondsWaited >= secondsUntilShown;
    if (!isWanted && overlay->GetAlpha() == 0) return;

    // A frame of 0.03 seconds moves the alpha by 0.2, and the clamp stops it at either end.
    SetAlpha(std::clamp(overlay->GetAlpha() + (isWanted ? seconds : -seconds) / secondsToFade, 0.0f, 1.0f));
    if (isWanted) background->SetColor(IsDarkPanelShown() ? darkColor : defaultBGColor);
    // Starts again from 0 once faded out, so the plate first appears at full width.
    secondsTurned = overlay->GetAlpha() > 0 ? secondsTurned + seconds : 0;
    const float width = std::abs(std::cos(secondsTurned * radiansPerSecond));
    plate->GetTransform().SetLocalScale({std::max(width, thickness), 1, 1});
}

void YKWaitIndicator::SetAlpha(float alpha) {
    overlay->SetAlpha(alpha);
    overlay->GetObject().SetActive(alpha > 0);
}
