#include "loot/RewardPresentation.h"

#include "engine/routines/PlayersAnswer.h"
#include "inventory/chests/ChestManager.h"
#include "loot/bags/GrabBagManager.h"
#include "loot/tiles/CharacterRewardItem.h"
#include "profile/account/GRCashContract.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/menus/IBottomBar.h"
#include "ui/framework/menus/MenuType.h"
#include "ui/framework/screens/UIManager.h"

namespace {

Routine Present(std::vector<RewardEntry> rewards) {
    for (const RewardEntry& reward : rewards) {
        const bool isOfSuperstar = reward.ItemRewarded.Poster || reward.IsCharacterShard();
        if (isOfSuperstar) co_await CharacterRewardItem::Announce(reward);
    }
    co_await PlayersAnswer([&](Completion opened) { GrabBagManager::Instance()->TryOpenChests(rewards, {}, opened); });
    co_await PlayersAnswer([](Completion seen) { ChestManager::Instance()->OpenChestUi(seen); });
    if (!GRCashContract::IsReadyToStartCashContract()) co_return;
    co_await Until([] { return !InputLock::IsLocked(); });
    Neighbour<IBottomBar>().OnClickButton(MenuType::Main);
}

Routine PresentAfterPopup(std::string popupName, ScreenInfo info) {
    co_await PlayersAnswer([&](Completion closed) {
        UIManager::Instance()->QueuePush(popupName, ScreenInfo(info).AddPopRoutineCallback(closed));
    });
    const auto rewards = info.Get<std::vector<RewardEntry>>("Rewards");
    co_await Present(rewards);
}

}  // namespace

RoutineHandle RewardPresentation::Start(std::vector<RewardEntry> rewards) {
    return UIManager::Instance()->StartRoutine(Present(std::move(rewards)));
}

RoutineHandle RewardPresentation::StartWithPopup(std::string popupName, ScreenInfo info) {
    return UIManager::Instance()->StartRoutine(PresentAfterPopup(std::move(popupName), std::move(info)));
}
