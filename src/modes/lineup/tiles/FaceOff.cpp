#include "modes/lineup/tiles/FaceOff.h"

#include "battle/fight/scene/Ring.h"
#include "engine/canvas/Image.h"
#include "engine/scene/World.h"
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
    FIELDS(f, backdrop, figures, versus);
}

void FaceOff::ShowArena(std::string_view arenaId) {
    loading.Stop();
    loading = World::StartRoutine(ShowBackdrop(std::string(arenaId)));
}

Routine FaceOff::ShowBackdrop(std::string arenaId) {
    co_await Ring::DownloadArena(arenaId);
    const SpritePtr picture = Ring::FindBackdrop(arenaId);
    backdrop->SetSprite(picture ? picture : Sprite::Load("ring/Theatre/backdrop"));
}

void FaceOff::Show(const WrestlerPtr& player, const WrestlerPtr& opponent) {
    ShowFigure(*figures[0], player);
    ShowFigure(*figures[1], opponent);
    versus->SetActive(player && opponent);
}
