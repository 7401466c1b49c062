#pragma once

#include <map>
#include <span>
#include <string>
#include <vector>

class CurrencyData;
class WrestlerItem;

/// Raising a wrestler's level with experience items, for the details tab and for the server.
namespace LevelUp {

/// One kind of experience item, and how many of the owner's are to be spent.
struct XpItem {
    const CurrencyData* currency = nullptr;
    int xp = 0;
    int owned = 0;
    int used = 0;
};

/// The table's items that give experience, the smallest first, with none of them used.
std::vector<XpItem> ListItems(const WrestlerItem& wrestler);
int GetUsedXp(std::span<const XpItem> items);
std::map<std::string, int> GetUsedAmounts(std::span<const XpItem> items);

/// Uses the items that cover `xp` with little surplus: again and again the largest that fits, unless ending on one
/// that is too large wastes no more. Returns the surplus, which is negative where all items together fall short.
int CalcChange(int xp, std::span<XpItem> items);

/// The level that the used items would bring, within the wrestler's cap.
int GetReachedLevel(const WrestlerItem& wrestler, std::span<const XpItem> items);
/// Uses the items for a level, which may reach further. When the player `goesDown` from the present choice, it takes
/// the nearest choice that reaches less than that one, so that a step down is never undone by the surplus.
void ChooseForLevel(const WrestlerItem& wrestler, int level, std::span<XpItem> items, bool goesDown = false);

/// The soft currency that it costs to add so much experience.
int GetCost(const WrestlerItem& wrestler, int xp);
/// Adds the experience. A healthy wrestler stays healthy, and a hurt one stays hurt. Moves that the new level unlocks
/// take the free slots.
void AddXp(WrestlerItem& wrestler, int xp);

}  // namespace LevelUp
