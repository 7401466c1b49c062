#pragma once

#include "core/QelSingleton.h"
#include "engine/base/Callback.h"
#include "engine/base/Completion.h"
#include "loot/rules/GrabBag.h"
#include "services/analytics/rules/GRAnalyticsTransaction.h"

/// Asks the server which grab bags it offers, and to sell or open them. It keeps the offers.
class GrabBagManager : public QelSingleton<GrabBagManager> {
public:
    enum class RequestBagsFilter { None, Currency, Token, Both };
    /// Gets what came out of the bags, and the server's transaction, if it sent one.
    using Claimant = Callback<const std::vector<GrabBagOpenData>&, const std::optional<GRAnalyticsTransaction>&>;

    /// The offers of the last reply, by the bag's id.
    std::map<std::string, GrabBag, std::less<>> purchaseableGrabBags;
    /// Those of them that a token opens, by the token's id.
    std::map<std::string, std::vector<GrabBag>, std::less<>> tokenGrabBags;

    /// Refreshes the offers of that kind, and leaves those of the other kind alone.
    void RequestPurchasableBags(RequestBagsFilter filter, Completion received = {}, bool isStore = false);

    /// Buys bags that are on offer, or opens them with tokens that the player holds, and blocks input until the reply.
    /// What comes out goes to `claimant`; without one, to the chests. `answered` fails if nothing was bought or opened.
    /// While one request is on its way, another one fails at once.
    void RequestGrabBagBuyOpen(std::string bagId, int count, bool isBuy, Claimant claimant = {},
                               Completion answered = {});
    /// Opens all bags whose tokens are among the rewards and held by the player, with one request for each kind of bag.
    /// `claimant` hears once for each; `opened` is done after the last, and at once if there is none.
    void TryOpenChests(const std::vector<RewardEntry>& rewards, Claimant claimant = {}, Completion opened = {});

    /// The bags on sale now that the store lists, in the table's order.
    static std::vector<const GrabBagData*> GetCurrentGrabBagsLocal();
    /// The first bag on sale now that this token or currency pays for, or null.
    static const GrabBagData* GetFirstGrabBagInfoByTokenID(std::string_view tokenId);
};
