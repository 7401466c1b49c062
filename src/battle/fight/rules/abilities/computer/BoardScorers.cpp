#include <algorithm>
#include <numeric>

#include "battle/board/rules/core/PZGameBoard.h"
#include "battle/fight/rules/abilities/computer/AbilityTriggerScriptPriorities.h"
#include "battle/fight/rules/abilities/computer/TrialBoard.h"
#include "battle/fight/rules/abilities/scripts/AbilityTriggerScript.h"
#include "battle/rules/tables/TriggerScriptData.h"

// The scorers that try their script's plan on a copy of the board. Where chance picks, they score one outcome or the
// average; where the owner picks, the best picks.

using namespace AbilityTriggerScriptPriorities;

namespace {

/// The random gems that stand for all when a modifier is scored.
constexpr int mostSamples = 5;

/// A script's plan and the board on which it is tried.
class Trial {
public:
    explicit Trial(const ScriptCall& call) : plan(call.row.script->plan(call)), board(call), real(call.GetBoard()) {}

    /// One outcome of chance. Unlike the move itself, it leaves the picks that a tutorial has queued alone.
    CellSet Sample(int most = cellIndexCount) const {
        if (plan.targets.IsEmpty()) return {};
        if (plan.targets.shape != GemTargets::Shape::Cells) {
            const std::vector<CellSet> picks = plan.targets.ListPicks(real);
            return real.random.Pick(picks);
        }
        const CellSet all = plan.targets.candidates;
        const int count = plan.targets.picker == GemTargets::Picker::Nobody ? most : std::min(plan.targets.count, most);
        if (count >= all.GetCount()) return all;
        CellSet drawn;
        for (int i = 0; i < count; ++i) drawn |= CellSet::Of(real.random.PickCell(all - drawn));
        return drawn;
    }

    int64_t SumOfBestPicks(auto score) const {
        std::vector<int> scores = ScorePicks(score);
        const auto end = scores.begin() + std::clamp<int>(plan.targets.count, 0, std::ssize(scores));
        std::ranges::nth_element(scores, end, std::greater());
        return std::accumulate(scores.begin(), end, int64_t{0});
    }

    int64_t AverageOfPicks(auto score) const {
        const std::vector<int> scores = ScorePicks(score);
        return std::accumulate(scores.begin(), scores.end(), int64_t{0}) / std::max<int64_t>(std::ssize(scores), 1);
    }

    /// A gem that already carries the owner's mark of this kind gains nothing.
    CellScores ScoreMarking(CellSet cells) const {
        const GemMark& mark = plan.effect.mark;
        return board.CalcGemModifierPriority(cells - real.GetModifiedGems(mark.modifier, mark.ownerPlayerIndex), mark);
    }
    CellScores ScoreRecoloring(CellSet cells) const { return board.ScoreRecoloring(cells, plan.effect.color); }
    int GetBestMoveBonus() const { return board.GetMatchPriority(board.FindBestMatch()); }

    const GemPlan plan;
    const TrialBoard board;

private:
    std::vector<int> ScorePicks(auto score) const {
        const std::vector<CellSet> picks = plan.targets.ListPicks(real);
        std::vector<int> scores(picks.size());
        std::ranges::transform(picks, scores.begin(), score);
        return scores;
    }

