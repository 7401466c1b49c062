/*
 * Looks up the poster that a shard recipe yields, and checks that no entry of the unlock currency
 * of its superstar asks for an amount.
 */
#include "loot/rules/ShardUnlocks.h"

#include <algorithm>

#include "profile/tables/RecipeData.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/WrestlerData.h"

const PosterData* ShardUnlocks::FindPoster(std::string_view shardId) {
    const ShardUnlock unlock = RecipeDataManager::Instance().GetRecipeFromCurrency(shardId);
    return unlock.shardCount > 0 ? PosterDataManager::Instance().GetData(unlock.outputId, AllowNull) : nullptr;
}

bool ShardUnlocks::RecruitsByItself(const PosterData& poster) {
    const WrestlerData* form = poster.WrestlerToRecruit;
    // An empty list of currencies also counts as no fee.
    return form && std::ranges::none_of(form->UnlockCurrency, &ItemDataStrings::CurrencyAmount);
}
