/*
 * Answers two kinds of questions about the level's spawn limits: whether a piece or tile must or
 * must not come now, and how many of a kind can still be expected. The first compares counts with
 * minimums and maximums; the second adds up what unbreakable pieces and spawners bring forth, then
 * cuts it down to the limits. No count is stored here: each answer is taken afresh from the game's
 * board and its tallies.
 */
#include "battle/board/rules/flow/SpawnLimits.h"

#include <algorithm>

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/rules/powers/DWBattleEffect.h"

namespace {

// Also what the forecasts return to their callers, so it must be tested for before any sum or
// minimum.
constexpr int unlimited = -1;

// A negative maximum means no limit, while 0 is reached from the start.
bool HasReached(int count, int maximum) {
    return maximum >= 0 && count >= maximum;
}

/// What the pieces that cannot be broken bring forth.
template <class CountOf>
int CountProduced(const PZGameBoard& board, CountOf countOf) {
    int produced = 0;
    for (const CellIndex cell : board.GetNonGems()) {
        const PZGameBlock& block = *board.GetBlock(cell);
        if (!block.IsInvincible()) continue;
        // One endless producer makes the whole sum endless; adding its -1 would instead lower the
        // total.
        if (countOf(block) < 0) return unlimited;
        produced += countOf(block);
    }
    return produced;
}

// Of 10 allowed with 4 existing, 6 are left: an unlimited supply becomes 6, a supply of 3 stays 3.
// With 12 existing the rest is held at 0, not -2.
int Cap(int produced, int existing, int maxSpawnsPerLevel) {
    if (maxSpawnsPerLevel < 0) return produced;
    const int left = std::max(maxSpawnsPerLevel - existing, 0);
    // `unlimited` is -1 and would win the minimum, so it is replaced by what is left.
    return produced == unlimited ? left : std::min(produced, left);
}

}  // namespace

bool SpawnLimits::IsRequired(const BlockTemplate& blockTemplate) const {
    return std::ranges::any_of(game.GetLevel().spawnLimits, [&](const SpawnLimitInfo& limit) {
        // The comparison is strict, so a minimum of 0 or less requires nothing.
        return limit.Concerns(blockTemplate.gemType, blockTemplate.obstacleType) &&
               CountOnBoard(blockTemplate) < limit.minBoardCount;
    });
}

bool SpawnLimits::IsProhibited(const BlockTemplate& blockTemplate) const {
    const BattleEffects* effects = game.GetBattleEffects();
    // Effects can forbid a gem type even in a level without limits.
    if (effects && effects->IsSpawnPrevented(blockTemplate.gemType)) return true;
    return std::ranges::any_of(game.GetLevel().spawnLimits, [&](const SpawnLimitInfo& limit) {
        if (!limit.Concerns(blockTemplate.gemType, blockTemplate.obstacleType)) return false;
        const int spawned = game.GetBoard().tallies.spawned.Get(blockTemplate.gemType, blockTemplate.obstacleType);
        // Either maximum is enough: a piece that has used up its spawns stays prohibited after it
        // has left the board.
        return HasReached(CountOnBoard(blockTemplate), limit.maxBoardCount) ||
               HasReached(spawned, limit.maxSpawnsPerLevel);
    });
}

bool SpawnLimits::IsTileProhibited(std::string_view tileName) const {
    return std::ranges::any_of(game.GetLevel().tileSpawnLimits, [&](const TileSpawnLimitInfo& limit) {
        if (limit.tileName != tileName) return false;
        const int onBoard = game.GetBoard().FindTiles(tileName).GetCount();
        // Tiles laid so far are derived as those still there plus those destroyed: 3 on the board
        // and 5 destroyed make 8, which reaches a level maximum of 8.
        const int laid = onBoard + game.GetBoard().tallies.GetDestroyedTileCount(tileName);
        return HasReached(onBoard, limit.maxBoardCount) || HasReached(laid, limit.maxSpawnsPerLevel);
    });
}

int SpawnLimits::GetProhibitedTileSpawnsRemainingCap(std::string_view tileName) const {
    const auto& limits = game.GetLevel().tileSpawnLimits;
    const auto limit = std::ranges::find(limits, tileName, &TileSpawnLimitInfo::tileName);
    // The first limit of that name is the one that counts; a tile without a limit gives 0.
    if (limit == limits.end()) return 0;
    const PZGameBoard& board = game.GetBoard();
    return limit->maxBoardCount - board.FindTiles(tileName).GetCount() - board.tallies.GetDestroyedTileCount(tileName);
}

int SpawnLimits::GetSpawnedGemCount(GemType gemType, ObstacleType obstacleType, bool includeExistingBlocks) const {
    const PZGameBoard& board = game.GetBoard();
    const CellSet alike = board.FindBlocks(gemType, obstacleType, BlockColorMatchType::ExactMatch);
    const int existing = includeExistingBlocks ? alike.GetCount() : 0;
    int produced = CountProduced(board, [&](const auto& block) { return block.GetSpawnCount(gemType, obstacleType); });
    // Must come before the caps, so that a level limit can still make an endless spawner finite:
    // with 4 existing and 10 allowed, the cap gives 6 and the result is 10.
    if (game.GetLevel().HasSpawner(gemType, obstacleType)) produced = unlimited;
    for (const SpawnLimitInfo& limit : game.GetLevel().spawnLimits) {
        // Each matching limit can only narrow the result further, so the strictest one decides.
        if (limit.Concerns(gemType, obstacleType)) produced = Cap(produced, existing, limit.maxSpawnsPerLevel);
    }
    return produced == unlimited ? unlimited : existing + produced;
}

int SpawnLimits::GetSpawnedTileCount(std::string_view tileName, bool includeExistingTiles) const {
    const PZGameBoard& board = game.GetBoard();
    const int existing = includeExistingTiles ? board.FindTiles(tileName).GetCount() : 0;
    // Unlike for gems, the level's spawners are not asked here; unbreakable pieces are the one
    // source that is counted.
    int produced = CountProduced(board, [&](const auto& block) { return block.GetTileSpawnCount(tileName); });
    for (const TileSpawnLimitInfo& limit : game.GetLevel().tileSpawnLimits) {
        if (limit.tileName == tileName) produced = Cap(produced, existing, limit.maxSpawnsPerLevel);
    }
    return produced == unlimited ? unlimited : existing + produced;
}

int SpawnLimits::CountOnBoard(const BlockTemplate& blockTemplate) const {
    const PZGameBoard& board = game.GetBoard();
    return board.GetBlockCount(board.FindBlocks(blockTemplate.gemType, blockTemplate.obstacleType));
}
