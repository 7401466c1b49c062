/*
 * Counts down the hits that a tile can take and tells the board when none are left. Blows arrive
 * by two routes, aimed at the cell through `TakeHit` or from the destruction of its piece through
 * `OnBlockDestroyed`, and both end in `ApplyDamage`. The counter starts from the template and may
 * be overridden by the level's keys.
 */
#include "battle/board/rules/core/Tile.h"

#include "battle/board/rules/flow/PZGame.h"
#include "core/json/FieldReaders.h"

DWGameBoard& Tile::GetBoard() const {
    return game->GetBoard();
}

void Tile::ApplyDamage(int amount, const Hit& hit) {
    if (currCounter <= 0) return;
    DWGameBoard& board = GetBoard();
    currCounter = std::max(currCounter - amount, 0);
    int points = 0;
    if (currCounter == 0) {
        // Called while the tile still counts as intact. The flag must then be set before
        // `RefreshTileSets`, which reads it to drop the tile from the board's sets.
        points = board.OnTileDestroyed(*this, hit);
        isDestroyed = true;
        board.RefreshTileSets(cell);
    }
    BoardChange& change =
        board.Record(isDestroyed ? BoardChange::Kind::TileDestroyed : BoardChange::Kind::TileDamaged, cell);
    change.cause = hit.type;
    change.value = points;
    change.look = GetLook();
}

bool Tile::TakeHit(const Hit& hit) {
    if (hit.IsAdjacentMatch() && destroyedByColoredGemsOnly && !IsColoredGem(hit.matchGemType)) return false;
    if (currCounter <= 0 || !weaknesses.Allow(hit)) return false;
    ApplyDamage(1, hit);
    return true;
}

bool Tile::AllowDestroyGridCell(DestroyType type) const {
    return currCounter > 0 && weaknesses.Allow({type});
}

bool Tile::IsWornBy(const PZGameBlock& block) const {
    const bool isGem = IsColoredGem(block.GetGemType()) || IsPowerGem(block.GetGemType());
    // Power gems pass even when only coloured gems are asked for, unlike in `TakeHit`, which tests
    // the matched colour alone.
    return destroyedByDestroyedBlock && currCounter > 0 && (isGem || !destroyedByColoredGemsOnly);
}

BoardLook Tile::GetLook() const {
    return {.boardTemplate = tileTemplate, .counter = currCounter, .startingCounter = startingCounter};
}

void Tile::ReadTemplate(const JsonObject& keys, const BoardContent&) {
    weaknesses = tileTemplate->ReadWeaknesses();
    destroyedByColoredGemsOnly = QZUtils::LoadBool(keys, "destroyedByColoredGemsOnly", true);
    destroyedByDestroyedBlock = QZUtils::LoadBool(keys, "destroyedByDestroyedBlock", false);
    startingCounter = QZUtils::LoadInt(keys, "startingCounter", 0);
    maxCounter = QZUtils::LoadInt(keys, "maxCounter", 0);
    ResetCounter();
}

void Tile::Deserialize(const JsonObject& keys) {
    QZUtils::TryLoadInt(maxCounter, keys, "_maxCounter");
    // The bound is read first because the reset applies it. A new bound on its own leaves the
    // current counter as it was.
    if (QZUtils::TryLoadInt(startingCounter, keys, "_startingCounter")) ResetCounter();
    int flag = -1;
    QZUtils::TryLoadInt(flag, keys, "_destroyedByColoredGemsOnly");
    // Other values keep the template's setting.
    if (flag == 0 || flag == 1) destroyedByColoredGemsOnly = flag == 1;
}

void Tile::OnBlockDestroyed(const PZGameBlock& block, const Hit& hit) {
    if (IsWornBy(block)) ApplyDamage(1, hit);
}

void Tile::ResetCounter() {
    // A start of 5 with a bound of 3 gives 3, and with -1 stays 5. A bound of 0 gives 0, and such
    // a tile takes no damage.
    currCounter = std::max(startingCounter, 0);
    if (maxCounter >= 0) currCounter = std::min(currCounter, maxCounter);
}
