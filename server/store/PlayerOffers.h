#pragma once

#include "store/tables/OffersData.h"

class Call;
class OfferDefinition;
struct OfferState;
struct StoredOffers;

/// The offers of the asking player, for the length of one request: the rows of db_Offers, with what he has seen,
/// bought and saved up. docs/store.md has the rules.
class PlayerOffers {
public:
    static PlayerOffers& Of(Call& call);
    /// It first lets the season store and the piggy banks catch up with the clock.
    explicit PlayerOffers(Call& call);

    /// The records of all offers that are made to him, or of those of one type.
    JsonArray Describe(std::optional<OfferTypeEnum> type = {}) const;
    /// It refuses unless he can buy the offer now.
    OffersData RequireOnSale(std::string_view offerId) const;
    /// Whether or not it is made to him; none for an unknown id.
    static const OffersData* FindDefinition(std::string_view offerId);
    /// Whether the package exists only to give an offer its price.
    static bool IsOnlyForOffers(const StoreData& package);

    /// Grants the goods, which he has paid for, and takes one off the stock.
    void Deliver(const OffersData& offer);
    void MarkSeen(std::string_view offerId, bool isClicked);
    /// The one free level with the wrestler whom an offer sells. It refuses with `TrialRefused`.
    void UseTrial(std::string_view offerId);
    void TakeTrialBack(std::string_view offerId);
    /// A level has been won.
    void FillBanks();
    void SetFill(std::string_view offerId, int fill);
    void Reset(std::string_view offerId);
    /// Gives the season store another stock for the rest of its period: shards of wrestlers whom he does not have yet.
    void RollSeason();

private:
    bool IsMade(const OfferDefinition& offer) const;
    JsonObject Describe(const OfferDefinition& offer) const;
    OfferState GetState(std::string_view offerId) const;

    Call& call;
    StoredOffers& stored;
};
