#pragma once

#include "core/QelSingleton.h"
#include "engine/base/Callback.h"
#include "engine/base/Completion.h"
#include "engine/base/Event.h"
#include "engine/routines/Routine.h"
#include "loot/rules/GrabBag.h"
#include "net/transport/QZServerOp.h"
#include "services/analytics/rules/GRAnalyticsTransaction.h"

struct OpenBagRequest;

/// Asks the server which grab bags it offers, and to sell or open them. It keeps the offers.
class GrabBagManager : public QelSingleton<GrabBagManager> {
public:
    /// Bags that are sold for a currency, or those that a token opens.
    enum class RequestBagsFilter { Currency, Token };
    /// Gets what came out of the bags, and the server's transaction, if it sent one.
    using Claimant = Callback<const std::vector<GrabBagOpenData>&, const std::optional<GRAnalyticsTransaction>&>;

    /// The offers of the last reply, by the bag's id.
    std::map<std::string, GrabBag, std::less<>> purchaseableGrabBags;
    /// Those of them that a token opens, by the token's id.
    std::map<std::string, std::vector<GrabBag>, std::less<>> tokenGrabBags;
    /// Raised after a reply has changed the offers or their stock.
    Event<> offersChanged;

    /// Returns the bag as the server offers it now; null if it offers none, or if that offer has ended.
    const GrabBag* FindOffer(std::string_view bagId) const;

    /// Refreshes the offers of that kind, leaves those of the other kind alone, and blocks input until the reply.
    void RequestPurchasableBags(RequestBagsFilter filter, Completion received = {}, bool isStore = false);

    /// Returns a request that has not run. It refreshes the bags that are sold for a currency, and leaves input free.
    ServerOp GetBagsOnSale();

    /// Buys bags that are on offer, or opens them with tokens that the player holds, and blocks input until the reply.
    /// What comes out goes to `claimant`; without one, to the chests. `answered` fails if nothing was bought or opened.
    /// While one request is on its way, another one fails at once.
    void RequestGrabBagBuyOpen(std::string bagId, int count, bool isBuy, Claimant claimant = {},
                               Completion answered = {});
    /// Opens all bags whose tokens are among the rewards and held by the player. `claimant` hears once for each kind of
    /// bag, and again for every 500 of one kind; `opened` is done after the last, and at once if there is none.
    void TryOpenChests(const std::vector<RewardEntry>& rewards, Claimant claimant = {}, Completion opened = {});

    /// The bags on sale now that the store lists, in the table's order.
    static std::vector<const GrabBagData*> GetCurrentGrabBagsLocal();
    /// The first bag on sale now that this token or currency pays for, or null.
    static const GrabBagData* GetFirstGrabBagInfoByTokenID(std::string_view tokenId);
    /// The player's tokens of the bags on sale now.
    static int GetTotalInventoryStackCount();

private:
    Routine RefreshOffers(RequestBagsFilter filter, Completion received, bool isStore);
    void ReplaceOffers(RequestBagsFilter filter, const std::vector<std::string>& records);
    /// Several bags at most of one kind.
    Routine Open(OpenBagRequest request, Claimant claimant, Completion answered);
    Routine OpenAllOf(const GrabBagData* bag, Claimant claimant);
    Routine OpenAll(std::vector<const GrabBagData*> bags, Claimant claimant, Completion opened);
    void UpdateGrabBag(std::string_view bagId, int stockRemaining);

    /// The request that is on its way.
    RoutineHandle opening;
};
