#include "modes/lineup/tiles/FaceOff.h"

#include "engine/templates/Fields.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/stage/CharacterLoader.h"

COMPONENT(FaceOff);

namespace {

void ShowFigure(CharacterLoader& figure, const WrestlerPtr& wrestler) {
    if (!wrestler) return figure.Clear();
    if (figure.IsLoading() || figure.GetLook() != &wrestler->Look()) figure.Load(*wrestler);
}

}  // namespace

void FaceOff::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, backdrops, figures, versus);
}

void FaceOff::ShowArena(std::string_view arenaId) {
    const bool isKnown = std::ranges::count(backdrops, arenaId, &SceneObject::GetName) > 0;
    for (const Ref<SceneObject>& backdrop : backdrops)
        backdrop->SetActive(backdrop->GetName() == (isKnown ? arenaId : "Theatre"));
}

void FaceOff::Show(const WrestlerPtr& player, const WrestlerPtr& opponent) {
    ShowFigure(*figures[0], player);
    ShowFigure(*figures[1], opponent);
    versus->SetActive(player && opponent);
}
