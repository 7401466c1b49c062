/*
 * Keeps the table that links menus to their screens, and works out from the rank rewards when a
 * menu opens. `MENU` fills it through `Register` during static initialisation, and the other
 * functions only read it.
 */
#include "frontend/navigation/MenuScreens.h"

#include "profile/tables/PlayerRankRewardsData.h"

namespace MenuScreens {

namespace {

struct Menu {
    // A view and not a copy, so the registered text must outlive the table.
    std::string_view screen;
    MenuAccess access;
};

std::map<MenuType, Menu>& GetMenus() {
    // Built on first use, so static initialisers in other files can register in any order.
    static std::map<MenuType, Menu> menus;
    return menus;
}

}  // namespace

bool Register(std::string_view menu, std::string_view shortName, MenuAccess access) {
    // The first registration of a menu stays; another one changes nothing and returns false.
    return GetMenus().emplace(GetOrAddMember<MenuType>(menu), Menu{shortName, access}).second;
}

std::string_view GetTemplateID(MenuType type) {
    const auto found = GetMenus().find(type);
    return found == GetMenus().end() ? std::string_view() : found->second.screen;
}

MenuType FindMenuOf(std::string_view shortName) {
    for (const auto& [type, menu] : GetMenus()) {
        if (menu.screen == shortName) return type;
    }
    return MenuType::None;
}

std::optional<int> GetUnlockRank(MenuType type) {
    const PlayerRankRewardsDataManager& ranks = PlayerRankRewardsDataManager::Instance();
    const auto* row =
        ranks.Find([type](const PlayerRankRewardsData& rank) { return rank.Unlock == GetEnumName(type); });
    // Ranks count from 1, so the row at index 4 gives rank 5.
    return row ? std::optional(ranks.GetIndex(row) + 1) : std::nullopt;
}

bool IsUnlockedAt(MenuType type, int rank) {
    const auto found = GetMenus().find(type);
    const bool waits = found != GetMenus().end() && found->second.access == MenuAccess::WithRank;
    return !waits || rank >= GetUnlockRank(type).value_or(0);
}

}  // namespace MenuScreens
