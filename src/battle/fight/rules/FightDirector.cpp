#include "battle/fight/rules/FightDirector.h"

#include "battle/board/rules/powers/GemModifiers.h"
#include "battle/fight/rules/FightTurns.h"
#include "inventory/rules/ConsumableUsefulness.h"
#include "inventory/tables/ConsumableData.h"

namespace {

using enum FightRefusal;
using Order = FightTurns::Order;

FightSituation::Team GetMeters(const TeamInfo& team) {
    FightSituation::Team meters;
    for (const PlayerState& player : team.GetStanding()) {
        std::vector<FightSituation::Meter>& own = meters.emplace_back();
        for (const std::optional<AbilityState>& move : player.AbilitySet) {
            if (move) own.push_back({move->Item.Form->CostType, move->CostFilled, move->MaxFillAmount});
        }
    }
    return meters;
}

/// A lesson wants to see one tap, and nothing else.
bool IsTapForced(Fight& fight) {
    return fight.game.GetScript().IsForcingMove();
}

/// What a tag and the choice of a target have in common.
FightRefusal CanEnterRing(const Fight& fight, PlayerType side, int teamIndex) {
    const TeamInfo& team = fight.state.teams.Get(side);
    if (teamIndex < 0 || teamIndex >= std::ssize(team.players)) return NoSuchThing;
    if (team.players[teamIndex]->Eliminated()) return Eliminated;
    if (teamIndex == team.activeIndex) return AlreadyInRing;
    return fight.holds.GetHeld() ? Held : None;
}

}  // namespace

FightDirector::FightDirector(FightSetup setup) : turns(std::make_unique<FightTurns>(std::move(setup))) {}

FightDirector::~FightDirector() = default;

void FightDirector::Start(FightStage* stage) {
    turns->Start(stage);
}

void FightDirector::Update() {
    turns->Update();
}

void FightDirector::RunToEnd() {
    do GetGame().RunToEnd();
    while (turns->Update());
}

bool FightDirector::IsOver() const {
    return turns->IsOver();
}

const FightState& FightDirector::GetState() const {
    return turns->fight.state;
}

const PlayerState& FightDirector::GetActive(PlayerType side) const {
    return turns->fight.GetActive(side);
}

PlayerType FightDirector::GetCurrentSide() const {
    return GetState().currentSide;
}

FightPrompt FightDirector::GetPrompt() const {
    return turns->GetPrompt();
}

WaveRecord FightDirector::GetWave() const {
    return turns->waves.GetWave();
}

const PinMeter& FightDirector::GetPinMeter() const {
    return turns->fight.pinMeter;
}

const FightBuffs& FightDirector::GetBuffs() const {
    return *turns->fight.buffs;
}

int FightDirector::GetPinsSuffered(PlayerType side) const {
    return GetState().teams.Get(side).pinnedCount;
}

const AbilityState* FightDirector::GetMissedMove() const {
    return turns->GetMissedMove();
}

int FightDirector::GetTagCooldown(PlayerType side) const {
    return GetState().teams.Get(side).tagCooldown;
}

int FightDirector::GetBestTeammateIndex(PlayerType side) const {
    return turns->fight.targets.GetBestTeammateIndex(side, true);
}

int FightDirector::GetGemDamage(const PlayerState& player, const PZGameBlock& gem) const {
    const int playerIndex = static_cast<int>(player.Type);
    return GemModifiers::GetYield(gem, playerIndex).damage *
           FightRules::GetGemDamage(player, gem.GetGemType(), gem.GetGemModifier(playerIndex));
}

Usefulness FightDirector::IsUsefulInBattle(const ConsumableData& consumable) const {
    const BattleTeams& teams = GetState().teams;
    const auto teamSize = static_cast<int>(teams.Get(PlayerType::User).players.size());
    const Usefulness forLoot = IsUsefulForLoot(consumable, GetState().terms.hasLootBoxes, teamSize);
    if (!forLoot) return forLoot;
    return ::IsUsefulInBattle(consumable, {turns->fight.game.GetBoard(), GetMeters(teams.Get(PlayerType::User)),
                                           GetMeters(teams.Get(PlayerType::Opponent))});
}

