#include "inventory/chests/ChestManager.h"

#include "engine/scene/ComponentClass.h"

COMPONENT(ChestManager);

void ChestManager::PushBags(std::span<const GrabBagOpenData> items) {
    PushReassembledBags(GrabBagReassembled::ReassembleBags(items));
}

void ChestManager::PushReassembledBags(std::vector<GrabBagReassembled> bags) {
    std::ranges::move(bags, std::back_inserter(Chests));
}

void ChestManager::PushRewards(const std::vector<RewardEntry>&, std::string_view) {}

void ChestManager::OpenChestUi(Completion claimed) {
    claimed.Done();
}

void ChestManager::ShowOpenedChest(std::string_view, std::vector<RewardEntry>, Completion closed) {
    closed.Done();
}
