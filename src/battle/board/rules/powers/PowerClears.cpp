/*
 * Plays the clears of power gems as routines that run over time, each holding a token from start
 * to end. TakeOver claims a gem that was hit, marks it and starts the routine for its effect.
 * Line, area and board clears charge, fire the gem and then hit cells outwards through a Blast.
 * Colour effects send trails to their targets before the gem fires, and then set off the power
 * gems that the trails have made.
 */
#include "battle/board/rules/powers/PowerClears.h"

#include <algorithm>
#include <cmath>

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/rules/powers/PowerGems.h"

namespace {

using enum PowerEffectType;

/// One clear: where it starts, the blow that it deals, and what it has hit so far.
class Blast {
public:
    Blast(PZGame& game, CellIndex center, DestroyType type, GemMatch* match)
        : game(game), center(center), hit{type, match} {}

    /// Hits `count` cells in a line that starts so far from the centre.
    void HitLine(int columns, int rows, int count, int columnStep, int rowStep) {
        for (int i = 0; i < count; ++i) {
            HitCell(OffsetCell(center, columns + i * columnStep, rows + i * rowStep));
        }
    }

    void HitCell(CellIndex cell) { game.DestroyBlockDirectional(cell, hit, &usedGridCells); }

    /// Each cell at that distance once: left, right, top and bottom side.
    void HitRing(int ring) {
        // Each side leaves out one corner, which another side takes. For ring 1 the left side
        // takes rows -1 and 0, the right rows 0 and 1, the top columns 0 and 1 and the bottom
        // columns -1 and 0, which makes 8 cells with no repeat.
        HitLine(-ring, -ring, 2 * ring, 0, 1);
        HitLine(ring, 1 - ring, 2 * ring, 0, 1);
        HitLine(1 - ring, -ring, 2 * ring, 1, 0);
        HitLine(-ring, ring, 2 * ring, 1, 0);
    }

private:
    PZGame& game;
    CellIndex center;
    Hit hit;
    CellSet usedGridCells;
};

/// Gives the time to wait.
float Charge(DWGameBlock& gem, float seconds) {
    // Only records the charge; the caller does the waiting.
    gem.GetBoard().Record(BoardChange::Kind::PowerCharging, gem, seconds).effect = gem.GetPower().effect;
    return seconds;
}

void Fire(DWGameBlock& gem, const Hit& hit, float stepTime) {
    BoardChange& change = gem.GetBoard().Record(BoardChange::Kind::PowerFired, gem);
    change.effect = gem.GetPower().effect;
    change.stepTime = stepTime;
    // TakeOver has already marked the gem as being destroyed, so this has to be called off when
    // the gem withstands the blow.
    if (!gem.DestroyBlock(hit)) gem.CancelDestruction();
}

Routine ClearLines(PZGame* game, DWGameBlock* gem, Hit hit) {
    const BoardToken token = game->TakeToken();
    const PowerEffectType effect = gem->GetPower().effect;
    const float stepTime = game->GetTimes().lineStep;
    co_await Seconds(Charge(*gem, game->GetTimes().lineCharge));
    Fire(*gem, hit, stepTime);

    const LevelBoardDef& level = game->GetLevel();
    const int column = GetColumn(gem->GetCell());
    const int row = GetRow(gem->GetCell());
    // The distance to the farther edge: at column 2 of 8 it is max(2, 5) = 5, so the shorter side
    // runs off the board for the last 3 steps. Zero switches a direction off.
    const int reachAcross = effect == ClearVertical ? 0 : std::max(column, level.gridWidth - 1 - column);
    const int reachDown = effect == ClearHorizontal ? 0 : std::max(row - level.topRow, level.gridHeight - 1 - row);
    // With a margin of 1 each bar is 3 cells wide, and the bars across and down overlap in the
    // corners at distance 1. Blast passes the same set of used cells with both hits.
    const int margin = effect == ClearCross3x3 ? 1 : 0;
    const int width = 2 * margin + 1;
    // Only a power gem's hit is turned into an area hit; an ability's hit, for one, keeps its
    // type.
    const DestroyType type = hit.type == DestroyType::PowerGem ? DestroyType::LineOrAreaClear : hit.type;

    Blast blast(*game, gem->GetCell(), type, hit.match);
    blast.HitCell(gem->GetCell());
    for (int distance = 1; distance <= std::max(reachAcross, reachDown); ++distance) {
        co_await Seconds(stepTime);
        if (distance <= reachAcross) {
            blast.HitLine(-distance, -margin, width, 0, 1);
            blast.HitLine(distance, -margin, width, 0, 1);
        }
        if (distance <= reachDown) {
            blast.HitLine(-margin, -distance, width, 1, 0);
            blast.HitLine(-margin, distance, width, 1, 0);
        }
    }
}

Routine ClearArea(PZGame* game, DWGameBlock* gem, Hit hit) {
    const BoardToken token = game->TakeToken();
    const BoardTimes& times = game->GetTimes();
    const bool isBig = gem->GetPower().effect == ClearArea7x7;
    const float chargeTime = isBig ? times.bigAreaCharge : times.areaCharge;
    co_await Seconds(Charge(*gem, chargeTime));
    Fire(*gem, hit, times.areaStep);

    Blast blast(*game, gem->GetCell(), DestroyType::LineOrAreaClear, hit.match);
    blast.HitCell(gem->GetCell());
    const int ringCount = isBig ? 3 : 1;
    for (int ring = 1; ring <= ringCount; ++ring) {
        co_await Seconds(times.areaStep);
        blast.HitRing(ring);
    }
}

Routine ClearWholeBoard(PZGame* game, DWGameBlock* gem, Hit hit) {
    const BoardToken token = game->TakeToken();
    const float stepTime = game->GetTimes().boardStep;
    co_await Seconds(Charge(*gem, game->GetTimes().boardCharge));
    Fire(*gem, hit, stepTime);

    const CellIndex center = gem->GetCell();
    Blast blast(*game, center, DestroyType::LineOrAreaClear, hit.match);
    CellSet left = game->GetBoard().GetCells();
    for (int radius = 0; !left.IsEmpty(); ++radius) {
        if (radius > 0) co_await Seconds(stepTime);
        for (const CellIndex cell : left) {
            // The clear grows as a disc: a cell one across and one down has a squared distance of
            // 2, so it is passed over at radius 1 and hit at radius 2, where the limit is 4.
            if (GetDistanceSquared(cell, center) > radius * radius) continue;
            left -= CellSet::Of(cell);
            blast.HitCell(cell);
        }
    }
}

/// Nearest to the finger first; when no tap set it off, nearest to the gem.
std::vector<PZGameBlock*> FindColorTargets(PZGame& game, const DWGameBlock& gem, const GemMatch& match) {
    const CellIndex center = match.GetTappedGridCell() == noCell ? gem.GetCell() : match.GetTappedGridCell();
    std::vector<PZGameBlock*> targets;
    for (const CellIndex cell : PowerGems::GetPowerGemTargets(game, gem.GetPower(), gem.GetCell())) {
        targets.push_back(game.GetBoard().GetBlock(cell));
    }
    std::ranges::sort(targets, {}, [&](const PZGameBlock* target) {
        return std::pair(GetDistanceSquared(target->GetCell(), center), target->GetCell());
    });
    return targets;
}

void LaunchTrail(const DWGameBlock& gem, const PZGameBlock& target, float seconds) {
    // A target that has gone since the list was made gets no trail, but its beat still passes.
    if (!target.IsInPlay()) return;
    BoardChange& change = gem.GetBoard().Record(BoardChange::Kind::Trail, gem, seconds);
    change.to = target.GetCell();
    change.effect = gem.GetPower().effect;
}

void OnTrailArrived(PZGameBlock& target, PowerEffectType effect, const Hit& hit) {
    PZGame& game = target.GetGame();
    // The piece can also go while its trail is in flight.
    if (!target.IsInPlay()) return;
    if (effect == ClearColor) {
        game.DestroyBlockDirectional(target.GetCell(), {DestroyType::ColorClear, hit.match});
        return;
    }
    hit.match->Add(target.GetCell(), &target);
    const GemType made =
        effect == ColorIntoAreaClear ? GemType::Power_ClearArea : PowerGems::ChooseLineGem(game.GetBoard().random);
    if (target.respawnGemType == GemType::None) PowerGems::ConvertGem(target, made, hit.type);
}

Routine ClearOneColor(PZGame* game, DWGameBlock* gem, Hit hit) {
    const BoardToken token = game->TakeToken();
    const BoardTimes& times = game->GetTimes();
    const PowerEffectType effect = gem->GetPower().effect;
    // Chosen before the charge and held by pointer, so a trail heads for the cell where its piece
    // lies at launch.
    const std::vector<PZGameBlock*> targets = FindColorTargets(*game, *gem, *hit.match);
    const int count = static_cast<int>(targets.size());

    // At each beat one trail leaves, and the one that left a flight ago arrives.
    const auto beat = static_cast<float>(BoardTimeline::RoundUp(times.trailStagger));
    // With a beat of 0.2 s and a flight of 0.5 s, 2.5 is rounded up to 3 beats. For 4 targets the
    // loop then runs 7 beats: trails leave in beats 0 to 3 and arrive in beats 3 to 6, so a flight
    // is drawn out to 0.6 s to end on a beat.
    const int flightBeats = static_cast<int>(std::ceil(times.trailFlight / beat));
    const float trailsEnd = times.colorCharge + beat * static_cast<float>(count + flightBeats);
    // At least as long as the trails take, so the wait that is left before firing is never
    // negative.
    const float spinTime = Charge(*gem, std::max(trailsEnd, times.colorSpin));
    co_await Seconds(times.colorCharge);
    for (int i = 0; i < count + flightBeats; ++i) {
        if (i < count) LaunchTrail(*gem, *targets[i], beat * static_cast<float>(flightBeats));
        if (i >= flightBeats) OnTrailArrived(*targets[i - flightBeats], effect, hit);
        co_await Seconds(beat);
    }
    co_await Seconds(spinTime - trailsEnd);
    Fire(*gem, hit, 0);
    // Targets that became power gems go off only now, after the gem itself has fired.
    co_await PowerClears::SetOffInTurn(game, targets, hit.match);
}

}  // namespace

