#pragma once

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/rules/powers/DWBattleEffect.h"
#include "battle/level/rules/BonusStage.h"
#include "battle/level/rules/Boosters.h"
#include "battle/level/rules/ItemDrops.h"
#include "battle/level/rules/TurnCycle.h"
#include "battle/level/rules/WrestlerPower.h"

class LevelData;
struct BuyMoveBonusEntry;

/// All that an attempt at a level is made from.
struct LevelSetup {
    std::shared_ptr<const LevelBoardDef> board;
    uint64_t seed = 0;
    /// It gives the star scores and the drops. A board can be played without one.
    const LevelData* level = nullptr;
    /// Null for a wrestler without a power.
    const PowerData* power = nullptr;
    /// Without it, boosters are free.
    Boosters::Payment payForBooster;
    /// Says which of the level's drops this player has no use for. Without it, all may drop.
    ItemDrops::Filter isNeedlessDrop;
};

/// What the player brings into a level. It acts once, before the first move.
struct PreGameBoosts {
    /// They are paid for already.
    std::vector<Booster> boosters;
    /// A trial character starts with a full power.
    bool startsCharged = false;
    /// The power gems of a running win streak, such as "Power_ClearLine:2,Power_ClearColor:1".
    std::string winStreakGems;
};

/// One attempt at a level, from the first fill to the end of the bonus stage, without a scene. All of it runs on the
/// board's clock, and its events are raised from there: a listener may call the run, but must not destroy it.
/// To start again, make a new one.
class LevelRun final : public BattleHooks, public std::enable_shared_from_this<LevelRun> {
public:
    BattleEffects effects;
    PZGame game;
    TurnCycle turns;
    ItemDrops drops;
    WrestlerPower power;
    Boosters boosters;
    BonusStage bonusStage;

    /// Throws when an obstacle or a tile of the board cannot read its keys.
    explicit LevelRun(LevelSetup setup);
    ~LevelRun() override;

    /// The game for `BoardView::Show`, which starts it. It keeps this run alive, so the run must be in a `shared_ptr`.
    std::shared_ptr<PZGame> ShareGame() { return {shared_from_this(), &game}; }
    LevelPhase GetPhase() const { return turns.GetPhase(); }

    /// In `Waiting`: applies the boosts and begins the first turn.
    void Begin(PreGameBoosts boosts = {});
    /// In `OutOfMoves`: goes on with the moves that were bought, after the bonus gems have been placed. A level
    /// that is `Finished` can be played on in the same way; then only its moves end it.
    void ContinueGame(int extraMovesToGive, const BuyMoveBonusEntry& bonus);
    /// Ends the run where it stands, because the player has left it.
    void Stop();

    /// A negative count takes moves away, but never the last one.
    void AddExtraMoves(int count);
    int GetContinues() const { return continues; }
    /// It is -1 without a limit. The bonus stage does not lower it.
    int GetMovesLeft() const { return game.GetMovesLeft(); }
    /// What the move counter shows: the bonus stage counts it down.
    int GetMovesShown() const { return GetMovesLeft() - bonusStage.GetUsedMoves(); }

    /// Null for a board that is played without a row.
    const LevelData* GetLevelData() const { return level; }
    /// The board's own thresholds, else those of the level's row; none without either.
    std::optional<std::array<int, 3>> GetStarScores() const;
    int GetStarsToReward() const;
    /// The spawn items to report: all that were collected after a win, and after a loss only captured shards.
    std::vector<int> GetCollectedSpawnsEarned(bool won) const;
    /// Whether the win streak's gems all found a cell.
    bool IsStreakBonusApplied() const { return isStreakBonusApplied; }

    // The board asks these.

    std::optional<ItemDrop> CheckForItemDrop() override { return drops.CheckForItemDrop(); }
    bool IsCharacterShard(int spawnItemIndex) const override { return drops.IsCharacterShard(spawnItemIndex); }
    const BattleEffects* GetBattleEffects() const override { return &effects; }
    bool CanAcceptUserInput() const override { return GetPhase() == LevelPhase::Turn; }
    void OnMoveMade() override;
    void OnBlockDestroyed(const PZGameBlock& block, const Hit& hit) override;
    void OnReady(PZGame&) override;
    void OnSettled(PZGame&) override;
    void OnStuck() override;

private:
    static Routine ApplyBoosts(LevelRun* run, PreGameBoosts boosts);

    const LevelData* level;
    int continues = 0;
    bool isStreakBonusApplied = false;
};
