/*
 * Picks the next piece for a column by passing one reused candidate list through several steps.
 * Each request lists the spawner's entries and the current goal's pieces anew, drops what does not
 * fit, raises weights for battle effects, applies the limits and draws by weight. A sequential
 * spawner leaves right after the listing, so row ranges, effects and limits do not touch it. The
 * later steps dereference block templates, so entries without one must be gone by then.
 */
#include "battle/board/rules/flow/PZGameBlockSpawner.h"

#include <algorithm>

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/rules/powers/DWBattleEffect.h"
#include "battle/board/tables/GemData.h"

namespace {

/// Keeps the sum of all weights far from overflowing.
constexpr float heaviestWeight = 1'000'000;

// Clamps before the cast, since converting a float beyond the int range is undefined. Fractions
// are cut off, so 0.9 becomes 0.
int ToWeight(float weight) {
    return static_cast<int>(std::clamp(weight, 0.f, heaviestWeight));
}

// Rows are counted from 1, so a minimum below 1 always holds and a maximum below 1 means no limit.
bool IsPlain(const SpawnInfo& info) {
    return info.blockTemplate && !info.blockTemplate->IsLarge() && !info.disableSpawnDuringInitialFill &&
           info.minSpawnRow < 1 && info.maxSpawnRow < 1;
}

bool ValidateSpawnInfo(const PZGameBoard& board, const SpawnInfo& info, const PZGameBlockSpawner::Request& request) {
    const CellIndex home = info.blockTemplate ? request.FindHome(board, *info.blockTemplate) : noCell;
    if (home == noCell || (request.isInitialFill && info.disableSpawnDuringInitialFill)) return false;
    // For a large piece the range applies to its top row: with height 2, asked for at row index 4,
    // its home is at index 3 and counts as row 4.
    const int row = GetRow(home) + 1;
    return row >= info.minSpawnRow && (info.maxSpawnRow < 1 || row <= info.maxSpawnRow);
}

}  // namespace

CellIndex PZGameBlockSpawner::Request::FindHome(const PZGameBoard& board, const BlockTemplate& blockTemplate) const {
    // A small piece takes the requested cell without a look at `free`.
    if (!blockTemplate.IsLarge()) return cell;
    // Rows grow downwards, so the top of a piece of height 3 lies two rows above its lowest cell.
    const CellIndex home = OffsetCell(cell, 0, 1 - blockTemplate.height);
    return home != noCell && (free & board.GetRoomFor(blockTemplate)).Contains(blockTemplate.shape.MovedTo(home))
               ? home
               : noCell;
}

PZGameBlockSpawner::PZGameBlockSpawner(const SpawnerDef& def)
    : def(&def), isPlain(std::ranges::all_of(def.spawnList, IsPlain)) {}

const SpawnInfo* PZGameBlockSpawner::GetNextSpawn(PZGame& game, const Request& request) {
    if (!def->spawningEnabled) return nullptr;
    ListCandidates(game, GetColumn(request.cell));
    if (def->spawnOrder == SpawnOrderType::Sequential) return PickInOrder(game.GetBoard(), request);

    // The fit test can be skipped when no entry could fail it. Goal pieces make the list longer
    // than the spawner's own and are not covered by `isPlain`.
    if (!isPlain || candidates.size() > def->spawnList.size()) {
        std::erase_if(candidates,
                      [&](Candidate each) { return !ValidateSpawnInfo(game.GetBoard(), *each.info, request); });
    }
    const BattleEffects* effects = game.GetBattleEffects();
    if (effects) RaiseSpawnRates(*effects);
    // Effects can prevent spawns too, so the limits are applied even when the level sets none.
    if (effects || !game.GetLevel().spawnLimits.empty()) ApplyLimits(game.GetSpawnLimits());
    return PickByWeight(game.GetBoard().random);
}

