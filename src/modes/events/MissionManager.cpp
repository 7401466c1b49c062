#include "modes/events/MissionManager.h"

#include "core/text/QelLocalization.h"
#include "loot/RewardPresentation.h"
#include "loot/bags/GrabBagManager.h"
#include "loot/bags/GrabBagPopup.h"
#include "loot/tables/GrabBagData.h"
#include "modes/events/EventScreens.h"
#include "modes/events/RBEManager.h"
#include "net/api/MessageHandlers.h"
#include "net/protocol/MissionRecords.h"
#include "net/transport/QZServerOp.h"
#include "profile/StackCountManager.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "ui/framework/screens/UIManager.h"

GAME_FEATURE(MissionManager);

namespace {

void OnMissionBoard(const MissionBoardMessage& board) {
    if (const auto manager = MissionManager::Instance()) manager->ParseBoard(board);
}
MESSAGE_HANDLER(OnMissionBoard);

Routine ClaimAndShow(std::string missionId, std::vector<RewardEntry> rewards) {
    const auto op = MakeOp(ClaimMissionRequest{missionId});
    co_await op->SendAndBlock();
    if (op->succeeded) {
        RewardPresentation::Start(rewards);
    } else {
        // The player may have been paid on another device.
        RBEManager::Instance()->GetRBEEvents()->ExecuteQuietly();
    }
}

}  // namespace

bool MissionManager::CanClaimBag() const {
    return bag && GRResourceData::Current().GetCurrencyAmount(bag->Currency->ID) > 0;
}

int MissionManager::GetProgress() const {
    return CanClaimBag() ? MissionData::missionsForABag : progress;
}

int MissionManager::CountClaimable() const {
    return static_cast<int>(std::ranges::count_if(missions, &MissionInfo::CanClaim)) + (CanClaimBag() ? 1 : 0);
}

void MissionManager::ParseBoard(const MissionBoardMessage& board) {
    missions.clear();
    for (const MissionRecord& record : board.missions) {
        if (const auto mission = MissionInfo::GetMissionInfo(record)) missions.push_back(*mission);
    }
    bag = GrabBagDataManager::Instance().GetData(board.rewardId, AllowNull);
    if (bag && !bag->IsTokenBag()) bag = nullptr;
    progress = board.progress;
    OnRewardUpdate.Raise();
    if (const auto badges = StackCountManager::Instance()) badges->UpdateStackBubble(StackCountType::Stack_Missions);
}

void MissionManager::Claim(const MissionInfo& mission, Ref<SceneObject> source) {
    EventScreens::LetRewardsFlyFrom(source);
    UIManager::Instance()->StartRoutine(ClaimAndShow(mission.Data->ID, mission.Data->Reward.RewardEntries));
}

void MissionManager::ShowBag() {
    const auto open = [this](const GrabBagManager::Claimant& claimant) {
        GrabBagManager::Instance()->RequestGrabBagBuyOpen(bag->ID, 1, false, claimant);
    };
    UIManager::Instance()->QueuePush(
        "frontEnd_grabBag", ScreenInfo()
                                .Add("grabbag", GrabBag(bag, true))
                                .Add("grabbag_mode", GrabBagMode::MissionReward)
                                .Add("grabbag_progress_description", QelLocalization::Get("!!QUEST_REWARD_COMP"))
                                .Add("grabbag_progress", GetProgress())
                                .Add("grabbag_reward_available", CanClaimBag())
                                .Add("grabbag_claim", Callback<GrabBagManager::Claimant>(this, open)));
}
