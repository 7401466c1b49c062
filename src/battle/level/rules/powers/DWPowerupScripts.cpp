#include "battle/level/rules/powers/DWPowerupScripts.h"

#include "battle/board/rules/flow/BoardShuffler.h"
#include "battle/board/rules/powers/PowerClears.h"
#include "battle/board/rules/powers/PowerGems.h"
#include "battle/level/rules/LevelRun.h"
#include "core/json/TextValues.h"
#include "engine/base/Log.h"

namespace {

using QZUtils::ParseInvariant;

constexpr int wholeLevel = -1;

CellSet GetHittableCells(const PZGameBoard& board) {
    return board.GetDestroyableBlocks(DestroyType::Ability) | board.GetDestroyableTiles(DestroyType::Ability);
}

CellSet ReachCell(const PZGameBoard& board, CellIndex cell) {
    return GetHittableCells(board) & CellSet::Of(cell);
}

CellSet ReachRow(const PZGameBoard& board, CellIndex cell) {
    return GetHittableCells(board) & GetRowCells(GetRow(cell));
}

CellSet ReachColumn(const PZGameBoard& board, CellIndex cell) {
    return GetHittableCells(board) & GetColumnCells(GetColumn(cell));
}

CellSet ReachShuffled(const PZGameBoard& board, CellIndex) {
    return board.GetShuffleableCells();
}

/// `noCell` when no cell is empty or holds a plain gem.
CellIndex PickCellForGift(PZGameBoard& board) {
    return board.random.PickCell(board.GetEmptyCells() | board.GetColoredGems());
}

void PlaceGem(PZGameBoard& board, GemType gemType) {
    if (const CellIndex cell = PickCellForGift(board); cell != noCell) board.SpawnBlock(gemType, cell);
}

void AddLastingEffect(LevelRun& run, std::unique_ptr<DWBattleEffect> effect) {
    run.effects.AddBattleEffect(std::move(effect), wholeLevel, run.game.GetTurnCount());
}

Routine DestroyTile(LevelRun* run, Booster, CellIndex target) {
    co_await Seconds(run->game.GetTimes().boosterFlight);
    GemMatch& match = run->game.NewMatch();
    match.Add(target, run->game.GetBoard().GetBlock(target));
    run->game.DestroyGridCell(target, {DestroyType::Ability, &match});
}

Routine DestroyRow(LevelRun* run, Booster, CellIndex target) {
    return PowerClears::SweepLine(&run->game, CellAt(0, GetRow(target)), PowerEffectType::ClearHorizontal);
}

Routine DestroyColumn(LevelRun* run, Booster, CellIndex target) {
    const CellIndex top = CellAt(GetColumn(target), run->game.GetLevel().topRow);
    return PowerClears::SweepLine(&run->game, top, PowerEffectType::ClearVertical);
}

Routine Shuffle(LevelRun* run, Booster, CellIndex) {
    co_await Seconds(run->game.GetTimes().boosterFlight);
    BoardShuffler::Shuffle(run->game, run->game.GetBoard().GetCells());
}

Routine AddMoves(LevelRun* run, Booster booster, CellIndex) {
    co_return run->AddExtraMoves(ParseInvariant<int>(booster.params[0]));
}

Routine AddLineClear(LevelRun* run, Booster, CellIndex) {
    PZGameBoard& board = run->game.GetBoard();
    co_return PlaceGem(board, PowerGems::ChooseLineGem(board.random));
}

Routine AddAreaClear(LevelRun* run, Booster, CellIndex) {
    co_return PlaceGem(run->game.GetBoard(), GemType::Power_ClearArea);
}

Routine AddColorClear(LevelRun* run, Booster, CellIndex) {
    PZGameBoard& board = run->game.GetBoard();
    const std::vector<GemType> colors = board.GetLevel().GetUsedColorGemTypes();
    if (colors.empty()) co_return;
    PlaceGem(board, GetColorClearPowerGemType(board.random.Pick(colors)));
}

Routine AddStarBoost(LevelRun* run, Booster booster, CellIndex) {
    AddLastingEffect(*run, std::make_unique<DWBattleEffectStarBoost>(ParseInvariant<float>(booster.params[0])));
    co_return;
}

Routine AddPowerBoost(LevelRun* run, Booster booster, CellIndex) {
    const auto number = [&](int index) { return ParseInvariant<int>(booster.params[index]); };
    AddLastingEffect(*run, std::make_unique<DWBattleEffectPowerBoost>(number(0), number(1), number(2)));
    // The cost has changed, which the meter hears this way.
    run->power.state.AddPowerCharge(0);
    co_return;
}

Routine AddShard(LevelRun* run, Booster booster, CellIndex) {
    DWGameBoard& board = run->game.GetBoard();
    AddLastingEffect(*run, std::make_unique<DWBattleEffectShardCapture>());
    if (board.GetCharacterShardBlockCount() > 0) co_return;
    for (int left = ParseInvariant<int>(booster.params[0]); left > 0; --left) {
        const CellIndex cell = PickCellForGift(board);
        if (cell == noCell) break;
        const auto drop = run->drops.CheckForItemDrop({.forceDrop = true, .characterShard = true});
        if (!drop) break;
        board.SpawnItem(*drop->blockTemplate, drop->spawnItemIndex, cell);
    }
}

const DWPowerupScripts::Script boosterScripts[] = {
    {"DestroyTile", DestroyTile, "", ReachCell, &BoardTimes::boosterFlight},
    {"DestroyRow", DestroyRow, "", ReachRow, &BoardTimes::sweepCharge},
    {"DestroyColumn", DestroyColumn, "", ReachColumn, &BoardTimes::sweepCharge},
    {"Shuffle", Shuffle, "", ReachShuffled, &BoardTimes::boosterFlight},
    {"AddMoves", AddMoves, "i"},
    {"AddLineClear", AddLineClear},
    {"AddAreaClear", AddAreaClear},
    {"AddColorClear", AddColorClear},
    {"AddStarBoost", AddStarBoost, "f"},
    {"AddPowerBoost", AddPowerBoost, "iii"},
    {"AddShard", AddShard, "i"},
};

}  // namespace

const DWPowerupScripts::Script* DWPowerupScripts::Find(std::string_view name) {
    const auto found = std::ranges::find(boosterScripts, name, &Script::name);
    return found == std::end(boosterScripts) ? nullptr : found;
}

void DWPowerupScripts::Check(const Booster& booster) {
    const Script* script = Find(booster.script);
    if (!script) Throw("\"{}\" is no operation of a booster", booster.script);
    for (size_t index = 0; index < script->params.size(); ++index) {
        const std::string& text = booster.params[index];
        const bool isRead = script->params[index] == 'i' ? QZUtils::TryParseInvariant<int>(text).has_value()
                                                         : QZUtils::TryParseInvariant<float>(text).has_value();
        if (!isRead) Throw("Parameter {} of {} cannot be \"{}\"", index + 1, booster.script, text);
    }
}
