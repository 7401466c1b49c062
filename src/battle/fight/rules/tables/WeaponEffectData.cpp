#include "battle/fight/rules/tables/WeaponEffectData.h"

#include "battle/fight/rules/tables/TrainerBuffDescData.h"
#include "battle/rules/tables/AbilityData.h"
#include "core/json/EnumReaders.h"

TABLE(WeaponEffectDataManager);

void WeaponEffectData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "ID", "");
    characterType = QZUtils::LoadEnum(row, "a", CharacterType::Both);
    BuffID = QZUtils::LoadString(row, "b", "");
    if (const auto* texts = TrainerBuffDescDataManager::Instance().GetData(BuffID, AllowNull)) buffDesc = texts->desc;
    AddVariant(row);
}

void WeaponEffectData::AddVariant(const JsonObject& row) {
    param.Store(QZUtils::LoadInt(row, "v0", 0),
                {QZUtils::LoadString(row, "c", ""), QZUtils::LoadFloat(row, "d0"), QZUtils::LoadFloat(row, "d1")});
}

float WeaponEffectData::GetCurrentParamValue(float growthFactor, int variant) const {
    if (variant >= param.GetCount()) variant = 0;
    if (!param.Contains(variant)) return 0;
    const WeaponEffectVarianceData& values = param.Get(variant);
    return values.param2Min + (values.param2Max - values.param2Min) * growthFactor;
}

WeaponEffectDataManager::WeaponEffectDataManager() : VariantDataManager("db_WeaponEffect.json") {
    AddDependency(TrainerBuffDescDataManager::Instance());
    AddDependency(PassiveAbilityDataManager::Instance());
}
