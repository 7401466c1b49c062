#include "tutorial/rules/TutorialRunner.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "tutorial/rules/TutorialFunctions.h"
#include "tutorial/rules/TutorialProgress.h"
#include "tutorial/tables/TutorialDataManager.h"

namespace {

const TutorialDataManager& Lessons() {
    return TutorialDataManager::Instance();
}

bool CallCondition(const TutorialCall& call) {
    const TutorialFunctions::Condition condition = TutorialFunctions::FindCondition(call.name);
    return condition && condition(TutorialArguments(call.parameter.value_or("")));
}

// An action may lead to another step. The rest of the list runs all the same.
void RunActions(const std::vector<TutorialCall>& calls) {
    for (const TutorialCall& call : calls) {
        const TutorialFunctions::Action action = TutorialFunctions::FindAction(call.name);
        if (!action) continue;
        try {
            action(TutorialArguments(call.parameter.value_or("")));
        } catch (const std::exception& error) {
            Log::Error("The lesson's action {} has failed: {}", call.name, error.what());
        }
    }
}

bool ShouldStart(const TutorialState& state) {
    return std::ranges::all_of(state.ShouldStartFunctionCalls, CallCondition);
}

bool ShouldSkip(const TutorialState& state) {
    std::vector<TutorialCall> known = state.ShouldSkipFunctionCalls;
    std::erase_if(known, [](const TutorialCall& call) { return !TutorialFunctions::FindCondition(call.name); });
    return !known.empty() && std::ranges::all_of(known, CallCondition);
}

// All are asked each time, because some of them keep count.
bool ShouldEnd(const TutorialState& state) {
    bool shouldEnd = !state.ShouldEndFunctionCalls.empty();
    for (const TutorialCall& call : state.ShouldEndFunctionCalls) shouldEnd = CallCondition(call) && shouldEnd;
    return shouldEnd;
}

}  // namespace

bool TutorialRunner::IsBlockComplete(std::string_view blockId) const {
    return !Lessons().GetDefaultBlock(blockId) || stage.GetProgress().IsDone(blockId);
}

bool TutorialRunner::IsStateComplete(const TutorialState& state) const {
    return IsBlockComplete(state.BlockId) || completed.contains(&state);
}

const TutorialBlock* TutorialRunner::GetBlockForCurrentPlayerLocation(std::string_view blockId) const {
    const std::string location = stage.GetLocation();
    const TutorialBlock* anywhere = nullptr;
    for (const TutorialBlock* block : Lessons().GetBlocks(blockId)) {
        if (block->PlayerLocation().empty())
            anywhere = block;
        else if (block->PlayerLocation() == location)
            return block;
    }
    return anywhere;
}

bool TutorialRunner::MayStart(const TutorialState& state) const {
    const auto isDone = [&](const std::string& blockId) { return stage.GetProgress().IsDone(blockId); };
    return Lessons().HasBlock(state.BlockId) && !isDone(state.BlockId) &&
           (state.QuestID.empty() || state.QuestID == stage.GetActiveQuest()) &&
           std::ranges::all_of(state.PrerequisiteBlocks, isDone);
}

bool TutorialRunner::StartTutorialBlock(std::string_view blockId) {
    const TutorialBlock* block = current ? nullptr : GetBlockForCurrentPlayerLocation(blockId);
    if (!block || !MayStart(block->StartState())) return false;
    ForgetSteps(*block);
    Enter(&block->StartState());
    return true;
}

bool TutorialRunner::StartTutorialIfPrevStateComplete(const TutorialState& state) {
    const TutorialState* previous = Lessons().GetData(state.Index - 1);
    const bool isInLesson = previous && Lessons().GetBlock(*previous) == Lessons().GetBlock(state);
    if (isInLesson && !completed.contains(previous)) return false;
    if (current || completed.contains(&state) || !MayStart(state)) return false;
    Enter(&state);
    return true;
}

