#include "battle/level/hud/wrestler/BattleCharacterController.h"

#include "app/session/SessionEvents.h"
#include "battle/board/rules/powers/PowerGems.h"
#include "battle/board/view/BoardView.h"
#include "battle/level/controller/GRGame.h"
#include "battle/level/hud/goals/BattleGoalPanel.h"
#include "battle/level/hud/wrestler/CharacterClipEventReceiver.h"
#include "battle/level/rules/LevelRun.h"
#include "engine/animation/Animator.h"
#include "engine/templates/Fields.h"
#include "resources/audio/SoundEffect.h"
#include "superstars/stage/CharacterLoader.h"
#include "superstars/stage/CharacterModelScript.h"

COMPONENT(BattleCharacterController);

namespace {

using enum BattleCharacterController::AnimTriggerType;

constexpr int worriedMovesLeft = 5;

/// The animator's triggers, in the order of `AnimTriggerType`.
constexpr std::array triggers{"RosterIdle", "Wave", "Punch", "Flex", "Cheer", "Ability", "Defeat", "Victory"};

bool IsCombination(PowerEffectType effect) {
    return effect > PowerEffectType::ClearArea3x3 && effect != PowerEffectType::ClearColor;
}

}  // namespace

void BattleCharacterController::Describe(Fields& f) {
    Singleton::Describe(f);
    FIELDS(f, view, goalPanel, loader, bellSound, gaspSound, cheerSound);
}

void BattleCharacterController::OnCreate() {
    Singleton::OnCreate();
    view->gameChanged.Connect(this, &BattleCharacterController::OnGameChanged);
    view->shown.Connect(this, &BattleCharacterController::OnShown);
    goalPanel->goalCompleted.Connect(this, [this] { React(GoalReaction, cheerSound); });
}

Routine BattleCharacterController::LoadCharacterModel(const WrestlerItem* wrestler) {
    co_await Answer([this, wrestler](Completion shown) {
        wrestler ? loader->Load(*wrestler, std::move(shown)) : loader->LoadWrestler("", std::move(shown));
    });
    const Ref<CharacterModelScript> model = loader->GetModel();
    if (!model) co_return;
    Analytics::TrackLevelLoad("character_model_loaded_odb");
    if (const auto package = model->GetPackage().As<DWAnimationPackage>()) {
        model->GetComponent<CharacterClipEventReceiver>()->RegisterPackageItems(*package);
    }
}

void BattleCharacterController::OnGameChanged() {
    run = GRGame::Instance()->GetRun().shared_from_this();
    run->power.fired.Connect(this, [this](const PowerShot&) { PlayAnim(Ability); });
    hasGreeted = false;
    run->turns.phaseChanged.Connect(this, [this](LevelPhase phase) {
        if (phase == LevelPhase::Turn && !std::exchange(hasGreeted, true)) PlayIntro();
    });
}

void BattleCharacterController::PlayIntro() {
    PlaySoundEffect(bellSound);
    if (GetIdleState() != IdleState::PreAbility) PlayAnim(Intro);
}

void BattleCharacterController::PlayAnim(AnimTriggerType anim) {
    playing = anim;
    loader->SetTrigger(triggers[static_cast<size_t>(anim)]);
}

std::span<const char* const> BattleCharacterController::GetActs() {
    return triggers;
}

void BattleCharacterController::ShowAct(std::string act) {
    loader->SetTrigger(std::move(act));
}

void BattleCharacterController::React(AnimTriggerType anim, const AudioClip& crowd) {
    if (anim <= playing) return;
    PlayAnim(anim);
    if (crowd) PlayVariedSoundEffect(crowd);
}

void BattleCharacterController::OnShown(const BoardChange& change) {
    if (change.kind == BoardChange::Kind::Matched && IsColoredGem(change.look.gemType)) {
        if (PowerGems::GetBornGemType(change.look.gemType, change.value) != GemType::None) React(Cheer);
    } else if (change.kind == BoardChange::Kind::PowerFired) {
        IsCombination(change.effect) ? React(GoalReaction, gaspSound) : React(Strike);
    }
}

void BattleCharacterController::OnFrame() {
    const Ref<CharacterModelScript> model = loader->GetModel();
    if (!run || !model) return;

    // His throw lands on the board's clock, so it waits with the board.
    model->GetAnimator().SetSpeed(playing == Ability && view->isPaused ? 0 : 1);

    const AnimTriggerType ending = GetEnding();
    if (ending != Idle) return React(ending, ending == Victory ? cheerSound : gaspSound);
    if (playing >= Defeat) PlayAnim(Idle);
    if (!model->IsBusy()) playing = Idle;

    const IdleState mood = GetIdleState();
    model->GetAnimator().SetBool("InPreAbility", mood == IdleState::PreAbility);
    model->GetAnimator().SetBool("Worried", mood == IdleState::Worried);
}

BattleCharacterController::AnimTriggerType BattleCharacterController::GetEnding() const {
    // The rules are ahead of the picture, and he waits for what the player sees.
    if (playing < Defeat && goalPanel->AreObjectiveIconsBusy()) return Idle;
    if (run->turns.IsWon()) return Victory;
    return run->GetPhase() >= LevelPhase::OutOfMoves ? Defeat : Idle;
}

BattleCharacterController::IdleState BattleCharacterController::GetIdleState() const {
    if (run->power.state.IsInPreChargeState()) return IdleState::PreAbility;
    const int movesLeft = run->GetMovesLeft();
    const bool isLow = movesLeft >= 0 && movesLeft <= worriedMovesLeft && run->GetPhase() > LevelPhase::Waiting;
    return isLow ? IdleState::Worried : IdleState::Normal;
}
