/*
 * Holds, as a constant table, the menu and sometimes the page to which a jump to a location leads.
 * GoTo in DeepLinkManager looks a location up with Find and copies the row's menu and page into
 * its target, while CanFollow and IsTargetOpen use the row's menu to ask about locks and open
 * screens. A location without a row gets no menu from here, so a new place to jump to needs a row
 * unless its caller sets the menu.
 */
#pragma once

#include <algorithm>

#include "ui/framework/menus/MenuType.h"
#include "ui/framework/scenes/rules/ReturnLocation.h"

/// The menu in which a location lies. `page` is one of the tournament's or the faction's own.
struct JumpMenu {
    // Keep it unique in the table, since Find returns the first match.
    ReturnLocation location;
    // Several locations may share a menu: Store, StoreProduct, Offer and BoostStore all give
    // MenuType::Store, so the menu alone does not tell what was asked for.
    MenuType menu;
    MenuType page = MenuType::None;
};

namespace JumpMenus {

/// The other locations are no places to jump to: the home screen handles them itself, or nothing does.
inline constexpr JumpMenu all[] = {
    {ReturnLocation::MainMenu, MenuType::Main},
    {ReturnLocation::Store, MenuType::Store},
    {ReturnLocation::GachaMain, MenuType::Gacha},
    {ReturnLocation::Inbox, MenuType::Mailbox},
    {ReturnLocation::AllianceHelp, MenuType::Alliance},
    {ReturnLocation::Alliance, MenuType::Alliance},
    {ReturnLocation::BattleLog, MenuType::PVPHub, MenuType::PVPBattleLog},
    {ReturnLocation::StoreProduct, MenuType::Store},
    {ReturnLocation::PVPMain, MenuType::PVPHub},
    {ReturnLocation::PVPMilestoneReward, MenuType::PVPHub, MenuType::PVPMilestoneReward},
    {ReturnLocation::PVPLeaderboardReward, MenuType::PVPHub, MenuType::PVPLeaderboardReward},
    {ReturnLocation::PVPLeaderboard, MenuType::PVPHub, MenuType::PVPLeaderboard},
    {ReturnLocation::PvpPreMatch, MenuType::PVPHub, MenuType::PVPVSScreen},
    {ReturnLocation::PVEQuest, MenuType::PVECircuitSelect},
    {ReturnLocation::PVELeague, MenuType::PVECircuitSelect},
    {ReturnLocation::Connect, MenuType::More},
    {ReturnLocation::Roster, MenuType::Roster},
    {ReturnLocation::Setting, MenuType::More},
    {ReturnLocation::Offer, MenuType::Store},
    {ReturnLocation::PVEDaily, MenuType::FightModal},
    {ReturnLocation::PVEMissions, MenuType::PVECircuitSelect_Missions},
    {ReturnLocation::PVEBook, MenuType::FightModal},
    {ReturnLocation::Inventory, MenuType::Inventory},
    {ReturnLocation::Missions, MenuType::Missions},
    {ReturnLocation::FightMenu, MenuType::FightModal},
    {ReturnLocation::FightCard, MenuType::PVECircuitSelect_Missions},
    {ReturnLocation::FightCardHub, MenuType::PVECircuitSelect_Missions},
    {ReturnLocation::FactionFeud, MenuType::Alliance},
    {ReturnLocation::RBE, MenuType::RBEEvent},
    {ReturnLocation::FactionFeudPrep, MenuType::Alliance},
    {ReturnLocation::FactionDetails, MenuType::Alliance, MenuType::Alliance_Search},
    {ReturnLocation::MyFaction, MenuType::Alliance, MenuType::Alliance_Roster},
    {ReturnLocation::BoostStore, MenuType::Store},
};

/// Returns null for a location to which nothing jumps.
constexpr const JumpMenu* Find(ReturnLocation location) {
    const auto found = std::ranges::find(all, location, &JumpMenu::location);
    // The result points into the constant table, so it stays valid for the whole run and is not
    // the caller's to free.
    return found == std::end(all) ? nullptr : found;
}

}  // namespace JumpMenus
