#pragma once

#include "battle/rules/tables/Variants.h"
#include "engine/base/EnumNames.h"

/// One variant of a weapon's buff.
struct WeaponEffectVarianceData {
    /// The buff's second column, such as a colour.
    std::string param1;
    /// The buff's value at the weapon's first and last level.
    float param2Min = 0;
    float param2Max = 0;
};

/// A buff that weapons give, in several variants. Each owned weapon has rolled one of them.
class WeaponEffectData : public LoadableData {
public:
    enum class CharacterType { User = 1, AI, Both, Human, Zombie };

    CharacterType characterType = CharacterType::Both;
    /// The buff kind, such as "Gem_Dmg_Perc".
    std::string BuffID;
    /// The kind's text, with its tokens still in it.
    std::string buffDesc;

    void Populate(const JsonObject& row) override;
    /// Stores the row's values under its variant number.
    void AddVariant(const JsonObject& row);

    /// A number that the row does not have gives its first variant.
    const WeaponEffectVarianceData& GetVariantData(int variant) const { return param.Get(variant); }
    /// A number beyond the last variant counts as 0, and a gap between variants gives the value 0.
    float GetCurrentParamValue(float growthFactor, int variant) const;

private:
    Variants<WeaponEffectVarianceData> param;
};
ENUM_NAMES(WeaponEffectData::CharacterType, User, AI, Both, Human, Zombie);

class WeaponEffectDataManager : public VariantDataManager<WeaponEffectDataManager, WeaponEffectData> {
public:
    /// Also loads the passives, which a weapon may name in place of an effect.
    WeaponEffectDataManager();
};
