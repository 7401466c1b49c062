#include "tutorial/panel/TutorialArrows.h"

#include "engine/base/Clock.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/graphics/Display.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "tutorial/panel/ThingPlace.h"

COMPONENT(TutorialArrows);

namespace {

constexpr float hopsPerSecond = 1.1f;
constexpr float hopHeight = 16;
constexpr float arrowFadesPerSecond = 6;
/// An arrow above a thing in this top share of the screen would lie under the bars.
constexpr float topShare = 0.125f;

}  // namespace

void TutorialArrows::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, arrow, group);
}

void TutorialArrows::OnCreate() {
    group->SetAlpha(0);
}

void TutorialArrows::Begin(TutorialTargetsPtr newThings, Vec2 newOffset) {
    things = std::move(newThings);
    offset = newOffset;
}

void TutorialArrows::OnLateFrame() {
    const std::vector<Ref<SceneObject>> present = things->Get();
    const float seconds = World::GetClock().GetRealFrameTime();
    const float step = arrowFadesPerSecond * seconds;
    const bool isShown = !isLeaving && !present.empty();
    group->SetAlpha(std::clamp<float>(isShown, group->GetAlpha() - step, group->GetAlpha() + step));
    if (isLeaving && group->GetAlpha() == 0) return Destroy(GetObject());

    time += seconds;
    const float hop = hopHeight * std::abs(std::sin(time * hopsPerSecond * glm::pi<float>()));
    while (arrows.size() < present.size()) arrows.push_back(arrow.Instantiate(GetObject()));
    for (size_t i = 0; i < arrows.size(); ++i) {
        std::optional<Rect> place;
        if (i < present.size()) place = FindPlaceOn(GetObject(), *present[i]);
        arrows[i]->SetActive(place.has_value());
        if (!place) continue;
        const bool isBelow = place->GetMax().y > (0.5f - topShare) * Display::GetUnitSize().y;
        const float edge = isBelow ? place->min.y - hop : place->GetMax().y + hop;
        arrows[i]->GetTransform().SetLocalPosition(Vec3(Vec2(place->GetCenter().x, edge) + offset, 0));
        arrows[i]->GetTransform().SetLocalEulerAngles(Vec3(0, 0, isBelow ? 180 : 0));
    }
}
