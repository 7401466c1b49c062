/*
 * Takes the player from the front end's start back to where he was before the battle.
 * `ProcessMenuJump` picks the way by the location that `Homecoming` holds: it recovers the earlier
 * screens, resumes a lesson, starts the routine to the map or leaves the choice to the deep links.
 * While the map routine or the recovery runs, `IsJumping` keeps `CheckOnFocus` from counting home
 * as reached.
 */
#include "frontend/home/MainMenuController.h"
#include "core/gates/FeatureSwitches.h"
#include "core/util/QelRandom.h"
#include "engine/scene/World.h"
#include "frontend/links/DeepLinkManager.h"
#include "frontend/loading/SlideShowController.h"
#include "frontend/navigation/BottomMenuController.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "profile/account/GRPlayerData.h"
#include "social/names/PlayerName.h"
#include "tutorial/tables/TipsData.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/scenes/Homecoming.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"

namespace {

constexpr std::array firstTutorialBlocks{"1_Tap_Goals", "Meta2_v2", "Meta3_v2", "Meta4_v2"};
constexpr double longestWaitForScreen = 15;

void StartNextTutorialBlock() {
    ITutorial& tutorial = Neighbour<ITutorial>();
    if (tutorial.IsFTUEComplete()) return;
    // The array's order is the order of play: with the first two blocks complete, the third
    // starts. If all four are complete, nothing does.
    const auto next = std::ranges::find_if(firstTutorialBlocks, [&](auto id) { return !tutorial.IsBlockComplete(id); });
    if (next != firstTutorialBlocks.end()) tutorial.StartTutorialBlock(*next, false);
}

/// A developer who skips the tutorial also skips its question for a name.
void NameSkippingPlayer() {
    const GRPlayerData& player = GRPlayerData::Current();
    if (!FeatureSwitches::Dev_TutorialAutoSkip() || SimplePopupController::Instance()->IsActive()) return;
    // A name equal to the ID counts as not chosen yet, so a name that the player has set is never
    // replaced here.
    if (player.ID == player.Name) PlayerName::Set(fmt::format("dummy{}", QelRandom::GetRandomIndex(10000)));
}

}  // namespace

void MainMenuController::ProcessMenuJump() {
    StartNextTutorialBlock();
    ITutorial& tutorial = Neighbour<ITutorial>();
    const Ref<UIManager> screens = UIManager::Instance();
    switch (Homecoming::Get().location) {
        using enum ReturnLocation;
    // Home is the goal itself, so the location is used up at once. The cases that recover screens
    // do not take it here; `OnGainedFocus` does when home is reached.
    case MainMenu: Homecoming::Take(); break;
    case Map: screens->RecoverPreviousScreens("frontEnd_cylinder"); break;
    case Pvp: screens->RecoverPreviousScreens("frontEnd_pvp_hub"); break;
    case PvpPreMatch:
    case PVEPrep: screens->RecoverPreviousScreens(); break;
    // The handle is kept because `IsJumping` asks it. The empty quest id makes the routine use the
    // last active quest.
    case Map_FTUE_Backstage2: mapJump = StartRoutine(GoToMapDirectlyAfterBattle({}, false, "Backstage2")); break;
    case Map_FTUE_Backstage3:
        if (!tutorial.IsBlockActive("Backstage3_r6")) tutorial.StartTutorialIfPrevStateComplete("Backstage3_Gacha");
        break;
    case Map_FTUE_Backstage4:
        if (!tutorial.IsBlockComplete("Backstage4") && !tutorial.IsBlockActive("Backstage4"))
            tutorial.StartTutorialIfPrevStateComplete("Backstage4_StartWait");
        break;
    default: DeepLinkManager::StartDeepLinkJump(true);
    }
    NameSkippingPlayer();
}

bool MainMenuController::IsJumping() const {
    return mapJump.IsActive() || UIManager::Instance()->IsMenuRecoveryInProgress();
}

// The strings are taken by value because the routine reads them after its first wait, when a
// caller's temporaries are gone.
Routine MainMenuController::GoToMapDirectlyAfterBattle(std::string quickNav, bool openPrepScreen, std::string lesson) {
    SlideShowController::Start(TipsType::Common);
    // Stops the tips on every way out, also on the early return for a quest that is not found or
    // has no league.
    const Hold tips([] { SlideShowController::Stop(); });
    // The wait for a first screen ends after 15 seconds of real time at the latest, and the
    // routine then goes on even without one.
    const double deadline = World::GetClock().GetRealTime() + longestWaitForScreen;
    while (!UIManager::Instance()->TopScreen() && World::GetClock().GetRealTime() < deadline) co_await NextFrame();

    GRPlayerData& account = GRPlayerData::Current();
    // Only a named quest resets the difficulty; the way back to the last quest keeps the one that
    // was played.
    if (!quickNav.empty()) account.GameDifficulty = account.SelectedDifficulty = 0;
    const std::string questId = quickNav.empty() ? Campaign::LastActiveQuest() : quickNav;
    const QuestData* quest = Campaign::FindQuest(questId);
    if (!quest || !quest->League) co_return;

    DeepLinkManager::JumpToPvELeague(quest->League->ID, questId, -1, openPrepScreen);
    DeepLinkManager::StartDeepLinkJump(false);
    // The map has yet to show what the battle has opened.
    if (quickNav.empty()) Homecoming::Set({ReturnLocation::Map});
    if (!lesson.empty()) Neighbour<ITutorial>().StartTutorialBlock(lesson, false);
    // The routine outlasts the jump on purpose: its end stops the tips and, through `mapJump`,
    // lets home gain focus.
    co_await Until([] { return !DeepLinkManager::JumpActive(); });
}

void MainMenuController::StartUnlockSequenceFromMap(MenuType menu) {
    if (menu == MenuType::PVECircuitSelect) StartRoutine(WhenMenusStandStill({this, &Campaign::ReturnToModeSelect}));
}

Routine MainMenuController::WhenMenusStandStill(Callback<> action) {
    // Both conditions have to hold at the same check, so a lock that returns during the bar's
    // animation prolongs the wait.
    co_await Until([] {
        return !InputLock::IsLocked() && !BottomMenuController::Instance()->IsAnimationActiveForCurrentFocusedMenu();
    });
    action();
}
