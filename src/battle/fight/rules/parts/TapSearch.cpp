/*
 * Chooses a tap for the side whose turn it is. Search first rates the possible taps on the real
 * board, with power gems and modifiers. For a deeper search the best of them are followed on a
 * Sketch, which knows only where each colour lies: Follow and RateBest call each other in turn,
 * one tap deeper each time, and count the other side's gains as losses. Values are measured in
 * damage, with charge, extra turns and submission gems converted into it.
 */
#include "battle/fight/rules/parts/TapSearch.h"

#include "battle/board/rules/powers/GemModifiers.h"
#include "battle/board/rules/powers/PowerGems.h"
#include "battle/fight/rules/Fight.h"
#include "battle/fight/rules/FightRules.h"

namespace {

// So many random draws are weighed when the depth is below 1.
constexpr int noticedGroups = 3;
// This bounds the work: at depth 4 each of the six first taps takes at most 1 + 2 + 4 = 7 calls of
// RateBest, 42 in all.
constexpr int deepestSearch = 4;
/// How many of the best taps it follows further: now, and in the positions after that.
constexpr int widthNow = 6;
constexpr int widthLater = 2;
/// A later tap counts for less, because new gems will have changed the board by then.
constexpr float certainty = 0.6f;

// These are counted in gems of a side's average damage.
constexpr float chargeWorth = 0.6f;
constexpr float submissionGemWorth = 8;
constexpr float extraTurnWorth = 2;

/// What one gem of each colour is worth to a side.
struct Worth {
    std::array<float, gemColors.size()> byColor = {};
    float average = 0;
};

// Adds up the gem damage of those who contribute, then raises the colours that charge the active
// wrestler's moves.
Worth GetWorth(const TeamInfo& team) {
    Worth worth;
    const PlayerState& active = team.GetActive();
    for (const PlayerState& player : team.GetStanding()) {
        // While the active wrestler is held only his own damage counts; otherwise that of
        // everybody who can act.
        if (active.IsHeld() ? &player != &active : !player.CanAct()) continue;
        for (const GemType color : statColors)
            worth.byColor[GetGemSlot(color)] += static_cast<float>(FightRules::GetGemDamage(player, color));
    }
    // The average is taken before the charge is added, so that it measures damage alone.
    for (const float damage : worth.byColor) worth.average += damage / statColors.size();

    for (const std::optional<AbilityState>& move : active.AbilitySet) {
        // A full meter gains nothing from more gems. For others, an average of 50 makes each gem
        // of the cost's colour worth 30 more.
        const bool wantsCharge = move && move->CostFilled < move->MaxFillAmount && active.IsAbilityEligible(*move);
        if (wantsCharge && IsColoredGem(move->Item.Form->CostType))
            worth.byColor[GetGemSlot(move->Item.Form->CostType)] += chargeWorth * worth.average;
    }
    return worth;
}

/// The cells of each colour.
struct Sketch {
    std::array<CellSet, gemColors.size()> gems;
    /// The pieces that have no colour.
    CellSet others;

    // Gives the position after a tap, once everything has fallen. No new gems come in, so the
    // board empties as the search goes deeper.
    Sketch Without(CellSet cleared) const {
        Sketch next = *this;
        // Removes the cleared cells and starts the set of all that remains; the loop below adds
        // the colours to it.
        CellSet filled = next.others -= cleared;
        for (CellSet& cells : next.gems) filled |= cells -= cleared;
        // In each round, all that stands directly on a gap falls by one row.
        CellSet gaps = cleared;
        // With a gap under A and B, A falls in the first round and leaves a gap under B, which
        // falls in the second.
        for (CellSet falling = gaps.MovedUp() & filled; !falling.IsEmpty(); falling = gaps.MovedUp() & filled) {
            const auto drop = [&](CellSet& cells) { cells = (cells - falling) | (cells & falling).MovedDown(); };
            std::ranges::for_each(next.gems, drop);
            drop(next.others);
            drop(filled);
            // Cells that were left become gaps, and those now filled cease to be.
            gaps = (gaps | falling) - filled;
        }
        return next;
    }
};

// An empty `cleared` stands for no tap at all, which marks the free places in BestTaps.
struct Tap {
    CellSet cleared;
    float value = 0;
    bool earnsExtraTurn = false;
    /// Its place among the board's possible moves.
    size_t index = 0;
};

/// The few best taps of a position, the best first.
template <size_t width>
struct BestTaps {
    std::array<Tap, width> taps = {};

    // A better tap takes the place, and the one it displaces is offered to the places after it.
    // With 5 and 3 kept, a 4 leaves 5 and 4, and the 3 drops out. Among equals the earlier one
    // stays ahead.
    void Offer(Tap tap) {
        for (Tap& kept : taps) {
            if (kept.cleared.IsEmpty() || tap.value > kept.value) std::swap(kept, tap);
            if (tap.cleared.IsEmpty()) return;
        }
    }
};

// It refers to the live board and game but copies the worths, side and hold, so it is good for one
// position only.
class Search {
public:
    explicit Search(const Fight& fight)
        : board(fight.game.GetBoard()),
          game(fight.game),
          side(fight.state.currentSide),
          isHeld(fight.GetActive(side).IsHeld()),
          worth{GetWorth(fight.state.teams.Get(PlayerType::User)),
                GetWorth(fight.state.teams.Get(PlayerType::Opponent))} {}