const AIvsAILog* FightDirector::GetLog() const {
    return turns->fight.log.get();
}

PZGame& FightDirector::GetGame() {
    return turns->fight.game;
}

std::shared_ptr<PZGame> FightDirector::ShareGame() {
    return {shared_from_this(), &GetGame()};
}

Fight& FightDirector::GetFight() {
    return turns->fight;
}

WaveEvents& FightDirector::GetWaveEvents() {
    return turns->waveEvents;
}

FightRefusal FightDirector::Tap(CellIndex cell) {
    if (GetPrompt() != FightPrompt::Turn) return NotNow;
    if (!GetGame().GetBoard().GetCells().Contains(cell)) return NoSuchThing;
    const PZGame::MoveResult result = GetGame().Tap(cell);
    if (result == PZGame::MoveResult::Played) return None;
    return result == PZGame::MoveResult::NotNow ? NotNow : NoSuchThing;
}

FightRefusal FightDirector::CanUseMove(int slot) const {
    if (GetPrompt() != FightPrompt::Turn || IsTapForced(turns->fight)) return NotNow;
    PlayerState& player = turns->fight.GetActive(GetCurrentSide());
    const AbilityState* move = player.GetAbilityState(slot);
    if (!move) return NoSuchThing;
    if (!player.IsAbilityEligible(*move)) return player.IsHeld() ? Held : NotHeld;
    if (player.IsStunned()) return Stunned;
    if (move->CurrentCooldown > 0) return CoolingDown;
    if (!move->CanBeUsed()) return NotCharged;
    return turns->runner.CanUse(player, *move) ? None : NoEffect;
}

FightRefusal FightDirector::UseMove(int slot) {
    const FightRefusal refusal = CanUseMove(slot);
    if (refusal == None) turns->Give({Order::Kind::Move, slot});
    return refusal;
}

FightRefusal FightDirector::CanUseConsumable(int slot) const {
    if (GetPrompt() != FightPrompt::Turn || IsTapForced(turns->fight)) return NotNow;
    const TeamInfo& team = GetState().teams.Get(GetCurrentSide());
    if (slot < 0 || slot >= std::ssize(team.Consumables)) return NoSuchThing;
    const TeamInfo::ConsumableInfo& consumable = team.Consumables[slot];
    if (consumable.count < 1) return NoneLeft;
    if (consumable.abilityState.IsDefensive() && !team.GetActive().IsHeld()) return NotHeld;
    const bool isUseful = IsUsefulInBattle(*ConsumableDataManager::Instance().GetData(consumable.consumableId)) &&
                          turns->runner.CanUse(team.GetActive(), consumable.abilityState);
    return isUseful ? None : NoEffect;
}

FightRefusal FightDirector::UseConsumable(int slot) {
    const FightRefusal refusal = CanUseConsumable(slot);
    if (refusal != None) return refusal;
    turns->fight.state.teams.Get(GetCurrentSide()).ReduceConsumableCount(slot, 1);
    turns->Give({Order::Kind::Consumable, slot});
    return None;
}

FightRefusal FightDirector::CanTag(int teamIndex) const {
    if (GetPrompt() != FightPrompt::Turn || IsTapForced(turns->fight)) return NotNow;
    const FightRefusal refusal = CanEnterRing(turns->fight, GetCurrentSide(), teamIndex);
    return refusal == None && GetTagCooldown(GetCurrentSide()) > 0 ? CoolingDown : refusal;
}

