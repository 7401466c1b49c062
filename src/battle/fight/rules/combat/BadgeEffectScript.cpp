#include "battle/fight/rules/combat/BadgeEffectScript.h"

#include "battle/fight/rules/combat/PlayerState.h"

namespace {

using BadgeEffectScript::Values;

float StatFlat(const Values& values) {
    return GetStatOfGemType(values.effectType) == values.stat ? values.val : 0;
}

float StatPercent(const Values& values) {
    if (!values.currentPlayer) return 0;
    return StatFlat(values) * static_cast<float>(values.currentPlayer->GetBaseStat(values.stat)) / 100;
}

float ForOwnColor(const Values& values) {
    return values.gemType == values.effectType ? values.val : 0;
}

}  // namespace

BadgeEffectScript::Operation BadgeEffectScript::Find(std::string_view name) {
    if (name == "StatFlat") return StatFlat;
    if (name == "StatPercent") return StatPercent;
    return name == "GemWeight" || name == "ExtraEnergyPercent" ? ForOwnColor : nullptr;
}
