/*
 * Finds matches and moves in two ways. Shifting and intersecting whole sets of cells tells quickly
 * where something matches, while MatchWalk goes from cell to cell, which gives a match its order
 * and settles what colour a rainbow takes. Both are limited to GetMatchableCells, which depends on
 * the game mode. FindPossibleMoves chooses between swaps, taps and taps with rainbows, and only
 * the last of these needs the walk.
 */
#include "battle/board/rules/flow/MatchFinder.h"

#include "battle/board/rules/core/GemMatch.h"
#include "battle/board/rules/core/PZGameBoard.h"

namespace {

/// The gems that match their own kind and rainbows.
constexpr std::array matchingTypes = {GemType::Black,  GemType::Red,    GemType::Blue,  GemType::Green,
                                      GemType::Yellow, GemType::Purple, GemType::White, GemType::Loot};

// A gem stays if another of the set lies beside it; a lone one drops out.
CellSet FindPairs(CellSet gems) {
    return gems & gems.GetNeighbors();
}

// The intersections hold only the middles of three in a row, which are then spread back to both
// sides. Gems in columns 2 to 5 have their middles in 3 and 4, and these give 2 to 5 again; two
// gems have no middle and give nothing.
CellSet FindLines(CellSet gems) {
    const CellSet across = gems & gems.MovedLeft() & gems.MovedRight();
    const CellSet down = gems & gems.MovedUp() & gems.MovedDown();
    return across | across.MovedLeft() | across.MovedRight() | down | down.MovedUp() | down.MovedDown();
}

CellSet Exchange(CellSet gems, CellIndex a, CellIndex b) {
    // Flipping both cells is right only when exactly one is in the set; with two like gems it
    // would remove both. The pair noCell, noCell changes nothing either, and so stands for no
    // swap.
    if (gems.Contains(a) != gems.Contains(b)) gems ^= CellSet::Of(a) | CellSet::Of(b);
    return gems;
}

void AddGroups(CellSet gems, std::vector<PossibleMove>& moves) {
    // Each round takes out at least the first cell, so the loop ends. The groups come in the order
    // of their first cells, and the same cell as `from` and `to` marks a tap.
    while (!gems.IsEmpty()) {
        const CellIndex first = gems.GetFirst();
        const CellSet group = CellSet::Of(first).Flood(gems);
        moves.emplace_back(group, first, first);
        gems -= group;
    }
}

/// Walks from one cell along all runs that cross each other, depth first.
class MatchWalk {
public:
    MatchWalk(const PZGameBoard& board, CellSet matchable, int matchCount, GemMatch& match)
        : board(board), matchable(matchable), matchCount(matchCount), match(match) {}

    void Visit(CellIndex cell) {
        // Marked before the runs are followed, so that a run that leads back here does not start
        // over without end.
        visited |= CellSet::Of(cell);
        Follow(FindRun(cell, 1));
        Follow(FindRun(cell, rowStride));
    }

private:
    struct Run {
        std::array<CellIndex, maxGridSize> cells;
        int length = 0;
        GemType color = GemType::None;
    };

    /// A rainbow takes the colour of its right or lower neighbour, which then binds the other side too.
    Run FindRun(CellIndex start, int step) const {
        Run run;
        run.cells[run.length++] = start;
        run.color = board.GetBlock(start)->GetGemType();
        // The side of `step` goes first. For blue, rainbow, red, seen from the rainbow, red on the
        // right makes the run red, so blue on the left ends it with a length of 2.
        for (const int direction : {step, -step}) {
            // Cells beyond the edge are not in the set, which is what ends the loop there.
            for (CellIndex cell = start + direction; matchable.Contains(cell); cell += direction) {
                const GemType type = board.GetBlock(cell)->GetGemType();
                if (!DoBlockColorsMatch(type, run.color)) break;
                run.cells[run.length++] = cell;
                if (run.color == GemType::Rainbow) run.color = type;
            }
        }
        return run;
    }

