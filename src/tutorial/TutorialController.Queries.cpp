// What the rest of the game asks and tells.

#include "tutorial/TutorialController.h"
#include "battle/IBattle.h"
#include "core/gates/FeatureSwitches.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/tables/QuestData.h"
#include "profile/PlayerInfoScript.h"
#include "tutorial/FTUEManager.h"
#include "tutorial/PopupTipsController.h"
#include "tutorial/rules/TutorialProgress.h"
#include "tutorial/tables/TutorialDataManager.h"
#include "tutorial/tables/TutorialParams.h"
#include "ui/framework/screens/UIManager.h"

namespace {

/// Something that the player has done, as `PlayerTrackers` counts it.
constexpr char skippedLessons[] = "SkippedLessons";

const TutorialState* FindStep(std::string_view stateId) {
    return TutorialDataManager::Instance().GetData(stateId, AllowNull);
}

}  // namespace

bool TutorialController::IsFTUEComplete() const {
    const std::vector<std::string>& blockIds = TutorialDataManager::Instance().GetFTUEBlockIds();
    return blockIds.empty() || runner.IsBlockComplete(blockIds.back());
}

bool TutorialController::IsAllTutorialComplete() const {
    const std::string& lastQuest = TutorialParamsDataManager::Instance().LastFtueQuest;
    return Campaign::Progress().GetQuestStarCount(0, QuestDataManager::GetDataWithDifficulty(lastQuest, 0)) > 0;
}

bool TutorialController::IsRestrictingTaps() const {
    return runner.IsShown() && runner.GetCurrent()->RestrictsTaps();
}

bool TutorialController::IsBlockActive(std::string_view blockId) const {
    return runner.GetCurrent() && runner.GetCurrent()->BlockId == blockId;
}

bool TutorialController::IsDefaultBlockCompleted(std::string_view blockId) const {
    return TutorialDataManager::Instance().GetDefaultBlock(blockId) && runner.IsBlockComplete(blockId);
}

bool TutorialController::IsStateActive(std::string_view stateId) const {
    return runner.GetCurrent() && runner.GetCurrent()->ID == stateId;
}

bool TutorialController::IsStateActiveAndNotPassed(std::string_view stateId) const {
    return IsStateActive(stateId) && !runner.IsPassed(*runner.GetCurrent());
}

bool TutorialController::IsTutorialComplete(std::string_view stateId) const {
    const TutorialState* state = FindStep(stateId);
    return state && runner.IsStateComplete(*state);
}

std::string TutorialController::GetCurrentStateId() const {
    return runner.GetCurrent() ? runner.GetCurrent()->ID : "";
}

bool TutorialController::StartTutorialBlock(std::string_view blockId, bool canSkip) {
    if (!runner.StartTutorialBlock(blockId)) return false;
    canSkipByClickingNonTargetObject = canSkip;
    return true;
}

bool TutorialController::StartTutorialIfPrevStateComplete(std::string_view stateId) {
    const TutorialState* state = FindStep(stateId);
    return state && runner.StartTutorialIfPrevStateComplete(*state);
}

// A step that waits has not been seen, so nothing that the player does can have ended it.
void TutorialController::AdvanceTutorialState(std::string_view location) {
    if (runner.IsShown() && runner.GetCurrent()->PlayerLocation == location) runner.AdvanceTutorialState();
}

void TutorialController::AdvanceToState(std::string_view stateId) {
    if (const TutorialState* state = FindStep(stateId)) runner.AdvanceToState(*state);
}

// Who tries a level again is told again what is new in it, unless he does without lessons.
void TutorialController::ResetBlockCompletionForRepeat() {
    runner.ResetBlockCompletionForRepeat();
    const GRPlayerData& player = GRPlayerData::Current();
    const bool isOwnLevel = Neighbour<IBattle>().GetLevelIndex() == player.currentLevel;
    if (isOwnLevel && !player.Trackers.IsExperienced(skippedLessons)) runner.ResetLevelLesson();
}

void TutorialController::TipEvent(std::string_view code, int value) {
    if (FeatureSwitches::UseTutorialTips()) PopupTipsController::TipEvent(code, value);
}

void TutorialController::ShowBoostTip(std::string_view triggerScriptId) {
    UIManager::Instance()->QueuePush("general_popuptip",
                                     ScreenInfo().Add("BOOST_TRIGGER_ID", std::string(triggerScriptId)));
}

void TutorialController::LoadScene() {
    FTUEManager(runner).LoadScene();
}

bool TutorialController::AreLessonsLeft() const {
    const auto isLeft = [this](const std::string& blockId) { return !GetProgress().IsDone(blockId); };
    return std::ranges::any_of(TutorialDataManager::Instance().GetBlockIds(), isLeft);
}

void TutorialController::ResetAllTutorials() {
    const TutorialDataManager& lessons = TutorialDataManager::Instance();
    for (const std::string& blockId : lessons.GetBlockIds()) {
        if (std::ranges::count(lessons.GetFTUEBlockIds(), blockId) == 0) runner.ResetBlock(blockId);
    }
    GRPlayerData::Current().Trackers.ClearExperience(skippedLessons);
    PlayerInfoScript::SaveGR();
}

void TutorialController::CompleteAllTutorials(bool ftueOnly) {
    const TutorialDataManager& lessons = TutorialDataManager::Instance();
    for (const std::string& blockId : ftueOnly ? lessons.GetFTUEBlockIds() : lessons.GetBlockIds())
        GetProgress().SetDone(blockId, true);
    if (!ftueOnly) GRPlayerData::Current().Trackers.SetExperience(skippedLessons);
    runner.StopAll();
    indicators.clear();
    PlayerInfoScript::SaveGR();
}
