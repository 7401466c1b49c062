/*
 * Turns the descriptions and instructions of moves into the text a player reads, with numbers,
 * quotes and sums in place of tokens. TokenFiller does the replacing for every form of text, and
 * the public methods differ in the callback they hand it, which decides the value, the next
 * level's value and the colour. GetUnparsedDescription delivers the raw text and adds timing
 * tokens that it lacks. The steps in TokenFiller::Fill depend on their order, since later ones
 * read what earlier ones wrote.
 */
#include <fmt/core.h>

#include "battle/fight/rules/buffs/BuffMath.h"
#include "battle/fight/rules/buffs/CombatantBuffs.h"
#include "battle/rules/tables/TriggerScriptData.h"
#include "core/text/QelLocalization.h"
#include "core/text/TextFormat.h"
#include "superstars/rules/moves/AbilityItem.h"

namespace {

constexpr std::string_view MACRO_BATTLEPHASE = "<battlephase>";
constexpr std::string_view MACRO_COOLDOWN = "<cooldown>";
constexpr std::string_view unchangedColor = "#FFFFFFFF";
/// Descriptions may quote each other in a circle, so quotes this deep stay empty.
constexpr int maxQuoteDepth = 4;
/// Stands between the groups of digits until all sums are done, because a comma would split the terms of a sum.
constexpr std::string_view groupMark = "\x1f";

// Numbers meant for a text carry the mark instead of a real separator. Fill swaps it for the
// player's separator at its end.
std::string WriteNumber(int64_t number) {
    return EngineUtils::GroupDigits(number, groupMark.front());
}

/// How the damage or one of the six values appears in a text.
struct ShownValue {
    int value = 0;
    /// The value at the next level, which is shown behind it if it is higher.
    std::optional<int> next = {};
    /// Empty for the text's own colour.
    std::string_view color = {};

    std::string ToText(int sign) const {
        // The comparison uses the unsigned values, and the sign is applied only in writing. With a
        // sign of -1, a value of 20 and a next value of 25 appear as -20 and -25.
        if (!next || *next <= value) return WriteNumber(sign * value);
        return fmt::format(R"({} <nobr>(<sprite="icons/level-up"><color=green> {}</color>)</nobr>)",
                           WriteNumber(sign * value), WriteNumber(sign * *next));
    }
    std::string ToColoredText() const {
        return color.empty() ? ToText(1) : fmt::format("<color={}>{}</color>", color, ToText(1));
    }
};

/// The digit of a name such as "val3"; none unless the name is `stem` and a digit from 1 to 6.
std::optional<int> GetValueNumber(std::string_view name, std::string_view stem) {
    // The exact length keeps out names with more digits, such as "val12".
    if (name.size() != stem.size() + 1 || !name.starts_with(stem)) return std::nullopt;
    const int number = name.back() - '0';
    // 0 is refused because index 0 stands for the damage, which has a token of its own.
    return number >= 1 && number < VALUE_COUNT ? std::optional(number) : std::nullopt;
}

/// Replaces each "<Name(a, b)>" by what `expand` makes of its arguments. A stray ")>" before one ends the work.
template <class Expand>
void ExpandCalls(std::string& text, std::string_view opening, Expand expand) {
    constexpr std::string_view closing = ")>";
    size_t done = 0;
    // The search resumes behind the inserted result, so a token that a result contains is not
    // expanded in this pass.
    for (size_t start = text.find(opening); start != std::string::npos; start = text.find(opening, done)) {
        const size_t end = text.find(closing, done);
        if (end == std::string::npos || end < start) return;
        const size_t inner = start + opening.size();
        // The arguments are cut from a view into the text, so the result must be finished before
        // the text is changed.
        const std::string result = expand(SplitTrimmed(std::string_view(text).substr(inner, end - inner), ','));
        text.replace(start, end + closing.size() - start, result);
        done = start + result.size();
    }
}

/// Fills in the tokens of a move's texts. The forms of a description differ only in how they show each value.
class TokenFiller {
public:
    /// Index 0 is the damage, 1 to 6 are the values.
    using Show = std::function<ShownValue(const TriggerScriptData& script, int index)>;

    TokenFiller(const AbilityItem& move, Show show) : move(move), show(std::move(show)) {}

