#include "battle/fight/rules/buffs/WeaponEffectGroup.h"

#include <cmath>

#include "battle/fight/rules/tables/WeaponEffectData.h"
#include "core/tables/RowReferences.h"
#include "engine/base/Log.h"
#include "superstars/rules/WeaponItem.h"

namespace {

/// The variant of each of three effects, by the weapon's variant number.
constexpr int varianceMatrix[WeaponItem::MaxVariant][3] = {{2, 0, 1}, {0, 2, 1}, {2, 1, 0},
                                                           {0, 1, 2}, {1, 2, 0}, {1, 0, 2}};

int GetPassiveLevel(const AbilityData& form, float weaponGrowth) {
    return std::max(1, static_cast<int>(std::ceil(weaponGrowth * static_cast<float>(form.MaxLevel))));
}

AbilityItem MakePassive(const PassiveAbilityData& form, const WeaponItem& weapon, int variantNo) {
    if (form.MaxLevel < weapon.Weapon->MaxLevel) {
        Log::Error(
            "### DATA ERROR ###  Weapon Passive Ability[{}] has lower MaxLevel[{}] than Ability[{}] MaxLevel[{}] "
            "### DATA ERROR ###",
            form.ID, form.MaxLevel, weapon.Weapon->ID, weapon.Weapon->MaxLevel);
    }
    AbilityItem passive(&form, true);
    passive.storedLevel = GetPassiveLevel(form, weapon.GrowthFactor());
    passive.VariantNo = variantNo;
    return passive;
}

}  // namespace

std::string WeaponEffectItem::GetDescription() const {
    if (Ability) return Ability->GetParsedDescription();
    return buffEffect ? buffEffect->Desc : "";
}

std::string WeaponEffectItem::GetPreviewDescription(const WeaponItem& weapon, int newLevel,
                                                    std::string_view color) const {
    if (Ability) {
        const float growth = AbilityItem::GetLevelGrowth(newLevel, weapon.Weapon->MaxLevel);
        return Ability->GetParsedDescription(Ability->storedLevel, GetPassiveLevel(*Ability->Form, growth), color);
    }
    return buffEffect ? buffEffect->GetPreviewDescription(weapon, newLevel, color, buffEffectID) : "";
}

WeaponEffectGroup::WeaponEffectGroup(const LoadableData& weaponRow, std::string_view effectID, std::string_view unlock)
    : Ability(PassiveAbilityDataManager::Instance().GetData(effectID, AllowNull)) {
    if (!Ability) Effect = FindReferencedRow<WeaponEffectDataManager>(weaponRow, effectID);
    if (!unlock.empty()) Unlock.emplace(unlock);
}

int WeaponEffectGroup::GetVariantParameterIndex(const WeaponItem& weapon, int effectIndex) {
    const bool isListed = weapon.VariantNo >= 0 && weapon.VariantNo < std::ssize(varianceMatrix) && effectIndex >= 0 &&
                          effectIndex < std::ssize(varianceMatrix[0]);
    return isListed && weapon.Weapon->WeaponEffects.size() >= 2 ? varianceMatrix[weapon.VariantNo][effectIndex] : 0;
}

WeaponEffectItem WeaponEffectGroup::UpdateWeaponEffect(const WeaponItem& weapon, int effectIndex) const {
    const int variantNo = GetVariantParameterIndex(weapon, effectIndex);
    if (Ability) return {.Ability = MakePassive(*Ability, weapon, variantNo)};
    if (Effect) return {.buffEffect = BuffData(weapon, *Effect, variantNo), .buffEffectID = Effect->BuffID};
    return {};
}
