#pragma once

#include "battle/fight/rules/combat/BattleTeams.h"
#include "battle/fight/rules/combat/GameState.h"
#include "core/time/DateTime.h"

enum class PlayerControlType { Human, CPU };

/// What one kind of match allows and another does not.
struct FightTerms {
    /// Whether the user's last wrestler may be revived.
    bool canRevive = true;
    /// Whether the health that the user's team keeps earns stars.
    bool earnsStars = true;
    bool allowsConsumables = true;
    bool hasLootBoxes = true;
    /// The fight goes on after it, and still counts for `grace`.
    std::optional<DateTime> deadline = {};
    std::chrono::seconds grace = {};
};

/// What only a tester makes the computer do. The developers' menu sets these (`WrestlerAnimDebug`).
struct TesterSwitches {
    /// It tags whenever it can.
    bool forcesTags = false;
    /// It has all its moves ready in each of its turns.
    bool chargesComputer = false;
};

/// Where a fight of two teams stands, without a scene: its combatants, its turn, and how it has ended.
class FightState {
public:
    const FightTerms terms;
    BattleTeams teams;
    GameState gameState = GameState::Intro;
    GameEndType gameEndType = GameEndType::none;
    bool isMatchOver = false;
    /// The first is for the user's side, the second for the opponents'.
    std::array<PlayerControlType, 2> playerControlTypes{PlayerControlType::Human, PlayerControlType::CPU};
    /// Whose turn it is.
    PlayerType currentSide = PlayerType::User;
    TesterSwitches testers;
    /// How often the user's wrestler has been revived.
    int Continues = 0;

    AbilityBattlePhase passiveBattlePhase = AbilityBattlePhase::None;
    /// At most one extra turn is pending.
    int ExtraTurnCount = 0;
    bool takingExtraTurn = false;
    /// In the closing phase after a win, the pin meter stands still.
    bool isInHealthCountdown = false;

    FightState(BattleTeams::LineUp users, BattleTeams::LineUp opponents, CombatConditions conditions,
               FightTerms terms = {})
        : terms(terms), teams(users, opponents, conditions) {}

    bool IsCPU(PlayerType side) const {
        return playerControlTypes[static_cast<size_t>(side)] == PlayerControlType::CPU;
    }

    /// The turn of this side is over: its finished effects go, and the other side is next.
    void SetCooldown(PlayerType sideThatMoved);
    /// The turns that his side must wait after he has tagged out.
    static int GetTagCooldown(const PlayerState& player);
    /// The passives at the start of a battle and at the end of a turn earn none.
    void IncrementExtraTurnCount(int count);
    void DecrementExtraTurnCount();

    OutcomeTrigger GetOutcomeTrigger() const { return outcomeTrigger; }
    /// A finisher yields only to `none`, and nothing changes once the match is over.
    void SetOutcomeTrigger(OutcomeTrigger trigger);

    bool IsEitherSideBeaten() const {
        return teams.Get(PlayerType::User).IsBeaten() || teams.Get(PlayerType::Opponent).IsBeaten();
    }
    void Win();
    /// Only a player's last wrestler can be revived, and only in the campaign.
    bool CanResurrect() const;
    /// Whoever fell last, or the first of the team in place of a guest.
    PlayerState& GetRevivable() const;
    void Resurrect();
    /// Ends the fight as lost. `none` leaves the outcome's trigger as it is.
    void DontResurrect(OutcomeTrigger trigger);

    /// What this combatant's wrestler has lost, on the scale of his stored health. It rolls the chance of what comes
    /// back after a match, so ask once.
    static int GetHealthLost(const PlayerState& player);

private:
    OutcomeTrigger outcomeTrigger = OutcomeTrigger::none;
};
