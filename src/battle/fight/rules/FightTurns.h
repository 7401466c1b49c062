#pragma once

#include "battle/fight/rules/Fight.h"
#include "battle/fight/rules/FightRules.h"
#include "battle/fight/rules/WaveEvents.h"
#include "battle/fight/rules/abilities/MoveRunner.h"
#include "battle/fight/rules/parts/ComputerPlayer.h"
#include "battle/fight/rules/parts/FightAttacks.h"
#include "battle/fight/rules/parts/FightWaves.h"
#include "battle/fight/rules/parts/StatusWatcher.h"

/// The order of a fight: its waves, the sides' turns, and what happens in a turn. It is one routine that waits for the
/// board, the stage, a running move or the player. It waits for the board and the stage before anything changes the
/// board, so a fight goes the same way however long its show takes. `FightDirector` is its public face.
class FightTurns final : public Object, BattleHooks {
public:
    /// What the side whose turn it is has decided to do.
    struct Order {
        enum class Kind {
            Tapped,  ///< the board is playing the tap out
            Move,
            Consumable,
            AskAgain,  ///< something that keeps the turn has been done, such as a tag
            Pass,
        };

        Kind kind = Kind::AskAgain;
        int slot = -1;
    };

    Fight fight;
    FightWaves waves;
    MoveRunner runner{fight};
    ComputerPlayer computer{fight, runner};
    WaveEvents waveEvents;

    explicit FightTurns(FightSetup setup);
    ~FightTurns() override;

    void Start(FightStage* stage);
    /// Runs the routine and the stage until both wait, and tells whether either has got any further.
    bool Update();
    bool IsOver() const { return fight.state.isMatchOver && fight.cues.IsIdle(); }
    FightPrompt GetPrompt() const;
    const AbilityState* GetMissedMove() const { return missedMove; }

    /// Answers the prompt `Turn`.
    void Give(Order given);
    /// Answers the prompt `Revival`.
    void AnswerRevival(bool isRevived);
    /// Ends the fight as lost, wherever it stands.
    void Abandon(OutcomeTrigger trigger);

private:
    // FightTurns.cpp: the fight and its waves.
    Routine PlayFight();
    Routine PlayWave();
    Routine OfferRevival();
    Routine RaiseWaveEvent(bool isBefore);
    Routine WaitForRest();
    bool HaveUsersLost() const;
    void EndFight(PlayerType winner);
    void TellPrompt();

    // FightTurns.Turn.cpp: one turn.
    Routine PlayTurn(PlayerType side);
    Routine OpenTurn(PlayerType side);
    Routine Decide();
    Routine OpenBoard();
    Routine PlayTap();
    Routine PlayMove(PlayerState* owner, AbilityState* move, int consumableSlot);
    Routine PlayPassives(PlayerType side, AbilityBattlePhase phase);
    Routine CloseTurn(PlayerState* heldAtStart, bool wasSkipped);
    void SetCurrentSide(PlayerType side);
    void NoteReadyMove(PlayerState& player);
    void ProcessStatusEffects(PlayerType side);
    void Resolve();
    void IncrementTurnCount(PlayerType side);
    TurnRecord::Kind GetTurnKind(PlayerType side) const;
    bool IsTurnCutShort() const;
    PlayerType GetNextSide();
    void SetGameState(GameState usersState);

    // The board asks these. It stays `Ready` until the routine has decided how things go on.
    int GetCurrentPlayerIndex() const override { return static_cast<int>(fight.state.currentSide); }
    int GetPlayerTurnCount(const PZGame&) const override { return fight.GetActive(fight.state.currentSide).TurnCount; }
    bool CanAcceptUserInput() const override { return awaited == FightPrompt::Turn; }
    void OnMoveMade() override { Give({Order::Kind::Tapped}); }
    void OnBlockDestroyed(const PZGameBlock& block, const Hit& hit) override;
    void OnReady(PZGame&) override {}
    void OnSettled(PZGame&) override {}

    FightAttacks attacks{fight};
    StatusWatcher statuses{fight};
    Clock clock;
    Scheduler scheduler{clock};
    RoutineHandle flow;

    /// What the routine waits for from the player, and what the stage has last been told of it.
    FightPrompt awaited = FightPrompt::None;
    FightPrompt toldPrompt = FightPrompt::None;
    Order order;
    /// The gems that have been cleared since the last attack.
    GemHaul haul;
    std::array<int, 2> turnsBegun = {};
    const AbilityState* missedMove = nullptr;
};
