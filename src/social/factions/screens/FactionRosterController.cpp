/*
 * Lists a faction's members in order and builds the menu that opens at a tapped tile.
 * RefreshRosterList gets the faction from its caller and doesn't listen for changes itself, so it
 * has to be called again after one. OnClickMemberTile puts the menu together at the moment of the
 * tap, from the player's rank, rights and blocked users at that time.
 */
#include "social/factions/screens/FactionRosterController.h"

#include "core/text/FillText.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "profile/account/GRPlayerData.h"
#include "social/factions/AllianceManager.h"
#include "social/factions/FactionActions.h"
#include "social/factions/PlayerContextualMenu.h"
#include "social/factions/tables/FactionPermissionData.h"
#include "social/factions/tiles/FactionMemberTileController.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"

COMPONENT(FactionRosterController);

void FactionRosterController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, list);
    ACTIONS(f, OnClickMemberTile);
}

void FactionRosterController::RefreshRosterList(const AllianceData& faction) {
    std::vector<AllianceUserPtr> members = AllianceManager::Instance()->GetMembers(faction);
    // Pairs compare their first part first, and false comes before true, so the leader leads
    // whatever his level. The minus puts high levels first: a leader at level 10 gives (false,
    // -10) and goes before (true, -50) and (true, -30). Equal members keep their order.
    std::ranges::stable_sort(members, {}, [](const AllianceUserPtr& member) {
        return std::pair(member->Role != FactionRoles::Leader, -member->PlayerLevel);
    });
    const std::string title = FillText("!!FACTION_MEMBERS", {faction.MemberCount, faction.MaxMemberCount});
    list->Show<FactionMemberTileController>(std::move(members), &FactionMemberTileController::Populate,
                                            {.title = title});
}

void FactionRosterController::OnClickMemberTile(Ref<FactionMemberTileController> tile) {
    using ButtonColor = NewButtonContext::ButtonColor;
    // The entries capture the member and not the tile, which may show somebody else by the time an
    // entry is chosen.
    const AllianceUserPtr member = tile->GetUserData();
    const Ref<AllianceManager> factions = AllianceManager::Instance();
    std::vector<NewButtonContext> entries;
    const auto add = [&](const char* title, ButtonColor color, std::function<void()> action) {
        entries.push_back({title, std::move(action), color});
    };
    add("!!FACTION_VIEW_PROFILE", ButtonColor::Blue, [member] { PlayerContextualMenu::ShowPlayerProfile(member->Id); });
    // On himself the player gets the picture entry in place of the leader's and officer's actions,
    // so he can't kick himself from here.
    if (member->Id == GRPlayerData::Current().ID) {
        add("!!GUILD_SET_PROFILE_PIC", ButtonColor::Green,
            [] { UIManager::Instance()->QueuePush("frontEnd_profile_select"); });
    } else if (factions->Outranks(*member)) {
        // Outranking the member isn't enough, as each of the two entries also needs its own right.
        const FactionPermissionData& rights = factions->GetPermissions();
        if (rights.MemberPromoteToLeader)
            add("!!GUILD_MAKE_LEADER", ButtonColor::Green, [member] { FactionActions::TransferLeadership(*member); });
        if (rights.MemberKick)
            add("!!ALLIANCE_KICK", ButtonColor::Red, [member] { FactionActions::KickUser(*member); });
    }
    // Stands apart from the ranks above, so anyone who is blocked can be unblocked, even a leader.
    if (GRPlayerData::Current().Social.IsUserBlocked(member->Id))
        add("!!FACTION_UNBLOCK", ButtonColor::Orange,
            [member] { GRPlayerData::Current().Social.UnblockUser(member->Id); });
    SimplePopupController::Instance()->ShowNewContext(tile->GetTransform().GetPosition(), std::move(entries));
}
