/*
 * Stages what happens between blows: entrances, tags, eliminations, revivals, new waves and the
 * end of a fight. Each of the public methods first ends the running sequence, then writes the new
 * state into `cast` where the fight changes, and last hands a routine to `Begin`, which plays it
 * out over time. Because the new state is recorded before the routine starts, a skip halfway can
 * still settle everybody by it. The routines wait on acts, arrivals and pauses, and the deadline
 * given to `Begin` bounds them all.
 */
#include "battle/fight/scene/WrestlerFightController.h"
#include "battle/fight/effects/VFXManager.h"
#include "battle/fight/scene/RingImpacts.h"
#include "battle/fight/scene/intro/IntroPanelController.h"
#include "battle/fight/scene/set/OSPBattleBGModel.h"
#include "engine/scene/Transform.h"
#include "resources/quality/QelLODManager.h"

namespace {

// Seconds after which `OnFrame` skips the sequence. They have to cover its pauses, its acts and,
// for a wave, the loading; a brief entrance pauses for only 0.6 + 0.9 = 1.5 of its 16.
constexpr float entranceDeadline = 16;
constexpr float changeDeadline = 7;
constexpr float waveDeadline = 12;

/// A brief entrance shows the hall for so long.
constexpr float secondsInHall = 0.6f;
/// The camera flies in from the hall for so long before the bell.
constexpr float flyInSeconds = 0.9f;
/// One who is out limps this way from his mark, if he is the opponent, and begins to fade after so many seconds.
constexpr Vec3 wayOut{300, 0, 60};
constexpr float secondsSeenLeaving = 0.55f;
constexpr float secondsToLookRound = 0.55f;
constexpr float celebrationSeconds = 1.8f;
constexpr std::array<Vec3, 2> confettiGuns{Vec3(-260, 0, -100), Vec3(260, 0, -100)};
constexpr float confettiScale = 0.8f;

}  // namespace

// The panel has to be made after `EndPredecessor`, whose `CalmDown` destroys `intro`. The same
// call in `Finish` removes it when the entrance ends. Without a panel, `RunEntrance` shows the
// hall instead, even if the entrance is not brief.
void WrestlerFightController::PlayEntrance(bool isBrief, Completion done) {
    EndPredecessor();
    if (!isBrief && !QelLODManager::IsLowEndDevice() && introTemplate.FindPrototype())
        intro = introTemplate.Instantiate();
    Begin({std::move(done), entranceDeadline}, RunEntrance());
}

Routine WrestlerFightController::RunEntrance() {
    SetShot(RingCamera::Shot::Wide);
    if (intro) {
        IntroPanelController::Teams teams;
        cast.ForEach([&](const WrestlerModel& model) {
            teams[static_cast<size_t>(model.seat.side)].push_back(model.GetEntrant());
        });
        co_await intro->GetComponent<IntroPanelController>()->PlayWrestlerEntranceSequence(teams);
    } else {
        co_await Seconds(secondsInHall);
    }
    SetShot(RingCamera::Shot::Rest);
    Cheer();
    co_await Seconds(flyInSeconds);
    impacts->RingBell();
}

void WrestlerFightController::PlayTag(RingSeat incoming, Completion done) {
    EndPredecessor();
    // The exchange makes the newcomer active and yields the one he replaces: with 0 active and 2
    // coming in, `outgoing` has index 0 and `active` is 2 from here on.
    const RingSeat outgoing{incoming.side, std::exchange(cast.GetTeam(incoming.side).active, incoming.index)};
    if (outgoing == incoming) return done.Done();
    cast.Wake(outgoing);
    // Only one who still stands is relieved by a tag. `RunTag` tells the two cases apart by this
    // mark, and leads a fallen one out without a handclasp.
    if (const Ref<WrestlerModel> leaving = cast.Find(outgoing); leaving && !leaving->IsInDead)
        cast.GetTeam(incoming.side).relieved = outgoing.index;
    Begin({std::move(done), changeDeadline}, RunTag(outgoing, incoming));
}

Routine WrestlerFightController::RunTag(RingSeat outgoing, RingSeat incoming) {
    SetShot(RingCamera::Shot::Tag, incoming.side);
    // The last one to fall still lies there when another is revived.
    if (const Ref<WrestlerModel> leaving = cast.Find(outgoing); leaving && leaving->IsInDead)
        co_await RunExit(outgoing);
    if (cast.GetTeam(incoming.side).relieved != RingCast::nobody) {
        co_await Arrive(outgoing, incoming);
        co_await Act(outgoing, "tag", incoming);
        cast.GetTeam(incoming.side).relieved = RingCast::nobody;
    }
    SetShot(RingCamera::Shot::Rest);
    // `Arrive` takes two seats, so naming one twice waits for him alone.
    co_await Arrive(incoming, incoming);
}

void WrestlerFightController::PlayCharacterEliminated(RingSeat loser, int successor, Completion done) {
    EndPredecessor();
    if (cast.IsInHold(loser)) cast.hold.reset();
    // A loser on the apron leaves `active` as it is. If 0 falls in the ring and 2 succeeds him,
    // `active` becomes 2 and `RunElimination` brings the change; if the successor is 0 himself, it
    // stays 0 and that routine stops before the exit.
    if (int& active = cast.GetTeam(loser.side).active; active == loser.index) active = successor;
    if (const Ref<WrestlerModel> model = cast.Find(loser)) {
        model->IsInDead = true;
        LayDown(loser, true);
    }
    Begin({std::move(done), changeDeadline}, RunElimination(loser));
}

