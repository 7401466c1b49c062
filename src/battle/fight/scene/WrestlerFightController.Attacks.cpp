#include "battle/fight/scene/WrestlerFightController.h"
#include "battle/fight/scene/RingImpacts.h"
#include "battle/fight/scene/acts/Act.h"
#include "battle/fight/scene/animation/StrikeExclusionScript.h"

namespace {

// The deadlines are about twice what the longest show of each kind takes.
constexpr float blowDeadline = 6;
constexpr float moveDeadline = 12;
constexpr float holdDeadline = 8;

constexpr int heaviestLeadUp = 2;
/// One who is in a hold cannot act a move out, and glows for so long instead.
constexpr float glowSeconds = 0.5f;
/// A blow's sequence ends so long after its last hit, while the two still recover.
constexpr float followThroughSeconds = 0.15f;
constexpr float redFlashSeconds = 0.6f;
constexpr float moveRaysAlpha = 0.55f;
/// The hall stays lit behind a move, and its teal would muddy a pure colour.
constexpr float moveRaysWhiteness = 0.3f;
constexpr float finisherRaysAlpha = 0.9f;
/// A finisher leaves its victim down for the cover, and a knock-out until his elimination.
constexpr float secondsDownAfterFinisher = 9;
constexpr float secondsDownForGood = 1e6f;

}  // namespace

void WrestlerFightController::OnMoment(Ref<WrestlerModel> leader, const ActMoment& moment) {
    if (isSettling) return;
    const bool counts = HasHitsLeft() && sequence->leader == leader;
    impacts->Show(moment, leader, counts ? cast.Find(sequence->hits->target) : nullptr);
    if (!counts || !moment.IsHit()) return;
    if (moment.IsLastHit()) sequence->lastHit = moment;
    TellHit(moment.hitIndex, moment.hitCount + sequence->repeats, moment.place);
}

void WrestlerFightController::TellHit(int index, int count, std::optional<Vec3> place) {
    Hits& hits = *sequence->hits;
    const bool isLast = index + 1 >= count;
    // The last hit weighs as much as two, and takes what rounding has left.
    const int soFar = isLast ? hits.damage : static_cast<int>(int64_t{hits.damage} * (index + 1) / (count + 1));
    const RingHit hit{hits.target, soFar - hits.told, soFar, isLast,
                      place ? ToScreen(*place) : GetScreenPoint(hits.target, "chest")};
    hits.told = soFar;
    if (isLast) {
        if (hits.eliminates) ShowKnockout(hits.target);
        sequence->hits.reset();
        sequence->isWindingDown = true;
    }
    hitLanded.Raise(hit);
}

void WrestlerFightController::ShowKnockout(RingSeat victim) {
    impacts->AbilitySlowMoment();
    ring->DimBackgroundDefeat(true);
    if (victim.side == PlayerType::User) ring->ApplyRedToCam(redFlashSeconds);
    if (!cast.hold) SetShot(RingCamera::Shot::Knockout, !victim.side);
}

void WrestlerFightController::LayDown(RingSeat seat, bool isForGood) {
    if (const Ref<WrestlerModel> model = cast.Find(seat); model && !cast.IsInHold(seat))
        model->secondsToLie = isForGood ? secondsDownForGood : std::max(model->secondsToLie, secondsDownAfterFinisher);
}

void WrestlerFightController::PlayDamageSequence(RingAttack attack, Completion done) {
    EndPredecessor(attack.kind == RingAttack::Kind::Blow);
    // A confused wrestler's blow at his own side has no act, and in a hold nobody is free to strike.
    if (attack.attacker.side == attack.target.side || cast.hold)
        return PlayHitReaction(attack.target, attack.damage, attack.eliminates, std::move(done));

    cast.Call(attack.attacker);
    const bool partnersFollow = attack.partnersFollow && !attack.eliminates;
    if (partnersFollow && attack.attacker.index == cast.GetTeam(attack.attacker.side).active)
        cast.CallPartners(attack.attacker.side);
    // A heavier blow would floor the target before the next one.
    if (partnersFollow) attack.tier = std::min(attack.tier, heaviestLeadUp);
    cast.Call(attack.target);
    cast.Wake(attack.attacker);
    if (attack.eliminates || attack.kind == RingAttack::Kind::Finisher) LayDown(attack.target, attack.eliminates);
    const float deadline = attack.kind == RingAttack::Kind::Blow ? blowDeadline : moveDeadline;
    const Hits hits{attack.target, attack.damage, attack.eliminates};
    Begin({.done = std::move(done), .secondsLeft = deadline, .hits = hits, .partnersFollow = partnersFollow},
          RunAttack(attack));
}