bool PowerClears::TakeOver(PZGame& game, DWGameBlock& gem, const Hit& hit) {
    const PowerEffectType effect = gem.GetPower().effect;
    // A second hit during the charge counts as handled and starts no second clear.
    if (gem.isPowerGemTriggered) return true;
    if (effect == None || !game.GetBoard().GetGridCell(gem.GetCell())->AllowDestroyBlock(hit)) return false;

    gem.isPowerGemTriggered = gem.isBeingDestroyed = true;
    game.GetBlastTallies().TrackPowerUsed(effect);
    Hit own = hit;
    // The colour routine uses the match without a test for null, so a hit that brings none gets a
    // new one here.
    if (!own.match) own.match = &game.NewMatch();
    switch (effect) {
    case ClearArea3x3:
    case ClearArea7x7: game.StartRoutine(ClearArea(&game, &gem, own)); break;
    case ClearColor:
    case ColorIntoLineClear:
    case ColorIntoAreaClear: game.StartRoutine(ClearOneColor(&game, &gem, own)); break;
    case ClearBoard: game.StartRoutine(ClearWholeBoard(&game, &gem, own)); break;
    default: game.StartRoutine(ClearLines(&game, &gem, own));
    }
    return true;
}

Routine PowerClears::SweepLine(PZGame* game, CellIndex start, PowerEffectType effect) {
    const BoardToken token = game->TakeToken();
    const BoardTimes& times = game->GetTimes();
    game->GetBoard().Record(BoardChange::Kind::PowerCharging, start, times.sweepCharge).effect = effect;
    co_await Seconds(times.sweepCharge);
    BoardChange& change = game->GetBoard().Record(BoardChange::Kind::PowerFired, start);
    change.effect = effect;
    change.stepTime = times.sweepStep;

    Blast blast(*game, start, DestroyType::Ability, &game->NewMatch());
    for (const CellIndex cell : PowerGems::GetPowerGemTargets(*game, {effect}, start)) {
        // Sweeps one way only: targets before the start cell are left out.
        if (cell < start) continue;
        blast.HitCell(cell);
        co_await Seconds(times.sweepStep);
    }
}

