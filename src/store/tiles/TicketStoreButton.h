#pragma once

#include "engine/scene/Component.h"

class ChestProgress;
class Image;
class Label;
class StoreData;

/// An offer of the season store, whose stock changes every few hours.
struct SeasonStoreOffer {
    std::string hardCurrencyPackageID;
    int stock = 0;
};

/// While the ticket store is separate, this takes the level chest's place at home. It counts the player's diamonds
/// towards the cheapest wrestler whom the season store has for him, and counts down to the store's next stock.
class TicketStoreButton : public Component {
public:
    void Describe(Fields& f) override;
    void OnFirstFrame() override;
    void OnLateFrame() override;

    /// Takes the server's reply. An empty list keeps the offers, and a time stamp below 1 the countdown.
    void UpdateSeasonStore(std::vector<SeasonStoreOffer> newOffers, int lastRefreshTime);
    /// Chooses the advertised offer again, as is needed when the roster has changed.
    void UpdateBestSeasonStoreOffer();
    /// It is null when every wrestler is owned or sold out.
    const StoreData* GetCheapestPackage() const { return cheapest; }
    bool CheckIfRotatingStoreCollectable() const;

private:
    void OnSeasonOffersChanged();
    void UpdateSeasonStoreTimer();
    Routine RefreshSoon();
    void OnClickTicketStore();

    Ref<ChestProgress> progress;
    Ref<Image> picture;
    Ref<Label> timer;

    std::vector<SeasonStoreOffer> offers;
    const StoreData* cheapest = nullptr;
    /// In Unix seconds; -1 while a refresh is awaited.
    int refreshTime = -1;
    int64_t shownSecond = 0;
};
