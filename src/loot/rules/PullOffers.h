#pragma once

#include <vector>

#include "loot/rules/PullPrice.h"

/// Some pulls that a gacha event offers on one plate.
struct PullOffer {
    /// It is 0 while the player lacks the currency for a claim. The price is then that of one pull.
    int pulls = 0;
    PullPrice price;
    /// Pays with the event's own currency, which the player has in hand.
    bool isClaim = false;

    /// The event's packs for its alternate currency. In place of its first one stands a claim of all the pulls that
    /// the event's own currency pays for, if the player holds enough. An event without an alternate has only that.
    static std::vector<PullOffer> List(const GachaEventData& event, int held);
};