    void Follow(const Run& run) {
        // A power gem needs no partner, so its run counts at any length.
        if (run.length < matchCount && !IsPowerGem(run.color)) return;
        // Once the match has a colour, runs of another colour that cross it at a rainbow stay out.
        if (color != GemType::None && !DoBlockColorsMatch(run.color, color)) return;
        for (int i = 0; i < run.length; ++i) {
            const CellIndex cell = run.cells[i];
            const PZGameBlock* block = board.GetBlock(cell);
            // Leading rainbows leave the colour open; the first gem with a colour of its own
            // settles it for the whole match.
            if (color == GemType::None || color == GemType::Rainbow) color = block->GetGemType();
            // The starting cell is part of both its row run and its column run, but goes into the
            // match once.
            if (!match.GetCells().Contains(cell)) match.Add(cell, block);
            // Goes on from this cell before the rest of the run is added, so the match is in
            // depth-first order.
            if (!visited.Contains(cell)) Visit(cell);
        }
    }

    const PZGameBoard& board;
    CellSet matchable;
    int matchCount;
    GemMatch& match;
    CellSet visited;
    GemType color = GemType::None;
};

}  // namespace

CellSet MatchFinder::FindMatchedCells() const {
    return FindMatchedCellsAfterSwap(noCell, noCell);
}

bool MatchFinder::WouldSwapMatch(CellIndex a, CellIndex b) const {
    return !FindMatchedCellsAfterSwap(a, b).IsEmpty();
}

// Adds to what `match` already holds, so callers hand in an empty one.
bool MatchFinder::FindMatch(CellIndex cell, GemMatch& match) const {
    const CellSet gems = (board.GetHomeCells() - board.GetNonGems()) & GetMatchableCells();
    if (gems.Contains(cell)) MatchWalk(board, gems, gameMode == GameMode::Tap1ToMatch2 ? 2 : 3, match).Visit(cell);
    // Powers may add more cells to the match later on; this keeps the number that was matched.
    match.origMatchCount = static_cast<int>(match.GetGems().size());
    return match.origMatchCount > 0;
}

bool MatchFinder::FindTappedMatch(CellIndex cell, GemMatch& match) const {
    const PZGameBlock* block = board.GetBlock(cell);
    if (!block || !GetMatchableCells().Contains(cell)) return false;
    // Without rainbows the match is simply the connected group of the tapped colour, so one flood
    // replaces the search of the board. The walk starts at the group's first cell, not at the
    // tapped one, so the order does not depend on where the tap fell. A gem on its own fails in
    // FindMatch because its run is shorter than two.
    if (board.GetCellsOf(GemType::Rainbow).IsEmpty()) {
        const CellSet alike =
            IsPowerGem(block->GetGemType()) ? board.GetPowerGems() : board.GetCellsOf(block->GetGemType());
        return FindMatch(CellSet::Of(cell).Flood(alike & GetMatchableCells()).GetFirst(), match);
    }

    CellSet found;
    // With rainbows the matches are built in cell order until one holds the tapped cell. Each one
    // passed over is cleared, because FindMatch would add the next to it.
    for (const CellIndex start : FindMatchedCells()) {
        if (found.Contains(start)) continue;
        if (FindMatch(start, match) && match.GetCells().Contains(cell)) return true;
        found |= match.GetCells();
        match.Clear();
    }
    return false;
}

void MatchFinder::FindPossibleMoves(std::vector<PossibleMove>& moves) const {
    moves.clear();
    if (gameMode == GameMode::Swap2ToMatch3) return FindSwaps(moves);
    if (!board.GetCellsOf(GemType::Rainbow).IsEmpty()) return FindTapsWithRainbows(moves);
    FindTaps(moves);
}

CellSet MatchFinder::GetMatchableCells() const {
    const CellSet open = board.GetCells() - board.GetUnmatchableCells() - board.GetShieldedCells();
    // Tapping leaves out immobile pieces, whereas in swap mode they can still be part of a line.
    return gameMode == GameMode::Tap1ToMatch2 ? open - board.GetImmobileCells() : open;
}

