/*
 * Starts the front end and notices when the player is at home. `Launch` pushes the home screen,
 * waits for the session and the preloads, makes the jump back and then calls `Populate`, which
 * opens the per-frame check in `OnFrame`. From then on `CheckOnFocus` uses `isFocused` as a latch,
 * so that `OnGainedFocus` runs once for each arrival and starts the notices afresh.
 */
#include "frontend/home/MainMenuController.h"

#include "app/session/SessionManager.h"
#include "engine/templates/Fields.h"
#include "frontend/home/MainMenuStackRoot.h"
#include "frontend/loading/LoadingScreenController.h"
#include "frontend/loading/ScreenFades.h"
#include "frontend/navigation/BottomMenuController.h"
#include "frontend/navigation/TopMenuController.h"
#include "modes/pvp/IPvp.h"
#include "net/api/YKWaitIndicator.h"
#include "net/transport/Session.h"
#include "profile/PlayerInfoScript.h"
#include "profile/StackCountManager.h"
#include "resources/audio/QelMusicController.h"
#include "services/analytics/GRAnalyticsManager.h"
#include "services/segmentation/SegmentationEvents.h"
#include "ui/framework/notices/GameNoticeManager.h"
#include "ui/framework/scenes/Homecoming.h"
#include "ui/framework/scenes/SceneFlowManager.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"

COMPONENT(MainMenuController);

namespace {

constexpr char homeTrigger[] = "trigger.interstitial_home";
constexpr int frontEndPlayList = 0;

bool ArePreloadsDone() {
    return !LoadingScreenController::HasInstance() || LoadingScreenController::Instance()->IsPreloadDone();
}

}  // namespace

void MainMenuController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, isFocused);
    ACTIONS(f, LoadBattleScene);
}

void MainMenuController::OnFirstFrame() {
    StartRoutine(Launch());
}

Routine MainMenuController::Launch() {
    Neighbour<ITutorial>().ResetBlockCompletionForRepeat();
    // Home is pushed past the notice queue, where it would hold up all other notices for as long as it stands.
    UIManager::Instance()->QueuePush(UIManager::mainMenuRootName, {}, true);
    if (const auto music = QelMusicController::Instance()) music->StartPlayListMusic(frontEndPlayList, true);
    if (!SessionManager::IsReady()) {
        // The indicator lasts as long as this block, so it goes once the session is ready.
        const Hold waitIndicator = YKWaitIndicator::Instance()->Show();
        co_await Until(SessionManager::IsReady);
    }
    // Has to be set before `Populate` lets the notices run, as `AnnounceRank` compares with it.
    // From 4 here and a rank of 6, it looks at ranks 6 and 5; from the initial 0, it would tell of
    // old ranks again.
    announcedRank = GRPlayerData::Current().LastLevel();
    if (Neighbour<ITutorial>().IsFTUEComplete()) Neighbour<IPvp>().RequestTournaments();
    GRAnalyticsManager::Instance()->SetProperty("marketing", true);
    TopMenuController::Instance()->gains->landed.Connect(this, [this](CurrencyGains::Kind kind, bool isOver) {
        // Gains come in parts: only the end of a hard currency gain refreshes the offers, not each
        // part that lands.
        if (kind != CurrencyGains::Hard || !isOver) return;
        UpdateOffers();
        Neighbour<ITutorial>().DelayCheckTrigger(UIManager::mainMenuRootName, 0.25f);
    });
    // A win that the server has heard of late may open a menu while the player is at home.
    TopMenuController::Instance()->gains->levelPresented.Connect(
        this, [] { BottomMenuController::Instance()->RefreshMenuUnlockStatus(); });

    // The home screen has to exist as well, since `UpdateOffers` passes over the sidebar without
    // it.
    co_await Until([] { return ArePreloadsDone() && UIManager::Instance()->GetScreen<MainMenuStackRoot>(); });
    // The jump goes before `Populate`: once `isPopulated` is set, `CheckOnFocus` may run, and
    // `IsJumping` must know of the jump by then. Otherwise home would count as reached on the way
    // to the map.
    ProcessMenuJump();
    Populate();

    while (TopMenuController::IsCurrencyUpdating() || !UIManager::Instance()->IsScreenTransitionIdle())
        co_await NextFrame();
    // The player may have left during the wait, or the jump may have led elsewhere. The tips are
    // for home alone.
    if (!MainMenuStackRoot::IsTop()) co_return;
    Neighbour<ITutorial>().TipEvent("FrontEndLevel", GRPlayerData::Current().currentLevel);
    Neighbour<ITutorial>().TipEvent("FrontEndStars", GRPlayerData::Current().RankXP);
}

