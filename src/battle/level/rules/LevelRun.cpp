/*
 * Joins the board, the turn phases, the drops, the power, the boosters and the bonus stage into
 * one attempt at a level. The board reports through the `BattleHooks` overrides, which mostly pass
 * control to `TurnCycle` or, once the level is won, to `BonusStage`. What the run itself does to
 * the board, the boosts before the first turn and the gems after a purchase, goes through
 * `TurnCycle::RunAction`. `Begin` works only in `Waiting`, and `ContinueGame` only after the level
 * has ended in `OutOfMoves` or `Finished`.
 */
#include "battle/level/rules/LevelRun.h"

#include "battle/board/tables/LevelData.h"
#include "battle/level/rules/BuyMoveBonusEntry.h"
#include "battle/level/rules/powers/DWPowerScripts.h"
#include "battle/level/rules/powers/DWPowerupScripts.h"
#include "battle/level/rules/powers/PowerParams.h"
#include "battle/level/rules/tables/PowerData.h"
#include "core/json/EnumReaders.h"
#include "core/params/MiscParams.h"
#include "core/util/Strings.h"
#include "engine/base/Guard.h"

namespace {

PZGame::Options MakeOptions(const LevelSetup& setup, BattleHooks& hooks) {
    return {.gameMode = QZUtils::LoadEnum(setup.board->keys, "gameMode", GameMode::Tap1ToMatch2),
            .seed = setup.seed,
            .allowDiagonalDropping = QZUtils::LoadBool(setup.board->keys, "allowDiagonalDropping", false),
            .hooks = &hooks};
}

ItemDrops::Groups GetDropGroups(const LevelData* level) {
    return level ? ItemDrops::Groups(level->LevelSpawnItems) : ItemDrops::Groups();
}

/// A power that no wrestler has, which turns gems into those of the list. An unknown one costs only itself.
PowerData MakeGift(std::string script, std::string_view gems) {
    PowerData gift;
    gift.PowerScript = std::move(script);
    for (const std::string& entry : Split(gems, ',')) {
        Guarded(nullptr, "Reading a gift of gems", [&] {
            // Called only as a test, and its result is dropped: when it throws, the entry is not
            // appended below.
            PowerParams::ReadConversions(entry);
            gift.Param1 += entry + ",";
        });
    }
    return gift;
}

// Takes the text by value, because the work goes on after the temporary string in `ContinueGame`
// is gone.
Routine DropBonuses(LevelRun* run, std::string gems) {
    const PowerData gift = MakeGift("ConvertGemsForBonuses", gems);
    const PowerShot shot = DWPowerScripts::Aim(*run, gift);
    co_await DWPowerScripts::Act(run, shot);
}

}  // namespace

// The drops get the inverted seed, so their random sequence starts from another value than the
// board's, yet the same setup repeats both. The parts hold references to each other, so their
// order in the class matters: `game` and `effects` come before `turns`.
LevelRun::LevelRun(LevelSetup setup)
    : game(setup.board, MakeOptions(setup, *this)),
      turns(game, effects),
      drops(GetDropGroups(setup.level), *setup.board->content, ~setup.seed, setup.isNeedlessDrop),
      power(*this, setup.power),
      boosters(*this, std::move(setup.payForBooster)),
      bonusStage(game, turns),
      level(setup.level) {}

LevelRun::~LevelRun() {
    // The board's routines point at the other parts, which go before the board does.
    game.StopGame();
}

void LevelRun::Begin(PreGameBoosts boosts) {
    if (GetPhase() == LevelPhase::Waiting) turns.RunAction(LevelPhase::PreGamePowerups, ApplyBoosts(this, boosts));
}