    PZGameBoard& real;
};

// Destroying and stealing.

int64_t ClearSample(const ScriptCall& call) {
    const Trial trial(call);
    return trial.board.GetMatchPriority(trial.Sample());
}

int64_t ClearBest(const ScriptCall& call) {
    const Trial trial(call);
    return trial.SumOfBestPicks([&](CellSet pick) { return trial.board.GetMatchPriority(pick); });
}

int64_t StealGems(const ScriptCall& call) {
    return call.Min(3) == TriggerValue(GemSelectionType::Manual) ? ClearBest(call) : ClearSample(call);
}

// Marking.

int64_t MarkSample(const ScriptCall& call) {
    const Trial trial(call);
    const CellSet sample = trial.Sample(mostSamples);
    return trial.ScoreMarking(sample).Sum(sample) / std::max(sample.GetCount(), 1) + trial.GetBestMoveBonus();
}

template <bool addsBonus>
int64_t MarkAll(const ScriptCall& call) {
    const Trial trial(call);
    const CellSet cells = trial.plan.targets.candidates;
    return trial.ScoreMarking(cells).Sum(cells) + (addsBonus ? trial.GetBestMoveBonus() : 0);
}

template <int weight>
int64_t MarkBest(const ScriptCall& call) {
    const Trial trial(call);
    const CellScores scores = trial.ScoreMarking(trial.plan.targets.candidates);
    return weight * trial.SumOfBestPicks([&](CellSet pick) { return scores.Sum(pick); }) + trial.GetBestMoveBonus();
}

int64_t MarkAverageArea(const ScriptCall& call) {
    const Trial trial(call);
    const CellScores scores = trial.ScoreMarking(trial.plan.targets.candidates);
    return trial.AverageOfPicks([&](CellSet area) { return scores.Sum(area); });
}

// Recolouring.

int64_t RecolorBest(const ScriptCall& call) {
    const Trial trial(call);
    const CellScores scores = trial.ScoreRecoloring(trial.plan.targets.candidates);
    return trial.SumOfBestPicks([&](CellSet pick) { return scores.Sum(pick); });
}

int64_t RecolorBestArea(const ScriptCall& call) {
    const Trial trial(call);
    return trial.SumOfBestPicks([&](CellSet area) {
        TrialBoard recolored = trial.board;
        recolored.Recolor(area, trial.plan.effect.color);
        return recolored.GetMatchPriority(area);
    });
}

int64_t RecolorAverageArea(const ScriptCall& call) {
    const Trial trial(call);
    const CellScores scores = trial.ScoreRecoloring(trial.plan.targets.candidates);
    return trial.AverageOfPicks([&](CellSet area) { return scores.Sum(area); });
}

constexpr Scorer boardScorers[] = {
    {"DestroyRandomGems", ClearSample},
    {"DestroyNumColorGems", ClearSample},
    {"DestroyRowIndex", ClearSample},
    {"DestroyColumnIndex", ClearSample},
    {"DestroyRandomArea", ClearSample},
    {"DestroyModifiedGems", ClearBest},
    {"ChooseGemsAndDestroy", ClearBest},
    {"ChooseModifiedGemAndDestroy", ClearBest},
    {"ChooseGemsByColorAndDestroy", ClearBest},
    {"ChooseRowAndDestroy", ClearBest},
    {"ChooseColumnAndDestroy", ClearBest},
    {"ChooseAreaAndDestroy", ClearBest},
    {"StealGems", StealGems},

    {"ModifyRandomGems", MarkSample},
    {"ModifyRandomGemsByColor", MarkSample},
    {"ModifyRandomGemsByModifier", MarkSample},
    {"ModifyAllGemsByModifier", MarkSample},
    {"ModifyAllGemsOfColor", MarkAll<true>},
    {"ModifyRowIndex", MarkAll<true>},
    {"ModifyColumnIndex", MarkAll<true>},
    {"ModifyBottomRows", MarkAll<false>},
    {"ChooseGemsAndModify", MarkBest<1>},
    {"ChooseGemsByColorAndModify", MarkBest<1>},
    {"ChooseRowAndModify", MarkBest<1>},
    {"ChooseColumnAndModify", MarkBest<1>},
    {"ChooseAreaAndModify", MarkBest<2>},
    {"ModifyRandomArea", MarkAverageArea},

    {"SwapGemColor", CalcPriorityForChangeGemColor},
    {"SwapModifiedGemColor", CalcPriorityForChangeGemColor},
    {"SwapRandomGems", CalcPriorityForChangeGemColor},
    {"SwapRandomGemsByColor", CalcPriorityForChangeGemColor},
    {"ChooseGemsAndSwapColor", RecolorBest},
    {"ChooseGemsByColorAndSwapColor", RecolorBest},
    {"ChooseAreaAndSwapColor", RecolorBestArea},
    {"SwapColorRandomArea", RecolorAverageArea},
};

}  // namespace

int64_t AbilityTriggerScriptPriorities::CalcPriorityForChangeGemColor(const ScriptCall& call) {
    const Trial trial(call);
    const CellSet sample = trial.Sample();
    return trial.ScoreRecoloring(sample).Sum(sample);
}

std::span<const Scorer> AbilityTriggerScriptPriorities::GetBoardScorers() {
    return boardScorers;
}
