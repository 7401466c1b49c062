/*
 * Plays one turn of a side, as routines that wait for the board and the stage between steps.
 * `PlayTurn` opens the turn, then carries out what `Decide` has left in `order`, until the turn is
 * used up or cut short, and closes it. Cleared gems gather in `haul`, which each attack takes over
 * and leaves empty. `Resolve` follows damage with eliminations, status changes and pins.
 * `GetNextSide` must be asked after the close, because it uses up the extra turn that `CloseTurn`
 * still has to see.
 */
#include "battle/fight/rules/FightTurns.h"
#include "battle/fight/rules/sparring/AIvsAILog.h"

namespace {

/// A board on which no shuffle finds a move gets new gems. After this many tries the side passes.
constexpr int mostTriesToOpenBoard = 8;

}  // namespace

Routine FightTurns::PlayTurn(PlayerType side) {
    // Taken before the turn opens, so a hold that begins during this turn is not treated as one
    // that its wrestler has already spent a turn in.
    PlayerState* const heldAtStart = fight.holds.GetHeld();
    co_await OpenTurn(side);
    const bool isSkipped = GetTurnKind(side) == TurnRecord::Kind::Skipped;
    bool isOpen = !isSkipped;
    while (isOpen && !IsTurnCutShort()) {
        co_await Decide();
        const Order given = order;
        // Looked up anew for each order, because a tag keeps the turn but changes who is in the
        // ring.
        PlayerState& active = fight.GetActive(side);
        if (given.kind == Order::Kind::Move || given.kind == Order::Kind::Consumable) {
            const bool isMove = given.kind == Order::Kind::Move;
            TeamInfo& team = fight.state.teams.Get(side);
            AbilityState* move =
                isMove ? active.GetAbilityState(given.slot) : &team.Consumables[given.slot].abilityState;
            const int consumableSlot = isMove ? -1 : given.slot;
            if (isMove && side == PlayerType::User) missedMove = nullptr;
            co_await PlayMove(&active, move, consumableSlot);
            // A move that does not end the turn leaves it open, and the loop asks for another
            // order.
            isOpen = !move->Item.Form->EndTurn;
        } else {
            if (given.kind == Order::Kind::Tapped) {
                // This comes before the tap is played out, so moves that only this tap's gems will
                // charge do not count as missed.
                if (side == PlayerType::User) NoteReadyMove(active);
                co_await PlayTap();
            }
            // After a tap or a pass the turn is over; only `AskAgain` goes round once more.
            isOpen = given.kind == Order::Kind::AskAgain;
        }
    }
    co_await CloseTurn(heldAtStart, isSkipped);
}

Routine FightTurns::OpenTurn(PlayerType side) {
    FightState& state = fight.state;
    TeamInfo& team = state.teams.Get(side);
    co_await WaitForRest();
    SetCurrentSide(side);
    SetGameState(GameState::P1TurnStart);
    if (!fight.holds.GetHeld()) state.SetOutcomeTrigger(OutcomeTrigger::none);
    team.accumulatedDamage = state.teams.Get(!side).accumulatedDamage = 0;
    // An extra turn does not shorten the wait for a tag. Otherwise it falls by one a turn and
    // stops at 0, as in 2, 1, 0, 0.
    if (!state.takingExtraTurn) team.tagCooldown = std::max(team.tagCooldown - 1, 0);
    fight.game.BeginTurn();
    computer.OnBeginTurn();

    const int number = ++turnsBegun[static_cast<size_t>(side)];
    fight.cues.Tell(&FightStage::ShowTurn, {side, GetTurnKind(side), number, team.tagCooldown});
    fight.pinMeter.ProcessPinMeterFreeze();
    ProcessStatusEffects(side);
    fight.meters.OnBeginTurn(side);
    // Status effects may just have felled somebody, so the turn is checked again before gems and
    // passives act.
    if (IsTurnCutShort() || GetTurnKind(side) == TurnRecord::Kind::Skipped) co_return;

    co_await WaitForRest();
    SetGameState(GameState::P1CountdownGems);
    PlayerState& active = team.GetActive();
    co_await runner.ProcessTurnStartGems(&active);
    attacks.ProcessMoveGems(active, std::exchange(haul, {}));
    Resolve();
    if (!state.takingExtraTurn) co_await PlayPassives(side, AbilityBattlePhase::TurnStart);
}

void FightTurns::ProcessStatusEffects(PlayerType side) {
    for (PlayerState& player : fight.state.teams.Get(side).GetStanding()) {
        // The result is a change in health, while `ApplyDamage` takes a loss, hence the sign: a
        // change of -30 is dealt as 30 damage, and one of 20 as -20.
        const int health = player.ProcessStatusEffects(fight.GetActive(!side));
        fight.health.ApplyDamage(player, -health, {.cause = HealthCause::StatusEffect});
    }
    Resolve();
}

