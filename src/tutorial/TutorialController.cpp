#include "tutorial/TutorialController.h"

#include "battle/fight/controller/FightController.h"
#include "battle/fight/rules/FightDirector.h"
#include "battle/level/controller/GRGame.h"
#include "core/gates/FeatureSwitches.h"
#include "engine/base/Log.h"
#include "engine/input/HitTest.h"
#include "engine/input/Things.h"
#include "engine/routines/Waits.h"
#include "engine/scene/World.h"
#include "frontend/home/MainMenuController.h"
#include "frontend/links/DeepLinkManager.h"
#include "profile/save/Saved.h"
#include "tutorial/FTUEManager.h"
#include "tutorial/TutorialEvents.h"
#include "tutorial/rules/TutorialFunctions.h"
#include "tutorial/rules/TutorialProgress.h"
#include "tutorial/tables/TutorialDataManager.h"
#include "ui/framework/scenes/Homecoming.h"
#include "ui/framework/scenes/QelSceneManager.h"
#include "ui/framework/screens/UIManager.h"

GAME_FEATURE(TutorialController);

namespace {

constexpr float longestInputLock = 2;
/// A lesson that waits for the notices of home looks so often whether they are over.
constexpr float secondsBetweenLooks = 0.5f;
constexpr char missionsName[] = "frontEnd_mission_main";

TutorialTargetsPtr FindAfter(std::vector<std::string> names, float seconds) {
    if (names.empty()) return nullptr;
    const double begin = World::GetClock().GetRealTime() + seconds;
    const auto things = std::make_shared<TutorialTargets>(std::move(names));
    return std::make_shared<TutorialTargets>(
        [=] { return World::GetClock().GetRealTime() < begin ? TutorialTargets::Things() : things->Get(); });
}

}  // namespace

bool TutorialController::IsFeatureActive() {
    return FeatureSwitches::UseQelCoreTutorial();
}

void TutorialController::OnCreate() {
    FightController::OnFightMade().Connect(this, &TutorialController::SetUpFight);
}

void TutorialController::OnFrame() {
    ReportUnknownNames();
    FollowScene();
    FollowIndicators();
    runner.Update(World::GetClock().GetRealFrameTime());
    LockInputBriefly();
}

void TutorialController::ReportUnknownNames() {
    if (hasCheckedNames || !TutorialDataManager::Instance().IsLoaded()) return;
    hasCheckedNames = true;
    for (const TutorialState* state : TutorialDataManager::Instance().GetDatabase()) {
        for (const std::string& name : TutorialFunctions::FindUnknownNames(*state))
            Log::Error("The step {} of the tutorial calls {}, which does not exist", state->ID, name);
    }
}

// A lesson ends with its scene, unless its next step is meant for the new one. One level may follow another directly.
// What has made a lesson start may not hold there, so its first step never waits for another scene.
void TutorialController::FollowScene() {
    const SceneFlowManager::Scene present = SceneFlowManager::GetCurrentScene();
    const Ref<GRGame> presentLevel = GRGame::Instance();
    const bool isSameLevel = std::exchange(level, presentLevel) == presentLevel;
    if (!isSameLevel && presentLevel) ++battlesWithoutMissions;
    if (std::exchange(scene, present) == present && isSameLevel) return;
    indicators.clear();
    for (const auto& [location, check] : laterChecks) check.Stop();
    const TutorialState* state = runner.GetCurrent();
    const bool isBetweenSteps =
        state && !runner.IsShown() && &TutorialDataManager::Instance().GetBlock(*state)->StartState() != state;
    const std::string location = isBetweenSteps ? state->PlayerLocation : "";
    const bool goesOn = SceneFlowManager::IsBattle(present)
                            ? location == battleLocation
                            : SceneFlowManager::InFrontEnd() && !location.empty() && location != battleLocation;
    if (!goesOn) runner.StopAll();
}

// A lesson may bring the colours of the first board, which is filled before the wrestlers arrive. What the player sees
// of the lesson comes after them.
void TutorialController::SetUpFight(FightDirector&) {
    ++battlesWithoutMissions;
    FollowScene();
    CheckTrigger("fight");
    runner.SetUp();
}

void TutorialController::LockInputBriefly() {
    if (!runner.IsAboutToShow()) {
        inputLock.reset();
        secondsLocked = 0;
        return;
    }
    if (secondsLocked == 0) inputLock.emplace();
    secondsLocked += World::GetClock().GetRealFrameTime();
    if (secondsLocked > longestInputLock) inputLock.reset();
}

void TutorialController::HoldForStep(Hold hold) {
    if (runner.GetCurrent()) stepHolds.push_back(std::move(hold));
}

void TutorialController::HoldForLesson(std::string_view name, Hold hold) {
    if (runner.GetCurrent()) lessonHolds[std::string(name)] = std::move(hold);
}

void TutorialController::ReleaseForLesson(std::string_view name) {
    const auto held = lessonHolds.find(name);
    if (held != lessonHolds.end()) lessonHolds.erase(held);
}

