// The ways into and out of the battle scene.

#include "battle/level/controller/GRGame.h"
#include "battle/board/tables/LevelSequenceData.h"
#include "battle/level/PracticeBoard.h"
#include "battle/level/PreBattle.h"
#include "battle/level/controller/TrialCharacter.h"
#include "engine/routines/Waits.h"
#include "frontend/loading/ScreenFades.h"
#include "profile/account/GRPlayerData.h"
#include "services/segmentation/SegmentationEvents.h"
#include "ui/framework/scenes/QelSceneManager.h"
#include "ui/framework/scenes/SceneFlowManager.h"
#include "ui/framework/screens/UIManager.h"

namespace {

Routine HoldSceneBack(std::shared_ptr<SceneOperation> operation, float seconds) {
    operation->allowSceneActivation = false;
    co_await RealSeconds(seconds);
    operation->allowSceneActivation = true;
}

// The fade's routine: if the program ends meanwhile, there is nothing left to leave.
Routine LeaveOnceBlack(Ref<ScreenFadeController> fade, std::function<void()> leave) {
    co_await Answer([fade](Completion black) { fade->ShowBlackFade(std::move(black)); });
    leave();
}

// A second exit while the screen fades is ignored.
void FadeOutAnd(std::function<void()> leave) {
    const Ref<ScreenFadeController> fade = ScreenFadeController::Instance();
    if (!fade) return leave();
    if (!fade->IsAnimationActive()) fade->StartRoutine(LeaveOnceBlack(fade, std::move(leave)));
}

}  // namespace

void GRGame::ProceedToNextLevelPreMatch(bool isTryingAgain) {
    if (PracticeBoard::IsChosen()) return LoadBattleScene();
    const LevelProgress progress = GRPlayerData::Current().GetLevelProgress();
    const LevelData* next = LevelDataManager::Instance().GetLevelDataWithToC(progress);
    if (!next) return GameOver_NoMoreLevels();
    const bool isToC = LevelSequenceDataManager::Instance().IsTournamentOfChampionsActive(progress);
    OpenPreBattle(isToC ? PuzzleMode::ToC : PuzzleMode::Regular, next->ID, isTryingAgain);
}

void GRGame::GameOver_NoMoreLevels() {
    UIManager::Instance()->QueuePush("battle_end_of_content");
}

void GRGame::OnExitCallback() {
    FadeOutAnd([] { ExitToFrontEndScene(true); });
}

void GRGame::GoBackToFrontEnd() {
    FadeOutAnd(LoadFrontEndScene);
}

void GRGame::LoadBattleScene(float minLoadSecs) {
    const Ref<SceneFlowManager> flow = SceneFlowManager::Instance();
    const std::shared_ptr<SceneOperation> operation = flow->LoadBattleScene(true, true);
    if (minLoadSecs > 0) flow->StartRoutine(HoldSceneBack(operation, minLoadSecs));
}

void GRGame::ExitToFrontEndScene(bool fromVictory) {
    if (fromVictory) {
        Analytics::TriggerInterstitialForRemoteVars("trigger.interstitial_level_success_return_to_home",
                                                    {{"lp.player_level", GRPlayerData::Current().currentLevel}});
    }
    LoadFrontEndScene();
}

void GRGame::LoadFrontEndScene() {
    if (const PracticeBoard::Trial* trial = PracticeBoard::GetTrial()) return trial->left();
    PracticeBoard::End();
    TrialCharacter::GiveBack(false);
    SceneFlowManager::Instance()->LoadFrontEndScene();
}
