#include "frontend/home/MainMenuController.h"
#include "battle/board/tables/LevelSequenceData.h"
#include "battle/level/controller/TrialCharacter.h"
#include "core/events/GlobalEvent.h"
#include "core/gates/FeatureSwitches.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/base/WhenDone.h"
#include "engine/storage/Preferences.h"
#include "frontend/home/MainMenuStackRoot.h"
#include "frontend/links/DeepLinkManager.h"
#include "frontend/loading/LoadingScreenController.h"
#include "frontend/navigation/BottomMenuController.h"
#include "frontend/navigation/MenuScreens.h"
#include "frontend/navigation/TopMenuController.h"
#include "loot/bags/GrabBagManager.h"
#include "mail/IMail.h"
#include "mail/notifications/ServerNotifications.h"
#include "modes/events/ILiveEvents.h"
#include "modes/events/IWinStreak.h"
#include "modes/pvp/IPvp.h"
#include "net/api/ServerCallNode.h"
#include "profile/PlayerInfoScript.h"
#include "profile/RankupRewardNoticeNode.h"
#include "profile/account/OfPlayer.h"
#include "profile/inventory/InventoryBadges.h"
#include "profile/tables/PlayerRankRewardsData.h"
#include "social/feud/IFeud.h"
#include "store/StoreConfirmModals.h"
#include "store/contracts/CashContracts.h"
#include "store/offers/OffersDataManager.h"
#include "store/offers/OffersManager.h"
#include "store/tables/CashContractData.h"
#include "ui/framework/notices/FunctionNoticeNode.h"
#include "ui/framework/overlays/ToastController.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"

namespace {

constexpr std::pair<const char*, const char*> mailboxSteps[] = {
    {"MailboxInbox_DataGet", "Inbox"}, {"MailboxPvP_DataGet", "PVP"}, {"MailboxFactionFeud_DataGet", "FACTIONFEUD"}};

void InviteToTournamentOnce() {
    const std::string shownKey = OfPlayer("tocInviteShown");
    const std::string invitation = "frontEnd_rbe_tocInvite";
    const LevelProgress progress = GRPlayerData::Current().GetLevelProgress();
    if (Preferences::GetInt(shownKey) != 0) return;
    if (!LevelSequenceDataManager::Instance().IsTournamentOfChampionsActive(progress)) return;
    Preferences::SetInt(shownKey, 1);
    UIScreenNoticeNode::CreateUIScreenNotice(std::string{invitation});
}

void ShowTrialOffer() {
    std::vector<std::string>& tried = TrialCharacter::GetTriedOffers();
    if (tried.empty()) return;
    const OfferPtr offer = OffersDataManager::Instance()->FindOffer(tried.front());
    tried.erase(tried.begin());
    if (offer && OffersDataManager::IsFullyActive(*offer))
        StoreConfirmModals::Show(StoreOrder::Of(offer), {}, {{ProposalLocationType::home, "trial"}});
}

std::optional<MenuType> FindMenuOfRank(int rank) {
    const PlayerRankRewardsData* row = PlayerRankRewardsDataManager::Instance().GetRewardData(rank);
    return row ? ParseEnum<MenuType>(row->Unlock) : std::nullopt;
}

/// A rank's description is told only if what it promises can be opened.
bool HasNews(int rank) {
    const std::optional<MenuType> menu = FindMenuOfRank(rank);
    return menu ? BottomMenuController::Instance()->CanOpen(*menu)
                : PlayerRankRewardsDataManager::Instance().GetRewardData(rank) != nullptr;
}

/// Some menus that a rank names were open before.
bool OpensMenu(int rank) {
    const std::optional<MenuType> menu = FindMenuOfRank(rank);
    return menu && HasNews(rank) && !MenuScreens::IsUnlockedAt(*menu, rank - 1);
}

/// Of several ranks, the newest that opens a menu is told of, or else the newest with any news; 0 for none.
int FindNewsRank(int oldRank, int newRank) {
    int newsRank = 0;
    for (int rank = newRank; rank > oldRank; --rank) {
        if (OpensMenu(rank)) return rank;
        if (newsRank == 0 && HasNews(rank)) newsRank = rank;
    }
    return newsRank;
}

bool IsAnythingInTheWay() {
    const bool isInputLocked = InputLock::IsLocked() && Neighbour<ITutorial>().IsFTUEComplete();
    return isInputLocked || UIManager::Instance()->IsScreenBusy() || SimplePopupController::Instance()->IsActive() ||
           LoadingScreenController::HasInstance() || TopMenuController::IsCurrencyUpdating() ||
           // Behind a notice that is still shown, those of `MainMenuEnter` would overtake the new rank.
           GameNoticeManager::Instance()->IsShowingNotification();
}

bool IsPlayerLeaving() {
    return DeepLinkManager::JumpActive() || UIManager::Instance()->GetQueueCount() > 0 || !MainMenuStackRoot::IsTop();
}

/// Tells of the hearts that the faction gave while the player was away.
void AnnounceDonatedHearts() {
    int& hearts = GRResourceData::Current().DonatedHeartCount;
    if (hearts == 0) return;
    GlobalEvent::Invoke("HEART_DONATION_SHOW");
    for (; hearts > 0; --hearts) ToastController::ShowAllianceHelpReceived();
    PlayerInfoScript::SaveGR();  // The save knows that they have been counted.
}

void AnnounceContract(Outcome started) {
    if (started != Outcome::Done) return;
    const std::optional<GRCashContract>& running = GRPlayerData::Current().CashContract;
    if (!running) return;
    const std::string name =
        QelLocalization::Get(CashContractDataManager::Instance().GetData(running->CashContractID)->ContractName);
    SimplePopupController::Instance()->ShowMessage("!!CASH_CONTRACT_NEW_TITLE",
                                                   FillText("!!CASH_CONTRACT_NEW_BODY", {{"contract_name", name}}));
}

}  // namespace

