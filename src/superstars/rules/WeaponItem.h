#pragma once

#include <string>
#include <vector>

#include "core/json/Json.h"
#include "superstars/rules/IWrestlerOwner.h"
#include "superstars/tables/XPLevelData.h"
#include "superstars/tables/upgrades/WeaponData.h"

/// One weapon, owned by a player or carried by an opponent. Its level, talent and effects follow from its experience.
class WeaponItem {
public:
    static constexpr int MaxVariant = 6;

    std::string UniqueID;
    /// This is never null.
    const WeaponData* Weapon = nullptr;
    int Xp = 0;
    /// Which set of values the weapon's effects use.
    int VariantNo = 0;
    /// A stock weapon is only shown. It has no effects.
    bool IsStockWeapon = false;
    /// The player whose rank caps the level. Whoever sets it clears it before that player goes.
    const IWrestlerOwner* owner = nullptr;

    // Both constructors throw `std::invalid_argument` for an id without a row.
    /// Makes a weapon with a new unique id.
    WeaponItem(std::string_view weaponID, int xp, int variant, bool isStockWeapon = false);
    explicit WeaponItem(const JsonObject& record, const IWrestlerOwner* owner = nullptr);

    /// Takes over a record in place.
    void Deserialize(const JsonObject& record);
    JsonObject ToDict(bool includeUniqueId) const;

    int Level() const;
    int GetLevelCap() const;
    XPLevelData LevelData() const;
    bool AtMaxLevel() const { return Level() >= Weapon->MaxLevel; }
    /// The level as a number, or "MAX".
    std::string GetLevelText() const;

    /// This runs from 0 at level 1 to 1 at the weapon's highest level, and further if the grace level lies above it.
    float GrowthFactor() const;
    int Talent() const;
    /// What the weapon adds to a wrestler's talent. Unlike `Talent`, it ends at the weapon's highest level.
    int GetPower() const;

    /// The effects at the current level, one for each of the row's groups. They are made anew when the level changes.
    const std::vector<WeaponEffectItem>& EffectItems() const;
    // These give an empty text for an effect that the weapon does not have.
    std::string GetEffectDescription(int index) const;
    std::string GetEffectPreviewDescription(int index, int newLevel, std::string_view improvedColor) const;
    bool IsEffectActive(int index, const WrestlerItem& carrier) const;
    /// The effects that the carrier unlocks without regard to this weapon's level.
    std::vector<const WeaponEffectGroup*> GetActiveEffect(const WrestlerItem& carrier) const;

private:
    struct EffectInputs {
        const WeaponData* weapon = nullptr;
        int level = 0;
        int variant = 0;
        bool isStock = false;

        bool operator==(const EffectInputs&) const = default;
    };

    int GetTalentAt(float growth) const;
    bool HasEffect(int index) const;

    mutable EffectInputs effectInputs;
    mutable std::vector<WeaponEffectItem> effects;
};
