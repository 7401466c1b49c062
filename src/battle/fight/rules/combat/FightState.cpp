#include "battle/fight/rules/combat/FightState.h"

#include <cmath>

#include "core/params/MiscParams.h"
#include "superstars/rules/WrestlerItem.h"

void FightState::SetCooldown(PlayerType sideThatMoved) {
    for (const std::unique_ptr<PlayerState>& player : teams.Get(sideThatMoved).players) {
        if (!player->Eliminated()) player->statusEffects.RemoveFinishedStatusEffects();
    }
    gameState = sideThatMoved == PlayerType::User ? GameState::P2Cooldown : GameState::P1Cooldown;
}

int FightState::GetTagCooldown(const PlayerState& player) {
    return std::max(MiscParams::TagCooldown() + player.GetBuffs().GetTagCounterReduce(MiscParams::TagCooldown()), 0);
}

void FightState::IncrementExtraTurnCount(int count) {
    using enum AbilityBattlePhase;
    if (passiveBattlePhase != BattleStart && passiveBattlePhase != TurnEnd)
        ExtraTurnCount = std::min(ExtraTurnCount + count, 1);
}

void FightState::DecrementExtraTurnCount() {
    takingExtraTurn = true;
    --ExtraTurnCount;
}

void FightState::SetOutcomeTrigger(OutcomeTrigger trigger) {
    const bool isDecidedByFinisher = outcomeTrigger == OutcomeTrigger::finisher && trigger != OutcomeTrigger::none;
    if (!isMatchOver && !isDecidedByFinisher) outcomeTrigger = trigger;
}

void FightState::Win() {
    isMatchOver = true;
    gameEndType = GameEndType::win;
    gameState = GameState::P1Victory;
}

bool FightState::CanResurrect() const {
    return terms.canRevive && !IsCPU(PlayerType::User) && !isMatchOver &&
           !teams.Get(PlayerType::User).HasAvailableTeammate() && !GetRevivable().isGuest;
}

PlayerState& FightState::GetRevivable() const {
    const TeamInfo& users = teams.Get(PlayerType::User);
    return users.GetActive().isGuest ? *users.players.front() : users.GetActive();
}

void FightState::Resurrect() {
    GetRevivable().Resurrect();
    ++Continues;
    gameState = GameState::P1TurnBanner;
}

void FightState::DontResurrect(OutcomeTrigger trigger) {
    if (trigger != OutcomeTrigger::none) SetOutcomeTrigger(trigger);
    isMatchOver = true;
    gameEndType = GameEndType::lose;
    gameState = teams.Get(PlayerType::User).GetActive().inSubmission ? GameState::P1Defeated : GameState::Lost;
}

// Health counts with buffs in the fight, with gear in the roster, and without either where it is stored.
int FightState::GetHealthLost(const PlayerState& player) {
    const WrestlerItem& wrestler = *player.Wrestler;
    const double fullHealth = wrestler.HP();
    double healthLeft = 0;
    if (!player.Eliminated()) {
        const int regained = player.GetBuffs().GetHealthRegen(player.HP, wrestler.IsInjured());
        healthLeft = std::ceil((player.HP + regained) * fullHealth / player.MaxHP);
    }
    const double lost = std::max(player.MatchStartHP - healthLeft, 0.0);
    return static_cast<int>(std::ceil(lost * wrestler.HP_BASE() / fullHealth));
}
