/*
 * Works out whether a look is owned and, if not, where it can be had. The sources are tried in a
 * fixed order: default look, inventory stack, currency price, store offer, loot event. The first
 * that applies ends the search, so the offers and events are looked through only for a skin that
 * nothing before them has settled.
 */
#include "roster/SkinAvailability.h"

#include "loot/tables/GachaEventData.h"
#include "profile/inventory/NewSkinsStackManager.h"
#include "store/offers/OffersDataManager.h"
#include "superstars/tables/SSGroupData.h"
#include "superstars/tables/looks/SkinData.h"
#include "superstars/tables/looks/SkinVisualData.h"
#include "ui/framework/screens/ITutorial.h"

namespace {

const GachaEventData* FindSkinInLoot(std::string_view skinId) {
    const bool isTutorialComplete = Neighbour<ITutorial>().IsFTUEComplete();
    for (const auto& status : GachaEventDataManager::Instance().GetAvailableLootEvents(isTutorialComplete, false)) {
        if (status.Event->ContainsSkin(skinId)) return status.Event;
    }
    return nullptr;
}

}  // namespace

SkinAvailability SkinAvailability::Of(const SkinVisualData& look) {
    // A table may also list the default look as a skin.
    const SSGroupData* group = look.GetSSGroupData();
    if (group && group->DefaultSkinData == &look) return {State::Acquired};
    const SkinData* skin = look.GetSkinData();
    if (!skin) return {State::Unavailable};
    if (NewSkinsStackManager::Instance()->GetStackType(skin->ID) != SkinStackType::Locked)
        return {State::Acquired, skin};
    if (skin->Currency) return {State::Purchasable, skin};
    if (auto offer = OffersDataManager::Instance()->FindOfferOfSkin(skin->ID))
        return {State::Purchasable, skin, std::move(offer)};
    // `event` stays null when no loot holds the skin, so `lootEvent` is set exactly when the state
    // is `GetInLoot`.
    const GachaEventData* event = FindSkinInLoot(skin->ID);
    return {event ? State::GetInLoot : State::Unavailable, skin, {}, event};
}
