#include <fmt/core.h>

#include "battle/fight/rules/buffs/BuffData.h"
#include "battle/fight/rules/tables/TrainerBuffDescData.h"
#include "battle/fight/rules/tables/WeaponEffectData.h"
#include "inventory/rules/BoostItem.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/tables/EraAndStableData.h"
#include "superstars/tables/LevelCurve.h"
#include "superstars/tables/SSGroupData.h"
#include "superstars/tables/upgrades/TrainerData.h"

BuffData::BuffData(const BoostItem& boost) : BuffID(boost.ID), Source(BuffSource::Boost) {
    const BoostData* row = boost.data;
    if (!row) return;
    const EraAndStableData* group = EraAndStableDataManager::Instance().GetData(row->WrestlerGroupID, AllowNull);
    IconName = group && !group->LogoTexture.empty() ? group->LogoTexture : row->LogoTexture;
    Load(row->Buff, QZUtils::ParseInvariantDefault<float>(row->BoostResultValue1), row->BoostResultValue2);
    // Only the boost table writes percentages; every other source writes fractions.
    if (ParamType == BuffParamType::Percent) Value *= 0.01f;
    Describe(row->Buff);
}

BuffData::BuffData(const EraAndStableData& link) : Source(BuffSource::Link), IconName(link.LogoTexture) {
    Load(link.Buff, QZUtils::ParseInvariantDefault<float>(link.LinkResultValue1), link.LinkResultValue2);
    Describe(link.Buff);
}

BuffData::BuffData(const TrainerData& trainer)
    : BuffID(trainer.ID),
      Source(BuffSource::Trainer),
      trainerType(trainer.trainerType),
      MinTalent(trainer.minTalentScore),
      TrainerRarity(1) {
    if (const SSGroupData* group = SSGroupDataManager::Instance().GetData(trainer.SSGroup, AllowNull)) {
        IconName = group->PortraitTexture;
    }
    Load(trainer.BuffID, trainer.param2, trainer.param1);
    Describe(trainer.BuffID);
}

BuffData::BuffData(const WeaponItem& weapon, const WeaponEffectData& effect, int variantNo)
    : BuffID(effect.ID), Source(BuffSource::Weapon), MinTalent(weapon.Weapon->MinTalent), TrainerRarity(1) {
    IconName = weapon.Weapon->IconPath;
    const float value = effect.GetCurrentParamValue(weapon.GrowthFactor(), variantNo);
    Load(effect.BuffID, value, effect.GetVariantData(variantNo).param1);
    Describe(effect.BuffID);
}

void BuffData::Describe(std::string_view kind) {
    const TrainerBuffDescData* texts = TrainerBuffDescDataManager::Instance().GetData(kind, AllowNull);
    if (!texts) return;
    Desc = ReplaceDescription(texts->desc);
    DescAI = ReplaceDescription(texts->descAI);
}

BuffData::Descriptions BuffData::GetBuffDescription(const EraAndStableData& link) {
    const BuffData buff(link);
    return {buff.Desc, buff.DescAI};
}

std::string BuffData::GetPreviewDescription(const WeaponItem& weapon, int newLevel, std::string_view color,
                                            std::string_view kind) const {
    WeaponItem raised = weapon;
    raised.Xp = WeaponLevelDataManager::Instance().GetXPToReachLevel(newLevel);
    const BuffData* next = nullptr;
    for (const WeaponEffectItem& effect : raised.EffectItems()) {
        if (effect.buffEffect && effect.buffEffect->BuffID == BuffID) next = &*effect.buffEffect;
    }
    const TrainerBuffDescData* texts = TrainerBuffDescDataManager::Instance().GetData(kind, AllowNull);
    if (!next || !texts) return {};

    std::string text = texts->desc;
    const auto mark = [&](std::string_view token) {
        text = ReplaceAll(std::move(text), token, fmt::format("<color={}>{}</color>", color, token));
    };
    if (next->Value != Value) mark("<val1>");
    if (next->Value2 != Value2) mark("<val2>");
    return next->ReplaceDescription(std::move(text));
}
