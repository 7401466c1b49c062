#include "frontend/navigation/BottomMenuController.h"
#include "battle/board/tables/LevelSequenceData.h"
#include "battle/level/PreBattle.h"
#include "engine/base/WhenDone.h"
#include "frontend/links/DeepLinkManager.h"
#include "frontend/navigation/MenuScreens.h"
#include "frontend/navigation/TopMenuController.h"
#include "modes/events/ILiveEvents.h"
#include "profile/account/GRPlayerData.h"
#include "profile/account/UserSuspensionManager.h"
#include "profile/inventory/GRResourceData.h"
#include "social/factions/IFactions.h"
#include "social/feud/IFeud.h"
#include "social/names/PlayerName.h"
#include "store/StoreConfirmModals.h"
#include "store/Upsell.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"

namespace {

bool IsAtEndOfContent() {
    return LevelDataManager::Instance().AtEndOfContent(GRPlayerData::Current().GetLevelProgress());
}

const LevelData* FindNextLevel(bool endOfContent) {
    if (!endOfContent) return LevelDataManager::Instance().GetData(GRPlayerData::Current().currentLevel);
    const LevelSequenceGroupData* tournament = LevelSequenceDataManager::Instance().GetTournamentOfChampions();
    return tournament ? tournament->GetLevel(GRPlayerData::currentToCLevel()) : nullptr;
}

Ref<UIScreen> FindChat() {
    return UIManager::Instance()->GetScreen(MenuScreens::GetTemplateID(MenuType::Chat));
}

}  // namespace

void BottomMenuController::OnClickPlayButton() {
    const LevelProgress progress = GRPlayerData::Current().GetLevelProgress();
    if (IsAtEndOfContent() && !LevelSequenceDataManager::Instance().IsTournamentOfChampionsActive(progress)) {
        UIManager::Instance()->QueuePush("battle_end_of_content");
    } else {
        ProcessPreBattleOpen(IsAtEndOfContent(), false);
    }
}

void BottomMenuController::ProcessPreBattleOpen(bool endOfContent, bool isTryingAgain) {
    if (const LevelData* level = FindNextLevel(endOfContent))
        OpenPreBattle(endOfContent ? PuzzleMode::ToC : PuzzleMode::Regular, level->ID, isTryingAgain);
}

void BottomMenuController::ProcessHeartUpsell() {
    if (TopMenuController::IsInfiniteHeartsActive() || GRResourceData::Current().HealthPack() > 0)
        return StoreConfirmModals::ShowConvertConfirmModal({.orders = {}, .title = "!!HEART_INFINITE_UPSELL_TITLE"});
    UpsellJob::ForHeart().Start(Completion(Instance().Get(), [](Outcome outcome) {
        if (outcome == Outcome::Done) ProcessPreBattleOpen(IsAtEndOfContent(), false);
    }));
}

void BottomMenuController::OnClickAllianceMenu() {
    if (!CanOpen(MenuType::Alliance)) return HandleOnClickLockedMenu(MenuType::Alliance);
    PlayerName::Require(Completion(this, [this](Outcome named) {
        if (named != Outcome::Done) return;
        IFactions& factions = Neighbour<IFactions>();
        factions.CleanupAllianceUserData();
        if (factions.GetPlayerAllianceName().empty()) return OnClickButton(MenuType::No_Alliance);
        if (Neighbour<ILiveEvents>().ReturnToEventDetails()) return;
        if (OnClickButtonScreenInfo(MenuType::Alliance, {})) Neighbour<IFeud>().MarkFeudStartSeen();
    }));
}

void BottomMenuController::OnClickRBE() {
    if (Neighbour<ITutorial>().IsAnyTutorialActive()) return;
    if (!CanOpen(MenuType::RBEEvent)) return HandleOnClickLockedMenu(MenuType::RBEEvent);
    PlayerName::Require(WhenDone(this, [] { Neighbour<ILiveEvents>().OpenEventList(); }));
}

void BottomMenuController::OnClickStoreButton() {
    UIManager::Instance()->QueuePush(MenuScreens::GetTemplateID(MenuType::Store));
}

void BottomMenuController::OnClickCompendiumButton() {
    UIManager::Instance()->QueuePush("frontEnd_compendium");
}

void BottomMenuController::OnClickInPersonNarrativeButton() {
    UIManager::Instance()->QueuePush("narrative_in_person");
}

void BottomMenuController::DeepLinkToPVPHub() {
    DeepLinkManager::JumpToPvPTournament({}, -1);
    DeepLinkManager::StartDeepLinkJump(true);
}

void BottomMenuController::OnClickChat() {
    if (!UIManager::Instance()->IsScreenTransitionIdle() || isExpandLocked || IsChatMenuActive()) return;
    if (!CanOpen(MenuType::Chat)) return HandleOnClickLockedMenu(MenuType::Chat);
    if (!UserSuspensionManager::BlockChatAccessIfRequested()) ShowChatMenu(false, ChatTab::Global);
}

void BottomMenuController::ShowChatMenu(bool hideBottomOnClose, ChatTab tab) {
    UIManager::Instance()->QueuePush(MenuScreens::GetTemplateID(MenuType::Chat),
                                     ScreenInfo().Add("hideBottomOnClose", hideBottomOnClose).Add("tab", tab));
}

bool BottomMenuController::IsChatMenuActive() const {
    return static_cast<bool>(FindChat());
}

Routine BottomMenuController::HideChatWindowAndWaitToFinish() {
    if (const Ref<UIScreen> chat = FindChat()) chat->CloseScreen();
    co_await Until([] { return !FindChat(); });
}
