#include "superstars/rules/WeaponItem.h"

#include <cmath>

#include "core/text/QelLocalization.h"
#include "core/util/Guid.h"
#include "superstars/rules/RecordFields.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/LevelCurve.h"

WeaponItem::WeaponItem(std::string_view weaponID, int xp, int variant, bool isStockWeapon)
    : UniqueID(NewGuid()),
      Weapon(WeaponDataManager::Instance().GetData(weaponID)),
      Xp(xp),
      VariantNo(variant),
      IsStockWeapon(isStockWeapon) {}

WeaponItem::WeaponItem(const JsonObject& record, const IWrestlerOwner* owner) : owner(owner) {
    Deserialize(record);
}

void WeaponItem::Deserialize(const JsonObject& record) {
    Weapon = WeaponDataManager::Instance().GetData(QZUtils::LoadString(record, "ID", ""));
    UniqueID = ReadRecordField<std::string>(record, "UniqueID", "");
    VariantNo = ReadRecordField(record, "Variant", 0);
    Xp = ReadRecordField(record, "Xp", 0);
}

JsonObject WeaponItem::ToDict(bool includeUniqueId) const {
    JsonObject record;
    if (includeUniqueId) record["UniqueID"] = UniqueID;
    record["ID"] = Weapon->ID;
    record["Xp"] = Xp;
    record["Variant"] = VariantNo;
    return record;
}

int WeaponItem::Level() const {
    return WeaponLevelDataManager::Instance().GetLevel(GetLevelCap(), Xp);
}

int WeaponItem::GetLevelCap() const {
    return WeaponLevelDataManager::Instance().GetLevelCap(owner ? owner->GetRankLevel() : 0, Weapon->MaxLevel);
}

XPLevelData WeaponItem::LevelData() const {
    return WeaponLevelDataManager::Instance().GetLevelData(GetLevelCap(), Xp);
}

std::string WeaponItem::GetLevelText() const {
    return AtMaxLevel() ? QelLocalization::Get("!!MAX") : std::to_string(Level());
}

float WeaponItem::GrowthFactor() const {
    if (Weapon->MaxLevel < 2) return 1;
    return static_cast<float>(Level() - 1) / static_cast<float>(Weapon->MaxLevel - 1);
}

int WeaponItem::GetTalentAt(float growth) const {
    const MinMaxVal range{Weapon->MinTalent, Weapon->MaxTalent};
    return static_cast<int>(std::ceil(range.GetInterpolatedParamsValue(growth)));
}

int WeaponItem::Talent() const {
    return GetTalentAt(GrowthFactor());
}

int WeaponItem::GetPower() const {
    return GetTalentAt(std::min(GrowthFactor(), 1.0f));
}

const std::vector<WeaponEffectItem>& WeaponItem::EffectItems() const {
    const EffectInputs inputs{Weapon, Level(), VariantNo, IsStockWeapon};
    if (inputs == effectInputs) return effects;
    effectInputs = inputs;
    effects.clear();
    for (int index = 0; !IsStockWeapon && index < std::ssize(Weapon->WeaponEffects); ++index)
        effects.push_back(Weapon->WeaponEffects[index].UpdateWeaponEffect(*this, index));
    return effects;
}

bool WeaponItem::HasEffect(int index) const {
    return index >= 0 && index < std::ssize(EffectItems());
}

std::string WeaponItem::GetEffectDescription(int index) const {
    return HasEffect(index) ? EffectItems()[index].GetDescription() : "";
}

std::string WeaponItem::GetEffectPreviewDescription(int index, int newLevel, std::string_view improvedColor) const {
    return HasEffect(index) ? EffectItems()[index].GetPreviewDescription(*this, newLevel, improvedColor) : "";
}

bool WeaponItem::IsEffectActive(int index, const WrestlerItem& carrier) const {
    if (index < 0 || index >= std::ssize(Weapon->WeaponEffects)) return false;
    const std::optional<UnlockCondition>& unlock = Weapon->WeaponEffects[index].Unlock;
    return !unlock || unlock->IsUnlocked(carrier.GetUnlockSubject(this));
}

std::vector<const WeaponEffectGroup*> WeaponItem::GetActiveEffect(const WrestlerItem& carrier) const {
    std::vector<const WeaponEffectGroup*> active;
    for (const WeaponEffectGroup& group : Weapon->WeaponEffects) {
        if (!group.Unlock || group.Unlock->IsUnlocked(carrier.GetUnlockSubject())) active.push_back(&group);
    }
    return active;
}