// A lesson starts with its first row, so conditions on a later one start nothing.
std::vector<const TutorialModuleData*> TutorialRunner::FindReady(std::string_view location,
                                                                 const std::vector<std::string>& blockIds,
                                                                 bool indicators) const {
    std::vector<const TutorialModuleData*> ready;
    for (const TutorialModuleData& module : Lessons().GetModules()) {
        const TutorialState& state = module.GetState();
        if (state.SimpleIndicator != indicators || !module.IsAt(location) || !MayStart(state)) continue;
        if (!blockIds.empty() && std::ranges::count(blockIds, state.BlockId) == 0) continue;
        const TutorialBlock* block = GetBlockForCurrentPlayerLocation(state.BlockId);
        if (block && &block->StartState() == &state && module.CheckTrigger()) ready.push_back(&module);
    }
    const auto getPlace = [&](const TutorialModuleData* module) {
        return std::ranges::find(blockIds, module->GetState().BlockId) - blockIds.begin();
    };
    std::ranges::stable_sort(ready, {}, getPlace);
    return ready;
}

bool TutorialRunner::CheckTrigger(std::string_view location, const std::vector<std::string>& blockIds) {
    for (const TutorialModuleData* module : FindReady(location, blockIds, false)) {
        const std::string& blockId = module->GetState().BlockId;
        if (module->IsObsolete())
            CompleteBlock(blockId);
        else if (StartTutorialBlock(blockId))
            return true;
    }
    return false;
}

bool TutorialRunner::CanAnyStart(std::string_view location) const {
    return std::ranges::any_of(FindReady(location, {}, false), std::not_fn(&TutorialModuleData::IsObsolete));
}

std::vector<const TutorialModuleData*> TutorialRunner::FindIndicators(std::string_view location) const {
    std::vector<const TutorialModuleData*> ready = FindReady(location, {}, true);
    std::erase_if(ready, [](const TutorialModuleData* module) { return module->IsObsolete(); });
    return ready;
}

// Steps that show nothing follow each other within one frame. The limit is for a table that leads in a circle.
void TutorialRunner::Update(float realSeconds) {
    constexpr int mostChanges = 1000;
    for (int i = 0; current && i < mostChanges; ++i) {
        const unsigned before = changeCount;
        ProcessState(std::exchange(realSeconds, 0.0f));
        if (changeCount == before) return;
    }
}

void TutorialRunner::ProcessState(float seconds) {
    const TutorialState& state = *current;
    secondsWaited += seconds;
    if (phase < Phase::Active && IsCoveredInBattle()) {
        shownAt = Stage::battleLocation;
        return EnterPhase(Phase::Covered);
    }
    switch (phase) {
    case Phase::Awake:
        if (!stage.IsReady()) return;
        SetUp();
        return ShouldSkip(state) ? AdvanceTutorialState() : EnterPhase(Phase::StartWait);
    case Phase::StartWait: return WaitForStart();
    case Phase::StartDelay:
        if (secondsWaited < state.StartDelay) return;
        EnterPhase(Phase::PreActive);
        return RunActions(state.EntryFunctionCalls);
    case Phase::PreActive:
        if (state.ShouldAdvanceImmediately()) return AdvanceTutorialState();
        // An entry action may have named further targets.
        if (!stage.FindTargets(state) || stage.IsCovered(state)) return AwaitTargets(longestSearch);
        EnterPhase(Phase::Active);
        shownAt = stage.GetLocation();
        secondsElsewhere = 0;
        stage.Show(state);
        return RunActions(state.DisplayFunctionCalls);
    case Phase::Active: return FollowShownState(seconds);
    case Phase::Covered: return AwaitReturn();
    }
}

bool TutorialRunner::IsCoveredInBattle() const {
    const TutorialBlock* block = Lessons().GetBlock(*current);
    return block && block->PlayerLocation() == Stage::battleLocation && !IsAt(Stage::battleLocation);
}

