#pragma once

#include <deque>

#include "core/QelSingleton.h"
#include "engine/base/Completion.h"
#include "loot/rules/GrabBag.h"

/// The opened bags that wait to be presented by the screen "general_chest", and the ways to the other chests' screen.
class ChestManager : public QelSingleton<ChestManager> {
public:
    std::deque<GrabBagReassembled> Chests;

    void PushBags(std::span<const GrabBagOpenData> items);
    void PushReassembledBags(std::vector<GrabBagReassembled> bags);
    /// One chest with all these rewards. The type chooses its look; it is the id of a bag.
    void PushRewards(const std::vector<RewardEntry>& rewards, std::string_view chestType);
    /// Opens the screen, unless it is open already or nothing waits. `claimed` is done when the player has left it.
    void OpenChestUi(Completion claimed = {});

    /// Presents rewards that have been granted already, in the chest of that gacha event ("GACHAEVENT_DROPCHEST").
    static void ShowOpenedChest(std::string_view gachaEventId, std::vector<RewardEntry> rewards,
                                Completion closed = {});
};
