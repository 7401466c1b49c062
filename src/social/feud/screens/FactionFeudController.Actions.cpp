#include "social/feud/screens/FactionFeudController.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "modes/lineup/PreMatch.h"
#include "profile/account/GRPlayerData.h"
#include "social/feud/FeudLineups.h"
#include "social/feud/FeudModal.h"
#include "social/feud/tiles/FactionFeudMemberLineupTileScript.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/menus/StackBubble.h"
#include "ui/framework/overlays/ToastController.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

void TellOfFeud(std::string title, std::string body) {
    SimplePopupController::Instance()->ShowMessage(std::move(title), std::move(body));
}

}  // namespace

void FactionFeudController::RouteToSubscreen() {
    const std::string word = std::exchange(routing, {});
    const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
    if (word == "leaderboard") OnClickLeaderboard();
    if (word == "teamsetup" && !feuds->IsPlayerTeamSet()) OnClickSetupTeam();
    if (word == "selectopponent" && feuds->GetOpponentTeam()) OnClickSelectOpponent();
    if (word == "join") OnClickGo();
}

void FactionFeudController::OnClickGo() {
    const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
    if (!feuds->GetFeud() || !feuds->GetPendingTeam() || feuds->IsPlayerTeamSet()) return RedrawFactionFeudData();
    const std::vector<WrestlerPtr> wrestlers = feuds->GetPlayerRoster().GetWrestlers();
    std::vector<WrestlerPtr> hurt = wrestlers;
    std::erase_if(hurt, [](const auto& wrestler) { return wrestler->GetRequiredHealthPackCountToMaxHealth() < 1; });
    if (std::ssize(wrestlers) < feuds->GetFeud()->MinSuperstarsRequired) {
        TellOfFeud("!!FF_MIN_SUPERSTARS_REQUIRED_TITLE",
                   FillText("!!FF_MIN_SUPERSTARS_REQUIRED_DESC", {feuds->GetFeud()->MinSuperstarsRequired}));
    } else if (std::ranges::any_of(wrestlers, [](const auto& wrestler) { return wrestler->InFightCard; })) {
        // This comes first, because nobody on a fight card can be healed.
        TellOfFeud("!!FF_CHANGE_LINEUP_TITLE", "!!FF_CHANGE_LINEUP_DESCRIPTION");
    } else if (!hurt.empty()) {
        PreMatch::OfferHealing(hurt, {this, &FactionFeudController::OnClickGo});
    } else {
        FactionFeudManager::MakeChange(JoinFeudTeamRequest())->ExecuteBlocking();
    }
}

void FactionFeudController::OnClickLeave() {
    OpenFeudModal(FeudModal::QuitConfirm,
                  {.confirmCall = [] { FactionFeudManager::MakeChange(LeaveFeudTeamRequest())->ExecuteBlocking(); }});
}

void FactionFeudController::OnClickSetupTeam() {
    OpenFeudLineup(FactionFeudManager::Instance()->GetPlayerRoster());
}

void FactionFeudController::OnClickLeaveCard() {
    if (const auto booking = FindBooking(FactionFeudManager::Instance()->GetPlayerRoster()))
        Neighbour<IFightCards>().OfferToQuit(booking->leagueId);
}

void FactionFeudController::OnClickMember(Ref<FactionFeudMemberLineupTileScript> tile) {
    if (!tile->GetMember()) return;
    if (tile->IsShortOfWrestlers()) return OnClickLeaveCard();
    const bool isFixed = FactionFeudManager::Instance()->IsPlayerTeamSet();
    if (isFixed && tile->GetMember()->ID == GRPlayerData::Current().ID)
        ToastController::ShowSimpleText(QelLocalization::Get("!!FF_TOAST_NO_CHANGE_LINEUP"));
    OpenFeudLineup(*tile->GetMember());
}

void FactionFeudController::OnClickSelectOpponent() {
    const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
    const FactionFeudMember* player =
        feuds->GetTeam() ? feuds->GetTeam()->GetMemberByID(GRPlayerData::Current().ID) : nullptr;
    if (player && player->IsDefeated()) return TellOfFeud("!!FF_MODAL_KNOCKED_OUT", "!!FF_MODAL_KNOCKED_OUT_DESC");
    if (!player || !(feuds->GetClaimedMember() || feuds->CheckIfOppsToClaim())) return RedrawFactionFeudData();
    UIManager::Instance()->QueuePush("frontEnd_factionfeud_offensive");
}

void FactionFeudController::OnClickLeaderboard() {
    UIManager::Instance()->QueuePush("frontEnd_factionfeud_leaderboard");
}

void FactionFeudController::OnClickHelpMain() {
    UIManager::Instance()->QueuePush("frontEnd_factionfeud_modals");
}

void FactionFeudController::OnClickShowTeamChat() {
    if (chatControllerRoot->IsActiveSelf()) return HideTeamChat();
    GRPlayerData::Current().Social.ResetFactionFeudChatStackCounter();
    if (chatControllerRoot->GetChildren().empty())
        Instantiate(UITemplates::RequireTemplate("frontEnd_factionfeud_chat_tile"), chatControllerRoot);
    showChatTween->Play();
}

void FactionFeudController::Back() {
    chatControllerRoot->IsActiveSelf() ? HideTeamChat() : UIScreen::Back();
}

void FactionFeudController::HideTeamChat() {
    if (chatControllerRoot->IsActiveSelf()) hideChatTween->Play();
}

void FactionFeudController::OnFactionFeudChatStackCountChanged(int count) {
    chatStack->SetCount(count);
}
