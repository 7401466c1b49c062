#include "battle/level/rules/powers/PowerOperations.h"

#include "battle/board/rules/flow/BoardShuffler.h"
#include "battle/board/rules/obstacles/PZGameBlockObstaclePotion.h"
#include "battle/board/rules/powers/GemGathering.h"
#include "battle/board/rules/powers/PowerGems.h"
#include "battle/level/rules/LevelRun.h"
#include "battle/level/rules/powers/PowerParams.h"

using namespace PowerParams;

namespace {

using CellList = std::vector<CellIndex>;
using AdditionalDamage = std::map<ObstacleType, int>;

/// How much a cell of a region counts against it, beside the distance of its start from the middle of the board.
constexpr float regionCellWeight = 10;

void HitCell(PZGame& game, CellIndex cell, const AdditionalDamage& additionalDamage = {}) {
    const PZGameBlock* block = game.GetBoard().GetBlock(cell);
    const auto more = additionalDamage.find(block ? block->GetObstacleType() : ObstacleType::None);
    GemMatch& match = game.NewMatch();
    match.Add(cell, block);
    game.DestroyGridCell(cell, {DestroyType::Ability, &match});
    // The further hits are for this obstacle, not for what it leaves behind.
    for (int left = more == additionalDamage.end() ? 0 : more->second; left > 0 && block->IsInPlay(); --left) {
        game.DestroyGridCell(cell, {DestroyType::Ability, &match});
    }
}

/// `colors` are those that a colour clear may have.
GemType DrawKind(const Conversion& conversion, const std::vector<GemType>& colors, BoardRandom& random) {
    const std::optional<GemType> kind = random.Pick(conversion.kinds);
    if (!kind) return colors.empty() ? GemType::None : GetColorClearPowerGemType(random.Pick(colors));
    return *kind == GemType::Power_ClearLine ? PowerGems::ChooseLineGem(random) : *kind;
}

Routine Convert(PZGame* game, PowerShot shot, bool keepsColor) {
    PZGameBoard& board = game->GetBoard();
    std::vector<GemType> colors = game->GetLevel().GetUsedColorGemTypes();
    const std::vector<Conversion> conversions = ReadConversions(shot.row->Param1);
    size_t next = 0;
    for (const Conversion& conversion : conversions) {
        for (int left = conversion.count; left > 0 && next < shot.targets.size(); --left) {
            PZGameBlock* gem = board.GetBlock(shot.targets[next++]);
            if (!gem || gem->respawnGemType != GemType::None) continue;
            if (keepsColor) colors.assign(1, gem->GetGemType());
            const GemType made = DrawKind(conversion, colors, board.random);
            if (made == GemType::None) continue;
            PowerGems::ConvertGem(*gem, made, DestroyType::Ability);
            co_await Seconds(game->GetTimes().convertStep);
        }
    }
}

/// One line of a sweep, from the edge of the board where it starts.
struct SweptLine {
    CellList cells;
    CellSet targets;
    PowerEffectType effect;
};

std::vector<SweptLine> FindSweptLines(const PZGameBoard& board, const PowerShot& shot) {
    using enum AbilityLineClearDir;
    const AbilityLineClearDir direction = shot.row->LineClearDir;
    const bool isVertical = direction == ToUp || direction == ToDown;
    bool isBackwards = direction == ToUp || direction == ToLeft;
    CellSet left;
    for (const CellIndex cell : shot.targets) left |= CellSet::Of(cell);

    std::vector<SweptLine> lines;
    while (!left.IsEmpty()) {
        const CellSet whole =
            isVertical ? GetColumnCells(GetColumn(left.GetFirst())) : GetRowCells(GetRow(left.GetFirst()));
        SweptLine& line = lines.emplace_back();
        for (const CellIndex cell : whole& board.GetCells()) line.cells.push_back(cell);
        if (isBackwards) std::ranges::reverse(line.cells);
        line.targets = left & whole;
        line.effect = isVertical ? PowerEffectType::ClearVertical : PowerEffectType::ClearHorizontal;
        left -= whole;
        isBackwards ^= shot.row->ZigZag;
    }
    return lines;
}

Routine Sweep(PZGame* game, SweptLine line, AdditionalDamage additionalDamage) {
    const BoardToken token = game->TakeToken();
    const float stepTime = game->GetTimes().sweepStep;
    BoardChange& change = game->GetBoard().Record(BoardChange::Kind::PowerFired, line.cells.front());
    change.effect = line.effect;
    change.stepTime = stepTime;
    for (const CellIndex cell : line.cells) {
        if (line.targets.Contains(cell)) HitCell(*game, cell, additionalDamage);
        co_await Seconds(stepTime);
    }
}

Routine DamageTargets(PZGame* game, PowerShot shot, AdditionalDamage additionalDamage) {
    if (shot.row->LineClearDir == AbilityLineClearDir::None) {
        for (const CellIndex cell : shot.targets) HitCell(*game, cell, additionalDamage);
        co_return;
    }
    const std::vector<SweptLine> lines = FindSweptLines(game->GetBoard(), shot);
    for (const SweptLine& line : lines) {
        if (shot.row->ZigZag) {
            co_await Sweep(game, line, additionalDamage);
            continue;
        }
        game->StartRoutine(Sweep(game, line, additionalDamage));
        co_await Seconds(game->GetTimes().linePause);
    }
}

float GetDistanceFromCenter(const LevelBoardDef& level, CellIndex cell) {
    const float columns = static_cast<float>(GetColumn(cell)) - 0.5f * static_cast<float>(level.gridWidth);
    const float rows = static_cast<float>(GetRow(cell)) - 0.5f * static_cast<float>(level.gridHeight);
    return columns * columns + rows * rows;
}

/// Where the gathered gems start to collect: small regions near the middle come first. `noCell` without a region.
CellIndex FindGatherStart(const LevelBoardDef& level, CellSet valid) {
    CellIndex best = noCell;
    float lowest = 0;
    for (const CellIndex cell : valid& valid.GetNeighbors()) {
        const auto size = static_cast<float>(CellSet::Of(cell).Flood(valid).GetCount());
        const float value = GetDistanceFromCenter(level, cell) + regionCellWeight * size;
        if (best != noCell && value >= lowest) continue;
        best = cell;
        lowest = value;
    }
    return best;
}

void AddEffect(LevelRun& run, std::unique_ptr<DWBattleEffect> effect, std::string_view turns) {
    run.effects.AddBattleEffect(std::move(effect), ReadCount(turns), run.game.GetTurnCount());
}

}  // namespace

