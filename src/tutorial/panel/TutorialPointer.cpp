#include "tutorial/panel/TutorialPointer.h"

#include "engine/base/Clock.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"

void TutorialPointer::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, group);
}

void TutorialPointer::OnCreate() {
    group->SetAlpha(0);
}

bool TutorialPointer::Fade(bool hasPlace) {
    constexpr float fadesPerSecond = 6;
    const float step = fadesPerSecond * World::GetClock().GetRealFrameTime();
    const bool isShown = hasPlace && !isLeaving;
    group->SetAlpha(std::clamp<float>(isShown, group->GetAlpha() - step, group->GetAlpha() + step));
    if (!isLeaving || group->GetAlpha() > 0) return true;
    Destroy(GetObject());
    return false;
}
