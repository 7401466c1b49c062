/*
 * Measures how the time to open and close the roster screen grows from 12 to 500 wrestlers, and
 * how many tiles exist after a scroll through the long list. The parts share the current player's
 * wrestlers: MeasureOpening fills them, and the scroll then relies on the 500 left by the last
 * call. Screens are driven by queueing a push or a pop and then running frames until the
 * transitions have ended. The tables are loaded before the world is made and unloaded after it is
 * gone.
 */
#include "Figure.h"
#include "core/language/Language.h"
#include "core/tables/ContentFolder.h"
#include "engine/app/Frame.h"
#include "engine/scene/World.h"
#include "engine/templates/Templates.h"
#include "profile/SamplePlayer.h"
#include "profile/inventory/GRResourceData.h"
#include "roster/tiles/WrestlerTileScript.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/lists/ListView.h"
#include "ui/framework/screens/UIManager.h"

namespace {

/// The cast has twelve wrestlers, so a larger roster holds each of them many times, in all forms and at all levels.
void FillRoster(int count) {
    const auto& groups = SSGroupDataManager::Instance().GetDatabase();
    const WrestlerDataManager& forms = WrestlerDataManager::Instance();
    std::vector<WrestlerPtr> wrestlers;
    for (int index = 0; index < count; ++index) {
        const SSGroupData& group = *groups[index % groups.size()];
        // The wanted rarity cycles through 1 to 5 but is raised to the group's own base: with a
        // base of 3, the remainders 0 to 4 give 3, 3, 3, 4 and 5.
        const WrestlerData* form = forms.GetForm(group.ID, std::max(group.BaseRarity, 1 + index % 5));
        wrestlers.push_back(std::make_shared<WrestlerItem>(*form));
        // As 7 and 20 share no factor, twenty wrestlers in a row get twenty different levels: 1,
        // 8, 15, 2 and so on.
        wrestlers.back()->SetLevel(1 + index * 7 % 20);
    }
    GRResourceData::Current().Wrestlers.Become(wrestlers);
}

void RunUntilIdle() {
    while (!UIManager::Instance()->IsScreenTransitionIdle()) RunFrame(frameTime);
    // One frame runs even when no transition was pending.
    RunFrame(frameTime);
}

double MeasureOpening(int count) {
    FillRoster(count);
    // The roster is filled before the clock starts. The pop is timed along with the push, so the
    // work ends without the screen, as it began, and can be repeated.
    return MeasureSeconds([] {
        UIManager::Instance()->QueuePush("frontEnd_roster_default");
        RunUntilIdle();
        UIManager::Instance()->QueuePop();
        RunUntilIdle();
    });
}

/// Scrolls through the whole list, and returns the number of tiles that it has made for that.
size_t CountTilesAfterScrolling() {
    UIManager::Instance()->QueuePush("frontEnd_roster_default");
    RunUntilIdle();
    const Ref<ListView> view = UIManager::Instance()->TopScreen()->GetComponentInChildren<ListView>();
    // A frame must run after each step, because the list needs one to react to its new position.
    for (float position = 0; position < view->GetScrollSize(); position += 90) {
        view->SetScrollPosition(position);
        RunFrame(frameTime);
    }
    return FindAll<WrestlerTileScript>().size();
}

}  // namespace

FIGURES(OpeningTheRoster) {
    Tables::LoadAll(ContentFolder::Demo());
    {
        // The inner scope destroys the world before the tables are unloaded below it.
        const World world;
        Language::ReloadLanguage();
        Instantiate("ui/services");
        MakeSamplePlayer();
        const double few = MeasureOpening(12) * 1e3;
        const double many = MeasureOpening(500) * 1e3;
        Figure{"opening a roster of 500 wrestlers", many, "ms", "one of 12", few, "at most twice", many <= 2 * few}
            .Print();

        constexpr double tilesInView = 24;
        const auto tiles = static_cast<double>(CountTilesAfterScrolling());
        Figure{"tiles made by scrolling through 500",
               tiles,
               "tiles",
               "six rows",
               tilesInView,
               "no more",
               tiles <= tilesInView}
            .Print();
    }
    Tables::UnloadAll();
}
