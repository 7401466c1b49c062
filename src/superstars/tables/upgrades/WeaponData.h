#pragma once

#include "battle/board/rules/core/GemType.h"
#include "battle/fight/rules/buffs/WeaponEffectGroup.h"
#include "core/tables/DataManager.h"

/// A kind of weapon: what it is worth in talent and which effects it has.
class WeaponData : public LoadableData {
public:
    /// The name is a text key; the description is a text in the current language.
    std::string Name;
    std::string Description;
    std::string IconPath;
    /// The package that holds the weapon's model.
    std::string WeaponPackageName;
    GemType Color = GemType::None;
    int Rarity = 1;
    int MaxLevel = 1;
    /// The experience that another weapon gains by consuming this one.
    int XpValue = 0;
    /// The talent at level 1 and at `MaxLevel`.
    int MinTalent = 0;
    int MaxTalent = 0;
    std::vector<WeaponEffectGroup> WeaponEffects;

    void Populate(const JsonObject& row) override;
};

class WeaponDataManager : public DataManager<WeaponDataManager, WeaponData> {
public:
    WeaponDataManager();
};