Routine LevelRun::ApplyBoosts(LevelRun* run, PreGameBoosts boosts) {
    for (const Booster& booster : boosts.boosters) {
        const DWPowerupScripts::Script* script = DWPowerupScripts::Find(booster.script);
        // A booster that needs a target is skipped, because nobody can aim before the first turn.
        if (!script || script->getReach) continue;
        run->boosters.usedBeforeGame.Raise(booster);
        co_await script->act(run, booster, noCell);
        co_await Seconds(run->game.GetTimes().preGameStep);
    }
    // This stands before the early return, so a trial character is charged even without streak
    // gems.
    if (boosts.startsCharged) run->power.state.MaxOutPowerCharge();
    if (boosts.winStreakGems.empty()) co_return;

    const PowerData gift = MakeGift("ConvertGemsOrColorClear", boosts.winStreakGems);
    PowerShot shot = DWPowerScripts::Aim(*run, gift);
    shot.windUpSeconds = MiscParams::DesperateBuyGemConversionInitialDelay();
    // Compares with the gift's own list, not the text that came in, so an unreadable entry does
    // not count as a gem without a cell.
    run->isStreakBonusApplied = std::ssize(shot.targets) == DWPowerScripts::GetNumberOfDrops(gift.Param1);
    run->power.winStreakFired.Raise(shot);
    co_await Seconds(shot.windUpSeconds);
    co_await DWPowerScripts::Act(run, shot);
}

void LevelRun::ContinueGame(int extraMovesToGive, const BuyMoveBonusEntry& bonus) {
    if (GetPhase() == LevelPhase::Finished) {
        bonusStage.PlayOn();
        // From here on `HandTurnOn` no longer looks at the goals. Otherwise the goals that are
        // already met would end the level again at once.
        turns.PlayOn();
    } else if (GetPhase() != LevelPhase::OutOfMoves) {
        return;
    }
    ++continues;
    // The moves must be there before the gems drop. When the board settles, `HandTurnOn` would
    // otherwise find 0 moves and go back to `OutOfMoves`.
    AddExtraMoves(extraMovesToGive);
    turns.RunAction(LevelPhase::DroppingBonuses, DropBonuses(this, bonus.ToString()));
}

void LevelRun::Stop() {
    game.StopGame();
    // `SetPhase` never leaves `Stopped`, so later calls from the board or a payment cannot revive
    // the run.
    turns.SetPhase(LevelPhase::Stopped);
}

void LevelRun::AddExtraMoves(int count) {
    // With 3 moves left, a count of -5 is raised to 1 - 3 = -2, which leaves 1. With 0 left, at
    // least 1 is added. A negative number of moves means no limit, and stays as it is.
    if (GetMovesLeft() >= 0) game.AddExtraMoves(std::max(count, 1 - GetMovesLeft()));
}

std::optional<std::array<int, 3>> LevelRun::GetStarScores() const {
    if (level) return game.GetBoard().GetStarScores(level->StarScores);
    return game.GetLevel().overrideStarScores;
}

int LevelRun::GetStarsToReward() const {
    const std::optional<std::array<int, 3>> thresholds = GetStarScores();
    return thresholds ? game.GetBoard().GetStarCount(*thresholds) : 0;
}

std::vector<int> LevelRun::GetCollectedSpawnsEarned(bool won) const {
    std::vector<int> earned = game.GetBlastTallies().GetCollectedSpawnItemIndices();
    const bool capturesShards = effects.ContainsBattleEffect<DWBattleEffectShardCapture>();
    // After a loss, without the shard capture effect the whole list is emptied; with it, only the
    // shards stay.
    if (!won) std::erase_if(earned, [&](int index) { return !capturesShards || !drops.IsCharacterShard(index); });
    return earned;
}

void LevelRun::OnMoveMade() {
    turns.SetPhase(LevelPhase::PlayingMove);
}

void LevelRun::OnBlockDestroyed(const PZGameBlock& block, const Hit&) {
    // Gems that go off after the win, as in the bonus stage, do not charge the power.
    if (!turns.IsWon()) power.state.OnBlockDestroyed(block);
}

void LevelRun::OnReady(PZGame&) {
    // Only the first fill leads to `Waiting`. Later calls hand the turn on.
    GetPhase() == LevelPhase::Filling ? turns.SetPhase(LevelPhase::Waiting) : turns.HandTurnOn();
}

void LevelRun::OnSettled(PZGame&) {
    if (turns.IsWon()) return bonusStage.OnSettled();
    // In `Waiting` the first turn must not begin by itself, because `Begin` has still to apply the
    // boosts.
    if (GetPhase() != LevelPhase::Waiting) turns.HandTurnOn();
}

void LevelRun::OnStuck() {
    turns.SetPhase(LevelPhase::Stuck);
}
