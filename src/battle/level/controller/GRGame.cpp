#include "battle/level/controller/GRGame.h"

#include "battle/board/tables/LevelData.h"
#include "battle/board/view/BoardView.h"
#include "battle/controller/BattleEvents.h"
#include "battle/level/controller/BoosterSupply.h"
#include "battle/level/rules/LevelRun.h"
#include "battle/level/rules/tables/PowerData.h"
#include "core/util/Guid.h"
#include "engine/templates/Fields.h"
#include "inventory/tables/ConsumableData.h"
#include "profile/tables/CurrencyData.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/WrestlerData.h"
#include "ui/framework/screens/UIManager.h"

COMPONENT(GRGame);

namespace {

GameState GetStateOfPlay(LevelPhase phase) {
    switch (phase) {
    case LevelPhase::PreGamePowerups: return GameState::PreGamePowerups;
    case LevelPhase::Turn: return GameState::Turn;
    case LevelPhase::PlayingMove: return GameState::PlayingMove;
    case LevelPhase::UsingPower: return GameState::UsingPower;
    case LevelPhase::ChoosingTarget: return GameState::AbilityUserInput;
    case LevelPhase::UsingPowerup: return GameState::UsingPowerup;
    default: return GameState::Idle;
    }
}

}  // namespace

void GRGame::Describe(Fields& f) {
    Singleton::Describe(f);
    FIELDS(f, view, gameState, gameEndType, Continues);
    ACTIONS(f, CheatWinGame, CheatLoseGame);
}

void GRGame::OnFirstFrame() {
    leading = StartRoutine(Start());
}

void GRGame::OnFrame() {
    view->isPaused = UIManager::Instance()->GetScreenCount() > 0;
    if (gameState == GameState::Turn) FollowRun();
}

PZGame& GRGame::GetGame() const {
    return run->game;
}

int GRGame::GetMovesLeft() const {
    return run ? run->GetMovesLeft() : 0;
}

int GRGame::GetStarsToReward() const {
    return run ? run->GetStarsToReward() : 0;
}

std::span<const int> GRGame::CollectedSpawnItemIndices() const {
    return run ? run->game.GetBlastTallies().GetCollectedSpawnItemIndices() : std::span<const int>();
}

GameState GRGame::GetCurrentGameState() const {
    return gameState == GameState::Turn ? GetStateOfPlay(run->GetPhase()) : gameState;
}

bool GRGame::IsInBattle() const {
    return view->HasGame();
}

bool GRGame::InBonusStage() const {
    return gameState == GameState::BonusStage;
}

bool GRGame::CanAcceptUserInput(bool ignoreAbility) const {
    const GameState state = GetCurrentGameState();
    return state == GameState::Turn || (state == GameState::AbilityUserInput && !ignoreAbility);
}

bool GRGame::CheckForPowerUsage() {
    if (!CanAcceptUserInput(true) || !run->power.CheckForPowerUsage()) return false;
    Analytics::TrackBattleAction("use power");
    return true;
}

void GRGame::UsePowerup(std::string boosterId) {
    if (!CanAcceptUserInput(true)) return;
    if (std::optional<Booster> booster = BoosterSupply::FindBooster(boosterId))
        run->boosters.UsePowerup(std::move(*booster));
}

void GRGame::BoughtPowerup(const CurrencyData& currency, int amount) {
    const ConsumableData* consumable = ConsumableDataManager::Instance().GetFromCurrencyId(currency.ID);
    const std::optional<Booster> booster = consumable ? BoosterSupply::FindBooster(consumable->ID) : std::nullopt;
    if (!booster) return;
    powerupBuyTally[booster->id] += amount;
    Analytics::TrackBoost(consumable->ID, Analytics::BoostTrackingType::Purchase, -1, NewGuid());
}

void GRGame::BackgroundClicked() {
    if (InBonusStage()) run->bonusStage.Skip();
}

void GRGame::CheatWinGame() {
    if (CanAcceptUserInput(true)) run->turns.ForceEnding(true);
}

void GRGame::CheatLoseGame() {
    if (CanAcceptUserInput(true)) run->turns.ForceEnding(false);
}

void GRGame::TrackBoardAction(const BoardChange& change) {
    const bool isMissed = change.kind == BoardChange::Kind::Shaken && IsColoredGem(change.look.gemType);
    if (isMissed && std::exchange(missedPiece, change.piece) != change.piece)
        Analytics::TrackBattleAction("attempt invalid match");
    if (change.kind != BoardChange::Kind::Matched) return;
    missedPiece = 0;
    Analytics::TrackBattleAction(IsPowerGem(change.look.gemType) ? "use power gem" : "make match");
}

int GRGame::GetLevelIndex() const {
    return levelData ? levelData->LevelIndex : -1;
}

std::string GRGame::GetCurrentWrestlerName() const {
    return wrestler ? wrestler->Form->Name() : "";
}

float GRGame::GetScoreMultiplier() const {
    return run ? run->effects.GetScoreMultiplier() : 1;
}

float GRGame::GetPowerBoostAmount() const {
    const PowerData* power = run ? run->power.state.powerData : nullptr;
    return power ? run->effects.GetPowerBoostAmount(power->Cost) : 0;
}
