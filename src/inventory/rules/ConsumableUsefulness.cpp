#include "inventory/rules/ConsumableUsefulness.h"

#include "battle/board/rules/core/PZGameBoard.h"
#include "battle/rules/tables/TriggerScriptData.h"
#include "core/text/QelLocalization.h"
#include "inventory/tables/ConsumableData.h"
#include "superstars/rules/WrestlerItem.h"

using enum UsefulReason;

namespace {

using Wrestlers = std::vector<const WrestlerItem*>;
using ColorSummary = WrestlerMoves::ColorSummary;
using Meter = FightSituation::Meter;

/// A consumable's operation, and the colour or the gem modifier that it acts on.
struct Effect {
    std::string_view operation;
    GemType color = GemType::None;
    GemModifier modifier = GemModifier::None;
};

Effect GetEffect(const ConsumableData& consumable) {
    const TriggerScriptData* script = consumable.GetTriggerScript();
    if (!script) return {};
    const TriggerValue& target = script->TriggerVal(2).MinVal;
    return {script->TriggerScript, GetOr(target, GemType::None), GetOr(target, GemModifier::None)};
}

Wrestlers GetPresent(std::span<const WrestlerPtr> lineUp, size_t limit) {
    Wrestlers present;
    for (const WrestlerPtr& wrestler : lineUp) {
        if (wrestler && present.size() < limit) present.push_back(wrestler.get());
    }
    return present;
}

/// Looks for a wrestler who has a move of the colour for which `wanted` holds.
Usefulness FindMove(const Wrestlers& team, GemType color, bool ColorSummary::*wanted = &ColorSummary::isEquipped,
                    UsefulReason ifNotWanted = USEFUL) {
    UsefulReason reason = NOT_USEFUL_NO_ABILITIES_OF_TYPE_EQUIPPED;
    for (const WrestlerItem* wrestler : team) {
        const ColorSummary moves = wrestler->moves.HasAbilityColorEquipped(color);
        if (moves.*wanted) return {};
        if (moves.isEquipped) reason = ifNotWanted;
    }
    return {reason};
}

bool MakesModifier(const Wrestlers& team, GemModifier modifier) {
    return std::ranges::any_of(
        team, [&](const WrestlerItem* wrestler) { return wrestler->moves.HasAbilityGemModifierEquipped(modifier); });
}

/// Looks for a meter of the colour that `canChange`.
Usefulness CheckMeters(const FightSituation::Team& team, GemType color, bool (*canChange)(const Meter&),
                       UsefulReason ifNoneCan) {
    UsefulReason reason = NOT_USEFUL_NO_ABILITIES_OF_TYPE_EQUIPPED;
    for (const std::vector<Meter>& meters : team) {
        for (const Meter& meter : meters) {
            if (meter.color != color) continue;
            if (canChange(meter)) return {};
            reason = ifNoneCan;
        }
    }
    return {reason};
}

}  // namespace

std::string Usefulness::GetUsefulReasonLocString() const {
    if (*this) return {};
    return QelLocalization::Get(
        ReplaceAll(std::string(GetEnumName(reason)), "NOT_USEFUL_", "!!BATTLEWARNING_USELESS_CONSUMABLE_"));
}

Usefulness IsUsefulForLoot(const ConsumableData& consumable, bool hasLootBoxes, int teamSize) {
    constexpr int valueCount = 6;
    const TriggerScriptData* script = consumable.GetTriggerScript();
    for (int number = 1; script && number <= valueCount; ++number) {
        const bool makesLoot = script->TriggerVal(number).MinVal == TriggerValue(GemType::Loot);
        if (makesLoot && (!hasLootBoxes || teamSize < 2)) return {NOT_USEFUL_NO_MORE_LOOT_BOXES};
    }
    return {};
}

Usefulness IsUsefulUniversal(const ConsumableData& consumable, std::span<const WrestlerPtr> players,
                             std::span<const WrestlerPtr> opponents) {
    const Wrestlers theirs = GetPresent(opponents, opponents.size());
    const Wrestlers own = GetPresent(players, theirs.size());
    const auto [operation, color, modifier] = GetEffect(consumable);
    if (operation == "FillAbility") return FindMove(own, color);
    if (operation == "DepleteAbility") return FindMove(theirs, color);
    if (operation == "LevelUpAbility") {
        return FindMove(own, color, &ColorSummary::hasNonMaxLevel, NOT_USEFUL_ABILITY_AT_MAX_LEVEL);
    }
    if (operation == "LevelDownAbility") {
        return FindMove(theirs, color, &ColorSummary::hasNonMinLevel, NOT_USEFUL_ABILITY_AT_MIN_LEVEL);
    }
    if (operation == "DestroyModifiedGems" && !MakesModifier(own, modifier) && !MakesModifier(theirs, modifier)) {
        return {NOT_USEFUL_NO_ABILITIES_GENERATE_MODIFIER_TYPE};
    }
    return {};
}

Usefulness IsUsefulInBattle(const ConsumableData& consumable, const FightSituation& fight) {
    const auto [operation, color, modifier] = GetEffect(consumable);
    if (operation == "DestroyModifiedGems" && fight.board.GetModifiedGems(modifier).GetCount() == 0) {
        return {NOT_USEFUL_NO_MODIFERS_OF_TYPE_ON_BOARD};
    }
    const bool needsColor = operation == "DestroyNumColorGems" || operation == "SwapRandomGemsByColor";
    if (needsColor && fight.board.FindBlocks(color).GetCount() == 0) return {NOT_USEFUL_NO_GEMS_OF_TYPE_ON_BOARD};
    if (operation == "FillAbility") {
        const auto hasRoom = [](const Meter& meter) { return meter.filled < meter.size; };
        return CheckMeters(fight.user, color, hasRoom, NOT_USEFUL_ABILITY_ALREADY_FULL);
    }
    if (operation == "DepleteAbility") {
        const auto hasCharge = [](const Meter& meter) { return meter.filled > 0; };
        return CheckMeters(fight.opponent, color, hasCharge, NOT_USEFUL_NO_POINTS_TO_DRAIN);
    }
    return {};
}
