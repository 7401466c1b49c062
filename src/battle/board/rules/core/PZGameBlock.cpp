/*
 * Carries out blows, type changes and modifiers on one piece and tells the board of them. The
 * counter has two uses: it starts as hits from the template or level file, and under a modifier it
 * may hold that modifier's strength. SetGemModifier is where the two meet, and it resets the
 * counter before an old strength can linger. Changes of look go through ShowChange, which records
 * them only for a piece that is shown and on the board.
 */
#include "battle/board/rules/core/PZGameBlock.h"

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/tables/GemModifierData.h"
#include "core/json/FieldReaders.h"

namespace {

/// A lock without a number of its own lasts so many turns.
constexpr int turnsOfLock = 3;

/// Puts the parameters right for their modifier and gives the counter that goes with them.
int NormalizeModifier(AppliedModifier& modifier, int counter) {
    switch (modifier.kind) {
    case GemModifier::Multiplier: {
        // Without parameters this gives 2, 2 and a counter of 2; a param1 of 3 alone gives 3, 3
        // and 3.
        const int factor = GetWholeNumber(modifier.param1, 2);
        modifier.param1 = factor;
        modifier.param2 = GetWholeNumber(modifier.param2, factor);
        return factor;
    }
    case GemModifier::Charge:
    case GemModifier::Strike:
    case GemModifier::Block:
    case GemModifier::HealthSteal:
    case GemModifier::Heal:
        modifier.param1 = GetWholeNumber(modifier.param1, 0);
        modifier.param2 = GetWholeNumber(modifier.param2, 0);
        // Param2 keeps its sign, but the counter stops at 0, since a negative one would make
        // IsInvincible true.
        return std::max(GetWholeNumber(modifier.param2, 0), 0);
    case GemModifier::Countdown: return GetWholeNumber(modifier.param1, 1);
    case GemModifier::Immobile: return GetWholeNumber(modifier.param1, turnsOfLock);
    case GemModifier::Submission: {
        // A strength of 0 stores a false param2 and still gives a counter of 1; a strength of 3
        // stores true and gives 3.
        const int strength = GetWholeNumber(modifier.param1, 0);
        if (std::holds_alternative<std::monostate>(modifier.param1)) modifier.param1 = 0;
        modifier.param2 = strength > 0;
        return std::max(strength, 1);
    }
    default: return counter;
    }
}

}  // namespace

bool PZGameBlock::MatchesType(GemType type, ObstacleType obstacleType) const {
    return gemType == type && (type != GemType::Obstacle || GetObstacleType() == obstacleType);
}

bool PZGameBlock::IsInMotion() const {
    return restTime > GetBoard().GetTime();
}

DWGameBoard& PZGameBlock::GetBoard() const {
    return game->GetBoard();
}

bool PZGameBlock::DestroyBlock(const Hit& hit) {
    if (!isOnBoard || !GetBoard().cells[cell].AllowDestroyBlock(hit)) return false;
    // The test is on startingCounter because the counter may hold a modifier's strength. One blow
    // is enough here, however high the counter is.
    if (startingCounter >= 0) {
        game->OnBlockDestroyed(*this, hit);
        return true;
    }
    GetBoard().Record(BoardChange::Kind::Damaged, *this).cause = hit.type;
    if (blockTemplate->incrementDestroyedTallyForInvincibleBlock) game->CountAsDestroyed(*this, hit);
    return false;
}

void PZGameBlock::CancelDestruction() {
    isBeingDestroyed = false;
    respawnGemType = GemType::None;
}

void PZGameBlock::ChangeGemType(GemType type) {
    PZGameBoard& board = GetBoard();
    const bool wasOnBoard = isOnBoard;
    // The piece is off the board while its type and template change, then returns to the same
    // cell.
    if (wasOnBoard) board.Lift(*this);
    gemType = type;
    const BlockTemplate* gem = board.GetContent().FindGemTemplate(type);
    if (gem && gem->blockType == BlockType::Gem && blockTemplate->blockType == BlockType::Gem) blockTemplate = gem;
    if (wasOnBoard) board.Place(*this, cell);
    ShowChange();
}

BoardLook PZGameBlock::GetLook() const {
    return {.boardTemplate = blockTemplate,
            .gemType = gemType,
            .modifier = modifier ? modifier->kind : GemModifier::None,
            .modifierOwner = static_cast<int8_t>(modifier ? ownerPlayerIndex : -1),
            .counter = counter,
            .startingCounter = startingCounter};
}

void PZGameBlock::ShowChange() {
    if (isShown && isOnBoard) GetBoard().Record(BoardChange::Kind::Changed, *this);
}

bool PZGameBlock::SetGemModifier(GemModifier kind, BoxedValue param1, BoxedValue param2, int owner,
                                 std::shared_ptr<const AbilityItem> move) {
    if (!CanReceiveGemModifier(kind)) return false;
    if (owner >= 0) ownerPlayerIndex = owner;
    // A modifier's strength must not pass for hits once it is gone: with a startingCounter of 1, a
    // Multiplier of 3 replaced by Silenced leaves 1, not 3. Without an old modifier the counter is
    // kept.
    if (modifier) counter = startingCounter;
    modifier = nullptr;
    if (kind != GemModifier::None) {
        AppliedModifier applied{kind, GemModifierDataManager::GetDataByModifier(kind), std::move(param1),
                                std::move(param2), std::move(move)};
        counter = NormalizeModifier(applied, counter);
        modifier = std::make_shared<const AppliedModifier>(std::move(applied));
    }
    CellSet& modified = GetBoard().modified;
    if (isOnBoard) modified = modifier ? modified | CellSet::Of(cell) : modified - CellSet::Of(cell);
    ++GetBoard().revision;
    ShowChange();
    return true;
}

bool PZGameBlock::CanReceiveGemModifier(GemModifier kind) const {
    if (kind == GemModifier::None) return true;
    const GemModifierData* data = GemModifierDataManager::GetDataByModifier(kind);
    // A kind without a row is refused, so a modifier that SetGemModifier placed has data, which
    // GetGemModifier reads without a null check.
    return data && data->IsValidGemType(gemType);
}

GemModifier PZGameBlock::GetGemModifier(int targetPlayerIndex) const {
    const bool acts = modifier && modifier->data->AffectsPlayer(targetPlayerIndex, ownerPlayerIndex);
    return acts ? modifier->kind : GemModifier::None;
}

GemModifier PZGameBlock::GetGemModifierForOwner(int owner) const {
    return modifier && (ownerPlayerIndex < 0 || ownerPlayerIndex == owner) ? modifier->kind : GemModifier::None;
}

int PZGameBlock::GetMultiplier() const {
    // The counter is the factor that NormalizeModifier returned. GemMatch::Add stores this result,
    // so it depends on whose turn it is at that moment.
    return GetGemModifier(GetBoard().currentPlayerIndex) == GemModifier::Multiplier ? counter : 1;
}

void PZGameBlock::ReadTemplate(const JsonObject& keys, const BoardContent&) {
    counter = startingCounter = QZUtils::LoadInt(keys, "startingCounter", 1);
    canBeDropped = QZUtils::LoadBool(keys, "canBeDropped", true);
}

void PZGameBlock::Deserialize(const JsonObject& keys) {
    int hits = 0;
    // Without the key, the counters copied from the template stand.
    if (!QZUtils::TryLoadInt(hits, keys, "_Block_startingCounter")) return;
    // A gem that cannot be broken would lie in its line for ever, and the cascade would never end.
    if (hits >= 0 || blockTemplate->blockType != BlockType::Gem) counter = startingCounter = hits;
}