CellSet MatchFinder::FindMatchedCellsAfterSwap(CellIndex a, CellIndex b) const {
    const CellSet matchable = GetMatchableCells();
    const CellSet rainbows = board.GetCellsOf(GemType::Rainbow);
    CellSet matched = Exchange(board.GetPowerGems(), a, b) & matchable;
    for (const GemType type : matchingTypes) {
        const CellSet alike = board.GetCellsOf(type) | rainbows;
        if (alike.IsEmpty()) continue;
        // The cells are masked after the exchange, so a gem that lands on a cell that cannot match
        // drops out.
        const CellSet gems = Exchange(alike, a, b) & matchable;
        matched |= gameMode == GameMode::Tap1ToMatch2 ? FindPairs(gems) : FindLines(gems);
    }
    return matched;
}

void MatchFinder::FindTaps(std::vector<PossibleMove>& moves) const {
    const CellSet matchable = GetMatchableCells();
    for (const GemType type : matchingTypes) AddGroups(FindPairs(board.GetCellsOf(type) & matchable), moves);
    // Not passed through FindPairs, since a single power gem can be tapped; connected ones make
    // one move.
    AddGroups(board.GetPowerGems() & matchable, moves);
}

// Which colour a rainbow joins depends on the order of the search, so sets of cells cannot tell.
void MatchFinder::FindTapsWithRainbows(std::vector<PossibleMove>& moves) const {
    CellSet found;
    GemMatch match;
    for (const CellIndex start : FindMatchedCells()) {
        match.Clear();
        if (found.Contains(start) || !FindMatch(start, match)) continue;
        moves.emplace_back(match.GetCells(), start, start);
        found |= match.GetCells();
    }
}

// For each colour, finds the cells where a gem moved in from a neighbour would complete a line. A
// swap that makes lines for both pieces is listed once for each, with `from` and `to` exchanged.
void MatchFinder::FindSwaps(std::vector<PossibleMove>& moves) const {
    const CellSet matchable = GetMatchableCells();
    const CellSet swappable = board.GetSwappableCells();
    for (const GemType type : matchingTypes) {
        const CellSet alike = board.GetCellsOf(type) | board.GetCellsOf(GemType::Rainbow);
        if (alike.IsEmpty()) continue;
        const CellSet gems = alike & matchable;
        const auto addMoves = [&](CellSet targets, int offset) {
            // A target that holds the same colour or a rainbow is left out, as the exchange would
            // change nothing for this colour.
            for (const CellIndex to : (targets & swappable & matchable) - alike) {
                const CellSet from = CellSet::Of(to + offset);
                // The line is built as it would lie after the swap, then told in present places.
                // With gems in columns 0, 1 and 3 and the last moving to 2, the line is 0, 1, 2
                // and the move's cells are 0, 1, 3.
                const CellSet lines = FindLines((gems - from) | CellSet::Of(to));
                moves.emplace_back((CellSet::Of(to).Flood(lines) - CellSet::Of(to)) | from, to + offset, to);
            }
        };

        // Each set holds the cells that have such gems on that side.
        const CellSet left = gems.MovedRight();
        const CellSet right = gems.MovedLeft();
        const CellSet above = gems.MovedDown();
        const CellSet below = gems.MovedUp();
        const CellSet twoLeft = left & left.MovedRight();
        const CellSet twoRight = right & right.MovedLeft();
        const CellSet twoAbove = above & above.MovedDown();
        const CellSet twoBelow = below & below.MovedUp();
        // Where one more gem completes a row: two on the left, two on the right, or one on each
        // side. `down` is the same for columns.
        const CellSet across = twoLeft | twoRight | (left & right);
        const CellSet down = twoAbove | twoBelow | (above & below);
        const CellSet movers = alike & swappable;
        // A gem that comes from the left leaves that cell empty of its colour, so only two on the
        // right or a column can complete the line. The other three directions follow the same
        // rule.
        addMoves(movers.MovedRight() & (twoRight | down), -1);
        addMoves(movers.MovedLeft() & (twoLeft | down), 1);
        addMoves(movers.MovedDown() & (twoBelow | across), -rowStride);
        addMoves(movers.MovedUp() & (twoAbove | across), rowStride);
    }
}
