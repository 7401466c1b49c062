#include <algorithm>

#include "battle/fight/rules/Fight.h"
#include "battle/fight/rules/abilities/scripts/AbilityTriggerScript.h"

// The scripts that work on the board. Each is only a plan. Where chance and the player have the same script, one
// function serves both.

namespace {

using enum GemTargets::Picker;
using enum GemTargets::Shape;
using Picker = GemTargets::Picker;
using Shape = GemTargets::Shape;
using Kind = GemEffect::Kind;
using Buffs = CombatantBuffs;

CellSet GetGems(const ScriptCall& call, GemType color = GemType::None) {
    return call.GetBoard().GetColoredGems(color);
}

CellSet GetMarkedGems(const ScriptCall& call, GemModifier modifier) {
    return call.GetBoard().GetModifiedGems(modifier);
}

/// Those of the other side. Offering them to the owner would give them away.
CellSet GetHiddenTraps(const ScriptCall& call) {
    return call.GetBoard().GetModifiedGems(GemModifier::Trap, 1 - call.GetOwnerIndex());
}

/// The row or the column that value 1 names.
GemTargets GetLineAtIndex(const ScriptCall& call, Shape shape) {
    const int index = call.Val(1);
    const CellSet line =
        shape == Rows ? CellSet::OfArea(0, index, maxGridSize, 1) : CellSet::OfArea(index, 0, 1, maxGridSize);
    return GemTargets::All(line & call.GetBoard().GetCells());
}

/// The area whose sides values 1 and 2 give.
GemTargets GetArea(const ScriptCall& call, Picker picker, ScriptCall::CountBuff buff,
                   GemModifier modifier = GemModifier::None) {
    const auto getSide = [&](int number) {
        return call.Boost(buff, call.ValOr(number, 1), call.GetMoveColor(), modifier);
    };
    return GemTargets::Area(picker, call.GetBoard(), getSide(1), getSide(2));
}

// Destroying.

GemPlan Destroy(const ScriptCall& call, Picker picker, CellSet gems, GemType boostedColor,
                GemModifier boostedModifier = GemModifier::None) {
    const int count = call.Boost(&Buffs::ApplyDestroyGemCount, call.Val(1), boostedColor, boostedModifier);
    return {GemTargets::Gems(picker, gems, count), {Kind::Destroy}};
}

GemPlan DestroyRandomGems(const ScriptCall& call) {
    return Destroy(call, Chance, GetGems(call), call.GetMoveColor());
}

GemPlan DestroyNumColorGems(const ScriptCall& call) {
    return Destroy(call, Chance, GetGems(call, call.MinColor(2)), call.MinColor(2));
}

GemPlan DestroyModifiedGems(const ScriptCall& call) {
    return Destroy(call, Chance, GetMarkedGems(call, call.MinModifier(2)), GemType::None, call.MinModifier(2));
}

GemPlan ChooseGemsAndDestroy(const ScriptCall& call) {
    return Destroy(call, Owner, call.GetBoard().GetOccupiedCells(), call.GetMoveColor());
}

GemPlan ChooseGemsByColorAndDestroy(const ScriptCall& call) {
    return Destroy(call, Owner, call.GetBoard().FindBlocks(call.MinColor(2)), call.GetMoveColor());
}

GemPlan ChooseModifiedGemAndDestroy(const ScriptCall& call) {
    return Destroy(call, Owner, GetMarkedGems(call, GemModifier::None) - GetHiddenTraps(call), call.GetMoveColor());
}

template <Shape shape>
GemPlan DestroyLineIndex(const ScriptCall& call) {
    return {GetLineAtIndex(call, shape), {Kind::Destroy}};
}

template <Shape shape>
GemPlan ChooseLinesAndDestroy(const ScriptCall& call) {
    const int count = call.Boost(&Buffs::ApplyDestroyGemLineCount, call.ValOr(1, 1), call.GetMoveColor());
    return {GemTargets::Lines(Owner, call.GetBoard(), shape, count), {Kind::Destroy}};
}

template <Picker picker>
GemPlan DestroyArea(const ScriptCall& call) {
    return {GetArea(call, picker, &Buffs::ApplyDestroyGemAreaCount), {Kind::Destroy}};
}

// Marking.

GemPlan Modify(const ScriptCall& call, Picker picker, CellSet gems, GemModifier modifier,
               GemType boostedColor = GemType::None) {
    const int count = call.Boost(&Buffs::ApplyModGemCount, call.Val(1), boostedColor, modifier);
    const CellSet receivers = gems & GemModifiers::GetReceivers(call.GetBoard(), modifier);
    return {GemTargets::Gems(picker, receivers, count), GemEffect::Modify(call.GetMark(modifier, 3))};
}

/// With the modifier of value 2 and the parameters of value 3.
GemPlan ModifyAll(const ScriptCall& call, GemTargets targets) {
    return {targets, GemEffect::Modify(call.GetMark(call.MinModifier(2), 3))};
}

CellSet GetPlainGems(const ScriptCall& call, GemType color = GemType::None) {
    return GetGems(call, color) - GetMarkedGems(call, GemModifier::None);
}

GemPlan ModifyRandomGems(const ScriptCall& call) {
    return Modify(call, Chance, GetPlainGems(call), call.MinModifier(2));
}

GemPlan ModifyRandomGemsByColor(const ScriptCall& call) {
    return Modify(call, Chance, GetPlainGems(call, call.MinColor(2)), call.MaxModifier(2), call.MinColor(2));
}

GemPlan ModifyRandomGemsByModifier(const ScriptCall& call) {
    return Modify(call, Chance, GetMarkedGems(call, call.MinModifier(2)), call.MaxModifier(2));
}

GemPlan ChooseGemsAndModify(const ScriptCall& call) {
    return Modify(call, Owner, call.GetBoard().GetHomeCells(), call.MinModifier(2));
}

GemPlan ChooseGemsByColorAndModify(const ScriptCall& call) {
    return Modify(call, Owner, call.GetBoard().FindBlocks(call.MinColor(2)), call.MaxModifier(2));
}

GemPlan AddModifierOnMatch(const ScriptCall& call) {
    const auto isLargeEnough = [&](const GemMatch* match) {
        return match->isCombo && match->GetGemCount(call.MinColor(2)) >= call.Val(1);
    };
    GemPlan plan = Modify(call, Chance, GetPlainGems(call), call.MaxModifier(2));
    plan.targets.count = static_cast<int>(std::ranges::count_if(call.fight.game.GetMatchList(), isLargeEnough));
    return plan;
}

GemPlan ModifyAllGemsOfColor(const ScriptCall& call) {
    return ModifyAll(call, GemTargets::All(GetGems(call, call.MinColor(1))));
}

GemPlan ModifyAllGemsByModifier(const ScriptCall& call) {
    return ModifyAll(call, GemTargets::All(GetMarkedGems(call, call.MinModifier(1))));
}

template <Shape shape>
GemPlan ModifyLineIndex(const ScriptCall& call) {
    return ModifyAll(call, GetLineAtIndex(call, shape));
}

GemPlan ModifyBottomRows(const ScriptCall& call) {
    const int rowCount = call.owner.GetBuffs().ApplyModGemLineCount(call.Val(1), call.IsSecondly(), call.GetMoveColor(),
                                                                    call.MinModifier(2));
    const int gridHeight = call.fight.game.GetLevel().gridHeight;
    const int firstRow = gridHeight - std::min(rowCount, gridHeight);
    const CellSet rows = CellSet::OfArea(0, firstRow, maxGridSize, gridHeight - firstRow);
    return ModifyAll(call, GemTargets::All(rows & call.GetBoard().GetCells()));
}

template <Shape shape>
GemPlan ChooseLinesAndModify(const ScriptCall& call) {
    const int count =
        call.Boost(&Buffs::ApplyModGemLineCount, call.ValOr(1, 1), call.GetMoveColor(), call.MinModifier(2));
    return ModifyAll(call, GemTargets::Lines(Owner, call.GetBoard(), shape, count));
}

template <Picker picker>
GemPlan ModifyArea(const ScriptCall& call) {
    const GemModifier modifier = call.MinModifier(3);
    return {GetArea(call, picker, &Buffs::ApplyModGemAreaCount, modifier),
            GemEffect::Modify(call.GetMark(modifier, 4))};
}

// Changing marks.

/// `whose` is a side's index, or -1 for both.
GemPlan Strengthen(const ScriptCall& call, GemModifier modifier, int whose, int amount) {
    const CellSet gems = amount == 0 ? CellSet() : call.GetBoard().GetModifiedGems(modifier, whose);
    return {GemTargets::All(gems), {.kind = Kind::Strengthen, .mark = {whose, modifier}, .amount = amount}};
}

GemPlan ChangeModStrength(const ScriptCall& call) {
    const int amount = call.Val(2);
    const int whose = amount > 0 ? call.GetOwnerIndex() : static_cast<int>(call.GetTarget().Type);
    return Strengthen(call, call.MinModifier(1), whose, amount);
}

template <int sign>
GemPlan ChangeCountdown(const ScriptCall& call) {
    int whose = -1;
    if (call.Min(1) == TriggerValue(AffectedPlayer::Owner)) whose = call.GetOwnerIndex();
    if (call.Min(1) == TriggerValue(AffectedPlayer::Opponent)) whose = 1 - call.GetOwnerIndex();
    return Strengthen(call, GemModifier::Countdown, whose, sign * call.Val(2));
}

// Value 2 is a colour or a modifier. Submission gems belong to their hold, and cannot be stolen.
GemPlan StealGems(const ScriptCall& call) {
    const GemModifier modifier = call.MinModifier(2);
    const CellSet theirs =
        GetMarkedGems(call, modifier) - call.GetBoard().GetModifiedGems(modifier, call.GetOwnerIndex());
    CellSet gems = (theirs & GetGems(call, call.MinColor(2))) - GetMarkedGems(call, GemModifier::Submission);
    int count = call.Val(1);
    if (modifier != GemModifier::None) count = call.GetBuffs().ApplyStealGem(count, modifier, call.IsSecondly());
    const Picker picker = call.Min(3) == TriggerValue(GemSelectionType::Manual) ? Owner : Chance;
    if (picker == Owner && modifier == GemModifier::None) gems -= GetHiddenTraps(call);
    return {GemTargets::Gems(picker, gems, count), {Kind::Steal, {call.GetOwnerIndex()}}};
}

// Recolouring.

GemPlan Recolor(const ScriptCall& call, Picker picker, CellSet gems, GemType color) {
    const int count = call.Boost(&Buffs::ApplyModGemCount, call.Val(1), color);
    return {GemTargets::Gems(picker, gems - GetGems(call, color), count), GemEffect::Recolor(color)};
}

template <Picker picker>
GemPlan RecolorGems(const ScriptCall& call) {
    return Recolor(call, picker, GetGems(call), call.MinColor(2));
}

template <Picker picker>
GemPlan RecolorGemsByColor(const ScriptCall& call) {
    return Recolor(call, picker, GetGems(call, call.MinColor(2)), call.MaxColor(2));
}

GemPlan SwapGemColor(const ScriptCall& call) {
    return {GemTargets::All(GetGems(call, call.MinColor(1))), GemEffect::Recolor(call.MinColor(2))};
}

GemPlan SwapModifiedGemColor(const ScriptCall& call) {
    GemPlan plan = Recolor(call, Chance, GetMarkedGems(call, call.MinModifier(2)), call.MaxColor(2));
    if (call.ValOr(1, -1) < 0) plan.targets.picker = Nobody;
    return plan;
}

template <Picker picker>
GemPlan RecolorArea(const ScriptCall& call) {
    return {GetArea(call, picker, &Buffs::ApplyModGemAreaCount), GemEffect::Recolor(call.MinColor(3))};
}

// Moving.

template <Picker picker, Shape shape, Kind kind>
GemPlan MoveLines(const ScriptCall& call) {
    return {GemTargets::Lines(picker, call.GetBoard(), shape, call.ValOr(1, 1)), {kind}};
}

template <Picker picker>
GemPlan ShuffleArea(const ScriptCall& call) {
    return {GemTargets::Area(picker, call.GetBoard(), call.ValOr(1, 1), call.ValOr(2, 1)), {Kind::Shuffle}};
}

GemPlan ShuffleGemBoardGrid(const ScriptCall& call) {
    return {GemTargets::Area(Chance, call.GetBoard(), ToNumber(call.Min(1)), ToNumber(call.Max(1))), {Kind::Shuffle}};
}

GemPlan ReshuffleGemBoard(const ScriptCall& call) {
    return {GemTargets::All(call.GetBoard().GetCells()), {Kind::Randomize}};
}

constexpr AbilityTriggerScript Script(std::string_view name, std::string_view values,
                                      GemPlan (*plan)(const ScriptCall&)) {
    return {.name = name, .values = values, .plan = plan};
}

constexpr AbilityTriggerScript boardScripts[] = {
    Script("DestroyRandomGems", "nn", DestroyRandomGems),
    Script("DestroyNumColorGems", "nn c", DestroyNumColorGems),
    Script("DestroyModifiedGems", "nn m", DestroyModifiedGems),
    Script("DestroyRowIndex", "nn", DestroyLineIndex<Rows>),
    Script("DestroyColumnIndex", "nn", DestroyLineIndex<Columns>),
    Script("DestroyRandomArea", "nn nn", DestroyArea<Chance>),
    Script("ChooseGemsAndDestroy", "nn", ChooseGemsAndDestroy),
    Script("ChooseGemsByColorAndDestroy", "nn c", ChooseGemsByColorAndDestroy),
    Script("ChooseModifiedGemAndDestroy", "nn", ChooseModifiedGemAndDestroy),
    Script("ChooseRowAndDestroy", "-", ChooseLinesAndDestroy<Rows>),
    Script("ChooseColumnAndDestroy", "-", ChooseLinesAndDestroy<Columns>),
    Script("ChooseAreaAndDestroy", "- -", DestroyArea<Owner>),

    Script("ModifyRandomGems", "nn m", ModifyRandomGems),
    Script("ModifyRandomGemsByColor", "nn cm", ModifyRandomGemsByColor),
    Script("ModifyRandomGemsByModifier", "nn mm", ModifyRandomGemsByModifier),
    Script("AddModifierOnMatch", "nn cm", AddModifierOnMatch),
    Script("ModifyAllGemsOfColor", "c m", ModifyAllGemsOfColor),
    Script("ModifyAllGemsByModifier", "m m", ModifyAllGemsByModifier),
    Script("ModifyRowIndex", "nn m", ModifyLineIndex<Rows>),
    Script("ModifyColumnIndex", "nn m", ModifyLineIndex<Columns>),
    Script("ModifyBottomRows", "nn m", ModifyBottomRows),
    Script("ModifyRandomArea", "nn nn m", ModifyArea<Chance>),
    Script("ChooseGemsAndModify", "nn m", ChooseGemsAndModify),
    Script("ChooseGemsByColorAndModify", "nn cm", ChooseGemsByColorAndModify),
    Script("ChooseRowAndModify", "- m", ChooseLinesAndModify<Rows>),
    Script("ChooseColumnAndModify", "- m", ChooseLinesAndModify<Columns>),
    Script("ChooseAreaAndModify", "- - m", ModifyArea<Owner>),

    Script("ChangeModStrength", "m nn", ChangeModStrength),
    Script("IncreaseCountdown", "s nn", ChangeCountdown<1>),
    Script("DecreaseCountdown", "s nn", ChangeCountdown<-1>),
    Script("StealGems", "nn", StealGems),

    Script("SwapRandomGems", "nn c", RecolorGems<Chance>),
    Script("SwapRandomGemsByColor", "nn cc", RecolorGemsByColor<Chance>),
    Script("SwapGemColor", "c c", SwapGemColor),
    Script("SwapModifiedGemColor", "- mc", SwapModifiedGemColor),
    Script("SwapColorRandomArea", "nn nn c", RecolorArea<Chance>),
    Script("ChooseGemsAndSwapColor", "nn c", RecolorGems<Owner>),
    Script("ChooseGemsByColorAndSwapColor", "nn cc", RecolorGemsByColor<Owner>),
    Script("ChooseAreaAndSwapColor", "- - c", RecolorArea<Owner>),

    Script("ReshuffleGemBoard", "", ReshuffleGemBoard),
    Script("ShuffleGemBoardGrid", "nn", ShuffleGemBoardGrid),
    Script("ShuffleRandomArea", "nn nn", ShuffleArea<Chance>),
    Script("RandomShuffleRow", "nn", MoveLines<Chance, Rows, Kind::Shuffle>),
    Script("RandomShuffleColumn", "nn", MoveLines<Chance, Columns, Kind::Shuffle>),
    Script("RandomSwapRow", "nn", MoveLines<Chance, Rows, Kind::SwapLines>),
    Script("RandomSwapColumn", "nn", MoveLines<Chance, Columns, Kind::SwapLines>),
    Script("ChooseAreaAndShuffle", "- -", ShuffleArea<Owner>),
    Script("ChooseShuffleRow", "-", MoveLines<Owner, Rows, Kind::Shuffle>),
    Script("ChooseShuffleColumn", "-", MoveLines<Owner, Columns, Kind::Shuffle>),
    Script("ChooseSwapRow", "-", MoveLines<Owner, Rows, Kind::SwapLines>),
    Script("ChooseSwapColumn", "-", MoveLines<Owner, Columns, Kind::SwapLines>),
};

}  // namespace

std::span<const AbilityTriggerScript> AbilityTriggerScript::GetBoardScripts() {
    return boardScripts;
}
