#include "superstars/rules/moves/GemModifierText.h"

#include "battle/rules/tables/TriggerScriptData.h"
#include "core/text/QelLocalization.h"
#include "superstars/rules/moves/AbilityItem.h"

namespace {

/// The caller has checked that `valueName` is "Description" or ends in the number of a value.
std::string ReadScript(const AbilityItem& move, std::string_view scriptID, std::string_view valueName) {
    const auto* script = TriggerScriptLookup::GetTriggerScript(scriptID, move.isPassive, move.isConsumable);
    if (!script) return {};
    if (valueName == "Description") {
        return move.Form ? move.ReplaceTokens(script->Description, script) : QelLocalization::Get(script->Description);
    }
    const int number = valueName.back() - '0';
    if (valueName.starts_with("val")) return std::to_string(move.GetTriggerVal(number, *script));
    const TriggerRange& range = script->GetVariant(move.VariantNo).GetRange(number);
    const TriggerValue& column = valueName.starts_with("TriggerMin") ? range.MinVal : range.MaxVal;
    return GemModifierData::ConvertToString(ToBoxedValue(column));
}

}  // namespace

std::string DescribeGemModifier(const PZGameBlock& gem, std::string description, const AbilityItem* placedBy) {
    const AbilityItem noMove;
    return GemModifierData::ParseDescription(gem, std::move(description), [&](auto scriptID, auto valueName) {
        return ReadScript(placedBy ? *placedBy : noMove, scriptID, valueName);
    });
}
