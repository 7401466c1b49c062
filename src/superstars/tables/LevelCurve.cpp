/*
 * Answers questions about levels from a table of experience per level. `SetLevels` adds the rows
 * up into running totals, and the other sums search or index these totals. Levels count from 1, so
 * level n is described by row n - 1. Totals are added up as doubles and then saturated, so that
 * large tables or amounts do not overflow an int. The currency table at the end converts what a
 * player holds into experience.
 */
#include "superstars/tables/LevelCurve.h"

#include <cmath>
#include <limits>

#include "core/params/MiscParams.h"
#include "core/tables/RowReferences.h"
#include "profile/tables/CurrencyData.h"
#include "superstars/rules/IWrestlerOwner.h"
#include "superstars/tables/Saturate.h"
#include "superstars/tables/XPTableData.h"

TABLE(VornLevelDataManager);
TABLE(WeaponLevelDataManager);
TABLE(VornXPCurrencyValuesDataManager);

namespace {

constexpr int topRankWithoutTable = 150;

}  // namespace

void VornLevelData::Populate(const JsonObject& row) {
    // A row without a level or an experience gets the highest int.
    Level = QZUtils::LoadInt(row, "lvl", highestInt);
    ID = std::to_string(Level);
    XPToNextLevel = QZUtils::LoadInt(row, "xp", highestInt);
    SCPerXPRatio = QZUtils::LoadFloat(row, "r", std::numeric_limits<float>::max());
    Unlock = UnlockCondition(QZUtils::LoadString(row, "l", ""));
    ContextualUpsellBag = QZUtils::LoadString(row, "b", "");
}

// The span does not own the rows. It must be set to empty when the table is unloaded, as
// `OnUnload` does, or it would dangle.
void LevelCurve::SetLevels(std::span<const VornLevelData* const> rows) {
    levels = rows;
    xpToPass.clear();
    double total = 0;
    // Rows of 100, 200 and 300 give the totals 100, 300 and 600. The running total stays a double,
    // and only the stored copy is saturated.
    for (const VornLevelData* row : rows) xpToPass.push_back(Saturate(total += row->XPToNextLevel));
}

int LevelCurve::GetXPToReachLevel(int level) const {
    // Reaching level 3 takes two passed levels, so the totals above give 300. Level 1 and anything
    // below it take 0.
    const int passed = std::min<int>(level - 1, xpToPass.size());
    return passed < 1 ? 0 : xpToPass[passed - 1];
}

int LevelCurve::GetLevelAtXP(int xp) const {
    // The first total above `xp` belongs to the level in progress. With totals of 100, 300 and
    // 600, 99 gives level 1, 100 gives level 2 and 600 gives level 4.
    return static_cast<int>(std::ranges::upper_bound(xpToPass, xp) - xpToPass.begin()) + 1;
}

int LevelCurve::GetLevel(int levelCap, int xp) const {
    const int level = GetLevelAtXP(xp);
    // Levels beyond the curve take no more experience than its end.
    const bool isPastTheEnd = !xpToPass.empty() && xp >= xpToPass.back();
    // At 600 or more on that curve, a cap of 10 gives level 10 and not 4. The result is at least
    // 1, even with a cap of 0 or an empty curve.
    return std::max(isPastTheEnd ? levelCap : std::min(level, levelCap), 1);
}

XPLevelData LevelCurve::GetLevelData(int levelCap, int xp) const {
    return XPLevelData::Measure(xp, GetLevel(levelCap, xp), levelCap,
                                [this](int level) { return GetXPToReachLevel(level); });
}

int LevelCurve::GetLevelCap(int rankLevel, int maxLevel) const {
    const XPTableData* ranks = XPTableDataManager::Instance().GetData(0);
    const int topRank = ranks ? ranks->GetMaxLevel() : topRankWithoutTable;
    const int rank = rankLevel > 0 ? rankLevel : topRank;
    const int graceLevel = MiscParams::VornLevelGraceProgressionCap();
    // This comes before the minimum below, so the grace level is not limited by the table or by
    // `maxLevel`. With a grace level of 10, rank 4 gives 10.
    if (rank < graceLevel) return graceLevel;
    return std::min({rank, topRank, maxLevel, static_cast<int>(levels.size())});
}

int LevelCurve::CalcLevelUpXPCost(int currentXP, int toLevel) const {
    return std::max(GetXPToReachLevel(toLevel) - currentXP, 0);
}

int LevelCurve::CalcSCCostForXP(int currentXP, int xpInCurrency) const {
    const int target = Saturate(static_cast<double>(currentXP) + xpInCurrency);
    double cost = 0;
    int xp = currentXP;
    // Each level has its own price, so the amount is split where levels end. With levels of 100
    // and 200 at ratios 2 and 3, adding 100 to 50 costs 50 * 2 + 50 * 3 = 250. Experience beyond
    // the last row costs nothing.
    for (int level = GetLevelAtXP(xp); xp < target && level <= std::ssize(levels); ++level) {
        const int levelEnd = std::min(target, GetXPToReachLevel(level + 1));
        // Each level's part is rounded up by itself, so buying in several steps can cost more than
        // buying at once.
        cost += std::ceil(levels[level - 1]->SCPerXPRatio * static_cast<float>(levelEnd - xp));
        xp = levelEnd;
    }
    return Saturate(cost);
}

float LevelCurve::GetFillRatio(int currentXP) const {
    const int level = GetLevelAtXP(currentXP);
    const int start = GetXPToReachLevel(level);
    const int size = GetXPToReachLevel(level + 1) - start;
    // With totals of 100 and 300, 150 is a quarter of level 2. Past the end both bounds are the
    // same, so the size is 0 and the bar is full.
    return size > 0 ? static_cast<float>(currentXP - start) / static_cast<float>(size) : 1;
}

VornLevelDataManager::VornLevelDataManager() : LevelDataManagerBase("db_VornLevels.json") {
    // `GetLevelCap` takes the top rank from this table.
    AddDependency(XPTableDataManager::Instance());
}

WeaponLevelDataManager::WeaponLevelDataManager() : LevelDataManagerBase("db_WeaponLevels.json") {
    AddDependency(XPTableDataManager::Instance());
}

void VornXPCurrencyValues::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "ID", "");
    CurrencyID = QZUtils::LoadString(row, "cid", "");
    Currency = FindReferencedRow<CurrencyDataManager>(*this, CurrencyID);
    XPValue = QZUtils::LoadInt(row, "xp", 0);
}

VornXPCurrencyValuesDataManager::VornXPCurrencyValuesDataManager() : DataManager("db_VornXPCurrencyValues.json") {
    AddDependency(CurrencyDataManager::Instance());
}

int VornXPCurrencyValuesDataManager::CalcXPValue(std::string_view currencyId, int amount) const {
    const auto* item = Find([&](const VornXPCurrencyValues& row) { return row.CurrencyID == currencyId; });
    return item ? Saturate(static_cast<double>(item->XPValue) * amount) : 0;
}

int VornXPCurrencyValuesDataManager::GetXPValueOfAllXPCurrencies(const IWrestlerOwner& player) const {
    double total = 0;
    for (const VornXPCurrencyValues* item : GetDatabase())
        total += static_cast<double>(item->XPValue) * player.GetCurrencyAmount(item->CurrencyID);
    // Saturated once at the end, so the sum itself is not cut short on the way.
    return Saturate(total);
}
