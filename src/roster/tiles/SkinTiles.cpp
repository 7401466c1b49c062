/*
 * Fills and animates two tiles for skins: one offers a look for choosing or buying, the other
 * shows a skin as a reward. The first asks SkinAvailability what the player has, and from the
 * answer sets the padlock and the text on the price plate; its glow and shimmer follow
 * SetSelected. The second prepares both of its sides in Populate, and the duplicate methods later
 * only switch parts and play tweens, so Populate has to come first.
 */
#include "core/text/QelLocalization.h"
#include "core/util/QelRandom.h"
#include "engine/canvas/Image.h"
#include "engine/effects/Effect.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/ItemIcons.h"
#include "inventory/tiles/ItemInfo.h"
#include "profile/SamplePlayer.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/inventory/NewSkinsStackManager.h"
#include "profile/tables/CurrencyData.h"
#include "resources/loading/ShowPicture.h"
#include "roster/SkinAvailability.h"
#include "roster/tiles/RosterSkinSelectTileScript.h"
#include "roster/tiles/SkinTileScript.h"
#include "store/purchase/GRIAPManager.h"
#include "store/tables/OffersData.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/looks/SkinData.h"
#include "superstars/tables/looks/SkinVisualData.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/PricePlate.h"

namespace {

constexpr float shortestShimmerPause = 2;
constexpr float longestShimmerPause = 6;

void FillSelectSample(RosterSkinSelectTileScript& tile) {
    const WrestlerPtr oma = MakeSamplePlayer().GetWrestler("CH_oma");
    const RosterSkinSelectTileScript::LookCallback ignore(&tile, [](const SkinVisualData*) {});
    tile.Populate(oma, oma->Form->SSGroup->SkinVisuals.back(), ignore, ignore);
    tile.SetSelected(true);
}

void FillRewardSample(SkinTileScript& tile) {
    RewardEntry reward("Skin_oma_Gala", 1);
    // The banner stays hidden for a reward without a conversion, so the sample needs one.
    reward.ConvertedToItem = std::make_shared<RewardEntry>(CurrencyIds::SkinShardToken, 25);
    tile.Populate(reward, {});
    tile.ShowCurrencyBanner();
}

}  // namespace

SCREEN("all_skin_tile", RosterSkinSelectTileScript, FillSelectSample);
SCREEN("reward_skin_tile", SkinTileScript, FillRewardSample);

void RosterSkinSelectTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, skinImage, skinName, glow, lockIcon, stackIcon, wornMark, plate, shimmerTween);
    ACTIONS(f, OnClickTile, OnClickPlate);
}

void RosterSkinSelectTileScript::Populate(const WrestlerPtr& wrestler, const SkinVisualData* look,
                                          LookCallback onSelected, LookCallback onPlate) {
    skinVisual = look;
    selectedCallback = onSelected;
    plateCallback = onPlate;
    ShowPicture(look->SkinIcon, skinImage);
    skinName->SetText(QelLocalization::Get(look->SkinName.GetKey()));

    const SkinAvailability availability = SkinAvailability::Of(*look);
    const bool isAcquired = availability.state == SkinAvailability::State::Acquired;
    lockIcon->SetActive(!isAcquired);
    stackIcon->SetActive(NewSkinsStackManager::Instance()->GetStackType(look->GetSkinDataID()) == SkinStackType::New);
    // A tile that merely shows a look gets no worn mark, since the mark needs a selection
    // callback.
    wornMark->SetActive(onSelected && wrestler->EquipedSkinVisual == look);
    plate->GetObject().SetActive(onPlate && !isAcquired);
    // The plate's text is written even when a missing onPlate keeps the plate hidden.
    if (!isAcquired) ShowPlate(availability);
    // Ends the glow and shimmer left from an earlier look. A caller that wants the tile selected
    // must therefore call SetSelected after Populate, as the sample does.
    SetSelected(false);
}

