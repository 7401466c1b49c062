#pragma once

#include <vector>

#include "loot/rules/RewardEntry.h"
#include "superstars/rules/IWrestlerOwner.h"

class CurrencyData;
class WrestlerData;

/// One reward of a pull as its reveal shows it. A card with a poster or with shards belongs to a superstar, and
/// successive cards of one superstar share one display of his shards.
struct GachaRevealItem {
    enum class Kind { Item, Skin, Poster, DuplicatePoster, Shards };

    bool IsCharacter() const { return currentWrestlerData != nullptr; }
    /// A poster of a superstar who is not in the roster yet.
    bool BringsNewcomer() const { return kind == Kind::Poster && IsCharacter() && !isActivated; }

    RewardEntry rewardEntry;
    Kind kind = Kind::Item;

    /// What the card adds to, and how much: shards, or the currency that an owned skin turns into. Null for other
    /// cards.
    const CurrencyData* awardedCurrency = nullptr;
    int awardedValue = 0;
    // What the player held before this card and what he holds after it.
    int startingCounterValue = 0;
    int endingCounterValue = 0;

    // The rest is for the cards of a superstar.
    /// The form that the display shows; null for all other cards.
    const WrestlerData* currentWrestlerData = nullptr;
    int numStars = 0;
    /// The player has the superstar already.
    bool isActivated = false;
    /// The shards for the next step; 0 if there is none.
    int totalCounterValue = 0;
    /// Shares of the first step.
    float startingFillPercent = 0;
    float endingFillPercent = 0;
    bool canPromote = false;
    // Set on the one card that is to announce it.
    bool isNowActivatable = false;
    bool isNowPromotable = false;

    bool hideCurrentVornDisplay = false;
    bool showNewVornDisplay = false;
};

/// Everything that a reveal will show, worked out beforehand.
struct GachaRevealPlan {
    /// `player` holds the rewards already, so the counts from before the pull are worked out backwards.
    GachaRevealPlan(std::vector<RewardEntry> rewards, const IWrestlerOwner& player);

    /// All rewards of one superstar follow his first.
    std::vector<RewardEntry> GetRewards() const;

    std::vector<GachaRevealItem> items;
};
