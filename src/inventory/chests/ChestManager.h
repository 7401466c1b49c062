#pragma once

#include <deque>

#include "core/QelSingleton.h"
#include "engine/base/Completion.h"
#include "loot/rules/GrabBag.h"

/// The opened bags that wait to be presented by the screen "general_chest", and the way to the other chests' screen.
class ChestManager : public QelSingleton<ChestManager> {
public:
    /// The screen takes them one by one.
    std::deque<GrabBagReassembled> Chests;

    void PushBags(std::span<const GrabBagOpenData> items);
    void PushReassembledBags(std::vector<GrabBagReassembled> bags);
    /// Opens the screen, unless it is open already or nothing waits. `claimed` is done when the player has left it.
    void OpenChestUi(Completion claimed = {});

    /// Presents rewards that have been granted already, in the chest of that gacha event ("GACHAEVENT_DROPCHEST").
    /// `closed` is done when the player has left.
    static void ShowOpenedChest(std::string_view gachaEventId, std::vector<RewardEntry> rewards,
                                Completion closed = {});

private:
    void OnScreenLeft(Outcome outcome);

    std::vector<Completion> claims;
    /// From the request for the screen until the player has left it.
    bool isScreenWanted = false;
};
