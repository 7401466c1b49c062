// The pin meter, pins and submission holds.

#include "battle/fight/hud/FightShow.h"
#include "battle/fight/hud/BattleHudController.h"
#include "battle/fight/hud/messages/BattleMessagesController.h"
#include "battle/fight/hud/messages/StatusDisplayController.h"
#include "battle/fight/hud/pins/HoldDisplay.h"
#include "battle/fight/hud/pins/PinMeterView.h"
#include "battle/fight/hud/sides/ShownCombatant.h"
#include "battle/fight/rules/FightDirector.h"
#include "battle/fight/rules/combat/PlayerState.h"
#include "battle/fight/scene/WrestlerFightController.h"
#include "battle/fight/scene/acts/Act.h"
#include "battle/fight/scene/acts/ActLibrary.h"
#include "core/text/QelLocalization.h"
#include "ui/framework/screens/ITutorial.h"

namespace {

/// A side is close to being pinned in the last fifth of the meter.
constexpr int alertShare = 5;
constexpr float secondsToDisplay = 0.8f;
/// A kick-out from this count on is a close one.
constexpr int closeCount = 2;
constexpr std::array countKeys{"!!FIGHT_COUNT_1", "!!FIGHT_COUNT_2", "!!FIGHT_COUNT_3"};

// Multiplying instead of dividing keeps the fifth exact in integers. With 21 notches last is 20:
// positions 0 to 4 endanger the user, 16 to 20 the opponent, and 5 to 15 nobody.
std::optional<PlayerType> GetEndangeredSide(const PinMeterRecord& meter) {
    const int last = meter.notchCount - 1;
    if (meter.after * alertShare <= last) return PlayerType::User;
    if ((last - meter.after) * alertShare <= last) return PlayerType::Opponent;
    return {};
}

}  // namespace

void FightShow::ShowPinMeter(const PinMeterRecord& meter, Completion done) {
    Play(PlayPinMeter(meter), std::move(done));
}

Routine FightShow::PlayPinMeter(PinMeterRecord meter) {
    const std::optional<PlayerType> endangered = GetEndangeredSide(meter);
    ring->SetPinAlert(endangered);
    hud->pinMeter->ShowDomination(endangered);
    hud->pinMeter->Show(meter, !runningHold);
    // After a reset, or while somebody is held, the meter's movement is not waited for and gives
    // no warning.
    if (meter.cause == PinMeterCause::Reset || runningHold) co_return;

    const bool isAtEnd = meter.after == 0 || meter.after == meter.notchCount - 1;
    // Warns only when the meter moved towards the user's end. At the very end a warning would come
    // too late.
    if (endangered == PlayerType::User && meter.after < meter.before && !isAtEnd)
        messages->statusDisplay->ShowBattleWarning(PlayerType::Opponent, QelLocalization::Get("!!FIGHT_PIN_WARNING"));
    // At either end the distance is 0, which GetEndangeredSide counts as endangered, so there is a
    // side to read here.
    if (isAtEnd && meter.cause == PinMeterCause::Forced) CoverAtOnce(*endangered);
    while (!isSkipping && hud->pinMeter->IsMoving()) co_await NextFrame();
}

// Starts the pin in the ring before its own record arrives. isCovering tells BeginHold not to
// start it again and makes blows and health changes wait in AwaitCover. Between two waves a side
// may have nobody in the ring, and then nothing starts.
void FightShow::CoverAtOnce(PlayerType side) {
    const ShownCombatant* held = hud->FindActive(side);
    const ShownCombatant* holder = hud->FindActive(!side);
    if (!held || !holder) return;
    isCovering = true;
    ring->PlayHold(RingHold::Pin, GetSeat(*holder->player), GetSeat(*held->player), {});
}

Routine FightShow::AwaitCover() {
    if (isCovering) co_await AwaitRing();
}

// Turns the screen over to a pin or a submission. EndHold is its counterpart and has to follow, or
// the pin meter stays hidden and runningHold keeps gem counters away.
void FightShow::BeginHold(RingHold kind, const PlayerState& holder, const PlayerState& held, std::string_view act) {
    runningHold = kind;
    // exchange clears the flag either way, so a cover begun early stands in for one hold only.
    if (!std::exchange(isCovering, false)) ring->PlayHold(kind, GetSeat(holder), GetSeat(held), {}, act);
    hud->ShowPinMeter(false);
    if (held.Type == PlayerType::User) hud->PulseRedScreen();
    messages->HideGemCounters();
    messages->MakeRoomForPin(kind == RingHold::Pin);
    messages->ShowTurnLine(holder.Type, {});
    messages->Announce(kind == RingHold::Pin ? messages->Pinned : messages->SubmissionShow, holder.Type, GetName(held));
}

void FightShow::EndHold() {
    runningHold.reset();
    hud->holdDisplay->Hide();
    hud->ShowPinMeter(true);
    messages->MakeRoomForPin(false);
    // Gives the line back to the side whose turn it was, since BeginHold gave it to the holder.
    messages->ShowTurnLine(shownTurn.side, {});
    shownTurn.kind = TurnRecord::Kind::Normal;
}

void FightShow::ShowPin(const PinRecord& pin, Completion done) {
    isTurnSkipped = false;
    Play(PlayPin(pin), std::move(done));
}

