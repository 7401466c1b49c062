#include "loot/rules/GachaRevealPlan.h"

#include <algorithm>

#include "loot/rules/SuperstarGroup.h"
#include "profile/tables/CurrencyData.h"
#include "profile/tables/RecipeData.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/SSGroupData.h"
#include "superstars/tables/WrestlerData.h"

namespace {

using Kind = GachaRevealItem::Kind;

Kind GetKind(const RewardEntry& reward) {
    const InventoryItem& item = reward.ItemRewarded;
    if (item.Poster) return item.PosterUsage == PosterUsageType::Dupe ? Kind::DuplicatePoster : Kind::Poster;
    if (reward.IsCharacterShard()) return Kind::Shards;
    return item.Skin ? Kind::Skin : Kind::Item;
}

/// Puts each reward of a superstar behind the others of his.
std::vector<RewardEntry> GroupBySuperstar(std::vector<RewardEntry> rewards) {
    for (auto first = rewards.begin(); first != rewards.end(); ++first) {
        const std::string_view group = GetSuperstarGroup(first->ItemRewarded);
        if (group.empty()) continue;
        const auto isSame = [group](const RewardEntry& other) {
            return GetSuperstarGroup(other.ItemRewarded) == group;
        };
        first = std::stable_partition(first + 1, rewards.end(), isSame) - 1;
    }
    return rewards;
}

void SetGain(GachaRevealItem& card) {
    const RewardEntry& reward = card.rewardEntry;
    const PosterData* poster = reward.ItemRewarded.Poster;
    if (poster && poster->WrestlerToRecruit) card.awardedCurrency = poster->WrestlerToRecruit->ShardType;
    if (const auto& converted = reward.ConvertedToItem; converted && converted->ItemRewarded.Currency) {
        card.awardedCurrency = converted->ItemRewarded.Currency;
        card.awardedValue = converted->Amount;
    } else if (card.kind == Kind::DuplicatePoster) {
        card.awardedValue = poster->DupeValue;
    } else if (card.kind == Kind::Shards) {
        card.awardedCurrency = reward.ItemRewarded.Currency;
        card.awardedValue = reward.Amount;
    }
}

/// What the player held of each currency before the cards.
std::map<const CurrencyData*, int> CountBackwards(std::span<const GachaRevealItem> cards,
                                                  const IWrestlerOwner& player) {
    std::map<const CurrencyData*, int> held;
    for (const GachaRevealItem& card : cards) {
        if (!card.awardedCurrency) continue;
        const auto [entry, isFirst] = held.try_emplace(card.awardedCurrency);
        if (isFirst) entry->second = player.GetCurrencyAmount(card.awardedCurrency->ID);
        entry->second -= card.awardedValue;
    }
    for (auto& [currency, count] : held) {
        // The server has already made a poster of shards that became complete.
        if (count < 0) count += RecipeDataManager::Instance().GetRecipeFromCurrency(currency->ID).shardCount;
        count = std::max(count, 0);
    }
    return held;
}

float GetFill(int shards, int cost) {
    return cost > 0 ? std::clamp(static_cast<float>(shards) / static_cast<float>(cost), 0.0f, 1.0f) : 1.0f;
}

void SetProgress(GachaRevealItem& card, int cost) {
    card.totalCounterValue = cost;
    card.startingFillPercent = GetFill(card.startingCounterValue, cost);
    card.endingFillPercent = GetFill(card.endingCounterValue, cost);
}

/// His shards may pay for several promotions at once; the card then shows the last that they reach.
void SetPromotion(GachaRevealItem& card, const WrestlerItem& owned) {
    const WrestlerData* form = owned.Form;
    card.isActivated = true;
    card.currentWrestlerData = form;
    card.numStars = form->Rarity;
    if (!owned.CanPromote()) return SetProgress(card, 0);

    SetProgress(card, form->PromotionShardCost);
    card.canPromote = card.endingCounterValue >= card.totalCounterValue;
    while (card.endingCounterValue > card.totalCounterValue) {
        const WrestlerData* next = WrestlerDataManager::Instance().GetForm(form->SSGroupID, card.numStars + 1);
        if (!next) break;
        card.currentWrestlerData = next;
        const int cost = card.totalCounterValue + next->PromotionShardCost;
        // The highest form has no further promotion, and so no price.
        if (next->PromotionShardCost == 0 || card.endingCounterValue < cost) break;
        card.totalCounterValue = cost;
        ++card.numStars;
    }
}

void SetActivation(GachaRevealItem& card, std::string_view group) {
    const WrestlerDataManager& forms = WrestlerDataManager::Instance();
    const SSGroupData* row = SSGroupDataManager::Instance().GetData(group, AllowNull);
    card.currentWrestlerData = forms.GetForm(group, row ? row->BaseRarity : 1);
    const PosterData* poster = card.rewardEntry.ItemRewarded.Poster;
    if (!card.currentWrestlerData && poster) card.currentWrestlerData = poster->WrestlerToRecruit;
    if (!card.currentWrestlerData) return;
    card.numStars = card.currentWrestlerData->Rarity;
    SetProgress(card, card.currentWrestlerData->UnlockShardCost);
}

}  // namespace

GachaRevealPlan::GachaRevealPlan(std::vector<RewardEntry> rewards, const IWrestlerOwner& player) {
    for (RewardEntry& reward : GroupBySuperstar(std::move(rewards))) {
        GachaRevealItem& card = items.emplace_back();
        card.kind = GetKind(reward);
        card.rewardEntry = std::move(reward);
        SetGain(card);
    }

    std::map<const CurrencyData*, int> held = CountBackwards(items, player);
    std::string_view shownGroup;
    bool isAnnounced = false;
    for (GachaRevealItem& card : items) {
        if (card.awardedCurrency) {
            int& count = held[card.awardedCurrency];
            card.startingCounterValue = count;
            card.endingCounterValue = count += card.awardedValue;
        }
        const std::string_view group = GetSuperstarGroup(card.rewardEntry.ItemRewarded);
        if (group.empty()) continue;
        const WrestlerPtr owned = player.FindWrestlerOfGroup(group);
        owned ? SetPromotion(card, *owned) : SetActivation(card, group);
        if (!card.IsCharacter()) continue;

        if (group != shownGroup) {
            card.hideCurrentVornDisplay = !shownGroup.empty();
            card.showNewVornDisplay = true;
            isAnnounced = false;
            shownGroup = group;
        }
        // A poster is enough by itself, whatever the shards.
        const bool canActivate = card.kind != Kind::Shards || card.endingCounterValue >= card.totalCounterValue;
        card.isNowPromotable = card.canPromote && !isAnnounced;
        card.isNowActivatable = !owned && canActivate && (card.kind == Kind::Poster || !isAnnounced);
        isAnnounced |= card.isNowPromotable || card.isNowActivatable;
    }
}

std::vector<RewardEntry> GachaRevealPlan::GetRewards() const {
    std::vector<RewardEntry> rewards;
    for (const GachaRevealItem& card : items) rewards.push_back(card.rewardEntry);
    return rewards;
}
