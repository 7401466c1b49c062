#include "frontend/navigation/MenuScreens.h"

#include "core/text/QelLocalization.h"
#include "engine/input/Input.h"
#include "profile/tables/PlayerRankRewardsData.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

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

bool Exists(std::string_view shortName) {
    return !UITemplates::GetPath(shortName).empty();
}

bool Open(std::string_view shortName, ScreenInfo info) {
    const bool exists = Exists(shortName);
    exists ? UIManager::Instance()->QueuePush(shortName, info) : SayComingSoon();
    return exists;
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

void Refuse(std::string_view text, float yOffset, float seconds) {
    const std::span<const Touch> touches = GetInput().GetTouches();
    const Vec2 finger = touches.empty() ? Vec2(0) : touches.back().position;
    SimplePopupController::Instance()->ShowNotice(finger + Vec2(0, yOffset), QelLocalization::Get(text), seconds);
    SimplePopupController::PlayErrorSound();
}

void SayComingSoon() {
    Refuse("!!ROSTER_SEC_COMING_SOON");
}

}  // namespace MenuScreens