FightRefusal FightDirector::Tag(int teamIndex) {
    const FightRefusal refusal = CanTag(teamIndex);
    if (refusal != None) return refusal;
    turns->Give({});
    turns->fight.targets.BringIntoRing(*GetState().teams.Get(GetCurrentSide()).players[teamIndex],
                                       TagRecord::Cause::Tagged);
    return None;
}

FightRefusal FightDirector::CanChooseTarget(int teamIndex) const {
    if (GetPrompt() != FightPrompt::Turn || IsTapForced(turns->fight)) return NotNow;
    const FightRefusal refusal = CanEnterRing(turns->fight, !GetCurrentSide(), teamIndex);
    if (refusal != None) return refusal;
    return turns->fight.targets.IsProtected(*GetState().teams.Get(!GetCurrentSide()).players[teamIndex]) ? Protected
                                                                                                         : None;
}

FightRefusal FightDirector::ChooseTarget(int teamIndex) {
    const FightRefusal refusal = CanChooseTarget(teamIndex);
    if (refusal != None) return refusal;
    turns->Give({});
    turns->fight.targets.BringIntoRing(*GetState().teams.Get(!GetCurrentSide()).players[teamIndex],
                                       TagRecord::Cause::CalledOut);
    return None;
}

const CellSelection* FightDirector::GetSelection() const {
    const MoveSelection* selection = turns->runner.GetSelection();
    return selection ? &selection->cells : nullptr;
}

const AbilityItem* FightDirector::GetSelectingMove() const {
    const MoveSelection* selection = turns->runner.GetSelection();
    return selection ? selection->move : nullptr;
}

FightRefusal FightDirector::ToggleCell(CellIndex cell) {
    if (GetPrompt() != FightPrompt::Selection) return NotNow;
    return turns->runner.TogglePick(cell) ? None : NoSuchThing;
}

FightRefusal FightDirector::ClearSelection() {
    if (GetPrompt() != FightPrompt::Selection) return NotNow;
    turns->runner.ClearPicks();
    return None;
}

FightRefusal FightDirector::ConfirmSelection() {
    return turns->runner.ConfirmPicks() ? None : NotNow;
}

FightRefusal FightDirector::Revive() {
    if (GetPrompt() != FightPrompt::Revival) return NotNow;
    turns->AnswerRevival(true);
    return None;
}

FightRefusal FightDirector::DeclineRevival() {
    if (GetPrompt() != FightPrompt::Revival) return NotNow;
    turns->AnswerRevival(false);
    return None;
}

FightRefusal FightDirector::GiveUp() {
    if (GetState().isMatchOver) return NotNow;
    turns->Abandon(OutcomeTrigger::quit);
    return None;
}

void FightDirector::SetAIvsAI(bool isComputerPlaying) {
    turns->fight.state.playerControlTypes = {isComputerPlaying ? PlayerControlType::CPU : PlayerControlType::Human,
                                             PlayerControlType::CPU};
}

void FightDirector::QueueForcedAIMove(CellIndex cell) {
    turns->computer.QueueForcedAIMove(cell);
}

bool FightDirector::CharacterJoin(std::string_view wrestlerID) {
    return !GetState().isMatchOver && turns->waves.CharacterJoin(wrestlerID);
}

bool FightDirector::CharacterLeave(std::string_view wrestlerID) {
    // At any other time his move or his blow may be under way.
    const GameState state = GetState().gameState;
    const bool isAtRest = GetPrompt() == FightPrompt::Turn || state == GameState::PreWaveEvent ||
                          state == GameState::PostWaveP2DefeatedEvent;
    return isAtRest && turns->waves.CharacterLeave(wrestlerID);
}

const std::vector<WrestlerPtr>& FightDirector::GetUsers() const {
    return turns->waves.GetUsers();
}

std::unique_ptr<FightDirector> PlayByComputer(FightSetup setup) {
    auto fight = std::make_unique<FightDirector>(std::move(setup));
    fight->SetAIvsAI(true);
    fight->Start();
    fight->RunToEnd();
    return fight;
}
