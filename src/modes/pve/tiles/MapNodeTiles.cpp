#include "modes/pve/tiles/MapNodeTiles.h"

#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "modes/pve/tiles/OpponentCards.h"
#include "resources/audio/SoundEffect.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(MapNodeTile);
COMPONENT(MapPortraitTileScript);
COMPONENT(MapStarTileScript);

void MapNodeTile::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, body, popCurve, showSeconds, hideSeconds, PopupSound);
}

void MapNodeTile::SetShown(bool show) {
    if (!std::exchange(isShown, show) && show) PlaySoundEffect(PopupSound);
}

void MapNodeTile::OnFrame() {
    if (popped == (isShown ? 1 : 0)) return;
    const float seconds = World::GetClock().GetRealFrameTime();
    popped = std::clamp(popped + seconds / (isShown ? showSeconds : -hideSeconds), 0.0f, 1.0f);
    body->SetActive(popped > 0);
    body->GetTransform().SetLocalScale(Vec3(popCurve.Evaluate(popped)));
}

void MapPortraitTileScript::Describe(Fields& f) {
    MapNodeTile::Describe(f);
    FIELDS(f, cards, CrossOffX, crossedOffTint);
}

void MapPortraitTileScript::Populate(std::span<const WrestlerPtr> opponents, bool isCrossedOff) {
    cards->Show(opponents, isCrossedOff ? crossedOffTint : Color::White());
    CrossOffX->SetActive(isCrossedOff);
}

void MapStarTileScript::Describe(Fields& f) {
    MapNodeTile::Describe(f);
    FIELDS(f, QuestName, starRow, cardMatchName, StarImages, landTweens);
}

void MapStarTileScript::Populate(std::string_view name, std::optional<int> stars) {
    QuestName->SetTemplateText(stars ? name : "");
    cardMatchName->SetTemplateText(stars ? "" : name);
    starRow->SetActive(stars.has_value());
    for (int i = 0; i < std::ssize(StarImages); ++i) StarImages[i]->SetActive(i < stars.value_or(0));
}

void MapStarTileScript::HideStars() {
    for (const Ref<SceneObject> star : StarImages) star->SetActive(false);
}

void MapStarTileScript::LandStar(int index) {
    if (index >= std::ssize(StarImages)) return;
    StarImages[index]->SetActive(true);
    landTweens[index]->Play();
}
