#include "modes/pve/tiles/LeaguePostcard.h"

#include "engine/canvas/Image.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "modes/pve/rules/LeagueManager.h"
#include "modes/pve/screens/map/MapPackage.h"
#include "modes/pve/tables/LeagueData.h"
#include "resources/loading/ShowPicture.h"

COMPONENT(LeaguePostcard);

void LeaguePostcard::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, view, sky, rays, skyline, ground, venue, bookArt, horizon, skylineTop, venueMin, venueMax);
}

void LeaguePostcard::OnCreate() {
    ground->GetRect().SetAnchors({0, 0}, {1, horizon});
    skyline->GetRect().SetAnchors({0, horizon}, {1, skylineTop});
    venue->GetRect().SetAnchors(venueMin, venueMax);
}

void LeaguePostcard::Show(const LeagueData& league) {
    bookArt->GetObject().SetActive(false);
    view->SetActive(false);
    loading.Stop();
    // The world runs it, because a screen is filled before it is switched on.
    const MapNodeTemplateData* map = LeagueManager::GetLeagueMapTemplateData(league.ID, 0);
    if (map) loading = World::StartRoutine(ShowTheme(map->BGTheme));
}

Routine LeaguePostcard::ShowTheme(std::string name) {
    co_await MapPackage::Load(name);
    const Ref<MapPackage> theme = MapPackage::Find(name);
    view->SetActive(true);
    sky->SetColor(theme->skyColor);
    rays->SetColor(theme->rayColor);
    skyline->SetSprite(theme->skyline);
    ground->SetColor(theme->groundColors[0]);
    venue->SetSprite(theme->venue);
}

void LeaguePostcard::ShowBook(const LeagueData& league) {
    Show(league);
    if (league.BookTexture.empty()) return;
    bookArt->GetObject().SetActive(true);
    ShowPicture(league.BookTexture, bookArt);
}
