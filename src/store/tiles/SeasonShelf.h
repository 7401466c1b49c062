#pragma once

#include "engine/scene/Component.h"

class Countdown;
class PricePlate;
class SeasonStore;
class TileList;

/// The head of the season store in a list: the time until the next stock, a tip, and the price of another draw.
class SeasonShelf : public Component {
public:
    /// Appends the head and a card for each offer, or nothing while there are no offers.
    static void AddTo(TileList& list, Ref<SeasonStore> store);

    void Describe(Fields& f) override;
    void Show(Ref<SeasonStore> shownStore);

private:
    void OnClickSeasonStoreRefreshButton();
    void OnClickSeasonStoreTipButton();

    Ref<Countdown> timer;
    Ref<PricePlate> refreshButton;
    Ref<SceneObject> tipButton;
    Ref<SeasonStore> store;
};
