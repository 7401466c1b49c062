#include "modes/pve/tiles/MapNodeTiles.h"

#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "modes/pve/tiles/OpponentCards.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(MapNodeTile);
COMPONENT(MapPortraitTileScript);
COMPONENT(MapStarTileScript);

void MapNodeTile::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, ShowTween, HideTween);
}

// A tween cannot play while its object is off, so the tile catches up here.
void MapNodeTile::OnEnable() {
    (isShown ? ShowTween : HideTween)->Sample(1);
}

void MapNodeTile::SetShown(bool show) {
    if (std::exchange(isShown, show) != show && IsActiveAndEnabled()) (show ? ShowTween : HideTween)->Play();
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
    FIELDS(f, QuestName, starRow, StarImages, landTweens);
}

void MapStarTileScript::Populate(std::string_view name, std::optional<int> stars) {
    QuestName->SetTemplateText(name);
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
