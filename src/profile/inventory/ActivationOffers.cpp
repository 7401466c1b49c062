#include "profile/inventory/ActivationOffers.h"

#include "loot/evolution/ActivatePromote.h"
#include "loot/rules/ShardUnlocks.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/PosterData.h"

namespace ActivationOffers {
namespace {

bool OfferIf(bool isDue, ActivatePromoteMode mode, std::string_view wrestlerId) {
    if (isDue) ActivatePromote::CreateActivatePromoteNotice(mode, wrestlerId);
    return isDue;
}

}  // namespace

bool CheckForVornActivatePromote(const CurrencyData& shard) {
    const GRResourceData& inventory = GRResourceData::Current();
    const int held = inventory.GetCurrencyAmount(shard.ID);
    const auto usesShard = [&](const WrestlerData* form) { return form && form->ShardType == &shard; };

    for (const WrestlerPtr& wrestler : inventory.Wrestlers) {
        const WrestlerData* form = wrestler->Form;
        if (!usesShard(form)) continue;
        return OfferIf(wrestler->CanPromote() && held >= form->PromotionShardCost, ActivatePromoteMode::Promote,
                       form->ID);
    }
    // The poster that the server has made of such shards comes later in the same update.
    const PosterData* completed = ShardUnlocks::FindPoster(shard.ID);
    if (completed && ShardUnlocks::RecruitsByItself(*completed)) return false;
    for (const auto& [poster, count] : inventory.Posters) {
        if (usesShard(poster->WrestlerToRecruit)) return false;
    }
    for (const SSGroupData* group : SSGroupDataManager::Instance().GetDatabase()) {
        const WrestlerData* form = WrestlerDataManager::Instance().GetForm(group->ID, group->BaseRarity);
        if (usesShard(form)) return OfferIf(held >= form->UnlockShardCost, ActivatePromoteMode::Activate, form->ID);
    }
    return false;
}

bool CheckForVornActivateFromPoster(std::string_view wrestlerId) {
    const bool isHeld = std::ranges::any_of(GRResourceData::Current().Posters, [&](const auto& held) {
        return held.count > 0 && held.poster->WrestlerToRecruit && held.poster->WrestlerID == wrestlerId;
    });
    return OfferIf(isHeld, ActivatePromoteMode::PosterActivate, wrestlerId);
}

}  // namespace ActivationOffers
