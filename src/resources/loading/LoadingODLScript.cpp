/*
 * Runs a waiting plate from its creation to its own destruction: each frame adds real time to its
 * age and, once the delay is over, turns it and moves its opacity, until a requested fade-out
 * reaches zero and destroys the object.
 */
#include "resources/loading/LoadingODLScript.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"

COMPONENT(LoadingODLScript);

namespace {

constexpr float secondsPerTurn = 1.6f;
/// Seen from its edge, the plate keeps this share of its width.
constexpr float thinnest = 0.12f;
constexpr float largestShareOfImage = 0.7f;

}  // namespace

Ref<LoadingODLScript> LoadingODLScript::Create(SceneObject& image) {
    const Ref<SceneObject> prototype = Templates::Find("ui/loading-icon");
    return prototype ? Instantiate(*prototype, image)->GetComponent<LoadingODLScript>() : nullptr;
}

void LoadingODLScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, topAlpha, plate, showAfter, fadeTime);
}

void LoadingODLScript::OnFrame() {
    const float seconds = World::GetClock().GetRealFrameTime();
    age += seconds;
    if (age < showAfter) return;
    TurnPlate();
    // The step is the share of the fade that this frame covers: 0.02 s of a 0.1 s fade moves the
    // opacity by 0.2. The clamp makes it land on exactly 0, which the next test needs.
    topAlpha->SetAlpha(std::clamp(topAlpha->GetAlpha() + (isFadingOut ? -seconds : seconds) / fadeTime, 0.f, 1.f));
    if (isFadingOut && topAlpha->GetAlpha() == 0) Destroy(GetObject());
}

void LoadingODLScript::FadeAndDestroy() {
    isFadingOut = true;
    if (!IsActiveAndEnabled() || topAlpha->GetAlpha() == 0) Destroy(GetObject());
}

void LoadingODLScript::TurnPlate() {
    // Each axis gives the scale that fits the plate into 0.7 of the image. For an image of 100 by
    // 50 and a plate of 100 by 100 these are 0.7 and 0.35, so 0.35 is used; the 1 keeps a small
    // plate from growing.
    const Vec2 room = GetRect().GetSize() * largestShareOfImage / plate->GetRect().GetSize();
    const float size = std::min({room.x, room.y, 1.f});
    const float width = std::abs(std::cos((age - showAfter) / secondsPerTurn * glm::two_pi<float>()));
    plate->GetTransform().SetLocalScale({size * std::max(width, thinnest), size, 1});
}
