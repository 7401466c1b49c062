// What lessons ask of the home screen and of the missions, and what they point at there.

#include "engine/input/Things.h"
#include "frontend/home/HomeChests.h"
#include "frontend/home/MainMenuStackRoot.h"
#include "modes/events/RBEManager.h"
#include "modes/events/tiles/MissionTileController.h"
#include "profile/account/GRPlayerData.h"
#include "store/tiles/TicketStoreButton.h"
#include "tutorial/TutorialController.h"
#include "tutorial/TutorialTargets.h"
#include "tutorial/rules/TutorialFunctions.h"
#include "ui/framework/screens/UIManager.h"

namespace {

/// At home a player may arrive later than at the level at which a lesson is due.
bool LevelReached(const TutorialArguments& arguments) {
    return GRPlayerData::Current().currentLevel >= arguments.GetInt(0);
}

bool FreeBoxReady(const TutorialArguments&) {
    return GRPlayerData::Current().CheckDailyGachaTokenAvailability();
}

bool StarChestCollectReady(const TutorialArguments&) {
    const Ref<MainMenuStackRoot> home = UIManager::Instance()->TopScreen().As<MainMenuStackRoot>();
    return home && home->chests->CheckStarChestReady();
}

bool RotatingStoreCollectReady(const TutorialArguments&) {
    const Ref<TicketStoreButton> ticketStore = FindFirst<TicketStoreButton>();
    return MainMenuStackRoot::IsTop() && ticketStore && ticketStore->CheckIfRotatingStoreCollectable();
}

/// A reward of that mission waits. Without an argument, any mission or achievement will do.
bool MissionComplete(const TutorialArguments& arguments) {
    if (arguments.GetString(0).empty()) return RBEManager::Instance()->GetMissionBadgeCount() > 0;
    const RBEUserPtr user = RBEManager::Instance()->GetRBEUser(arguments.GetString(0));
    return user && user->GetNextClaimable();
}

/// The player has begun more battles than this since he last looked at the missions.
bool NotOpeningMission(const TutorialArguments& arguments) {
    return TutorialController::Instance()->CountBattlesWithoutMissions() > arguments.GetInt(0, INT_MAX);
}

const TutorialTriggers homeTriggers{
    {"LevelReached", LevelReached},
    {"FreeBoxReady", FreeBoxReady},
    {"StarChestCollectReady", StarChestCollectReady},
    {"RotatingStoreCollectReady", RotatingStoreCollectReady},
    {"MissionComplete", MissionComplete},
    {"NotOpeningMission", NotOpeningMission},
};

Ref<MissionTileController> FindMissionTile(std::string_view condition) {
    for (const Ref<MissionTileController> tile : FindAll<MissionTileController>()) {
        if (tile->GetObject().IsActiveInHierarchy() && tile->GetCondition() == condition) return tile;
    }
    return nullptr;
}

TutorialTargets::Things FindMission(std::string_view condition) {
    const Ref<MissionTileController> tile = FindMissionTile(condition);
    return tile ? TutorialTargets::Things{tile->GetObject()} : TutorialTargets::Things();
}

TutorialTargets::Things FindMissionGo(std::string_view condition) {
    const Ref<MissionTileController> tile = FindMissionTile(condition);
    return tile ? TutorialTargets::Things{tile->GetGoButton()} : TutorialTargets::Things();
}

TutorialTargets::Things FindMissionClaim(std::string_view condition) {
    const Ref<MissionTileController> tile = FindMissionTile(condition);
    return tile ? TutorialTargets::Things{tile->GetClaimButton()} : TutorialTargets::Things();
}

// The tiles of loot events are named by their ids.
const TutorialTargetKeywords homeTargets{
    {"Mission", FindMission},
    {"MissionGo", FindMissionGo},
    {"MissionClaim", FindMissionClaim},
    {"Gacha", FindThings},
};

}  // namespace