void TutorialRunner::SetUp() {
    if (!current || std::exchange(isSetUp, true)) return;
    if (const auto setUp = TutorialFunctions::FindAction(current->ID)) setUp(TutorialArguments(current->ID));
}

void TutorialRunner::FollowShownState(float seconds) {
    const TutorialState& state = *current;
    const unsigned before = changeCount;
    const bool shouldEnd = ShouldEnd(state);
    // A condition may have started another lesson.
    if (changeCount != before) return;
    secondsElsewhere = stage.GetLocation() == shownAt ? 0 : secondsElsewhere + seconds;
    if (shouldEnd)
        AdvanceTutorialState();
    else if (secondsElsewhere > longestOverlap)
        MakeWayForScreen();
    else if (stage.FindTargets(state))
        secondsWaited = 0;
    else
        AwaitTargets(longestLoss);
}

// In a battle the player comes back, from the pause menu for example. Elsewhere he may have gone for good.
void TutorialRunner::MakeWayForScreen() {
    if (shownAt != Stage::battleLocation) return StopTutorial();
    stage.Hide(*current);
    EnterPhase(Phase::Covered);
}

// The step then begins anew, because hiding it has let go of what its actions had set up.
void TutorialRunner::AwaitReturn() {
    if (ShouldEnd(*current))
        AdvanceTutorialState();
    else if (stage.GetLocation() == shownAt)
        EnterPhase(Phase::Awake);
}

void TutorialRunner::WaitForStart() {
    const TutorialState& state = *current;
    const unsigned before = changeCount;
    const bool isDue = ShouldStart(state);
    if (changeCount != before) return;
    const bool shouldStart = isDue && stage.IsReady() && !stage.IsCovered(state);
    if (std::exchange(mayShow, shouldStart) != shouldStart) secondsWaited = 0;
    if (!shouldStart) {
        if (secondsWaited > longestWait && stage.GetLocation() != Stage::battleLocation) StopTutorial();
    } else if (!stage.FindTargets(state)) {
        AwaitTargets(longestSearch);
    } else if (ShouldSkip(state)) {
        AdvanceTutorialState();
    } else {
        EnterPhase(Phase::StartDelay);
    }
}

void TutorialRunner::AwaitTargets(float longest) {
    if (secondsWaited <= longest) return;
    Log::Warning("The step {} has nothing to point at, so its lesson ends", current->ID);
    StopTutorial();
}

void TutorialRunner::EnterPhase(Phase next) {
    phase = next;
    secondsWaited = 0;
    ++changeCount;
}

void TutorialRunner::Enter(const TutorialState* state) {
    current = state;
    overwriteNextState = nullptr;
    mayShow = false;
    isSetUp = false;
    passed.erase(state);
    completed.erase(state);
    EnterPhase(Phase::Awake);
}

void TutorialRunner::End() {
    Enter(nullptr);
    stage.OnLessonOver();
    if (!current) RestoreCurrentState();
}

void TutorialRunner::Pass(const TutorialState& state, bool skip) {
    stage.Hide(state);
    if (!passed.insert(&state).second) return;
    RunActions(skip ? state.SkipFunctionCalls : state.ExitFunctionCalls);
}

void TutorialRunner::AdvanceTutorialState() {
    if (!current) return;
    const TutorialState& state = *current;
    Pass(state, false);
    // An exit action may have led on already.
    if (current != &state) return;
    completed.insert(&state);
    if (Lessons().IsEndState(state)) CompleteBlock(state.BlockId);
    stage.OnStepDone(state);
    if (const TutorialState* next = FindNext(state))
        Enter(next);
    else
        End();
}

const TutorialState* TutorialRunner::FindNext(const TutorialState& state) {
    using enum TutorialState::ContinueThroughType;
    const TutorialState* chosen = std::exchange(overwriteNextState, nullptr);
    const TutorialState* next = chosen ? chosen : Lessons().GetData(state.Index + 1);
    if (!next || state.ContinueThrough == False) return nullptr;
    // The variants of a lesson for other locations follow it in the table, and share its id.
    const bool isSameLesson = Lessons().GetBlock(*next) == Lessons().GetBlock(state);
    return isSameLesson || state.ContinueThrough == True ? next : nullptr;
}

