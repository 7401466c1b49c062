#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

class TutorialModuleData;
class TutorialProgress;
class TutorialState;
struct TutorialBlock;

/// Plays the lessons of `TutorialDataManager`: it decides which one starts, and takes the player from step to step. It
/// needs no scene; a `Stage` shows the steps. However a lesson ends, it either counts as had or comes again.
class TutorialRunner {
public:
    /// What the runner asks of the scene. `Show` and `Hide` come in turns.
    class Stage {
    public:
        static constexpr std::string_view battleLocation = "battle";

        virtual ~Stage() = default;

        /// The player's save keeps it.
        virtual TutorialProgress& GetProgress() const = 0;
        /// The short name of the top screen, or `battleLocation` in a battle without one.
        virtual std::string GetLocation() const = 0;
        /// The id of the pending battle's quest; empty without one.
        virtual std::string GetActiveQuest() const = 0;
        /// Whether a step can be shown now.
        virtual bool IsReady() const = 0;
        /// Whether all that the step points at is on the screen.
        virtual bool FindTargets(const TutorialState& state) = 0;
        /// Whether a popup or another screen lies over any of that.
        virtual bool IsCovered(const TutorialState& state) = 0;
        virtual void Show(const TutorialState& state) = 0;
        /// Ends all that the step has shown and held.
        virtual void Hide(const TutorialState& state) = 0;
        virtual void OnStepDone(const TutorialState& state) = 0;
        /// The lesson counts as had, and the progress is to be saved.
        virtual void OnBlockComplete(std::string_view blockId) = 0;
        /// No step runs any more. It comes after the last `Hide`.
        virtual void OnLessonOver() = 0;
    };

    // In seconds of real time.

    /// A step whose conditions hold waits so long for its targets, and then its lesson is stopped.
    static constexpr float longestSearch = 5;
    /// The same for a step that is shown and whose targets have gone.
    static constexpr float longestLoss = 2;
    /// So long a step waits outside battles for its own conditions, and for the popup that covers its targets to close.
    /// In a battle it waits until the end.
    static constexpr float longestWait = 60;
    /// A screen that has come over a step may be what the step has asked for, and is given so long to say so.
    static constexpr float longestOverlap = 0.2f;

    explicit TutorialRunner(Stage& stage) : stage(stage) {}

    /// Null while no lesson runs.
    const TutorialState* GetCurrent() const { return current; }
    bool IsShown() const { return current && phase == Phase::Active; }
    /// The step is only waiting for its targets or its delay.
    bool IsAboutToShow() const { return current && mayShow && phase < Phase::Active; }
    bool IsPassed(const TutorialState& state) const { return passed.contains(&state); }

    /// An unknown id counts as complete.
    bool IsBlockComplete(std::string_view blockId) const;
    bool IsStateComplete(const TutorialState& state) const;
    /// The variant for where the player is; null for none.
    const TutorialBlock* GetBlockForCurrentPlayerLocation(std::string_view blockId) const;
    bool IsAt(std::string_view location) const { return stage.GetLocation() == location; }

    // Each of these tells whether a lesson has started. None does while another runs.

    bool StartTutorialBlock(std::string_view blockId);
    /// Also refuses a step whose predecessor in its lesson has not been done.
    bool StartTutorialIfPrevStateComplete(const TutorialState& state);
    /// Starts the first lesson of a location whose conditions hold; with ids, the first of these.
    bool CheckTrigger(std::string_view location, const std::vector<std::string>& blockIds = {});
    /// Like `CheckTrigger`, but a running step makes way, and comes back once the new lesson is over.
    bool StartInBetween(const std::vector<std::string>& blockIds);
    /// Whether `CheckTrigger` would find one.
    bool CanAnyStart(std::string_view location) const;
    /// The lessons without a panel that are due at a location.
    std::vector<const TutorialModuleData*> FindIndicators(std::string_view location) const;

    void Update(float realSeconds);
    /// Some steps stand for a set-up of their own, such as the board of a fight. It runs when the step begins, or now
    /// if that would be too late.
    void SetUp();
    /// The step is done.
    void AdvanceTutorialState();
    /// Leaves the running lesson for another step. Nothing happens if that is running or was passed already.
    void AdvanceToState(const TutorialState& state);
    /// The next step is this one instead of the next row.
    void SetNextState(const TutorialState& state) { overwriteNextState = &state; }
    /// The lesson ends and comes again, from its beginning.
    void StopTutorial();
    /// Also ends the lessons that have made way for it.
    void StopAll();
    /// The lesson ends and counts as had.
    void FinishTutorial();

    void CompleteBlock(std::string_view blockId);
    void ResetBlock(std::string_view blockId);
    /// Lets the complete lessons start again that are to be repeated.
    void ResetBlockCompletionForRepeat();
    /// The same for the lesson about the level at which the player stands.
    void ResetLevelLesson();

private:
    enum class Phase { Awake, StartWait, StartDelay, PreActive, Active, Covered };
    struct Parked {
        const TutorialState* state;
        Phase phase;
    };

    bool MayStart(const TutorialState& state) const;
    std::vector<const TutorialModuleData*> FindReady(std::string_view location,
                                                     const std::vector<std::string>& blockIds, bool indicators) const;
    void Enter(const TutorialState* state);
    void EnterPhase(Phase next);
    void ProcessState(float seconds);
    /// A lesson that begins in a battle is not shown over a popup, such as the pause menu.
    bool IsCoveredInBattle() const;
    void WaitForStart();
    void FollowShownState(float seconds);
    void MakeWayForScreen();
    void AwaitReturn();
    void AwaitTargets(float longest);
    void Pass(const TutorialState& state, bool skip);
    void ForgetSteps(const TutorialBlock& block);
    const TutorialState* FindNext(const TutorialState& state);
    void End();
    void RestoreCurrentState();

    Stage& stage;
    const TutorialState* current = nullptr;
    const TutorialState* overwriteNextState = nullptr;
    Phase phase = Phase::Awake;
    /// In the present phase.
    float secondsWaited = 0;
    /// Where the player was when the step was shown, and since when he is elsewhere.
    std::string shownAt;
    float secondsElsewhere = 0;
    /// The step's conditions hold, and nothing covers its targets.
    bool mayShow = false;
    bool isSetUp = false;
    /// Changes with each step and phase, so that a call notices that another one has led on meanwhile.
    unsigned changeCount = 0;
    std::set<const TutorialState*> passed;
    std::set<const TutorialState*> completed;
    std::vector<Parked> savedStates;
};