    std::string Fill(std::string_view input, const TriggerScriptData* script, int depth = 0) const {
        // The depth starts at 0 and grows by one with each quoted description, so depths 0 to 4
        // are filled and the fifth nested quote comes back empty. This is what ends a circle of
        // quotes. Callbacks may also rely on the move having a form, because nothing is shown
        // before this check.
        if (!script || !move.Form || depth > maxQuoteDepth) return {};
        std::string text = QelLocalization::Get(input);
        // The damage is kept because Sum needs the same number that the text shows, buffs
        // included.
        const ShownValue damage = show(*script, 0);
        text = ReplaceAll(std::move(text), "<damage>", damage.ToColoredText());
        for (int number = 1; number < VALUE_COUNT; ++number) FillValue(text, *script, number);

        using Arguments = std::vector<std::string>;
        // Quotes are expanded before sums, so a quote may be a term of a sum. By the time Sum
        // splits its terms, the inner token has become a plain number.
        ExpandCalls(text, "<GetTriggerScriptParam(",
                    [&](const Arguments& arguments) { return Quote(arguments, *script, depth); });
        ExpandCalls(text, "<Sum(", [&](const Arguments& terms) { return Sum(terms, *script, damage.value); });

        if (const PassiveAbilityData* passive = move.GetPassiveForm()) {
            // The key is built from the name of the battle phase, so renaming an enumerator
            // changes which text is looked up.
            const std::string key = "!!PASSIVE_BP_DESC_" + ToUpper(GetEnumName(passive->BattlePhase));
            text = ReplaceAll(std::move(text), MACRO_BATTLEPHASE, QelLocalization::Get(key));
        }
        text = ReplaceAll(std::move(text), MACRO_COOLDOWN, std::to_string(move.CoolDown()));
        // The separator of the player's language is what stands behind the 1.
        return ReplaceAll(std::move(text), groupMark, QelLocalization::GetFormattedNumber(1000).substr(1, 1));
    }

private:
    void FillValue(std::string& text, const TriggerScriptData& script, int number) const {
        const auto fill = [&](std::string_view name, const std::string& value) {
            // The opening bracket is part of the search, so "<val3>" is not found inside "<-val3>"
            // and the order of the fills does not matter.
            text = ReplaceAll(std::move(text), fmt::format("<{}{}>", name, number), value);
        };
        const ShownValue shown = show(script, number);
        fill("val", shown.ToColoredText());
        fill("-val", shown.ToText(-1));

        // These tokens show the limits of the range themselves, which neither the move's level nor
        // a buff changes.
        const TriggerRange& range = script.GetVariant(move.VariantNo).GetRange(number);
        fill("TriggerMinVal", GemModifierData::ConvertToString(ToBoxedValue(range.MinVal)));
        fill("TriggerMaxVal", GemModifierData::ConvertToString(ToBoxedValue(range.MaxVal)));
        fill("-TriggerMinVal", GemModifierData::ConvertToString(ToBoxedValue(range.MinVal), true));
    }

    /// The column that "TriggerMinVal1" to "TriggerMaxVal6" names; null for any other name.
    const TriggerValue* FindColumn(std::string_view name, const TriggerScriptData& script) const {
        // The move's own variant number is used for a quoted script as well.
        const TriggerScriptDataVariant& variant = script.GetVariant(move.VariantNo);
        if (const auto number = GetValueNumber(name, "TriggerMinVal")) return &variant.GetRange(*number).MinVal;
        if (const auto number = GetValueNumber(name, "TriggerMaxVal")) return &variant.GetRange(*number).MaxVal;
        return nullptr;
    }

    /// Takes the description or a value of the script whose id stands in a column of this one.
    std::string Quote(const std::vector<std::string>& arguments, const TriggerScriptData& script, int depth) const {
        const auto error = [](std::string_view what) {
            return fmt::format("[GetTriggerScriptParam error - {}]", what);
        };
        if (arguments.size() < 2) return error("too few parameters (requires 2)");
        if (arguments.size() > 2) return error("too many parameters (requires 2)");
        // The first argument names a column of the current script, and that column holds the id of
        // another. "<GetTriggerScriptParam(TriggerMinVal1, val2)>" reads the id in TriggerMinVal1,
        // finds that script and writes its second value.
        const TriggerValue* id = FindColumn(arguments[0], script);
        if (!id) return error("invalid parameter 1: " + arguments[0]);
        const std::string& wanted = arguments[1];
        const std::optional<int> number = GetValueNumber(wanted, "val");
        // The second name is tested before the quoted script is looked up, so a misspelt token
        // shows its error whether or not the id leads anywhere. Whether a column is found depends
        // on the name alone, so the test also covers the dereference on the quoted script below.
        if (wanted != "Description" && !number && !FindColumn(wanted, script)) {
            return error("invalid parameter 2: " + wanted);
        }

        const auto* quoted = TriggerScriptLookup::GetTriggerScript(ToText(*id), move.isPassive, move.isConsumable);
        // An id that leads to no script leaves a gap in the text, not an error message.
        if (!quoted) return {};
        if (wanted == "Description") return Fill(quoted->Description, quoted, depth + 1);
        // Quoted numbers bypass the callback, so they carry no colour and no next level.
        return number ? WriteNumber(move.GetTriggerVal(*number, *quoted)) : ToText(*FindColumn(wanted, *quoted));
    }

