#pragma once

#include <vector>

#include "net/api/MessageCallback.h"
#include "superstars/rules/IWrestlerOwner.h"

/// Heals the player's wrestlers with health packs, through the server, for the screens that offer healing.
///
/// Input is blocked until the server has answered, and the callback runs once the roster shows the result. When packs
/// are missing and cannot be bought, it hears of the failure at once. Only a player who lacks hard currency and
/// leaves the store's offer without buying leaves it uncalled. Lists may have empty slots.
class HealingManager {
public:
    /// While the player has unlimited hearts, healing takes none.
    static bool IsFree();
    /// The packs that the player can use now; there is no end of them while healing is free.
    static int GetPacksAtHand();
    static int GetTotalNumHealthPacksRequiredForFullHP(const WrestlerItem& wrestler);
    // In these two, -1 stands for the packs that the player holds.
    static int GetNumHealthPacksNeedingToBePurchasedForFullHP(const WrestlerItem& wrestler, int packsOwned = -1);
    /// The hard currency that the missing packs cost. It is 0 when the store does not sell any.
    static int GetHCAmountRequiredForFullHP(const WrestlerItem& wrestler, int packsOwned = -1);

    /// Adds the health of one pack. The server refuses when the player lacks it.
    static void HealWrestlerWithOnePack(const WrestlerItem& wrestler, MessageCallback callback = {});

    static void HealWrestlerWithHealthPacks(const WrestlerItem& wrestler, MessageCallback callback = {});
    static void HealWrestlerListWithHealthPacks(const std::vector<WrestlerPtr>& wrestlers,
                                                MessageCallback callback = {});

    // These two first buy the packs that are missing.
    static void HealWrestlerWithHealthPacksAndHardCurrency(WrestlerPtr wrestler, MessageCallback callback = {});
    static void HealWrestlerListWithHealthPacksAndHardCurrency(std::vector<WrestlerPtr> wrestlers,
                                                               MessageCallback callback = {});
};
