/*
 * Chooses experience items for a level and adds their experience to a wrestler. The choice lives
 * in the `used` fields of the list from `ListItems`: `ChooseForLevel` and `CalcChange` overwrite
 * it, and the other functions that take items only read it. The list must stay sorted from small
 * to large, because `CalcChange` relies on that order.
 */
#include "roster/rules/LevelUp.h"

#include <algorithm>
#include <optional>
#include <ranges>

#include "profile/tables/CurrencyData.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/rules/moves/AbilityItem.h"
#include "superstars/tables/LevelCurve.h"
#include "superstars/tables/Saturate.h"

namespace LevelUp {

std::vector<XpItem> ListItems(const WrestlerItem& wrestler) {
    std::vector<XpItem> items;
    for (const VornXPCurrencyValues* row : VornXPCurrencyValuesDataManager::Instance().GetDatabase()) {
        // `CalcChange` divides by the experience of an item, so a value of 0 must not get into the
        // list.
        if (!row->Currency || row->XPValue < 1) continue;
        items.push_back({row->Currency, row->XPValue, wrestler.Owner().GetCurrencyAmount(row->CurrencyID)});
    }
    std::ranges::stable_sort(items, {}, &XpItem::xp);
    return items;
}

int GetUsedXp(std::span<const XpItem> items) {
    double total = 0;
    for (const XpItem& item : items) total += static_cast<double>(item.xp) * item.used;
    return Saturate(total);
}

std::map<std::string, int> GetUsedAmounts(std::span<const XpItem> items) {
    std::map<std::string, int> amounts;
    for (const XpItem& item : items) {
        if (item.used > 0) amounts[item.currency->ID] = item.used;
    }
    return amounts;
}

// With 10 (2 owned) and 50 (2 owned), 80 first takes one 50, leaving 30. Ending on a second 50
// would waste 20, which is noted as the best. Two tens then leave 10 uncovered, so the noted
// choice is copied back: two 50s, surplus 20. With three tens the fit is exact and the result is
// 0.
int CalcChange(int xp, std::span<XpItem> items) {
    for (XpItem& item : items) item.used = 0;
    std::optional<int> bestSurplus;
    std::vector<XpItem> best;
    int rest = xp;
    // Finds the smallest item that is larger than the rest and still left over, which is the first
    // match in ascending order. It is noted in `best` only if it wastes less than the one noted
    // before, so a tie keeps the earlier choice.
    const auto considerEndingOnOne = [&] {
        const auto closer =
            std::ranges::find_if(items, [&](XpItem& item) { return item.xp > rest && item.used < item.owned; });
        if (rest <= 0 || closer == items.end() || (bestSurplus && *bestSurplus <= closer->xp - rest)) return;
        bestSurplus = closer->xp - rest;
        best.assign(items.begin(), items.end());
        ++best[closer - items.begin()].used;
    };

    for (XpItem& item : items | std::views::reverse) {
        considerEndingOnOne();
        item.used = std::clamp(rest / item.xp, 0, item.owned);
        rest -= item.used * item.xp;
    }
    considerEndingOnOne();
    // `-rest` is 0 for an exact fit, and negative by the missing amount when no larger item could
    // end the choice.
    if (rest <= 0 || !bestSurplus) return -rest;
    std::ranges::copy(best, items.begin());
    return *bestSurplus;
}

int GetReachedLevel(const WrestlerItem& wrestler, std::span<const XpItem> items) {
    const int xp = Saturate(static_cast<double>(wrestler.Xp) + GetUsedXp(items));
    return VornLevelDataManager::Instance().GetLevel(wrestler.LevelData().mMaxLevel, xp);
}

void ChooseForLevel(const WrestlerItem& wrestler, int level, std::span<XpItem> items, bool goesDown) {
    // This must be read before `CalcChange` clears the present choice. If that choice reaches 12
    // and the items for 11 reach 12 again, the loop tries 10, and so on down towards the
    // wrestler's own level.
    const int reachedBefore = GetReachedLevel(wrestler, items);
    do {
        CalcChange(VornLevelDataManager::Instance().CalcLevelUpXPCost(wrestler.Xp, level), items);
    } while (goesDown && GetReachedLevel(wrestler, items) >= reachedBefore && --level > wrestler.Level());
}

int GetCost(const WrestlerItem& wrestler, int xp) {
    return VornLevelDataManager::Instance().CalcSCCostForXP(wrestler.Xp, xp);
}

void AddXp(WrestlerItem& wrestler, int xp) {
    // Health that has come back by now is stored as full, so it stays full at the higher level.
    if (wrestler.GetCurrentHP() == wrestler.HP()) wrestler.RestoreFullHealth();
    const int levelBefore = wrestler.Level();
    wrestler.Xp = Saturate(static_cast<double>(wrestler.Xp) + xp);
    for (const AbilityPtr& move : wrestler.moves.InnateCards) {
        // Only moves that unlock above the old level count as new, so one that the player left out
        // earlier is not put back. From level 9 to 12, a move of level 10 is equipped, but one of
        // level 9 is not.
        const bool isNew =
            move && wrestler.IsInnateCardUnlocked(*move) && wrestler.GetInnateCardUnlockLevel(*move) > levelBefore;
        if (isNew) wrestler.moves.EquipNext(*wrestler.Form, move);
    }
}

}  // namespace LevelUp