Routine WrestlerFightController::RunElimination(RingSeat loser) {
    const Ref<WrestlerModel> model = cast.Find(loser);
    if (!model) co_return;
    // A blow or a pin may have put him on the mat already, and he must not fall twice.
    if (!model->GetPerformer().IsDown()) co_await Act(loser, "knockout");
    impacts->Spawn("dizzy", model->GetPerformer().GetPlace("head") + Vec3(0, 70, 0));
    if (const Ref<VFXManager> effects = VFXManager::Instance()) co_await Seconds(effects->DelayAfterDefeat);
    if (loser.side == PlayerType::Opponent) Cheer();
    if (cast.GetTeam(loser.side).active == loser.index) co_return;
    co_await RunExit(loser);
    const RingSeat successor{loser.side, cast.GetTeam(loser.side).active};
    co_await Arrive(successor, successor);
}

Routine WrestlerFightController::RunExit(RingSeat loser) {
    co_await Act(loser, "stagger-up");
    const Ref<WrestlerModel> model = cast.Find(loser);
    if (model && model->HasAct("leave")) {
        Mark exit = model->GetPerformer().GetMark();
        // The factors apply by axis: one of the user's side heads for (-300, 0, 60) from where he
        // stands, an opponent for (300, 0, 60).
        exit.place += wayOut * Vec3(loser.side == PlayerType::User ? -1 : 1, 1, 1);
        model->GetPerformer().GoTo(exit, "leave");
        co_await Seconds(secondsSeenLeaving);
    }
    if (model) model->secondsToLie = 0;
}

void WrestlerFightController::PlayerResurrect(RingSeat revived, Completion done) {
    EndPredecessor();
    const Ref<WrestlerModel> model = cast.Find(revived);
    if (!model) return done.Done();
    if (cast.IsInHold(revived)) cast.hold.reset();
    if (!cast.FindActive(revived.side)) cast.GetTeam(revived.side).active = revived.index;
    // A defeat may be taken back, so its winner and its grey picture go. The camera keeps the
    // victory shot a little longer, because `EndPredecessor` chose it while the winner was still
    // set; `Finish` brings the resting shot.
    cast.winner.reset();
    ring->ApplyGreyScale(false);
    model->IsInDead = false;
    model->condition = RingCondition::Fit;
    model->secondsToLie = 0;
    // One who can still be seen gets up where he lies. One who has faded is first put in his
    // place, and starts out transparent there.
    if (!model->IsSeen()) {
        cast.Settle(*model);
        model->SetMeshAlpha(0);
    }
    Begin({std::move(done), changeDeadline}, RunRevival(revived));
}

Routine WrestlerFightController::RunRevival(RingSeat revived) {
    Cheer();
    co_await Act(revived, "power-up");
}

void WrestlerFightController::PlayWave(int wave, std::vector<Entrant> opponents, Completion done) {
    EndPredecessor();
    // This also clears the hold and the winner, and has made the new models by the time it
    // returns, which the loop below needs.
    LoadTeam(PlayerType::Opponent, std::move(opponents));
    const CameraShot* view = ring->GetArena() ? ring->GetArena()->FindCameraPosition(wave) : nullptr;
    if (view) ring->GetSet().camera->SetRest(*view);
    // The newcomers appear outside the ropes, from where their first climbs in.
    for (const Ref<WrestlerModel>& model : cast.GetTeam(PlayerType::Opponent).models) {
        if (model->seat.index == 0) model->GetPerformer().Place(RingCast::GetAisleMark(PlayerType::Opponent));
        model->SetMeshAlpha(0);
    }
    cast.GetTeam(PlayerType::Opponent).isWaiting = true;
    Begin({std::move(done), waveDeadline}, RunWave());
}

Routine WrestlerFightController::RunWave() {
    SetShot(RingCamera::Shot::Wide, PlayerType::Opponent);
    co_await Seconds(secondsToLookRound);
    // The wait counts towards the wave's deadline. A skip ends only the wait: the loading is a
    // routine of its own and goes on.
    co_await EndOf(loading[static_cast<size_t>(PlayerType::Opponent)]);
    const RingSeat first{PlayerType::Opponent, 0};
    SetShot(RingCamera::Shot::Aisle, PlayerType::Opponent);
    co_await Act(first, "entrance");
    cast.GetTeam(PlayerType::Opponent).isWaiting = false;
    SetShot(RingCamera::Shot::Rest);
    co_await Arrive(first, first);
    impacts->RingBell();
}

void WrestlerFightController::StartVictoryDefeatAnimation(PlayerType winner, Completion done) {
    EndPredecessor();
    // It is set before `Begin` and stays set, so `CalmDown` keeps the victory shot after the
    // sequence has ended.
    cast.winner = winner;
    if (std::exchange(cast.hold, {})) cast.Settle();
    cast.Wake({winner, cast.GetTeam(winner).active});
    reticle.reset();
    ring->ApplyGreyScale(winner == PlayerType::Opponent);
    Begin({std::move(done), changeDeadline}, RunVictory(winner));
}

Routine WrestlerFightController::RunVictory(PlayerType winner) {
    SetShot(RingCamera::Shot::Victory, winner);
    impacts->RingBell();
    if (winner == PlayerType::User) {
        Cheer();
        for (const Vec3 gun : confettiGuns) impacts->Spawn("confetti", gun, confettiScale);
    }
    co_await Seconds(celebrationSeconds);
}