void MainMenuController::SetupMainMenuGNMs() {
    ForceRefreshCashContract();
    ForceRefreshSeasonStoreData();
    FunctionNoticeNode::CreateGenericFunctionNotice("PiggyBank", OffersManager::UpdateOffersAndDisplays);
    ForceRefreshRBEData();
    ServerCallNode::Queue("GrabBags_DataGet", GrabBagManager::Instance()->GetBagsOnSale());
    if (Neighbour<ITutorial>().IsFTUEComplete())
        for (const auto& [step, mailbox] : mailboxSteps)
            ServerCallNode::Queue(step, Neighbour<IMail>().FetchMailbox(mailbox));
}

void MainMenuController::ForceRefreshCashContract() {
    if (!Neighbour<ITutorial>().IsFTUEComplete()) return;
    const auto startContract = [] { CashContracts::CashContractTryAutoConsumeToken(Completion(AnnounceContract)); };
    ServerCallNode::Queue("CashContract_DataGet", CashContracts::GetPlayerCashContracts(), WhenDone(startContract));
}

void MainMenuController::RefreshCashContractInfo() {
    if (MainMenuStackRoot::IsTop()) ForceRefreshCashContract();
}

void MainMenuController::ForceRefreshSeasonStoreData() {
    if (FeatureSwitches::SeasonStoreV2())
        ServerCallNode::Queue("SeasonStore_DataGet", OffersManager::GetSeasonStoreOffers());
}

void MainMenuController::ForceRefreshRBEData() {
    if (!FeatureSwitches::RBE_Active()) return;
    ServerCallNode::Queue("RBEEvents_DataGet", Neighbour<ILiveEvents>().GetRBEEvents());
    ServerCallNode::Queue("RBEsProgress_DataGet", Neighbour<ILiveEvents>().GetRBEEventProgress());
}

// The notice ends with its call. The screen that the jump opens is a notice of its own, so a jump that opens none
// holds nothing up.
void MainMenuController::ProcessForcedShowOffer() {
    if (TrialCharacter::GetTriedOffers().empty() || std::exchange(hasShownTrialOffer, true)) return;
    FunctionNoticeNode::CreateGenericFunctionNotice("TrialOffer", ShowTrialOffer);
}

Routine MainMenuController::ProcessNoticesQueue() {
    InventoryBadges::UpdateHangerStackCount();
    co_await NextFrame();  // The top bar has looked for gains by then.
    while (QuestMapDirectJumpInProcess || IsAnythingInTheWay()) co_await NextFrame();
    if (IsPlayerLeaving()) co_return;
    AnnounceRank();
    Neighbour<IFeud>().PresentUnseenPrizes();
    Neighbour<IWinStreak>().UpdateBestShownStreakLevelWithPopup();
    InviteToTournamentOnce();
    ProcessForcedShowOffer();

    while (IsAnythingInTheWay()) co_await NextFrame();
    if (IsPlayerLeaving()) co_return;
    GameNoticeManager::Instance()->SetContextAsActive(GameNoticeTriggerContext::MainMenuEnter);
    // The news are told in a modal popup, which would cover the other notices.
    if (Neighbour<ITutorial>().IsFTUEComplete() && Neighbour<IPvp>().GetActiveTournament())
        ServerCallNode::Queue("Notifications_DataGet", ServerNotifications::Fetch());
    AnnounceDonatedHearts();
}

// Ranks that were passed on the way from level to level are told together. The first-time flow shows its own.
void MainMenuController::AnnounceRank() {
    const int rank = GRPlayerData::Current().GetPlayerRank();
    const int before = std::exchange(announcedRank, rank);
    if (rank <= before || !Neighbour<ITutorial>().IsFTUEComplete()) return;
    const int newsRank = FindNewsRank(before, rank);
    const PlayerRankRewardsDataManager& ranks = PlayerRankRewardsDataManager::Instance();
    if (newsRank > 0 || !ranks.SumRewards(before, rank).empty())
        RankupRewardNoticeNode::CreateRankupRewardNotice(before, rank, newsRank);
}
