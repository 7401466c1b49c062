#pragma once

#include <map>
#include <optional>

#include "net/features/GameFeature.h"
#include "tutorial/ITutorialPanel.h"
#include "tutorial/rules/TutorialRunner.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/scenes/SceneFlowManager.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/ScreenNeighbours.h"

class FightDirector;
class GRGame;

/// Brings the lessons of the tutorial table to the screen. `TutorialRunner` decides which one runs; this connects it to
/// the scene, the panel, the profile and the rest of the game. All that a lesson sets up is a hold in here, so nothing
/// is left over however it ends. See docs/lessons.md.
class TutorialController : public GameFeature, public ITutorial, public IScreenObserver, private TutorialRunner::Stage {
public:
    /// Present while the gate of the tutorial is on.
    static Ref<TutorialController> Instance() { return GameFeatureManager::Find<TutorialController>(); }
    static bool IsFeatureActive();
    std::string_view GetFeatureId() const override { return "qelcore_tutorial"; }

    TutorialRunner& GetRunner() { return runner; }
    void OnCreate() override;
    void OnFrame() override;

    /// Whether there are lessons that the player has not had.
    bool AreLessonsLeft() const;
    /// The running lesson ends, and no other starts. With `ftueOnly`, the situational lessons stay.
    void CompleteAllTutorials(bool ftueOnly = false);
    /// Lets all situational lessons start again.
    void ResetAllTutorials();
    /// Fills the screen with the picture that closes the first-time experience, until the player taps.
    void ShowEndOfTutorial();
    /// Asks a player of the first-time experience whether to leave it, and then leads to the quest that is next. It
    /// needs the gate `tutorial_skip`.
    void OfferToSkipFTUE();

    // For the actions of the table.

    /// It is let go when the running step ends, or at once if an earlier action of the same list has ended the lesson.
    void HoldForStep(Hold hold);
    /// The same for the whole lesson. Another hold may take its name, and then it is let go too.
    void HoldForLesson(std::string_view name, Hold hold);
    void ReleaseForLesson(std::string_view name);
    /// The hand taps at a thing, and the running step waits until it is there.
    void ForceTapButton(const std::string& target, ITutorialPanel::HandAnimationType animation);
    /// The hand drags the step's target to this thing, and the step waits until both are there.
    void ShowDragTo(const std::string& place);
    void SetTapObjectOffset(Vec2 offset) { tapOffset = offset; }
    /// Advances once this is so, if the running step is still the same.
    void AdvanceWhen(std::function<bool()> isDone);

    // What the rest of the game asks.

    bool IsFTUEComplete() const override;
    /// The player has won the last quest of the first-time experience.
    bool IsAllTutorialComplete() const;
    /// Since he last looked at the missions, as long as the game runs.
    int CountBattlesWithoutMissions() const { return battlesWithoutMissions; }
    bool IsAnyTutorialActive() const override { return runner.GetCurrent(); }
    bool IsRestrictingTaps() const override;
    bool AnyTutorialStartingSoon(std::string_view location) const override { return runner.CanAnyStart(location); }
    bool IsBlockComplete(std::string_view blockId) const override { return runner.IsBlockComplete(blockId); }
    bool IsBlockActive(std::string_view blockId) const override;
    bool IsDefaultBlockCompleted(std::string_view blockId) const override;
    bool IsStateActive(std::string_view stateId) const override;
    bool IsStateActiveAndNotPassed(std::string_view stateId) const override;
    bool IsTutorialComplete(std::string_view stateId) const override;
    std::string GetCurrentStateId() const override;
    bool StartTutorialBlock(std::string_view blockId, bool canSkip) override;
    bool StartTutorialIfPrevStateComplete(std::string_view stateId) override;
    void AdvanceTutorialState() override { runner.AdvanceTutorialState(); }
    void AdvanceTutorialState(std::string_view location) override;
    void AdvanceToState(std::string_view stateId) override;
    void ResetBlockCompletionForRepeat() override;
    bool CheckTrigger(std::string_view location) override;
    void DelayCheckTrigger(std::string_view location, float seconds) override;
    void TipEvent(std::string_view code, int value) override;
    void ShowBoostTip(std::string_view triggerScriptId) override;
    void LoadScene() override;

    void OnScreenSettled(std::string_view shortName) override;
    void OnScreenRemoved(std::string_view shortName) override;

private:
    // What the runner asks.

    TutorialProgress& GetProgress() const override;
    std::string GetLocation() const override;
    std::string GetActiveQuest() const override;
    bool IsReady() const override;
    bool FindTargets(const TutorialState& state) override;
    bool IsCovered(const TutorialState& state) override;
    void Show(const TutorialState& state) override;
    void Hide(const TutorialState& state) override;
    void OnStepDone(const TutorialState& state) override;
    void OnBlockComplete(std::string_view blockId) override;
    void OnLessonOver() override;

    bool IsAnythingInTheWay() const;
    void SetUpFight(FightDirector&);
    void FollowScene();
    void LockInputBriefly();
    void ReportUnknownNames();
    /// Tells whether any are due. What they point at may come later, like a row of a list that is still loading.
    bool ShowIndicators(std::string_view location);
    void FollowIndicators();
    void OnAnswer(ITutorialPanel::Answer answer);
    Routine CheckLater(std::string location, float seconds);
    Routine AdvanceOnce(std::function<bool()> isDone);
    Routine SkipFTUE();
    Routine EndFTUE();
    Routine ShowEndPicture();

    TutorialRunner runner{*this};
    SceneFlowManager::Scene scene = SceneFlowManager::GetCurrentScene();
    Ref<GRGame> level;
    bool hasCheckedNames = false;
    bool canSkipByClickingNonTargetObject = false;
    int battlesWithoutMissions = 0;

    std::vector<Hold> stepHolds;
    std::map<std::string, Hold, std::less<>> lessonHolds;
    /// While a step is about to be shown, so that the player does not tap something else first.
    std::optional<InputLock::Hold> inputLock;
    float secondsLocked = 0;
    /// The checks that are due soon, by location.
    std::map<std::string, RoutineHandle, std::less<>> laterChecks;
    /// Asks for the closing amounts of the first-time experience.
    RoutineHandle ending;
    RoutineHandle farewell;

    /// What the running step points at: its row's targets, and those that an action has added.
    TutorialTargetsPtr targets;
    std::vector<std::string> forcedTargets;
    bool showsDrag = false;
    ITutorialPanel::HandAnimationType tapAnimation{};
    Vec2 tapOffset{0};

    /// The arrows of the lessons that have no panel, by the id of the lesson.
    std::map<std::string, Hold, std::less<>> indicators;
    /// The screen on which they are due; empty without any.
    std::string indicatorsAt;
};
