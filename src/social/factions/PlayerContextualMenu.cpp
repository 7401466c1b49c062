#include "social/factions/PlayerContextualMenu.h"

#include "engine/routines/Waits.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "frontend/links/DeepLinkManager.h"
#include "net/transport/QZServerOp.h"
#include "social/factions/AllianceManager.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/ScreenInfo.h"
#include "ui/framework/screens/Screens.h"

namespace {

/// A faction's details and a player's profile may be out of date, so both are asked for each time they are opened.
Routine FetchFaction(std::string factionId) {
    const auto op = MakeOp(GetAllianceRequest{factionId});
    co_await op->SendAndBlock();
}

/// Not every server names the player's faction in his profile. Then the last one that is known tells whether he is
/// still a member.
Routine FetchPlayer(std::string userId) {
    const AllianceUserPtr known = AllianceManager::Instance()->GetAllianceUserData(userId);
    std::string factionId = known ? known->AllianceID : "";
    const auto op = MakeOp(GetPlayerProfileByIdRequest{userId});
    co_await op->SendAndBlock();
    if (!op->succeeded) co_return;
    if (!op->reply.player.AllianceID.empty()) factionId = op->reply.player.AllianceID;
    if (!factionId.empty()) co_await FetchFaction(factionId);
}

Routine OpenMenu(Ref<SceneObject> parent, std::string userId, std::vector<NewButtonContext> customContexts) {
    using ButtonColor = NewButtonContext::ButtonColor;
    if (!userId.empty()) co_await FetchPlayer(userId);
    std::vector<NewButtonContext> entries;
    const AllianceUserPtr user = AllianceManager::Instance()->GetAllianceUserData(userId);
    if (user) {
        entries.push_back({"!!FACTION_VIEW_PROFILE", [userId] { PlayerContextualMenu::ShowPlayerProfile(userId); },
                           ButtonColor::Green});
    }
    if (const AlliancePtr faction = user ? AllianceManager::Instance()->FindAllianceData(user->AllianceID) : nullptr) {
        entries.push_back(
            {"!!BUTTON_ALLIANCE", [id = faction->ID] { PlayerContextualMenu::VisitFaction(id); }, ButtonColor::Green});
    }
    entries.insert(entries.end(), customContexts.begin(), customContexts.end());
    if (parent && !entries.empty())
        SimplePopupController::Instance()->ShowNewContext(parent->GetTransform().GetPosition(), std::move(entries));
}

Routine OpenProfile(std::string userId, bool requested) {
    co_await FetchPlayer(userId);
    if (!AllianceManager::Instance()->GetAllianceUserData(userId)) co_return;
    Screens::OpenAgain("frontEnd_player_profile", ScreenInfo().Add("user_id", userId).Add("join_requested", requested));
}

Routine OpenFaction(std::string factionId) {
    const auto op = MakeOp(DoesAllianceExistRequest{factionId});
    co_await op->SendAndBlock();
    if (!op->succeeded) co_return;
    if (!op->reply.exists) {
        SimplePopupController::Instance()->ShowMessage("!!ALLIANCE_NOT_EXIST_TITLE", "!!ALLIANCE_NOT_EXIST_DESC");
        co_return;
    }
    co_await FetchFaction(factionId);
    if (const AlliancePtr faction = AllianceManager::Instance()->FindAllianceData(factionId))
        Screens::OpenAgain("frontEnd_allianceDetail", ScreenInfo().Add("faction", faction));
}

}  // namespace

// The manager runs these, so that a restart of the game while they wait for the server ends them too.
void PlayerContextualMenu::Show(SceneObject& parent, std::string userId, std::vector<NewButtonContext> customContexts) {
    AllianceManager::Instance()->StartRoutine(OpenMenu(Ref(&parent), std::move(userId), std::move(customContexts)));
}

void PlayerContextualMenu::ShowPlayerProfile(std::string userId, bool requested) {
    AllianceManager::Instance()->StartRoutine(OpenProfile(std::move(userId), requested));
}

void PlayerContextualMenu::VisitFaction(const std::string& factionId) {
    DeepLinkManager::JumpToFactionDetails(factionId);
    DeepLinkManager::StartDeepLinkJump(true);
}

void PlayerContextualMenu::ShowFaction(std::string factionId) {
    AllianceManager::Instance()->StartRoutine(OpenFaction(std::move(factionId)));
}
