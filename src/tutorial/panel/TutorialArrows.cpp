#include "tutorial/panel/TutorialArrows.h"

#include "engine/base/Clock.h"
#include "engine/graphics/Display.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "tutorial/panel/ThingPlace.h"

COMPONENT(TutorialArrows);

namespace {

constexpr float hopsPerSecond = 1.1f;
constexpr float hopHeight = 16;
/// An arrow above a thing that is nearer to the screen's top would lie under the bars.
constexpr float topRoom = 160;
/// What ends left of this stands in the column of plates at the side, where an arrow above it would hide the name of
/// the plate over it. Measured from the screen's middle.
constexpr float columnEnd = -230;

}  // namespace

void TutorialArrows::Describe(Fields& f) {
    TutorialPointer::Describe(f);
    FIELDS(f, arrow);
}

void TutorialArrows::Begin(TutorialTargetsPtr newThings, Vec2 newOffset) {
    things = std::move(newThings);
    offset = newOffset;
}

void TutorialArrows::OnLateFrame() {
    const std::vector<Ref<SceneObject>> present = things->Get();
    if (!Fade(!present.empty())) return;

    time += World::GetClock().GetRealFrameTime();
    const float hop = hopHeight * std::abs(std::sin(time * hopsPerSecond * glm::pi<float>()));
    while (arrows.size() < present.size()) arrows.push_back(arrow.Instantiate(GetObject()));
    for (size_t i = 0; i < arrows.size(); ++i) {
        std::optional<Rect> place;
        if (i < present.size()) place = FindPlaceOn(GetObject(), *present[i]);
        arrows[i]->SetActive(place.has_value());
        if (!place) continue;
        const bool isBelow = place->GetMax().y > Display::GetUnitSize().y / 2 - topRoom;
        const bool isBeside = !isBelow && place->GetMax().x < columnEnd;
        Vec2 tip(place->GetCenter().x, isBelow ? place->min.y - hop : place->GetMax().y + hop);
        if (isBeside) tip = Vec2(place->GetMax().x + hop, place->GetCenter().y);
        arrows[i]->GetTransform().SetLocalPosition(Vec3(tip + offset, 0));
        arrows[i]->GetTransform().SetLocalEulerAngles(Vec3(0, 0, isBelow ? 180 : isBeside ? -90 : 0));
    }
}