// Shows one step of a pin per record. Cover opens the hold, Struggle and Count keep it going, and
// KickOut closes it; the steps before a kick-out also refresh the display.
Routine FightShow::PlayPin(PinRecord pin) {
    using enum PinRecord::Step;
    if (pin.step == Cover) BeginHold(RingHold::Pin, *pin.by, *pin.who);
    // A struggle is passed to the ring as count 0.
    if (pin.step == Struggle || pin.step == Count) ring->PlayHoldCount(pin.step == Count ? pin.count : 0, {});
    if (pin.step == KickOut) {
        ring->PlayHoldBreak({});
        EndHold();
        // Kicking out at 1 is announced as a plain kick-out, at 2 as a close one.
        messages->Announce(pin.count < closeCount ? messages->KickOut : messages->CloseKickOut, pin.who->Type,
                           GetName(*pin.who));
        if (pin.who->Type == PlayerType::User)
            Neighbour<ITutorial>().StartTutorialIfPrevStateComplete("Fight4_PlayerKickout");
    } else {
        if (pin.step == Cover) {
            // He may leap through the display's place, and the number of his last blow may stand there.
            co_await Pause(secondsToDisplay);
            co_await AwaitRing();
        }
        hud->holdDisplay->ShowPin(pin);
    }
    if (pin.step == Count) {
        // Counts start at 1 and the keys at 0, so count 3 takes the third key. A count outside 1
        // to 3 throws.
        messages->Announce(messages->Count, pin.by->Type, QelLocalization::Get(countKeys.at(pin.count - 1)));
        if (pin.who->Type == PlayerType::User) hud->UpdateDangerIcons(pin.count);
    }
    co_await AwaitRing();
    co_await AwaitHeadlines();
}

// Guards the sequences below, which play without a record from the director and would otherwise
// run into one that is being shown.
void FightShow::ExpectCalm() const {
    const bool isFree = fight->GetPrompt() == FightPrompt::Turn && AcceptsTaps();
    if (!isFree || runningHold) Throw("This needs a turn of the player's, with nobody held");
}

void FightShow::TriggerLadderSequence(PlayerType attacker) {
    ExpectCalm();
    // Nobody waits for this sequence, so its completion does nothing.
    Play(PlayLadderSequence(attacker), Completion([](Outcome) {}));
}

// Plays a cover and a kick-out for show only: the director is not told, so health, meter and turn
// stay as they are. It needs a wrestler in the ring on both sides.
Routine FightShow::PlayLadderSequence(PlayerType attacker) {
    const PlayerState& held = *hud->FindActive(!attacker)->player;
    BeginHold(RingHold::Pin, *hud->FindActive(attacker)->player, held);
    co_await AwaitRing();
    co_await AwaitHeadlines();
    ring->PlayHoldBreak({});
    EndHold();
    messages->Announce(messages->KickOut, held.Type, GetName(held));
    co_await AwaitRing();
    co_await AwaitHeadlines();
    // No record follows to put the turn line back, so it is done here.
    ShowTurnLine();
}

void FightShow::ShowAct(std::string act) {
    ExpectCalm();
    Play(PlayAct(std::move(act)), Completion([](Outcome) {}));
}

Routine FightShow::PlayAct(std::string act) {
    const RingSeat performer = GetSeat(*hud->FindActive(PlayerType::User)->player);
    const RingSeat partner = GetSeat(*hud->FindActive(PlayerType::Opponent)->player);
    // A paired act needs a second wrestler, so it plays as a move against the opponent, with no
    // damage given and no landing expected. Other acts are played by the user's wrestler alone.
    if (ActLibrary::Get().Find(act)->isPaired) {
        ring->PlayDamageSequence(
            {.attacker = performer, .target = partner, .kind = RingAttack::Kind::Move, .act = std::move(act)}, {});
    } else {
        ring->PlayAbilitySequence(performer, std::move(act), {});
    }
    co_await AwaitRing();
    ShowTurnLine();
}

void FightShow::ShowHold(const HoldRecord& hold, Completion done) {
    isTurnSkipped = false;
    Play(PlayHold(hold), std::move(done));
}

// Grip opens the hold, a squeeze does damage and Escape closes it. The steps before an escape
// refresh the display.
Routine FightShow::PlayHold(HoldRecord hold) {
    using enum HoldRecord::Step;
    if (hold.step == Grip)
        BeginHold(RingHold::Submission, *hold.by, *hold.who, hold.move ? hold.move->Item.Form->AnimTrigger : "");
    if (hold.step == Squeeze) {
        // Expected before the ring starts, as for a blow, so that the squeeze's hits find a
        // landing and lower the health.
        Expect(hold.health, hold.move ? hold.move->Item.Form->Name : "");
        ring->PlayDamageSequence(
            {.attacker = GetSeat(*hold.by), .target = GetSeat(*hold.who), .damage = hold.health.amount}, {});
    }
    if (hold.step == Escape) {
        ring->PlayHoldBreak({});
        EndHold();
        // A hold broken by a move is announced differently from one he sat out.
        messages->Announce(hold.isByMove ? messages->SubmissionBreak : messages->SubmissionSurvived, hold.who->Type,
                           GetName(*hold.who));
    } else {
        hud->holdDisplay->ShowSubmission(hold);
    }
    co_await AwaitRing();
    co_await AwaitHeadlines();
}
