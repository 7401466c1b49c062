#include "battle/fight/hud/FightShow.h"

#include "battle/board/view/BoardView.h"
#include "battle/fight/hud/BattleHudController.h"
#include "battle/fight/hud/messages/BattleMessagesController.h"
#include "battle/fight/hud/moves/BattleHudAbilityEffectsController.h"
#include "battle/fight/hud/moves/BattleHudVFXController.h"
#include "battle/fight/hud/moves/MoveTray.h"
#include "battle/fight/hud/pins/HoldDisplay.h"
#include "battle/fight/hud/pins/PinMeterView.h"
#include "battle/fight/hud/sides/HeroPortraitScript.h"
#include "battle/fight/hud/sides/ShownCombatant.h"
#include "battle/fight/rules/FightDirector.h"
#include "battle/fight/rules/combat/FightState.h"
#include "battle/fight/scene/WrestlerFightController.h"
#include "engine/base/Guard.h"
#include "engine/input/HitTest.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "superstars/rules/WrestlerItem.h"

COMPONENT(FightShow);

namespace {

/// The second tap of a double tap, which has used a move, must not skip it.
constexpr double earliestSkip = 0.3;
/// The number of a blow outlasts it by about so long.
constexpr float numberSeconds = 0.8f;
constexpr double skipHintDelay = 2;

}  // namespace

void FightShow::Describe(Fields& f) {
    Singleton::Describe(f);
    FIELDS(f, ring, view, tray, boardEffects, stampEffects, hudTemplate, messagesTemplate, turnMarkTemplate);
    FIELDS(f, skipArea, skipHint, turnSounds, criticalSound);
    ACTIONS(f, OnClickSkip);
}

void FightShow::OnCreate() {
    Singleton::OnCreate();
    Guarded(this, "Making the HUD", [&] { hud = hudTemplate.Instantiate(GetObject()); });
    Guarded(this, "Making the messages", [&] { messages = messagesTemplate.Instantiate(GetObject()); });
    turnMark = turnMarkTemplate.Instantiate();
    turnMark->SetActive(false);
}

void FightShow::OnRemove() {
    Destroy(turnMark);
}

bool FightShow::HasBoard() const {
    return view->GetObject().IsActiveInHierarchy();
}

void FightShow::Begin(std::shared_ptr<FightDirector> director, Options newOptions) {
    fight = std::move(director);
    options = std::move(newOptions);
    view->Show(fight->ShareGame());
    Guarded(this, "Connecting the stage", [&] { ConnectParts(); });
    fight->Start(this);
}

void FightShow::ConnectParts() {
    tray->Begin(fight);
    boardEffects->Begin(fight);
    view->shown.Connect(this, &FightShow::OnBoardChange);
    ring->hitLanded.Connect(this, &FightShow::OnHitLanded);

    hud->Begin(fight);
    hud->pauseTapped.Connect(this, [this] { pauseTapped.Raise(); });
    hud->teamTapped.Connect(this, [this](PlayerType side) { teamTapped.Raise(side); });
    stampEffects->pinMeterHandle = hud->pinMeter->GetHandle();
    stampEffects->pinCount = hud->holdDisplay->GetPinCount();
    boardEffects->findPortrait = [hud = hud](int allPlayersIndex) -> Ref<Transform> {
        const Ref<HeroPortraitScript> portrait = hud->GetHeroPortrait(allPlayersIndex);
        return portrait ? Ref(portrait->GetPictureTransform()) : nullptr;
    };
}

RingSeat FightShow::GetSeat(const PlayerState& player) {
    return {player.Type, player.teamIndex};
}

std::string FightShow::GetName(const PlayerState& player) {
    return player.Wrestler->Form->Name();
}

void FightShow::Play(Routine show, Completion done, float deadline) {
    if (answer.IsPending()) {  // The player has given up in the middle of it.
        Skip();
        sequence.Stop();
        Finish();
    }
    answer = std::move(done);
    startTime = World::GetClock().GetTime();
    endTime = startTime + deadline;
    isSkipping = false;
    sequence = StartRoutine(std::move(show));
    if (isTurnSkipped) Skip();
    if (!sequence.IsActive()) Finish();
}

void FightShow::OnFrame() {
    const double now = World::GetClock().GetTime();
    if (sequence.IsActive() && now > endTime) {
        Log::Warning("A sequence of the fight's stage is cut off after {:.0f} s", now - startTime);
        Skip();
        sequence.Stop();
    }
    if (answer.IsPending() && !sequence.IsActive()) Finish();
    if (hud && ring) {
        if (landing || ring->IsPlaying()) hud->pinMeter->StepBack(numberSeconds);
        PlaceTurnMark();
    }
    skipArea->SetActive(!AcceptsTaps());
    skipHint->SetActive(sequence.IsActive() && now > startTime + skipHintDelay);
}

void FightShow::PlaceTurnMark() {
    const ShownCombatant* active = hud->FindActive(shownTurn.side);
    const bool isFighting = shownTurn.number > 0 && !runningHold && !fight->GetState().isMatchOver;
    const bool isShown = active && isFighting && shownPrompt != FightPrompt::Selection && !ring->IsPlaying();
    turnMark->SetActive(isShown);
    if (!isShown) return;
    const Vec2 head = ring->GetScreenPoint(GetSeat(*active->player));
    turnMark->GetRect().SetAnchoredPosition(ScreenToLocalPoint(GetObject(), head));
}

void FightShow::Finish() {
    shownMove = nullptr;
    hiddenOpponents = {};
    // A sequence that failed may have left these undone.
    std::exchange(options.uncover, {})(Completion());
    if (landing) Guarded(this, "Showing health", [&] { Land(landing->change.amount); });
    landing.reset();
    std::exchange(answer, {}).Done();
}

void FightShow::OnClickSkip() {
    if (!sequence.IsActive() || World::GetClock().GetTime() <= startTime + earliestSkip) return;
    isTurnSkipped = shownTurn.side == PlayerType::Opponent;
    hasTappedToSkip = true;
    Skip();
}

bool FightShow::AcceptsTaps() const {
    return !sequence.IsActive() && World::GetClock().GetTime() >= tapsIgnoredUntil;
}

void FightShow::Skip() {
    if (!sequence.IsActive()) return;
    isSkipping = true;
    if (tray) tray->Skip();
    if (stampEffects) stampEffects->Skip();
    if (ring) ring->Skip();
    if (messages) messages->Skip();
}

Routine FightShow::Pause(float seconds) {
    const double end = World::GetClock().GetTime() + seconds;
    while (!isSkipping && World::GetClock().GetTime() < end) co_await NextFrame();
}

Routine FightShow::AwaitRing() {
    while (!isSkipping && ring->IsPlaying()) co_await NextFrame();
    if (isSkipping) ring->Skip();
}

Routine FightShow::AwaitHeadlines() {
    while (!isSkipping && messages->IsAnnouncing()) co_await NextFrame();
    if (isSkipping) messages->Skip();
}