Routine FightTurns::Decide() {
    const PlayerType side = fight.state.currentSide;
    co_await OpenBoard();
    // `Pass` stands until `Give` replaces it, so a board that cannot be opened simply ends the
    // turn.
    order = {Order::Kind::Pass};
    if (fight.game.GetPuzzleState() != PZGame::PuzzleState::Play) co_return;

    if (!fight.state.IsCPU(side)) {
        SetGameState(GameState::P1Turn);
        awaited = FightPrompt::Turn;
        // The wait also ends if the computer takes over this side. No order has come then, so the
        // empty one asks again, and the next `Decide` goes the computer's way.
        co_await Until([this, side] { return awaited == FightPrompt::None || fight.state.IsCPU(side); });
        if (awaited != FightPrompt::None) Give({});
        co_return;
    }

    SetGameState(GameState::P1AI);
    computer.ConsiderTag();
    if (const int slot = computer.ChooseMove(); slot >= 0) co_return Give({Order::Kind::Move, slot});
    const PossibleMove tap = computer.ChooseTap();
    fight.cues.Tell(&FightStage::ShowComputerTap, {side, tap.from, tap.cells});
    co_await WaitForRest();
    fight.game.PlayMove(tap);
}

// Tries to bring the board to `Play`, reading its state afresh after each step. If the tries run
// out it returns all the same, and `Decide` has to check the state itself.
Routine FightTurns::OpenBoard() {
    PZGame& game = fight.game;
    co_await WaitForRest();
    for (int tries = 0; tries < mostTriesToOpenBoard && game.GetPuzzleState() != PZGame::PuzzleState::Play; ++tries) {
        game.IsReady() ? game.AcceptMoves() : game.Reshuffle();
        co_await WaitForRest();
    }
}

Routine FightTurns::PlayTap() {
    SetGameState(GameState::P1PlayingMove);
    // The blows need not wait for the new gems to land.
    co_await Until([this] { return fight.game.IsReady(); });
    // Power gems count for the combo but not for the largest match: combo matches of 3 and 4 gems
    // and a power gem match of 7 give a combo of 3 and a largest match of 4.
    for (const GemMatch* match : fight.game.GetMatchList()) {
        if (!match->isCombo) continue;
        ++haul.comboCount;
        if (!IsPowerGem(match->GetGemType())) haul.largestMatch = std::max(haul.largestMatch, match->origMatchCount);
    }
    attacks.ProcessTap(fight.state.currentSide, std::exchange(haul, {}));

    co_await WaitForRest();
    co_await runner.SpringTraps();
    // What the other side's traps have cleared is nobody's.
    haul = {};
    Resolve();
}

Routine FightTurns::PlayMove(PlayerState* owner, AbilityState* move, int consumableSlot) {
    SetGameState(GameState::P1Ability);
    attacks.BeginMove(*owner, *move, consumableSlot);
    co_await WaitForRest();
    // A move uses up the levels that its colour has gained, but not those that it gives itself.
    const GemType color = move->Item.Form->CostType;
    // Read before the move runs. If he has 2 levels and the move gives him 1 more, 2 are taken off
    // afterwards and 1 stays.
    const int usedLevels = move->Item.isPassive || move->Item.isConsumable ? 0 : owner->GetAbilityLevelBonus(color);
    co_await runner.Run(owner, move);
    if (usedLevels != 0) owner->IncreaseAbilityLevel(color, -usedLevels);
    // Those whom the move itself has felled go out first, so that a finisher is recorded as the
    // cause. Falls from the gems that it cleared are left to `Resolve`, which names no cause.
    attacks.CheckForEliminations(move->IsFinisher() ? FallCause::Finisher : FallCause::Knockout);
    attacks.ProcessMoveGems(*owner, std::exchange(haul, {}));
    Resolve();
}

Routine FightTurns::PlayPassives(PlayerType side, AbilityBattlePhase phase) {
    // The passives are gathered before any is played, since playing one may change who is
    // standing. For the same reason each owner is checked again when his passive's place in the
    // queue comes.
    std::vector<std::pair<PlayerState*, AbilityState*>> queue;
    for (PlayerState& player : fight.state.teams.Get(side).GetStanding()) {
        for (AbilityState& passive : player.PassiveAbilitySet) {
            const PassiveAbilityData* row = passive.Item.GetPassiveForm();
            if (!row || row->BattlePhase != phase || player.statusEffects.ShouldSkipTurn()) continue;
            if (phase == AbilityBattlePhase::BattleStart) passive.CurrentCooldown = 0;
            queue.emplace_back(&player, &passive);
        }
    }
    for (const auto& entry : queue) {
        PlayerState* const owner = entry.first;
        AbilityState* const passive = entry.second;
        if (fight.state.IsEitherSideBeaten() || fight.holds.GetHeld()) break;
        if (owner->Eliminated() || !passive->CanBeUsed()) continue;
        co_await WaitForRest();
        // Before the first turn of a wave no turn has set the side, yet cleared gems and the game
        // state go by it.
        SetCurrentSide(side);
        fight.state.passiveBattlePhase = phase;
        if (runner.CanUse(*owner, *passive)) co_await PlayMove(owner, passive, -1);
    }
    fight.state.passiveBattlePhase = AbilityBattlePhase::None;
}