std::string WrestlerFightController::ChooseAct(const RingAttack& attack) {
    const Ref<WrestlerModel> attacker = cast.Find(attack.attacker);
    if (!attacker) return {};
    if (attack.kind == RingAttack::Kind::Finisher && attacker->HasAct("finisher")) return "finisher";
    if (attack.kind != RingAttack::Kind::Blow && attacker->HasAct(attack.act)) return attack.act;
    if (attack.attacker.side == PlayerType::Opponent && attack.kind == RingAttack::Kind::Blow) {
        using enum OpponentAttackBehavior;
        const OpponentAttackBehavior approach = attacker->GetHitStyle().approach;
        if (approach != LungeForward) return approach == StepForward ? "step-shot" : "shot";
    }
    const size_t tier =
        attack.kind == RingAttack::Kind::Blow ? std::clamp<int>(attack.tier, 1, blows.size()) : blows.size();
    const std::vector<std::string>& choice = blows[tier - 1];
    if (choice.empty()) return {};
    const auto count = static_cast<int>(choice.size());
    int variation = static_cast<int>(actsChosen++ % choice.size()) + 1;
    if (const auto exclusion = attacker->GetComponent<StrikeExclusionScript>()) {
        const Ref<WrestlerModel> target = cast.Find(attack.target);
        using enum StrikePosition;
        const StrikePosition position = target && target->GetPerformer().IsDown() ? ground : stand;
        variation = exclusion->ProcessExclusionList(static_cast<int>(tier), variation, position, count);
    }
    return choice[variation - 1];
}

Routine WrestlerFightController::RunAttack(RingAttack attack) {
    while (!cast.IsInPlace(attack.attacker) || !cast.IsInReach(attack.target)) co_await NextFrame();
    const Ref<WrestlerModel> attacker = cast.Find(attack.attacker);
    const Ref<WrestlerModel> target = cast.Find(attack.target);
    if (attacker && target) {
        if (attack.kind != RingAttack::Kind::Blow) ShowMove(*attacker, attack.kind == RingAttack::Kind::Finisher);
        sequence->leader = attacker;
        if (attack.kind != RingAttack::Kind::Blow) sequence->repeats = attacker->GetHitStyle().count - 1;
        attacker->Perform(ChooseAct(attack), target, target->secondsToLie > 0);
        while (attacker && attacker->GetPerformer().IsBusy() && HasHitsLeft() && !sequence->lastHit)
            co_await NextFrame();
        if (sequence->lastHit) co_await RepeatHit(*sequence->lastHit);
    }
    // An act that strikes nobody still has to bring its damage home.
    if (HasHitsLeft()) co_await RunHitReaction(attack.target);

    if (attack.kind == RingAttack::Kind::Blow && !attack.eliminates) {
        co_await Seconds(followThroughSeconds);
        co_return;
    }
    if (attack.kind == RingAttack::Kind::Finisher) Cheer();
    co_await Arrive(attack.attacker, attack.target);
}

Routine WrestlerFightController::RepeatHit(ActMoment hit) {
    const Ref<WrestlerModel> attacker = sequence->leader;
    while (attacker && HasHitsLeft()) {
        const float interval = attacker->GetHitStyle().interval;
        co_await Seconds(interval);
        const RingSeat target = sequence->hits->target;
        if (const Ref<WrestlerModel> victim = cast.Find(target)) hit.place = victim->GetPerformer().GetPlace("chest");
        ++hit.hitIndex;
        OnMoment(attacker, hit);
    }
}

void WrestlerFightController::ShowMove(const WrestlerModel& performer, bool isFinisher) {
    SetShot(isFinisher ? RingCamera::Shot::Finisher : RingCamera::Shot::Move, performer.seat.side);
    const Color color = Mix(performer.GetEntrant().color, Color::White(), isFinisher ? 0 : moveRaysWhiteness);
    ring->ShowSpeedLine(color.WithAlpha(isFinisher ? finisherRaysAlpha : moveRaysAlpha));
    ring->DimBackgroundDefeat(isFinisher);
}

void WrestlerFightController::PlayAbilitySequence(RingSeat performer, std::string act, Completion done) {
    EndPredecessor();
    cast.Wake(performer);
    Begin({std::move(done), moveDeadline}, RunAbility(performer, std::move(act)));
}

