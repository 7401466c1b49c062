// How the first-time experience ends: with its last lesson, or earlier if the player likes.

#include "core/gates/FeatureSwitches.h"
#include "core/params/MiscParams.h"
#include "engine/routines/PlayersAnswer.h"
#include "engine/routines/Waits.h"
#include "frontend/home/MainMenuController.h"
#include "frontend/links/DeepLinkManager.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "net/protocol/CampaignRecords.h"
#include "net/protocol/ProfileRecords.h"
#include "net/protocol/RosterRecords.h"
#include "net/transport/QZServerOp.h"
#include "profile/PlayerInfoScript.h"
#include "services/segmentation/SegmentationEvents.h"
#include "tutorial/TutorialController.h"
#include "tutorial/tables/TutorialDataManager.h"
#include "ui/framework/popups/SimplePopupController.h"

namespace {

constexpr char endMessage[] = "TutorialEndMessage";

bool IsEndUntold() {
    const GRPlayerData& player = GRPlayerData::Current();
    return !TutorialDataManager::Instance().GetFTUEBlockIds().empty() && !player.Trackers.IsExperienced(endMessage) &&
           player.currentLevel <= MiscParams::PlayerRankAfterFtue();
}

}  // namespace

// If the server cannot be reached, the player's next lesson asks again.
Routine TutorialController::EndFTUE() {
    if (!IsFTUEComplete() || !IsEndUntold()) co_return;
    const auto reset = MakeOp(ResetUserFromTutorialRequest());
    co_await reset->SendAndBlock();
    if (!reset->succeeded) co_return;
    GRPlayerData::Current().Trackers.SetExperience(endMessage);
    PlayerInfoScript::SaveGR();
    if (const Ref<MainMenuController> home = MainMenuController::Instance()) home->UpdateOffers();
    Analytics::TriggerInterstitialForRemoteVars("trigger.interstitial_ftue");
    ShowEndOfTutorial();
}

void TutorialController::ShowEndOfTutorial() {
    if (!farewell.IsActive()) farewell = StartRoutine(ShowEndPicture());
}

// A lesson that runs is finished first, and the next one waits.
Routine TutorialController::ShowEndPicture() {
    while (runner.GetCurrent()) co_await NextFrame();
    TutorialState picture;
    picture.PopupType = TutorialState::PopupTypeEnum::FullScreenODL;
    picture.FullScreenODL = "UI/Tips/EndFTUE";
    ITutorialPanel& panel = Neighbour<ITutorialPanel>();
    const Hold veil = panel.Restrict(std::make_shared<TutorialTargets>(std::vector<std::string>()), nullptr);
    Hold shown;
    co_await PlayersAnswer(
        [&](Completion seen) { shown = panel.Show(picture, [seen](ITutorialPanel::Answer) { seen.Done(); }); });
}

void TutorialController::OfferToSkipFTUE() {
    if (!FeatureSwitches::IsGateActive("tutorial_skip")) return;
    SimplePopupController::Instance()->ShowPrompt("!!TUT_SKIP_CONFIRM_TITLE", "!!TUT_SKIP_CONFIRM_BODY",
                                                  Callback<>(this, [this] { StartRoutine(SkipFTUE()); }));
}

// Each request says itself that it was refused, and the lessons then go on.
Routine TutorialController::SkipFTUE() {
    const auto reset = MakeOp(ResetUserFromTutorialRequest());
    co_await reset->SendAndBlock();
    if (!reset->succeeded) co_return;
    const auto progress = MakeOp(GetPVEProgressRequest());
    co_await progress->SendAndBlock();
    if (!progress->succeeded) co_return;
    const auto roster = MakeOp(GetWrestlersRequest());
    co_await roster->SendAndBlock();
    if (!roster->succeeded) co_return;

    CompleteAllTutorials(true);
    GRPlayerData::Current().Trackers.SetExperience(endMessage);
    PlayerInfoScript::SaveGR();
    if (const QuestData* quest = Campaign::FindFurthestQuest())
        DeepLinkManager::JumpToPvELeague(quest->League ? quest->League->ID : "", quest->ID, -1, false);
    if (SceneFlowManager::InBattleScene())
        SceneFlowManager::Instance()->LoadFrontEndScene();
    else
        DeepLinkManager::StartDeepLinkJump(true);
}
