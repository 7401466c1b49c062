#pragma once

#include <vector>

#include "engine/base/Completion.h"
#include "superstars/rules/IWrestlerOwner.h"

/// Heals the player's wrestlers with health packs, through the server, for the screens that offer healing.
///
/// Input is blocked until the server has answered, and `healed` is done once the roster shows the result. When packs
/// are missing and cannot be bought, it fails at once. Lists may have empty slots.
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
    static void HealWrestlerWithOnePack(const WrestlerItem& wrestler, Completion healed = {});

    static void HealWrestlerWithHealthPacks(const WrestlerItem& wrestler, Completion healed = {});
    static void HealWrestlerListWithHealthPacks(const std::vector<WrestlerPtr>& wrestlers, Completion healed = {});

    /// Asks the player whether to buy so many packs for `patient`, which is a name, and buys them.
    static void OfferPacks(int count, std::string_view patient, Completion bought);
    // These two first buy the packs that are missing, without a question.
    static void HealWrestlerWithHealthPacksAndHardCurrency(WrestlerPtr wrestler, Completion healed = {});
    static void HealWrestlerListWithHealthPacksAndHardCurrency(std::vector<WrestlerPtr> wrestlers,
                                                               Completion healed = {});
};
