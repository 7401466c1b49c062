/*
 * Drives a whole fight as one routine, from the first entrance to the end record. `Start`
 * schedules `PlayFight`, and `Update` has to be called repeatedly to carry it on. `PlayFight` goes
 * through the waves, and `PlayWave` through the turns until a side has lost. Where the player must
 * answer, the routine sets `awaited` and sleeps until it is cleared. `Abandon` stops the routine
 * and ends the fight directly.
 */
#include "battle/fight/rules/FightTurns.h"

#include "battle/fight/rules/sparring/AIvsAILog.h"

using enum PlayerType;

// `fight` is declared before `waves`, so it reads the setup before that is moved away.
FightTurns::FightTurns(FightSetup setup) : fight(setup, this), waves(fight, std::move(setup)) {}

FightTurns::~FightTurns() {
    // The routines work on the members, so they are stopped before any of these is destroyed.
    scheduler.StopAll();
    fight.game.StopGame();
}

void FightTurns::Start(FightStage* stage) {
    if (fight.state.gameState != GameState::Intro) return;
    fight.cues.SetStage(stage);
    flow = scheduler.Start(PlayFight());
}

bool FightTurns::Update() {
    bool hasMovedOn = false;
    for (bool isMoving = true; isMoving; hasMovedOn |= isMoving) {
        TellPrompt();
        isMoving = scheduler.Resume();
        // The error is in the log. The player must not be left in a fight that nothing drives.
        if (flow.GetState() == RoutineState::Failed) Abandon(OutcomeTrigger::none);
        // Told again after the routine has run, so a prompt that it has just raised reaches the
        // stage in the same round.
        TellPrompt();
        isMoving |= fight.cues.Show();
    }
    return hasMovedOn;
}

FightPrompt FightTurns::GetPrompt() const {
    return runner.GetSelection() ? FightPrompt::Selection : awaited;
}

void FightTurns::TellPrompt() {
    const FightPrompt prompt = GetPrompt();
    if (std::exchange(toldPrompt, prompt) != prompt) fight.cues.Tell(&FightStage::ShowPrompt, prompt);
}

void FightTurns::Give(Order given) {
    order = given;
    awaited = FightPrompt::None;
    TellPrompt();
}

void FightTurns::AnswerRevival(bool isRevived) {
    // Either answer ends the wait. Without a revival, `PlayWave` finds the users still beaten and
    // returns.
    Give({});
    if (!isRevived) return;
    PlayerState& player = fight.state.GetRevivable();
    fight.state.Resurrect();
    fight.cues.Tell(&FightStage::ShowRevival, {&player, 0, player.HP, -player.HP});
    fight.targets.BringIntoRing(player, TagRecord::Cause::Replaces);
}

void FightTurns::Abandon(OutcomeTrigger trigger) {
    if (fight.state.isMatchOver) return;
    scheduler.StopAll();
    fight.cues.Clear();
    awaited = FightPrompt::None;
    // Told outright, not through `TellPrompt`, which would keep silent if `None` was the last
    // prompt told, even though its record may just have been cleared.
    fight.cues.Tell(&FightStage::ShowPrompt, toldPrompt = FightPrompt::None);
    if (trigger == OutcomeTrigger::quit) {
        for (PlayerState& player : fight.state.teams.Get(User).GetStanding()) player.Eliminate();
    }
    fight.state.SetOutcomeTrigger(OutcomeTrigger::none);
    fight.state.SetOutcomeTrigger(trigger);
    EndFight(Opponent);
}

Routine FightTurns::PlayFight() {
    while (true) {
        co_await PlayWave();
        const bool haveUsersLost = HaveUsersLost();
        fight.state.gameState = haveUsersLost ? GameState::PostWaveP1DefeatedEvent : GameState::PostWaveP2DefeatedEvent;
        co_await RaiseWaveEvent(false);
        if (haveUsersLost || waves.IsLastWave()) co_return EndFight(haveUsersLost ? Opponent : User);

        fight.state.gameState = GameState::WaveTransition;
        fight.cues.Tell(&FightStage::ShowWaveCleared, waves.GetWave());
        // The stage may still be showing the old opponents, so they are forgotten and replaced
        // only after it has answered.
        co_await WaitForRest();
        statuses.ForgetOpponents();
        waves.LoadNextWave();
    }
}