void TutorialController::ForceTapButton(const std::string& target, ITutorialPanel::HandAnimationType animation) {
    forcedTargets.push_back(target);
    tapAnimation = animation;
    targets.reset();
}

void TutorialController::ShowDragTo(const std::string& place) {
    forcedTargets.push_back(place);
    showsDrag = true;
    targets.reset();
}

// What has not happened when the step is hidden does not count.
void TutorialController::AdvanceWhen(std::function<bool()> isDone) {
    const RoutineHandle waiting = StartRoutine(AdvanceOnce(std::move(isDone)));
    if (waiting.IsActive()) HoldForStep(Hold([waiting] { waiting.Stop(); }));
}

Routine TutorialController::AdvanceOnce(std::function<bool()> isDone) {
    const TutorialState* state = runner.GetCurrent();
    while (runner.GetCurrent() == state && !isDone()) co_await NextFrame();
    if (runner.GetCurrent() == state) runner.AdvanceTutorialState();
}

// What the runner asks.

TutorialProgress& TutorialController::GetProgress() const {
    return Saved<TutorialProgress>();
}

std::string TutorialController::GetLocation() const {
    const Ref<UIScreen> top = UIManager::Instance()->TopScreen();
    if (top) return top->GetTemplateShortName();
    return SceneFlowManager::InBattleScene() ? std::string(battleLocation) : "";
}

std::string TutorialController::GetActiveQuest() const {
    const std::optional<BattleQuest>& quest = GameStateData::Current().CurrentActiveQuest;
    return quest ? quest->ID : "";
}

bool TutorialController::IsReady() const {
    const Ref<GRGame> level = GRGame::Instance();
    const Ref<FightController> fight = FightController::Instance();
    return Neighbour<ITutorialPanel>().IsReady() && UIManager::Instance()->IsScreenTransitionIdle() &&
           !Neighbour<IWaitIndicator>().IsShown() && (!level || level->IsInBattle()) && (!fight || fight->HasBegun());
}

bool TutorialController::FindTargets(const TutorialState& state) {
    if (!targets) {
        std::vector<std::string> names = state.Targets;
        names.insert(names.end(), forcedTargets.begin(), forcedTargets.end());
        if (names.empty()) return true;
        targets = std::make_shared<TutorialTargets>(std::move(names));
    }
    return !targets->Get().empty();
}

// What belongs to no screen, such as the tabs, can lie under one too.
bool TutorialController::IsCovered(const TutorialState& state) {
    const auto isUnderScreen = [](const Ref<SceneObject>& thing) {
        const std::optional<Vec2> point = FindScreenPoint(*thing, Vec2(0.5f));
        const Ref<SceneObject> hit = point ? FindFrontHit(*point) : nullptr;
        const Ref<UIScreen> screen = hit ? hit->GetComponentInParents<UIScreen>() : nullptr;
        return screen && !thing->IsInside(screen->GetObject());
    };
    return FindTargets(state) && targets && std::ranges::any_of(targets->Get(), isUnderScreen);
}

void TutorialController::Show(const TutorialState& state) {
    ITutorialPanel& panel = Neighbour<ITutorialPanel>();
    HoldForStep(panel.Show(state, [this](ITutorialPanel::Answer answer) { OnAnswer(answer); }));
    const TutorialTargetsPtr shown = targets ? targets : std::make_shared<TutorialTargets>(std::vector<std::string>());
    if (targets) {
        using enum TutorialState::PopupTypeEnum;
        using enum ITutorialPanel::HandAnimationType;
        using Pointer = ITutorialPanel::Pointer;
        const bool isHand = !forcedTargets.empty() || state.PopupType == Finger || state.PopupType == PlayMove;
        const ITutorialPanel::PointerLook look{
            .pointer = showsDrag ? Pointer::Drag
                       : isHand  ? Pointer::Hand
                                 : Pointer::Arrow,
            .offset = tapOffset == Vec2(0) ? state.TargetOffset : tapOffset,
            .animation = state.AnimationIndex == 1 ? TapEnhancedTopToBottom : tapAnimation};
        // A piece on the board is tapped for its move, and only the move counts.
        const bool endsByTap = state.PopupType != PlayMove;
        HoldForStep(panel.PointAt(targets, look, [this, endsByTap] {
            if (endsByTap) runner.AdvanceTutorialState();
        }));
    }
    if (state.RestrictsTaps()) {
        HoldForStep(panel.Restrict(shown, FindAfter(state.Highlights, state.HighlightDelay)));
    }
}

// The holds are let go one after the other, and letting go may call back.
void TutorialController::Hide(const TutorialState&) {
    const std::vector<Hold> ended = std::exchange(stepHolds, {});
    targets.reset();
    forcedTargets.clear();
    showsDrag = false;
    tapAnimation = {};
    tapOffset = Vec2(0);
}