    std::string Sum(const std::vector<std::string>& terms, const TriggerScriptData& script, int damage) const {
        if (terms.size() < 2) return "[Sum error - too few parameters (requires at least 2)]";
        // The sum is wider than its terms, so adding several large values does not overflow an
        // int.
        int64_t sum = 0;
        for (const std::string& term : terms) {
            if (term == "Damage") {
                sum += damage;
            } else if (const TriggerValue* column = FindColumn(term, script)) {
                sum += GetOr(*column, 0);
            } else if (const std::optional<int> number = GetValueNumber(term, "val")) {
                sum += move.GetTriggerVal(*number, script);
            } else {
                // What is left is taken as a literal number. It may be one that an earlier step
                // wrote with marks between its digits, so these are removed first and 1200 is read
                // whole.
                sum += QZUtils::ParseInvariantDefault<int>(ReplaceAll(term, groupMark, ""));
            }
        }
        return WriteNumber(sum);
    }

    const AbilityItem& move;
    Show show;
};

struct BuffQuery {
    BuffEffectType effect;
    BuffFilter filter;
};

/// A fight passes the values of passives and consumables through no buffs, except those of a submission.
bool IsBoostedInFight(const AbilityItem& move, int index, BuffEffectType effect) {
    const bool isSubmission =
        effect == BuffEffectType::MoveSubmissionDamage || effect == BuffEffectType::MoveSubmissionTurn;
    // The damage at index 0 passes whatever the kind of move. The third value of a passive passes
    // only if its effect is one of the two for submissions.
    return index == 0 || isSubmission || !(move.isPassive || move.isConsumable);
}

BuffQuery GetBuffQuery(const AbilityItem& move, const TriggerScriptData& script, int index) {
    const TriggerScriptData::BoostTypes types = script.GetBoostTypeArray();
    const BuffEffectType effect = types.effects[index];
    // None tells the callers to leave the value alone. The filter is filled in even then, because
    // the preview also uses it without the effect to look for gains.
    return {IsBoostedInFight(move, index, effect) ? effect : BuffEffectType::None,
            {types.gem, types.modifier, move.Form->CostType, move.Type(), script.SecondlyEffect}};
}

/// The damage as it would be dealt in a battle, or a value as it would count there.
int GetValue(const AbilityItem& move, const TriggerScriptData& script, int index, const CombatantBuffs* inBattle) {
    // With a battle given, GetTriggerVal already applies the battle's damage buffs to ranges
    // marked as damage. The steps below work on that result.
    const int value = move.GetTriggerVal(index, script, move.LevelGrowth(), inBattle);
    if (!inBattle) return value;
    // Damage takes its own route through the battle's buffs, so the effect from GetBuffQuery is
    // not consulted for it.
    if (index == 0) return inBattle->ApplyMoveDamage(value, move.Form->CostType, move.Type(), script.SecondlyEffect);
    const auto [effect, filter] = GetBuffQuery(move, script, index);
    return effect == BuffEffectType::None ? value : inBattle->Apply(effect, static_cast<float>(value), filter);
}

}  // namespace

std::string AbilityItem::GetUnparsedDescription(bool includeTimingInfo) const {
    if (!GetScript()) return {};
    // The text is translated before the search, because a translation decides for itself whether
    // it contains the timing tokens.
    std::string text = QelLocalization::Get(GetScript()->Description);
    if (!includeTimingInfo) return text;
    const auto lacks = [&](std::string_view token) { return text.find(token) == std::string::npos; };
    if (lacks(MACRO_BATTLEPHASE) && GetPassiveForm()) text = fmt::format("{} {}", MACRO_BATTLEPHASE, text);
    // The cooldown follows the text after a space, which is left out behind a Japanese full stop.
    // A move without a cooldown gets no such sentence.
    if (lacks(MACRO_COOLDOWN) && CoolDown() > 0)
        text += (text.ends_with("。") ? "" : " ") + QelLocalization::Get("!!PASSIVE_COOLDOWN");
    return text;
}

std::string AbilityItem::GetParsedDescription(const CombatantBuffs* inBattle) const {
    return ReplaceTokens(GetUnparsedDescription(), nullptr, inBattle);
}

std::string AbilityItem::GetParsedInstructions(const CombatantBuffs* inBattle) const {
    return GetScript() ? ReplaceTokens(GetScript()->Instructions, nullptr, inBattle) : "";
}