void RosterSkinSelectTileScript::ShowPlate(const SkinAvailability& availability) {
    // The order of the cases matters: the two states without a price come first, then a store
    // offer, whose price wins over the skin's own cost. What is left is paid in a currency, and
    // there both the skin and its currency must be set, as they are read without a check.
    if (availability.state == SkinAvailability::State::GetInLoot) return plate->SetPriceText("!!SKINS_IN_LOOT");
    if (availability.state == SkinAvailability::State::Unavailable) return plate->SetPriceText("!!SKINS_LATER");
    if (availability.offer)
        return plate->SetPriceText(GRIAPManager::Instance()->GetPriceText(*availability.offer->GetPackage()));

    const SkinData& skin = *availability.skin;
    const int held = GRResourceData::Current().GetCurrencyAmount(skin.Currency->ID);
    if (skin.Currency->CurrencyCategory != CurrencyCategoryEnum::SkinShardToken)
        return plate->SetPrice(skin.Currency->ID, skin.Cost, held >= skin.Cost);
    // Shards show progress instead of a plain price: 30 held for a cost of 50 reads 30/50 with the
    // 30 in ruby. Holding exactly 50 already counts as enough and turns the number to paper.
    plate->SetPriceText(fmt::format("<sprite=\"{}\"> <color={}>{}</color>/{}", skin.Currency->IconTexture,
                                    held >= skin.Cost ? "paper" : "ruby", held, skin.Cost));
}

void RosterSkinSelectTileScript::SetSelected(bool isSelected) {
    glow->SetActive(isSelected);
    // Stopping first keeps a second call with true from leaving two shimmer loops running.
    shimmer.Stop();
    // A tile selected while it is hidden gets its glow but no shimmer, and needs another
    // SetSelected once it is visible.
    if (isSelected && GetObject().IsActiveInHierarchy()) shimmer = StartRoutine(Shimmer());
}

Routine RosterSkinSelectTileScript::Shimmer() {
    while (true) {
        // A new pause of 2 to 6 seconds is drawn before each play, so selected tiles don't shimmer
        // in step. The loop has no end of its own and runs until its handle is stopped.
        co_await Seconds(QelRandom::GetValue(shortestShimmerPause, longestShimmerPause));
        shimmerTween->Play();
    }
}

void SkinTileScript::Describe(Fields& f) {
    RewardTile::Describe(f);
    FIELDS(f, skinImage, currencyImage, skinCurrencyAmount, currencyBannerLabel, skinSide, currencySide, currencyBanner,
           duplicateStamp, shine, showDupTween, flipAwayTween, flipBackTween);
    ACTIONS(f, OnClickTile);
}

void SkinTileScript::Populate(const RewardEntry& newReward, const RewardTileOptions& options) {
    RewardTile::Populate(newReward, options);
    ItemIcons::LoadItemTextureToImage(skinImage, newReward);
    skinSide->SetActive(true);
    // A tile that has already been turned over goes back to its skin side here, so it can be
    // filled again.
    for (const Ref<SceneObject> part : {currencySide, currencyBanner, duplicateStamp, shine}) part->SetActive(false);
    OnClickCallback = {};
    // Only a reveal that doesn't ask for the popup leaves the tap without an action. As the
    // callback is reset on each Populate, a caller with a callback of its own must set it
    // afterwards.
    if (options.showInvPopup || !options.isGachaReveal) OnClickCallback = {this, &SkinTileScript::ShowItemPopup};

    const auto& converted = newReward.ConvertedToItem;
    // The old currency picture and texts may stay in place, because the parts that hold them are
    // off and the methods that show them check for a conversion again.
    if (!converted) return;
    ItemIcons::LoadItemTextureToImage(currencyImage, *converted);
    skinCurrencyAmount->SetText(ItemInfo::FormatCount(*converted));
    currencyBannerLabel->SetText(fmt::format("<sprite=\"{}\"> {}", converted->GetIconPath(), converted->Amount));
}

void SkinTileScript::PlayDuplicateTweens() {
    showDupTween->Play();
}

void SkinTileScript::PlayDuplicateFlipOverTweens() {
    StartRoutine(FlipOver());
}

Routine SkinTileScript::FlipOver() {
    co_await flipAwayTween->PlayAndWait();
    // The sides are swapped between the two tweens, when the first has finished turning the tile
    // away. For a reward without a conversion the skin side simply comes back.
    ShowConvertedToCurrency();
    shine->SetActive(true);
    co_await flipBackTween->PlayAndWait();
    Effect::Spawn("power-born", GetObject(), GetTransform().GetPosition());
}

void SkinTileScript::PlayDuplicateHideTweens() {
    shine->SetActive(false);
}

void SkinTileScript::ShowCurrencyBanner() {
    currencyBanner->SetActive(GetReward().ConvertedToItem != nullptr);
}

void SkinTileScript::ShowConvertedToCurrency() {
    if (!GetReward().ConvertedToItem) return;
    skinSide->SetActive(false);
    currencySide->SetActive(true);
}

void SkinTileScript::ShowItemPopup(Ref<SkinTileScript>) {
    ItemInfo::Show(GetReward(), GetObject());
}
