/*
 * Takes the player from a battle back to the front end. The destination is noted first, for the
 * home screen and the deep links to act on; then a routine on an object of its own fades to black,
 * loads the scene and holds the loading screen while it waits for scene, home screen and jump in
 * turn. Each of these waits has a time limit, so a step that hangs only delays the return.
 */
#include "app/scenes/GotoFrontEnd.h"

#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "frontend/links/DeepLinkManager.h"
#include "frontend/loading/LoadingScreenController.h"
#include "frontend/loading/ScreenFades.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "ui/framework/scenes/Homecoming.h"
#include "ui/framework/scenes/SceneFlowManager.h"
#include "ui/framework/screens/ScreenNeighbours.h"

COMPONENT(GotoFrontEnd);

namespace {

constexpr double homeTimeLimit = 3;
constexpr double stepTimeLimit = 10;

Routine WaitFor(std::string what, double seconds, std::function<bool()> isOver) {
    const double deadline = World::GetClock().GetRealTime() + seconds;
    co_await Until([&] { return isOver() || World::GetClock().GetRealTime() > deadline; });
    // The wait also ends at the deadline, so the condition is asked once more to tell the two
    // cases apart.
    if (!isOver()) Log::Warning("The return to the front end goes on without {}", what);
}

/// The home screen goes there as soon as it stands.
void SetDestination(ReturnLocation location) {
    using enum ReturnLocation;
    Homecoming::Set({location});
    if (location == Pvp || location == PvpPreMatch) DeepLinkManager::JumpToPvPTournament({}, -1);
    if (location != FightMenu && location != FightCardHub) return;
    const QuestData* last = Campaign::FindQuest(Campaign::LastActiveQuest());
    if (last && last->League) DeepLinkManager::JumpToPvELeague(last->League->ID, {}, -1, false);
}

}  // namespace

void GotoFrontEnd::To(ReturnLocation location) {
    if (FindFirst<GotoFrontEnd>()) return;
    SetDestination(location);
    // The object hangs below the persistent parent because its routine must outlive the scene it
    // leaves.
    const auto journey =
        SceneObject::Create("_GotoFrontEnd", World::GetPersistentParent())->AddComponent<GotoFrontEnd>();
    journey->StartRoutine(journey->Go());
}

Routine GotoFrontEnd::Go() {
    if (const auto fade = ScreenFadeController::Instance()) {
        co_await Answer([fade](Completion covered) { fade->ShowBlackFade(covered); });
    }
    const Ref<SceneFlowManager> flow = SceneFlowManager::Instance();
    flow->LoadFrontEndScene();
    co_await NextFrame();

    const Ref<LoadingScreenController> loading = LoadingScreenController::Instance();
    if (loading) loading->SetLock(true);
    // Unlocks the loading screen and destroys this object when the routine ends. Until then To
    // finds the object and ignores further calls.
    const Hold ending([this, loading] {
        if (loading) loading->SetLock(false);
        Destroy(GetObject());
    });
    co_await WaitFor("its scene", stepTimeLimit, [flow] { return flow->IsCurrentSceneLoaded(); });
    co_await WaitFor("the home screen", homeTimeLimit, [] { return Neighbour<IHomeScreen>().IsPopulated(); });
    // With all three limits used up, the lock lasts about 10 + 3 + 10 = 23 seconds.
    co_await WaitFor("the end of its jump", stepTimeLimit, [] { return !DeepLinkManager::JumpActive(); });
}