void MainMenuController::Populate() {
    isPopulated = true;
    UpdateOffers();
    BottomMenuController::Instance()->RefreshMenuUnlockStatus();
    SessionManager::Instance()->ReportTimeFromReadyToPopulate();
    Analytics::TriggerInterstitialForRemoteVars(homeTrigger);
    // This runs as a routine of its own, so that `Launch` does not wait for the homecoming to end.
    if (GRResourceData::Current().IsWeaponCacheFull()) StartRoutine(AnnounceFullWeaponCache());
}

Routine MainMenuController::AnnounceFullWeaponCache() {
    while (!Homecoming::IsOver()) co_await NextFrame();
    UIManager::Instance()->QueuePush("frontEnd_weapon_cache");
}

void MainMenuController::OnFrame() {
    if (isPopulated) CheckOnFocus();
}

// Home does not count as reached while it only shows between one tab's screen and the next.
void MainMenuController::CheckOnFocus() {
    const Ref<UIManager> screens = UIManager::Instance();
    const Ref<MainMenuStackRoot> home = screens->TopScreen().As<MainMenuStackRoot>();
    // Only another screen on top releases the latch. A transition or a jump merely delays the next
    // arrival, and while the latch is set, the frames at home do nothing more.
    if (!home) isFocused = false;
    if (!home || isFocused || !screens->IsScreenTransitionIdle() || IsJumping()) return;
    if (BottomMenuController::Instance()->IsMenuChanging()) return;
    isFocused = true;
    OnGainedFocus(*home);
}

void MainMenuController::OnGainedFocus(MainMenuStackRoot& home) {
    // The player has arrived, so the place to return to is used up and cannot send him off again.
    Homecoming::Take();
    // An earlier run may still be waiting for the way to clear. Two at once would both run the
    // steps of `News` and `Rest`.
    notices.Stop();
    notices = StartRoutine(ProcessNoticesQueue());
    OnFocusChangeToMainMenu.Raise();
    Analytics::TriggerInterstitialForRemoteVars(homeTrigger);
    // Although the notices are started first, the steps of `Arrival` come before those of `News`,
    // because `ProcessNoticesQueue` waits at least a frame before it runs any.
    SetupMainMenuGNMs();
    home.UpdateSidebarButtons();
}

bool MainMenuController::IsAtRest() const {
    return isFocused && !notices.IsActive() && !TopMenuController::IsCurrencyUpdating() &&
           !GameNoticeManager::Instance()->IsShowingNotification();
}

// Nobody is thanked for coming back before the first win, also if the game was started anew meanwhile.
bool MainMenuController::OKToShowDailyRewards() {
    return !Session::Instance()->player.isNew && GRPlayerData::Current().currentLevel > 0 &&
           !Neighbour<ITutorial>().AnyTutorialStartingSoon(UIManager::mainMenuRootName);
}

void MainMenuController::UpdateOffers() {
    // The sidebar is skipped if home is not open, but the store's badge is updated in either case.
    if (const auto home = UIManager::Instance()->GetScreen<MainMenuStackRoot>()) home->LoadSidebarLinkButtons();
    StackCountManager::Instance()->UpdateStackBubble(StackCountType::Stack_StoreOffer);
}

void MainMenuController::LoadBattleScene() {
    // The profile is saved before the fade begins. The scene changes only when the fade reports
    // back, and whatever outcome it reports.
    PlayerInfoScript::SaveGR();
    ScreenFadeController::Instance()->ShowBlackFade(
        Completion(this, [](Outcome) { SceneFlowManager::Instance()->LoadBattleScene(false, false); }));
}