Routine PowerClears::SetOffInTurn(PZGame* game, std::vector<PZGameBlock*> gems, GemMatch* match) {
    const BoardToken token = game->TakeToken();
    for (PZGameBlock* block : gems) {
        if (!block->IsInPlay() || !IsPowerGem(block->GetGemType())) continue;
        co_await Seconds(game->GetTimes().pop);
        game->DropBlocks();
        // Worked out after the drop, since the gem may have a new cell by then. Only the cells in
        // its reach have to come to rest, not the whole board.
        const CellSet reach =
            PowerGems::GetPowerGemTargets(*game, DWGameBlock::From(block)->GetPower(), block->GetCell());
        co_await PZGame::WaitForRest(game, reach);
        if (!block->IsInPlay()) continue;
        game->DestroyBlockDirectional(block->GetCell(), {DestroyType::LineOrAreaClear, match});
        co_await Seconds(game->GetTimes().chainPause);
        // Clears that this gem sets off take later tokens, so the next gem waits until they are
        // over.
        co_await Until([&] { return token.IsNewest(); });
    }
}

Routine PowerClears::PlayBonusTrail(PZGame* game, CellIndex cell, GemType gemType, GemMatch* match) {
    const BoardToken token = game->TakeToken();
    PZGameBoard& board = game->GetBoard();
    BoardChange& change = board.Record(BoardChange::Kind::Trail, noCell, game->GetTimes().bonusTrailFlight);
    change.to = cell;
    change.look = {.boardTemplate = board.GetContent().FindGemTemplate(gemType), .gemType = gemType};
    co_await Seconds(game->GetTimes().bonusTrailFlight);
    // Looked up after the flight, since the cell may hold another piece by then, or none. Only a
    // gem that was really converted joins the match.
    PZGameBlock* block = board.GetBlock(cell);
    if (block && PowerGems::ConvertGem(*block, gemType, DestroyType::BonusStage)) match->Add(cell, block);
}
