#include "frontend/navigation/MenuScreens.h"

#include "profile/tables/PlayerRankRewardsData.h"

namespace MenuScreens {

namespace {

using enum MenuType;

constexpr std::pair<MenuType, std::string_view> screens[] = {
    {FightModal, "frontEnd_battle"},
    {Roster, "frontEnd_roster_default"},
    {Gacha, "frontEnd_gacha_main"},
    {Store, "frontEnd_store"},
    {Alliance, "frontEnd_allianceMain"},
    {No_Alliance, "frontEnd_allianceNoAlliance"},
    {PVECircuitSelect, "frontEnd_battle_pve"},
    {PVECircuitSelect_Missions, "frontEnd_battle_pve"},
    {PVPHub, "frontEnd_pvp_hub"},
    {Inventory, "frontEnd_inventory_grid"},
    {Missions, "frontEnd_mission_main"},
    {RBEEvent, "frontEnd_rbe_event_list"},
    {Mailbox, "frontEnd_mail_main"},
    {Chat, "frontEnd_chat"},
    {FightCardHub, "frontEnd_fight_card_hub"},
    {Compendium, "frontEnd_compendium"},
};

}  // namespace

std::string_view GetTemplateID(MenuType type) {
    for (const auto& [menu, screen] : screens) {
        if (menu == type) return screen;
    }
    return {};
}

MenuType FindMenuOf(std::string_view shortName) {
    for (const auto& [menu, screen] : screens) {
        if (screen == shortName) return menu;
    }
    return None;
}

std::optional<int> GetUnlockRank(MenuType type) {
    const PlayerRankRewardsDataManager& ranks = PlayerRankRewardsDataManager::Instance();
    const auto* row =
        ranks.Find([type](const PlayerRankRewardsData& rank) { return rank.Unlock == GetEnumName(type); });
    return row ? std::optional(ranks.GetIndex(row) + 1) : std::nullopt;
}

bool IsUnlockedAt(MenuType type, int rank) {
    const bool opensWithRank = type == Alliance || type == Missions || type == RBEEvent;
    return !opensWithRank || rank >= GetUnlockRank(type).value_or(0);
}

}  // namespace MenuScreens