Routine FightTurns::PlayWave() {
    const bool isFirstWave = waves.GetWave().wave == 0;
    fight.state.gameState = GameState::WrestlerEntrance;
    fight.state.ExtraTurnCount = 0;
    fight.state.takingExtraTurn = false;
    fight.cues.Tell(&FightStage::ShowWave, waves.GetWave());
    fight.game.StartGame();
    co_await WaitForRest();
    if (isFirstWave) fight.UpdateFightBoost();
    fight.state.gameState = GameState::PreWaveEvent;
    co_await RaiseWaveEvent(true);

    // The user's team stays for all waves and plays its opening passives once; each wave's
    // opponents are new and play theirs.
    if (isFirstWave) co_await PlayPassives(User, AbilityBattlePhase::BattleStart);
    co_await PlayPassives(Opponent, AbilityBattlePhase::BattleStart);
    // An opening passive may already have led to a hold, and then the held side begins.
    const PlayerState* held = fight.holds.GetHeld();
    PlayerType side = held ? held->Type : User;
    while (true) {
        if (HaveUsersLost() && fight.state.CanResurrect()) {
            co_await OfferRevival();
            side = User;
        }
        if (HaveUsersLost() || fight.state.IsEitherSideBeaten()) co_return;
        co_await PlayTurn(side);
        side = GetNextSide();
    }
}

// If both sides fall in a wave before the last, the users have lost, even on their own turn.
bool FightTurns::HaveUsersLost() const {
    const TeamInfo& users = fight.state.teams.Get(User);
    const TeamInfo& opponents = fight.state.teams.Get(Opponent);
    // When the last two fall together, the side whose turn it is wins.
    if (opponents.IsBeaten()) return users.IsBeaten() && !(waves.IsLastWave() && fight.state.currentSide == User);
    // Two sides without a move between them would pass the turn to and fro for ever.
    return users.IsBeaten() || (!users.CanTakeActiveTurn() && !opponents.CanTakeActiveTurn());
}

Routine FightTurns::OfferRevival() {
    co_await WaitForRest();
    awaited = FightPrompt::Revival;
    // If the computer takes over the user's side, the offer lapses without a revival.
    co_await Until([this] { return awaited == FightPrompt::None || fight.state.IsCPU(User); });
    awaited = FightPrompt::None;
    fight.state.ExtraTurnCount = 0;
    fight.state.takingExtraTurn = false;
    statuses.TellChanges();
}

Routine FightTurns::RaiseWaveEvent(bool isBefore) {
    co_await WaitForRest();
    // A copy, so subscribers may come or go while the handlers run. The result is also read once,
    // so that each handler hears the same.
    const WaveEvents subscribers = waveEvents;
    const bool haveUsersLost = HaveUsersLost();
    const size_t count = isBefore ? subscribers.OnPreWave.size() : subscribers.OnPostWave.size();
    for (size_t index = 0; index < count; ++index) {
        co_await Answer([&](Completion done) {
            isBefore ? subscribers.OnPreWave[index](done) : subscribers.OnPostWave[index](haveUsersLost, done);
        });
    }
}

Routine FightTurns::WaitForRest() {
    co_await Until([this] { return fight.cues.IsIdle() && fight.game.IsSettled(); });
}

void FightTurns::EndFight(PlayerType winner) {
    fight.game.StopGame();
    winner == User ? fight.state.Win() : fight.state.DontResurrect(OutcomeTrigger::none);
    if (fight.log) fight.log->SetAIvsAIWin(fight.state.teams, winner, fight.game.GetTime());
    const bool isGivenUp = fight.state.GetOutcomeTrigger() == OutcomeTrigger::quit;
    fight.cues.Tell(&FightStage::ShowEnd, {winner, &fight.GetActive(winner), isGivenUp});
}

void FightTurns::OnBlockDestroyed(const PZGameBlock& block, const Hit& hit) {
    haul.Add(block, hit, GetCurrentPlayerIndex());
    runner.OnBlockDestroyed(block);
}
