#pragma once

#include <span>

#include "core/tables/DataManager.h"
#include "roster/rules/UnlockCondition.h"
#include "superstars/tables/XPLevelData.h"

class CurrencyData;
class IWrestlerOwner;

/// One level of a wrestler or a weapon.
class VornLevelData : public LoadableData {
public:
    int Level = 0;
    int XPToNextLevel = 0;
    /// The soft currency that each point of experience costs at this level.
    float SCPerXPRatio = 0;
    UnlockCondition Unlock;
    /// The grab bag that is offered to a player who lacks the experience.
    std::string ContextualUpsellBag;

    void Populate(const JsonObject& row) override;
};

/// The sums over a table of levels: which level an amount of experience brings, and what more of it costs.
class LevelCurve {
public:
    /// A level beyond the curve gives the experience at its end.
    int GetXPToReachLevel(int level) const;
    /// No cap applies here, so the end of the curve is one level past its last row.
    int GetLevelAtXP(int xp) const;
    int GetLevel(int levelCap, int xp) const;
    XPLevelData GetLevelData(int levelCap, int xp) const;

    /// The level that the player's rank allows, but at least the grace level, even above `maxLevel`. A rank of 0
    /// sets no limit, which is how bots and weapons without an owner are measured.
    int GetLevelCap(int rankLevel, int maxLevel) const;

    /// The experience that is missing to a level.
    int CalcLevelUpXPCost(int currentXP, int toLevel) const;
    /// The soft currency that it costs to add experience.
    int CalcSCCostForXP(int currentXP, int xpInCurrency) const;
    /// The fraction of the current level that is done.
    float GetFillRatio(int currentXP) const;

protected:
    void SetLevels(std::span<const VornLevelData* const> rows);

private:
    std::span<const VornLevelData* const> levels;
    /// The total experience with which each level is passed.
    std::vector<int> xpToPass;
};

/// A table whose rows, in file order, are the levels of a curve.
template <class Manager>
class LevelDataManagerBase : public DataManager<Manager, VornLevelData>, public LevelCurve {
protected:
    using DataManager<Manager, VornLevelData>::DataManager;

private:
    void PostLoad() override { SetLevels(this->GetDatabase()); }
    void OnUnload() override { SetLevels({}); }
};

/// The levels of wrestlers.
class VornLevelDataManager : public LevelDataManagerBase<VornLevelDataManager> {
public:
    VornLevelDataManager();
};

class WeaponLevelDataManager : public LevelDataManagerBase<WeaponLevelDataManager> {
public:
    WeaponLevelDataManager();
};

/// The experience that a wrestler gains from one unit of a currency.
class VornXPCurrencyValues : public LoadableData {
public:
    std::string CurrencyID;
    const CurrencyData* Currency = nullptr;
    int XPValue = 0;

    void Populate(const JsonObject& row) override;
};

class VornXPCurrencyValuesDataManager : public DataManager<VornXPCurrencyValuesDataManager, VornXPCurrencyValues> {
public:
    VornXPCurrencyValuesDataManager();

    /// A currency that gives no experience is worth 0.
    int CalcXPValue(std::string_view currencyId, int amount) const;
    /// The experience in all that the player holds.
    int GetXPValueOfAllXPCurrencies(const IWrestlerOwner& player) const;
};