std::string AbilityItem::ReplaceTokens(std::string_view input, const TriggerScriptData* script,
                                       const CombatantBuffs* inBattle) const {
    const TriggerScriptData* own = script ? script : GetScript();
    // A quoted script is that of a countdown or a trap, and no buff counts when it goes off.
    const auto show = [&](const TriggerScriptData& shown, int index) {
        // The scripts are compared by address. Fill passes the quoted script to the callback while
        // it fills a quoted description, and that one fails the comparison and is shown without
        // buffs.
        return ShownValue{GetValue(*this, shown, index, &shown == own ? inBattle : nullptr)};
    };
    return TokenFiller(*this, show).Fill(input, own);
}

std::string AbilityItem::GetParsedDescription(int oldLevel, int newLevel, std::string_view color) const {
    const auto show = [&](const TriggerScriptData& script, int index) {
        const auto valueAt = [&](int level) {
            // The given levels are used as they stand, without the bonus that AbilityLevel would
            // add. The form needs no check, because Fill returns early without one.
            return GetTriggerVal(index, script, GetLevelGrowth(level, Form->MaxLevel));
        };
        // A higher level does not always show a higher number, because fractions are cut: 10.2 and
        // 10.8 both appear as 10. The colour therefore depends on the values, not just on the
        // levels.
        const bool hasGrown = oldLevel < newLevel && valueAt(oldLevel) < valueAt(newLevel);
        return ShownValue{.value = valueAt(newLevel), .color = hasGrown ? color : ""};
    };
    return TokenFiller(*this, show).Fill(GetUnparsedDescription(), GetScript());
}

AbilityItem::Preview AbilityItem::GetParsedPreviewDescription(const BuffComparison& comparison) const {
    return ReplaceTokens(GetUnparsedDescription(), comparison);
}

AbilityItem::Preview AbilityItem::ReplaceTokens(std::string_view input, const BuffComparison& comparison,
                                                bool showUpgrade) const {
    // The callback gathers the flags here while the text is being filled. Fill asks it for the
    // damage and all six values even if the text has no token for them, so those count as changes
    // too.
    int changes = 0;
    const auto show = [&](const TriggerScriptData& script, int index) {
        const auto [effect, filter] = GetBuffQuery(*this, script, index);
        // Both sets of buffs are applied to this same unbuffed value, so a difference between the
        // results comes from the buffs alone.
        const int base = GetTriggerVal(index, script);
        const int before = GetBoostPreviewEffectR15(effect, comparison.buffsNow, base, filter).value;
        ShownValue shown{.value = GetBoostPreviewEffectR15(effect, comparison.buffsNew, base, filter).value,
                         .color = unchangedColor};
        if (showUpgrade) shown.next = GetTriggerVal(index, script, NextLevelGrowth());

        // A gain found this way colours the value as raised even if its number stays the same. A
        // number that falls takes precedence.
        const bool gemsGain = comparison.checkLose && IsBoostPreviewActiveLose(comparison.buffsNew, filter);
        if (shown.value < before) {
            shown.color = comparison.downColor;
            // The flags add up over the values, so a move whose damage rises while its first value
            // falls reports both directions.
            changes |= static_cast<int>(AbilityPreviewState::DOWN);
        } else if (shown.value > before || gemsGain) {
            shown.color = comparison.upColor;
            changes |= static_cast<int>(AbilityPreviewState::UP);
        }
        return shown;
    };
    std::string text = TokenFiller(*this, show).Fill(input, GetScript());
    // The flags are complete only after Fill has run, so the text has to be made in a statement
    // before this one.
    return {std::move(text), AbilityPreviewState(changes)};
}

std::string AbilityItem::GetParsedPreviewDescriptionR15(BuffSpan buffs, bool showUpgrade) const {
    return ReplaceTokensR15(GetUnparsedDescription(), buffs, showUpgrade);
}

std::string AbilityItem::GetParsedInstructions15(BuffSpan buffs, const CombatantBuffs* inBattle) const {
    return GetScript() ? ReplaceTokensR15(GetScript()->Instructions, buffs, false, inBattle) : "";
}

std::string AbilityItem::ReplaceTokensR15(std::string_view input, BuffSpan buffs, bool showUpgrade,
                                          const CombatantBuffs* inBattle) const {
    const auto show = [&](const TriggerScriptData& script, int index) {
        // The battle's own query has applied all buffs to the damage already.
        if (inBattle && index == 0) return ShownValue{GetValue(*this, script, index, inBattle)};
        // The current and the next level go through the same buffs, so ToText compares like with
        // like when it decides whether to show the next value.
        const auto boostedAt = [&, query = GetBuffQuery(*this, script, index)](float growth) {
            return GetBoostEffectR15(query.effect, buffs, GetTriggerVal(index, script, growth, inBattle), query.filter);
        };
        ShownValue shown{boostedAt(LevelGrowth())};
        if (showUpgrade) shown.next = boostedAt(NextLevelGrowth());
        return shown;
    };
    return TokenFiller(*this, show).Fill(input, GetScript());
}