Routine PowerOperations::ConvertGems(LevelRun* run, PowerShot shot) {
    return Convert(&run->game, std::move(shot), false);
}

Routine PowerOperations::ConvertGemsOrColorClear(LevelRun* run, PowerShot shot) {
    return Convert(&run->game, std::move(shot), true);
}

Routine PowerOperations::ConvertToColorClear(LevelRun* run, PowerShot shot) {
    PZGame& game = run->game;
    for (const CellIndex cell : shot.targets) {
        PZGameBlock* gem = game.GetBoard().GetBlock(cell);
        if (!gem || !IsColoredGem(gem->GetGemType())) continue;
        PowerGems::ConvertGem(*gem, GetColorClearPowerGemType(gem->GetGemType()), DestroyType::Ability);
        co_await Seconds(game.GetTimes().convertedFuse);
        if (gem->IsInPlay()) game.DestroyBlock(*gem, {DestroyType::Ability, &game.NewMatch()});
        co_await Seconds(game.GetTimes().convertStep);
    }
}

Routine PowerOperations::Damage(LevelRun* run, PowerShot shot) {
    return DamageTargets(&run->game, std::move(shot), {});
}

Routine PowerOperations::DamageHarder(LevelRun* run, PowerShot shot) {
    return DamageTargets(&run->game, shot, ReadAdditionalDamage(shot.row->Param2));
}

Routine PowerOperations::AddMoves(LevelRun* run, PowerShot shot) {
    co_return run->AddExtraMoves(ReadCount(shot.row->Param1));
}

Routine PowerOperations::PreventSpawn(LevelRun* run, PowerShot shot) {
    AddEffect(*run, std::make_unique<DWBattleEffectPreventSpawn>(ReadGemType(shot.row->Param1)), shot.row->Param2);
    co_return;
}

Routine PowerOperations::IncreaseSpawnRate(LevelRun* run, PowerShot shot) {
    const PowerData& row = *shot.row;
    AddEffect(*run, std::make_unique<DWBattleEffectIncreaseSpawnRate>(ReadGemType(row.Param1), ReadNumber(row.Param2)),
              row.Param3);
    co_return;
}

Routine PowerOperations::MultiplyScore(LevelRun* run, PowerShot shot) {
    AddEffect(*run, std::make_unique<DWBattleEffectMultiplyScore>(ReadNumber(shot.row->Param1)), shot.row->Param2);
    co_return;
}

Routine PowerOperations::ScoreObjective(LevelRun* run, PowerShot shot) {
    DWGameBoard& board = run->game.GetBoard();
    const PowerTarget kind = GetGemTypeOrObstacleType(shot.row->Param2);
    const int count = ReadCount(shot.row->Param1);
    if (kind.gemType == GemType::None) co_return;
    if (shot.targets.empty()) co_return board.tallies.AddBlockTally(kind.gemType, kind.obstacleType, count);
    for (int index = 0; index < count; ++index) {
        board.AddBlockTally(kind.gemType, kind.obstacleType,
                            *board.GetBlock(shot.targets[index % shot.targets.size()]));
    }
}

Routine PowerOperations::GenerateBubbles(LevelRun* run, PowerShot shot) {
    PZGameBoard& board = run->game.GetBoard();
    const TileTemplate* bubble = board.GetContent().FindTileTemplate(shot.row->Param2);
    if (!bubble) co_return;
    for (const CellIndex cell : shot.targets) board.LayTile(*bubble, cell);
}

Routine PowerOperations::GatherGems(LevelRun* run, PowerShot shot) {
    PZGame& game = run->game;
    const CellSet valid = GemGathering::GetValidCells(game);
    const CellIndex start = FindGatherStart(game.GetLevel(), valid);
    if (shot.targets.empty() || start == noCell) co_return;

    CellList extras;
    for (const CellIndex cell : valid - CellSet::Of(start).Flood(valid)) extras.push_back(cell);
    std::ranges::stable_sort(extras, {}, [&](CellIndex cell) { return GetDistanceFromCenter(game.GetLevel(), cell); });
    CellSet gathered;
    for (const CellIndex cell : shot.targets) gathered |= CellSet::Of(cell);
    GemGathering::CollectBlocks(game, gathered, GemGathering::GetConnectedGridCellsForGatherGems(game, start), extras);
}

Routine PowerOperations::Scramble(LevelRun* run, PowerShot) {
    BoardShuffler::Shuffle(run->game, run->game.GetBoard().GetCells());
    co_return;
}

Routine PowerOperations::TurnPotionsIntoLovePotions(LevelRun* run, PowerShot shot) {
    for (const CellIndex cell : shot.targets) {
        auto* potion = dynamic_cast<PZGameBlockObstaclePotion*>(run->game.GetBoard().GetBlock(cell));
        if (potion && potion->respawnGemType == GemType::None) potion->ChangeToLovePotion();
    }
    co_return;
}
