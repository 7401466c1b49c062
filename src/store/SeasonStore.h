#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "store/tables/OffersData.h"

/// The shards that are on sale for a while. It counts down to the next stock and then fetches it. It stands beside the
/// screen that shows them: the store, or with the gate separated_ticket_store a popup.
///
/// With the gate season_store_v2 the server sends them as a list of their own, which the player can pay to have drawn
/// again. Without it they are among the other offers.
class SeasonStore : public Component {
public:
    /// Raised when the offers have been replaced, and when the wait for new ones begins.
    Event<> changed;

    /// Has the season store, if one is open, fetch its list after that time.
    static void ScheduleDelayedRefreshSeasonStoreItems(float seconds);
    static bool OffersPaidRefresh();
    /// Returns the offer on the shelf that sells these shards now, or null.
    static OfferPtr FindOfferOfShards(std::string_view shardId);

    void OnFrame() override;

    /// Starts to follow the stock, and fetches it unless the one at hand is still good.
    void Open();
    /// Those that have run out stay until the new ones have come.
    const std::vector<OfferPtr>& GetOffers() const { return offers; }
    /// There is none while no end is known.
    std::optional<DateTime> GetNextChange() const { return nextChange; }
    /// The old stock has run out and cannot be bought, and the new one has not come yet.
    bool IsRefreshing() const { return refreshing.IsActive(); }
    /// Pays for another draw. A player who lacks the price is offered what he lacks first.
    void BuyRefresh();

private:
    void OnOffersChanged();
    std::optional<DateTime> FindNextChange() const;
    bool HasRunOut() const;
    Routine Refresh();
    Routine Fetch(float delaySeconds);

    std::vector<OfferPtr> offers;
    std::optional<DateTime> nextChange;
    RoutineHandle refreshing;
};