void TutorialController::OnStepDone(const TutorialState& state) {
    const TutorialDataManager& lessons = TutorialDataManager::Instance();
    const TutorialBlock& block = *lessons.GetBlock(state);
    Analytics::TrackFteFlow({.index = state.Index,
                             .indexInBlock = state.Index - block.StartState().Index,
                             .id = state.ID,
                             .blockId = state.BlockId,
                             .isFinal = lessons.IsEndState(state)});
}

void TutorialController::OnBlockComplete(std::string_view blockId) {
    indicators.erase(std::string(blockId));
    if (IsFTUEComplete())
        PlayerInfoScript::SaveGR();
    else
        PlayerInfoScript::SaveGRForTutorialBlockComplete();
    if (!ending.IsActive()) ending = StartRoutine(EndFTUE());
    // The next lesson of this place may follow. Fights ask in each turn.
    if (!SceneFlowManager::InBattleScene() || GRGame::Instance()) DelayCheckTrigger(GetLocation(), secondsBetweenLooks);
}

void TutorialController::OnLessonOver() {
    const auto ended = std::exchange(lessonHolds, {});
    // The last step's exit actions run after it has been hidden.
    const auto lateHolds = std::exchange(stepHolds, {});
    canSkipByClickingNonTargetObject = false;
}

void TutorialController::OnAnswer(ITutorialPanel::Answer answer) {
    switch (answer) {
    case ITutorialPanel::Answer::Continue: return runner.AdvanceTutorialState();
    case ITutorialPanel::Answer::TapElsewhere:
        if (canSkipByClickingNonTargetObject) runner.StopTutorial();
        return;
    case ITutorialPanel::Answer::Back: return IsFTUEComplete() ? runner.FinishTutorial() : OfferToSkipFTUE();
    }
}

// Starting lessons.

// Home first shows what it has to tell, such as a new rank.
bool TutorialController::IsAnythingInTheWay() const {
    const Ref<MainMenuController> home = MainMenuController::Instance();
    return farewell.IsActive() || DeepLinkManager::JumpActive() || (home && !Homecoming::IsOver()) ||
           (home && GetLocation() == UIManager::mainMenuRootName && !home->IsAtRest());
}

bool TutorialController::CheckTrigger(std::string_view location) {
    if (runner.GetCurrent() || IsAnythingInTheWay()) return false;
    if (!IsFTUEComplete()) return FTUEManager(runner).TryStart();
    if (runner.CheckTrigger(location)) return true;
    ShowIndicators(location);
    return false;
}

void TutorialController::DelayCheckTrigger(std::string_view location, float seconds) {
    RoutineHandle& check = laterChecks[std::string(location)];
    if (!check.IsActive()) check = StartRoutine(CheckLater(std::string(location), seconds));
}

Routine TutorialController::CheckLater(std::string location, float seconds) {
    // A popup may lie over the screen.
    const auto mustWait = [&] {
        const bool isCovered = UIManager::Instance()->GetScreen(location) && GetLocation() != location;
        return isCovered || IsAnythingInTheWay();
    };
    {
        std::optional<InputLock::Hold> lock;
        if (!runner.GetCurrent() && !mustWait() && runner.CanAnyStart(location)) lock.emplace();
        co_await RealSeconds(seconds);
    }
    while (mustWait() || !IsReady()) co_await RealSeconds(secondsBetweenLooks);
    CheckTrigger(location);
}

void TutorialController::OnScreenSettled(std::string_view shortName) {
    if (shortName == missionsName) battlesWithoutMissions = 0;
    DelayCheckTrigger(shortName, secondsBetweenLooks);
}

// A scene that is left takes its screens along. The screen below a popup comes to rest without an intro of its own.
void TutorialController::OnScreenRemoved(std::string_view shortName) {
    if (QelSceneManager::Instance()->IsBusy()) return;
    DelayCheckTrigger(shortName, secondsBetweenLooks);
    if (SceneFlowManager::InFrontEnd()) DelayCheckTrigger(GetLocation(), secondsBetweenLooks);
}

bool TutorialController::ShowIndicators(std::string_view location) {
    const std::vector<const TutorialModuleData*> due = runner.FindIndicators(location);
    for (const TutorialModuleData* module : due) {
        const TutorialState& state = module->GetState();
        const auto things = std::make_shared<TutorialTargets>(state.Targets);
        if (indicators.contains(state.BlockId) || things->Get().empty()) continue;
        const ITutorialPanel::PointerLook look{.pointer = ITutorialPanel::Pointer::Arrow, .offset = state.TargetOffset};
        const auto onTapped = [this, id = state.BlockId] { runner.CompleteBlock(id); };
        indicators[state.BlockId] = Neighbour<ITutorialPanel>().PointAt(things, look, onTapped);
    }
    if (!due.empty()) indicatorsAt = GetLocation();
    return !due.empty();
}

// They lie above all screens, so they leave while another one covers theirs.
void TutorialController::FollowIndicators() {
    if (indicatorsAt.empty()) return;
    if (runner.GetCurrent() || GetLocation() != indicatorsAt) return indicators.clear();
    if (indicators.empty() && !ShowIndicators(indicatorsAt)) indicatorsAt.clear();
}