Routine FightTurns::CloseTurn(PlayerState* heldAtStart, bool wasSkipped) {
    FightState& state = fight.state;
    const PlayerType side = state.currentSide;
    co_await WaitForRest();
    // Only a wrestler who was held when the turn began, and still is, has used up a turn of the
    // hold.
    if (heldAtStart && heldAtStart->IsHeld()) {
        if (fight.holds.EndHeldTurn(*heldAtStart)) attacks.Eliminate(*heldAtStart, FallCause::Pinfall);
        Resolve();
    }
    // A boost counts the turns in which he could strike, whoever has given it.
    for (PlayerState& player : state.teams.Get(side).GetStanding()) player.statusEffects.ProcessDamageBoost();
    // While extra turns remain, the turn count, the closing passives and the cooldown wait for the
    // last of them. A turn cut short is closed at once, as `GetNextSide` then drops the extra
    // turns.
    if (state.ExtraTurnCount < 1 || IsTurnCutShort()) {
        if (!heldAtStart && !wasSkipped) IncrementTurnCount(side);
        if (!heldAtStart) co_await PlayPassives(side, AbilityBattlePhase::TurnEnd);
        state.SetCooldown(side);
        statuses.TellChanges();
    }
    // A turn without a tap is still open on the board.
    if (!fight.game.HasTurnBegun()) co_return;
    co_await WaitForRest();
    fight.game.SettleAndEndTurn();
}

// Eliminations come first, so that no pin starts once a side is beaten.
void FightTurns::Resolve() {
    attacks.CheckForEliminations();
    statuses.TellChanges();
    if (!fight.state.IsEitherSideBeaten()) fight.holds.StartPinIfDue();
}

void FightTurns::IncrementTurnCount(PlayerType side) {
    for (PlayerState& player : fight.state.teams.Get(side).GetStanding()) {
        ++player.TurnCount;
        if (fight.log) fight.log->OnTurnCounted(player);
    }
}

// The order matters: an active wrestler who is pinned or held gets that kind even if nobody on his
// side can act. A side with nobody standing counts as skipped.
TurnRecord::Kind FightTurns::GetTurnKind(PlayerType side) const {
    const TeamInfo& team = fight.state.teams.Get(side);
    if (team.GetActive().pinned) return TurnRecord::Kind::Pinned;
    if (team.GetActive().inSubmission) return TurnRecord::Kind::Held;
    if (std::ranges::none_of(team.GetStanding(), &PlayerState::CanAct)) return TurnRecord::Kind::Skipped;
    return fight.state.takingExtraTurn ? TurnRecord::Kind::Extra : TurnRecord::Kind::Normal;
}

// A wrestler who covers or holds another has his hands full.
bool FightTurns::IsTurnCutShort() const {
    return fight.state.IsEitherSideBeaten() || fight.GetActive(!fight.state.currentSide).IsHeld();
}

PlayerType FightTurns::GetNextSide() {
    FightState& state = fight.state;
    state.takingExtraTurn = false;
    if (state.ExtraTurnCount > 0 && !IsTurnCutShort()) {
        state.DecrementExtraTurnCount();
        if (fight.log) ++fight.log->GetStats(fight.GetActive(state.currentSide)).extraTurnsTaken;
        return state.currentSide;
    }
    state.ExtraTurnCount = 0;
    // A hold decides who is next: the held wrestler's side plays, even if it has just had its
    // turn.
    const PlayerState* held = fight.holds.GetHeld();
    return held ? held->Type : !state.currentSide;
}

// If several moves are ready, the last one found is kept. If none is, an earlier missed move stays
// until the user plays a move.
void FightTurns::NoteReadyMove(PlayerState& player) {
    for (const int slot : player.GetUseableAbilitySlots()) {
        const AbilityState& move = *player.AbilitySet[slot];
        if (runner.CanUse(player, move)) missedMove = &move;
    }
}

// The state and the board each keep the side, so both are set here together.
void FightTurns::SetCurrentSide(PlayerType side) {
    fight.state.currentSide = side;
    fight.game.GetBoard().currentPlayerIndex = static_cast<int>(side);
}

// The opponents' states follow the user's in the same order.
void FightTurns::SetGameState(GameState usersState) {
    constexpr int statesOfSide = static_cast<int>(GameState::P2Cooldown) - static_cast<int>(GameState::P1Cooldown);
    fight.state.gameState = GameState(static_cast<int>(usersState) + GetCurrentPlayerIndex() * statesOfSide);
}
