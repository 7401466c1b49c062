/*
 * Reads weapons, with their talent figures, experience value and list of effects. The effects are
 * built while a row is read, which is why the effect table is a dependency.
 */
#include "superstars/tables/upgrades/WeaponData.h"

#include "battle/fight/rules/tables/WeaponEffectData.h"
#include "core/json/EnumReaders.h"
#include "core/params/MiscParams.h"
#include "core/text/QelLocalization.h"
#include "superstars/tables/LevelCurve.h"
#include "superstars/tables/TextColumns.h"

TABLE(WeaponDataManager);

void WeaponData::Populate(const JsonObject& row) {
    const auto text = [&](std::string_view key) { return QZUtils::LoadString(row, key, ""); };
    ID = text("ID");
    Name = text("a0");
    // The description is looked up while loading, so the field gets the result of that lookup and
    // not the key.
    Description = QelLocalization::Get(text("a1"));
    IconPath = PictureIn("UI/Weapons/", text("a2"));
    WeaponPackageName = text("a4");
    Color = QZUtils::LoadEnum<GemType>(row, "a5");
    // Passing the field itself as the fallback keeps its initial value when the column is missing.
    Rarity = QZUtils::LoadInt(row, "a6", Rarity);
    MaxLevel = QZUtils::LoadInt(row, "a7", MaxLevel);
    XpValue = QZUtils::LoadInt(row, "b2", 0);
    MinTalent = QZUtils::LoadInt(row, "e0", 0);
    MaxTalent = QZUtils::LoadInt(row, "e1", 0);
    for (int effect = 0; effect < MiscParams::WeaponEffectCheckArrayLength(); ++effect) {
        const std::string effectID = text(fmt::format("c{}", effect));
        // Effect 1 is read from c1 and d1. Empty columns are skipped, so an effect's place in the
        // list can be lower than its column number.
        if (!effectID.empty()) WeaponEffects.emplace_back(*this, effectID, text(fmt::format("d{}", effect)));
    }
}

WeaponDataManager::WeaponDataManager() : DataManager("db_Weapon.json") {
    AddDependency(WeaponEffectDataManager::Instance());
    AddDependency(WeaponLevelDataManager::Instance());
}