    /// What a tap on the real board brings at once, with its power gems and modifiers.
    Tap Rate(size_t index) const {
        const PossibleMove& move = game.GetPossibleMoves()[index];
        const Worth& own = GetWorthFor(side);
        Tap tap{.cleared = move.cells, .index = index};
        // A group with a power gem clears that gem's targets too, but is not credited with an
        // extra turn, however large it is.
        if (move.cells.Overlaps(board.GetPowerGems())) {
            GemMatch match;
            game.GetMatchFinder().FindTappedMatch(move.from, match);
            tap.cleared |= PowerGems::GetPowerGemTargets(game, PowerGems::GetPowerEffectType(game, match), move.from);
        } else {
            tap.earnsExtraTurn = move.cells.GetCount() >= FightRules::extraTurnMatchSize;
        }
        for (const CellIndex cell : tap.cleared& board.GetColoredGems())
            tap.value += RateGem(*board.GetBlock(cell), own);
        if (tap.earnsExtraTurn) tap.value += extraTurnWorth * own.average;
        return tap;
    }

    Sketch GetSketch() const {
        // Colourless pieces are kept because they fall and hold others up, though they never form
        // a group here.
        Sketch sketch{.others = board.GetOccupiedCells() - board.GetColoredGems()};
        for (const GemType color : gemColors) sketch.gems[GetGemSlot(color)] = board.GetCellsOf(color);
        return sketch;
    }

    /// What the tap and the next `depth` taps bring to the side that makes it.
    float Follow(const Sketch& sketch, const Tap& tap, PlayerType tapper, int depth) const {
        if (depth < 1) return tap.value;
        // While the searching side's wrestler is held, all the following taps are his side's own.
        const bool goesAgain = tap.earnsExtraTurn || isHeld;
        const float next = RateBest(sketch.Without(tap.cleared), goesAgain ? tapper : !tapper, depth - 1);
        // A tap worth 100 before a reply worth 50 comes to 100 - 0.6 * 50 = 70, and to 130 if the
        // same side goes again. The factor multiplies with each step, so the third tap counts
        // 0.36.
        return tap.value + certainty * (goesAgain ? next : -next);
    }

private:
    const Worth& GetWorthFor(PlayerType tapper) const { return worth[static_cast<size_t>(tapper)]; }

    float RateGem(const PZGameBlock& gem, const Worth& own) const {
        const float plain = own.byColor[GetGemSlot(gem.GetGemType())];
        if (!gem.GetModifier()) return plain;
        const GemYield yield = GemModifiers::GetYield(gem, static_cast<int>(side));
        const bool freesHim = isHeld && gem.GetModifier()->kind == GemModifier::Submission;
        // Stolen health counts twice, as one side loses what the other gains. A submission gem
        // adds eight average gems while he is held, since clearing such gems leads to freedom.
        return plain * static_cast<float>(yield.damage) + static_cast<float>(yield.healing + 2 * yield.stolenHealth) +
               (freesHim ? submissionGemWorth * own.average : 0);
    }

    float RateBest(const Sketch& sketch, PlayerType tapper, int depth) const {
        const Worth& own = GetWorthFor(tapper);
        BestTaps<widthLater> best;
        for (size_t slot = 0; slot < sketch.gems.size(); ++slot) {
            const CellSet gems = sketch.gems[slot];
            // Gems without a neighbour of their colour are dropped at once. Each group found is
            // taken out of `left`, so it is offered once and the loop ends.
            for (CellSet left = gems & gems.GetNeighbors(); !left.IsEmpty();) {
                const CellSet group = CellSet::Of(left.GetFirst()).Flood(left);
                left -= group;
                const bool isLarge = group.GetCount() >= FightRules::extraTurnMatchSize;
                const float value = own.byColor[slot] * static_cast<float>(group.GetCount());
                best.Offer({group, value + (isLarge ? extraTurnWorth * own.average : 0), isLarge});
            }
        }
        // With no group left, neither side gains any more.
        if (best.taps.front().cleared.IsEmpty()) return 0;
        // Even the best tap can be worth less than 0 when the reply to it is strong, so 0 would be
        // a wrong start.
        float highest = std::numeric_limits<float>::lowest();
        for (const Tap& tap : best.taps) {
            if (!tap.cleared.IsEmpty()) highest = std::max(highest, Follow(sketch, tap, tapper, depth));
        }
        return highest;
    }

    const PZGameBoard& board;
    const PZGame& game;
    PlayerType side;
    bool isHeld;
    std::array<Worth, 2> worth;
};

}  // namespace

// There must be at least one possible move, as the result is an element of that list.
PossibleMove TapSearch::FindTap(Fight& fight, int depth) {
    const std::vector<PossibleMove>& moves = fight.game.GetPossibleMoves();
    const Search search(fight);
    BestTaps<widthNow> best;
    if (depth < 1) {
        // The draws are independent, so the same tap may come up more than once.
        for (int noticed = 0; noticed < noticedGroups; ++noticed)
            best.Offer(search.Rate(fight.GetRandom().GetRandomIndex(static_cast<int>(moves.size()))));
    } else {
        for (size_t index = 0; index < moves.size(); ++index) best.Offer(search.Rate(index));
    }
    // Depths 0 and 1 look at the immediate value alone.
    if (depth < 2) return moves[best.taps.front().index];

    const Sketch sketch = search.GetSketch();
    BestTaps<1> chosen;
    for (Tap tap : best.taps) {
        // Free places come last, so the first one ends the list.
        if (tap.cleared.IsEmpty()) break;
        // The tap itself uses up one level: depth 2 looks at one tap after it. The new value
        // replaces the immediate one, so a tap that rated lower at first can still win.
        tap.value = search.Follow(sketch, tap, fight.state.currentSide, std::min(depth, deepestSearch) - 1);
        chosen.Offer(tap);
    }
    return moves[chosen.taps.front().index];
}