void TutorialRunner::AdvanceToState(const TutorialState& state) {
    if (current == &state || passed.contains(&state)) return;
    if (const TutorialState* left = current) {
        Pass(*left, false);
        if (current != left) return;
        if (Lessons().IsEndState(*left)) CompleteBlock(left->BlockId);
    }
    Enter(&state);
}

void TutorialRunner::StopTutorial() {
    if (!current) return;
    const TutorialState& state = *current;
    Pass(state, true);
    if (current != &state) return;
    if (const TutorialBlock* block = Lessons().GetBlock(state)) ForgetSteps(*block);
    End();
}

void TutorialRunner::StopAll() {
    while (current) StopTutorial();
}

void TutorialRunner::FinishTutorial() {
    if (!current) return;
    const TutorialState& state = *current;
    Pass(state, true);
    if (current != &state) return;
    CompleteBlock(state.BlockId);
    End();
}

bool TutorialRunner::StartInBetween(const std::vector<std::string>& blockIds) {
    const std::string location = stage.GetLocation();
    if (FindReady(location, blockIds, false).empty()) return false;
    if (current) {
        stage.Hide(*current);
        // A step that was shown is shown anew, but its entry actions do not run again.
        savedStates.push_back({current, std::min(phase, Phase::PreActive)});
        current = nullptr;
    }
    if (CheckTrigger(location, blockIds)) return true;
    RestoreCurrentState();
    return false;
}

void TutorialRunner::RestoreCurrentState() {
    if (savedStates.empty()) return;
    current = savedStates.back().state;
    EnterPhase(savedStates.back().phase);
    savedStates.pop_back();
}

void TutorialRunner::CompleteBlock(std::string_view blockId) {
    TutorialProgress& progress = stage.GetProgress();
    if (!Lessons().HasBlock(blockId) || progress.IsDone(blockId)) return;
    progress.SetDone(blockId, true);
    for (const TutorialModuleData& module : Lessons().GetModules()) {
        if (module.GetState().BlockId != blockId) continue;
        module.IncrementRepeat(progress);
        for (const std::string& obsolete : module.Dependencies) progress.SetDone(obsolete, true);
    }
    stage.OnBlockComplete(blockId);
}

void TutorialRunner::ResetBlock(std::string_view blockId) {
    stage.GetProgress().SetDone(blockId, false);
    for (const TutorialBlock* block : Lessons().GetBlocks(blockId)) ForgetSteps(*block);
}

void TutorialRunner::ForgetSteps(const TutorialBlock& block) {
    for (const TutorialState* state : block.states) {
        passed.erase(state);
        completed.erase(state);
    }
}

void TutorialRunner::ResetBlockCompletionForRepeat() {
    for (const TutorialModuleData& module : Lessons().GetModules()) {
        const std::string& blockId = module.GetState().BlockId;
        const bool comesAgain = !module.IsRepeatDone(stage.GetProgress());
        if (comesAgain && stage.GetProgress().IsDone(blockId)) ResetBlock(blockId);
    }
}

void TutorialRunner::ResetLevelLesson() {
    const auto isAboutLevel = [](const TutorialModuleData::TriggerCondition& condition) {
        return condition.name == "PlayerLevel" && condition.Holds();
    };
    const auto isLevelLesson = [&](const TutorialModuleData& module) {
        return module.IsAt(Stage::battleLocation) && std::ranges::any_of(module.Conditions, isAboutLevel);
    };
    const auto lesson = std::ranges::find_if(Lessons().GetModules(), isLevelLesson);
    if (lesson != Lessons().GetModules().end()) ResetBlock(lesson->GetState().BlockId);
}
