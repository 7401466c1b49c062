/*
 * Compares the shards that a player holds with the cost of recruiting or promoting one form, and
 * words the result as a fraction or a text.
 */
#include "roster/rules/ShardProgress.h"

#include <fmt/format.h>

#include "core/text/QelLocalization.h"
#include "profile/tables/CurrencyData.h"
#include "superstars/rules/WrestlerItem.h"

// Ownership means this very form; another form of the same group does not count.
ShardProgress::ShardProgress(const WrestlerData& form, const IWrestlerOwner& player)
    : held(form.ShardType ? player.GetCurrencyAmount(form.ShardType->ID) : 0),
      isOwned(std::ranges::any_of(player.GetWrestlers(), [&](const auto& owned) { return owned->Form == &form; })) {
    // A wrestler who has no shards of his own is promoted for the other fees alone.
    const int promotionCost = form.ShardType ? form.PromotionShardCost : 0;
    needed = isOwned ? promotionCost : form.UnlockShardCost;
}

float ShardProgress::GetFraction() const {
    // Asking IsComplete first keeps 0 held of 0 needed from dividing by zero. Holding 12 of 50
    // gives 0.24.
    return IsComplete() ? 1 : std::max(held, 0) / static_cast<float>(needed);
}

std::string ShardProgress::GetText() const {
    return fmt::format("{} / {}", QelLocalization::GetFormattedNumber(held),
                       QelLocalization::GetFormattedNumber(needed));
}

bool HasShardsToPromote(const WrestlerItem& wrestler) {
    if (!wrestler.CanPromote()) return false;
    const ShardProgress shards(*wrestler.Form, wrestler.Owner());
    return shards.isOwned && shards.IsComplete();
}
