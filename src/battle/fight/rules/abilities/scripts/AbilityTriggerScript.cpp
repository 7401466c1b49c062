#include "battle/fight/rules/abilities/scripts/AbilityTriggerScript.h"

#include <algorithm>

#include "battle/rules/tables/TriggerScriptData.h"
#include "engine/base/Log.h"

namespace {

bool Holds(const TriggerValue& value, char kind) {
    switch (kind) {
    case 'n': return std::holds_alternative<int>(value) || value == TriggerValue();
    case 'c': return std::holds_alternative<GemType>(value);
    // The text "None" is read as a colour.
    case 'm': return std::holds_alternative<GemModifier>(value) || value == TriggerValue(GemType::None);
    case 's': return std::holds_alternative<AffectedPlayer>(value);
    default: return true;
    }
}

}  // namespace

const AbilityTriggerScript* AbilityTriggerScript::Find(std::string_view name) {
    for (const auto family : {GetCombatScripts(), GetMeterScripts(), GetBoardScripts()}) {
        const auto found = std::ranges::find(family, name, &AbilityTriggerScript::name);
        if (found != family.end()) return &*found;
    }
    return nullptr;
}

void AbilityTriggerScript::Check(const TriggerScriptDataVariant& variant) const {
    int number = 0;
    for (const std::string& kinds : Split(values, ' ')) {
        const TriggerRange& range = variant.GetRange(++number);
        for (size_t column = 0; column < kinds.size(); ++column) {
            const TriggerValue& value = column == 0 ? range.MinVal : range.MaxVal;
            if (!Holds(value, kinds[column])) Throw("Value {} of {} cannot be \"{}\"", number, name, ToText(value));
        }
    }
}