void PZGameBlockSpawner::ListCandidates(const PZGame& game, int column) {
    const GemDataManager& gems = GemDataManager::Instance();
    candidates.resize(def->spawnList.size());
    std::ranges::transform(def->spawnList, candidates.begin(), [&](const SpawnInfo& info) {
        if (!gems.HasWeightBonus() || !info.blockTemplate)
            return Candidate{&info, std::clamp(info.weight, 0, static_cast<int>(heaviestWeight))};
        // With a bonus, weights are in hundredths: weight 20 at 50 percent gives 150 * 20 = 3000,
        // the same as weight 30 without one.
        const float percent = 100 + gems.GetWeightBonusPercentage(info.blockTemplate->gemType);
        return Candidate{&info, ToWeight(percent * static_cast<float>(info.weight))};
    });

    const DWGameBoard& board = game.GetBoard();
    const int goal = board.GetCurrentActiveAssemblePiecesGoal();
    if (goal < 0) return;
    const auto& pieces = board.GetGoals()[goal].assembledPieces;
    for (const AssembledPieceInfo& piece : pieces) {
        // The piece that is due gets its extra scale in its own columns, which are stored as cells
        // of row 0.
        const bool isDue = &piece == &pieces[board.GetCurrentAssembledPieceIndex(goal)];
        const float scale = isDue && piece.columns.Contains(CellAt(column, 0)) ? piece.activeWeightScale : 1;
        candidates.push_back({&piece, ToWeight(scale * static_cast<float>(piece.weight))});
    }
}

void PZGameBlockSpawner::RaiseSpawnRates(const BattleEffects& effects) {
    const auto getRate = [&](Candidate each) { return effects.GetSpawnRate(each.info->blockTemplate->gemType); };
    // Taken once, before any weight changes, so when several candidates are raised, each ends up
    // below its rate.
    const auto total = static_cast<float>(GetTotalWeight());
    bool isExclusive = false;
    for (Candidate& candidate : candidates) {
        const float rate = getRate(candidate);
        const float others = total - static_cast<float>(candidate.weight);
        if (others <= 0 || rate * total <= static_cast<float>(candidate.weight)) continue;
        isExclusive |= rate >= 1;
        // Solves weight / (weight + others) = rate. With weight 10 of 100 and rate 0.25, others is
        // 90 and the new weight 90 / 0.75 - 90 = 30, a quarter of 120. A rate of 1 would divide by
        // zero and is handled apart.
        candidate.weight = rate >= 1 ? 1 : ToWeight(others / (1 - rate) - others);
    }
    if (isExclusive) std::erase_if(candidates, [&](Candidate each) { return getRate(each) == 0; });
}

void PZGameBlockSpawner::ApplyLimits(const SpawnLimits& limits) {
    const auto isRequired = [&](Candidate each) { return limits.IsRequired(*each.info->blockTemplate); };
    std::erase_if(candidates, [&](Candidate each) {
        // In the default list a required piece survives zero weight and prohibition; in other
        // lists both win over the requirement.
        if (def->isDefaultList && isRequired(each)) return false;
        return each.weight < 1 || limits.IsProhibited(*each.info->blockTemplate);
    });
    if (std::ranges::any_of(candidates, isRequired)) std::erase_if(candidates, std::not_fn(isRequired));
}

int PZGameBlockSpawner::GetTotalWeight() const {
    int total = 0;
    for (const Candidate& candidate : candidates) total += candidate.weight;
    return total;
}

const SpawnInfo* PZGameBlockSpawner::PickInOrder(const PZGameBoard& board, const Request& request) {
    for (size_t tried = 0; tried < candidates.size(); ++tried) {
        // `currIndex` lives on between calls and starts at -1, so the first try is entry 0. The
        // comparison also brings it back when the list has become shorter since.
        if (++currIndex >= std::ssize(candidates)) currIndex = 0;
        const SpawnInfo* next = candidates[currIndex].info;
        if (next->blockTemplate && request.FindHome(board, *next->blockTemplate) != noCell) return next;
    }
    return nullptr;
}

const SpawnInfo* PZGameBlockSpawner::PickByWeight(BoardRandom& random) const {
    int rest = random.GetRandomIndex(GetTotalWeight());
    for (const Candidate& candidate : candidates) {
        // With weights 3, 0 and 2, draws 0 to 2 give the first candidate and 3 to 4 the third; a
        // weight of 0 is never picked.
        rest -= candidate.weight;
        if (rest < 0) return candidate.info;
    }
    return nullptr;
}
