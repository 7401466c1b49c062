#pragma once

#include "core/QelSingleton.h"
#include "engine/base/Event.h"
#include "store/rules/StoreTabs.h"
#include "store/tables/OffersData.h"

/// The offers that the server has made to the player, and which of them he may see now. `OffersManager` fetches them.
class OffersDataManager : public QelSingleton<OffersDataManager> {
public:
    /// Raised when a list has replaced the offers, and when a stock has fallen.
    Event<> offersChanged;
    /// When the season store changes its stock; none until a list has said.
    std::optional<DateTime> SeasonStoreResetTime;

    /// Negative seconds leave `SeasonStoreResetTime` as it is.
    void SetOffers(std::vector<OfferPtr> newOffers, int seasonStoreTimeLeft = -1);
    const std::vector<OfferPtr>& GetOffers() const { return offers; }
    /// The first with that id, or null.
    OfferPtr FindOffer(std::string_view offerId) const;

    /// Whether it runs, by its times, its stock and the player's segment.
    static bool IsActive(const OffersData& offer);
    /// Whether it may be shown and bought.
    static bool IsFullyActive(const OffersData& offer);
    /// Those of these ids and the magnets that can be sold now, by their priority.
    std::vector<OfferPtr> GetOfferList(std::span<const std::string> ids) const;
    /// The same for the ids of the player's segment.
    std::vector<OfferPtr> GetActiveOffers() const;
    /// The piggy bank that a link of the sidebar leads to, while it can be filled and bought; or null.
    OfferPtr GetRunningBankOffer() const;
    /// The first active offer for money that holds the poster or all the shards that make it, or the skin; or null.
    OfferPtr FindOfferOfPoster(std::string_view posterId) const;
    OfferPtr FindOfferOfSkin(std::string_view skinId) const;

    /// The number of active offers on that tab that the player has not tapped.
    int GetStackCountForTab(StoreTabType tab) const;
    /// The season offers that he can afford, but for the shards of wrestlers whom he has.
    int GetSeasonStoreStackCount() const;
    /// It is negative once the time has passed, and the highest int while it is not known.
    int GetSeasonStoreResetTimeLeft() const;

    /// Starts the personal timers of the offers that have become visible, here and on the server.
    void CheckOffers();
    /// The player has tapped it, so it is no longer new.
    void OfferInteracted(OffersData& offer);
    void DecrementStock(std::string_view offerId);
    /// A level has been won: fills the running bank as the server has, and counts how often it was full.
    void FillPiggyBank();

    // Only a server with test controls does these two.
    void SetAllPiggyBankOffersFillCount(int fill) const;
    void ResetAllOffersByType(OfferTypeEnum type) const;

private:
    std::vector<std::string> ListActiveIds(OfferTypeEnum type) const;

    std::vector<OfferPtr> offers;
};
