#pragma once

#include "frontend/carousel/LimitedTimeEventItem.h"

class RewardEntry;

/// What is on now and open to the player. The features register what they add to it, and home's carousel shows it.
class LimitedTimeEventList {
public:
    using Source = void (*)(LimitedTimeEventList& list);

    /// Adds a card that looks like that row of db_EventCarousel. Nothing is added without such a row, for what is over,
    /// for a link that the player cannot follow yet, or for what has a card already.
    void Add(std::string_view carouselId, LimitedTimeEventItem item);
    /// Returns the pictures and counts of as many prizes as fit onto a card, for `LimitedTimeEventItem::prize`.
    static std::string DescribePrizes(const std::vector<RewardEntry>& prizes);

    static bool Register(int rank, std::string_view name, Source source);

private:
    friend std::vector<LimitedTimeEventItem> GetLimitedTimeEventList();

    std::vector<LimitedTimeEventItem> items;
};

/// Returns the cards in their order: by the `Priority` of their rows, and then by the ranks of their sources.
std::vector<LimitedTimeEventItem> GetLimitedTimeEventList();

/// `void function(LimitedTimeEventList&)` adds the cards of a feature.
#define CAROUSEL(rank, function)                                \
    [[maybe_unused]] static const bool function##IsInCarousel = \
        LimitedTimeEventList::Register(rank, #function, function)