Routine WrestlerFightController::RunAbility(RingSeat performer, std::string act) {
    co_await Arrive(performer, performer);
    const Ref<WrestlerModel> model = cast.Find(performer);
    if (!model) co_return;
    if (cast.IsInHold(performer)) {
        const Hold glow = impacts->Glow(*model);
        co_await Seconds(glowSeconds);
        co_return;
    }
    const bool isInRing = model == cast.FindActive(performer.side);
    if (isInRing && !cast.hold) ShowMove(*model, false);
    const bool canShow = isInRing && model->HasAct(act) && !model->GetPerformer().FindAct(act)->isPaired;
    if (!canShow) act = "taunt";
    co_await Act(performer, act);
}

void WrestlerFightController::PlayHitReaction(RingSeat target, int damage, bool eliminates, Completion done) {
    EndPredecessor();
    if (eliminates) LayDown(target, true);
    Begin({std::move(done), blowDeadline, Hits{target, damage, eliminates}}, RunHitReaction(target));
}

Routine WrestlerFightController::RunHitReaction(RingSeat target) {
    const Ref<WrestlerModel> victim = cast.Find(target);
    if (!victim) co_return;
    if (cast.IsInHold(target)) {
        const std::string step = target == cast.hold->held && victim->HasAct("squeeze") ? "squeeze" : "struggle";
        co_await Act(cast.hold->holder, step);
        co_return;
    }
    co_await Arrive(target, target);
    if (!victim) co_return;
    if (!victim->GetPerformer().IsDown()) victim->Perform(victim->secondsToLie > 0 ? "knockout" : "flinch");
    impacts->Show({.place = victim->GetPerformer().GetPlace("chest")}, {}, victim);
    if (HasHitsLeft()) TellHit(0, 1);
    co_await Arrive(target, target);
}

void WrestlerFightController::PlayHold(RingHold kind, RingSeat holder, RingSeat held, Completion done,
                                       std::string_view act) {
    EndPredecessor();
    RingCast::Hold hold{kind, "cover", holder, held};
    if (kind == RingHold::Submission && !holds.empty())
        hold.act = std::ranges::find(holds, act) != holds.end() ? std::string(act) : holds[actsChosen++ % holds.size()];
    for (const RingSeat seat : {holder, held}) cast.GetTeam(seat.side).active = seat.index;
    cast.Wake(holder);
    cast.hold = hold;
    Begin({std::move(done), holdDeadline}, RunHold(hold));
}

Routine WrestlerFightController::RunHold(RingCast::Hold hold) {
    co_await Arrive(hold.holder, hold.held);
    SetShot(RingCamera::Shot::Hold, hold.holder.side);
    if (const Ref<WrestlerModel> held = cast.Find(hold.held)) held->secondsToLie = 0;
    co_await Act(hold.holder, hold.act, hold.held);
}

void WrestlerFightController::PlayHoldCount(int count, Completion done) {
    EndPredecessor();
    if (!cast.hold) return done.Done();
    const bool isPin = cast.hold->kind == RingHold::Pin;
    if (isPin && count > 0) impacts->Count(count);
    Begin({std::move(done), holdDeadline}, Act(cast.hold->holder, isPin && count > 0 ? "count" : "struggle"));
}

void WrestlerFightController::PlayHoldBreak(Completion done) {
    EndPredecessor();
    if (!cast.hold) return done.Done();
    const RingCast::Hold hold = *std::exchange(cast.hold, {});
    Cheer();
    Begin({std::move(done), holdDeadline}, RunHoldEnd(hold, hold.kind == RingHold::Pin ? "kick-out" : "escape"));
}

void WrestlerFightController::PlayHoldWon(Completion done) {
    EndPredecessor();
    if (!cast.hold) return done.Done();
    const RingCast::Hold hold = *std::exchange(cast.hold, {});
    LayDown(hold.held, true);
    impacts->RingBell();
    Begin({std::move(done), holdDeadline}, RunHoldEnd(hold, hold.kind == RingHold::Pin ? "pinned" : "tap-out"));
}

Routine WrestlerFightController::RunHoldEnd(RingCast::Hold hold, std::string act) {
    const Ref<WrestlerModel> holder = cast.Find(hold.holder);
    if (!holder || !holder->HasAct(act)) {
        cast.Settle();
        co_return;
    }
    co_await Act(hold.holder, act);
    SetShot(RingCamera::Shot::Rest);
    co_await Arrive(hold.holder, hold.held);
}
