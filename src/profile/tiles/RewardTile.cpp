/*
 * Shows one reward as a picture with an amount or stars, and lets a tap describe it. Populate
 * keeps the reward, picks the picture, and then decides which parts are visible and whether the
 * button reacts. OnClick passes the kept reward on to the inventory nearby.
 */
#include "profile/tiles/RewardTile.h"

#include "core/text/QelLocalization.h"
#include "core/text/TextFormat.h"
#include "engine/canvas/Image.h"
#include "engine/ornaments/Stars.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "icons/ItemIcons.h"
#include "inventory/IInventory.h"
#include "profile/tables/CurrencyData.h"
#include "resources/loading/QelResourceManager.h"
#include "superstars/tables/PosterData.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// From here on an amount is shortened.
constexpr int longAmount = 100000;

void FillSample(RewardTile& tile) {
    tile.Populate(RewardEntry(CurrencyIds::SoftCurrency, 12000), {});
}

}  // namespace

SCREEN("reward_tile", RewardTile, FillSample);

void RewardTile::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, button, icon, amount, stars);
    ACTIONS(f, OnClick);
}

void RewardTile::Populate(const RewardEntry& newReward, const RewardTileOptions& options) {
    // The tile keeps the reward for a later tap. The item below is a reference into this member,
    // so it does not depend on the caller's object.
    reward = newReward;
    const InventoryItem& item = reward.ItemRewarded;
    // A poster's own picture shows the whole figure, which is too small to recognise on a tile.
    if (item.Poster && reward.iconOverride.empty() && !item.Poster->PortraitTexture.empty()) {
        QelResourceManager::Instance()->LoadOnDemandLooseTextureToImage(item.Poster->PortraitTexture, icon);
    } else {
        // A poster also comes here if its reward overrides the icon or if it has no portrait.
        ItemIcons::LoadItemTextureToImage(icon, reward);
    }

    const int count = reward.GetItemCount();
    // 99999 is still written out in full, and 100000 is the first to be shortened.
    amount->SetText(count < longAmount ? QelLocalization::GetFormattedNumber(count)
                                       : EngineUtils::FormatTruncateLargeNum(count));
    amount->GetObject().SetActive(!item.Poster && !item.Skin && options.currencyMode == CurrencyTileMode::WithAmount);
    // A negative rarity counts as no stars.
    stars->SetStars(std::max(item.Rarity, 0));
    stars->GetObject().SetActive(item.Poster != nullptr);

    // A poster is not described here. Other rewards are, except in a reveal that does not ask for
    // the popup.
    const bool isDescribed = !item.Poster && (options.showInvPopup || !options.isGachaReveal);
    // OnClick uses the inventory without checking for it, so the button must stay off where there
    // is none.
    button->SetInteractable(isDescribed && HasNeighbour<IInventory>());
}

void RewardTile::OnClick() {
    Neighbour<IInventory>().ShowReward(reward);
}
