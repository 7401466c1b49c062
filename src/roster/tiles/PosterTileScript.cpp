#include "roster/tiles/PosterTileScript.h"

#include "engine/canvas/Image.h"
#include "engine/ornaments/Stars.h"
#include "engine/templates/Fields.h"
#include "icons/SharedSpritesHolder.h"
#include "profile/tables/CurrencyData.h"
#include "resources/audio/SoundEffect.h"
#include "roster/tiles/Portraits.h"
#include "roster/tiles/RarityStars.h"
#include "roster/tiles/TileButton.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/WrestlerData.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

void FillSample(PosterTileScript& tile) {
    tile.Populate(RewardEntry("Poster_phantom", 1), {.posterMode = PosterTileMode::PostMatch});
}

}  // namespace

SCREEN("frontEnd_tile_poster", PosterTileScript, FillSample);

void PosterTileScript::ShowPosterDetailsPopup(const PosterData& poster) {
    UIManager::Instance()->QueuePush("frontEnd_poster_detail", ScreenInfo().Add("poster", &poster));
}

void PosterTileScript::Describe(Fields& f) {
    RewardTile::Describe(f);
    FIELDS(f, PosterIcon, border, stars, SelectedGroup, curtain, stamp, HexStampTween, HexRevealTween);
    FIELDS(f, PosterSelectSound, PosterUnselectSound);
    ACTIONS(f, OnClickPoster);
}

void PosterTileScript::Populate(const RewardEntry& newReward, const RewardTileOptions& options) {
    RewardTile::Populate(newReward, options);
    TileMode = options.posterMode;
    OnClickCallback = {this, &PosterTileScript::OpenDetails};
    if (newReward.ItemRewarded.Poster) Populate(*newReward.ItemRewarded.Poster);
}

// A poster's own picture shows the whole figure, which is too small to recognise on a tile.
void PosterTileScript::Populate(const PosterData& poster) {
    Poster = &poster;
    ShowPortrait(PosterIcon, poster.PortraitTexture.empty() ? poster.PosterTexture : poster.PortraitTexture);
    border->SetSprite(SharedSpritesHolder::Instance()->GetRarityFrameSprite(poster.Rarity));
    SetEarnedStars(*stars, poster.Rarity);
    ShowRarity(true);
    HexRevealTween->ForceEnd();
    curtain->SetActive(false);
    stamp->GetObject().SetActive(false);
    SetTappable(*this, TileMode != PosterTileMode::DisplayOnly && TileMode != PosterTileMode::Swap);
}

void PosterTileScript::ShowRarity(bool shown) {
    stars->GetObject().SetActive(shown);
}

void PosterTileScript::StampRarity(int count) {
    stars->SetStars(count, std::min(Poster->Rarity, rarityRowLength));
}

void PosterTileScript::ShowShatterOverlay() {
    const WrestlerData* form = Poster ? Poster->WrestlerToRecruit : nullptr;
    if (!form || !form->ShardType) return;
    stamp->GetObject().SetActive(true);
    ShowPortrait(stamp, form->ShardType->IconTexture);
    HexStampTween->Play();
}

void PosterTileScript::PrepNewReveal() {
    curtain->SetActive(true);
    HexRevealTween->Sample(0);
}

void PosterTileScript::ShowNewReveal() {
    HexRevealTween->Play();
}

void PosterTileScript::OnClickPoster() {
    if (TileMode == PosterTileMode::DisplayOnly || TileMode == PosterTileMode::Swap) return;
    if (TileMode == PosterTileMode::MoveUpgrade) {
        SetSelectStatus(!IsSelected());
        PlaySoundEffect(IsSelected() ? PosterSelectSound : PosterUnselectSound);
    }
    OnClickCallback(this);
}

void PosterTileScript::OpenDetails(Ref<PosterTileScript>) {
    if (Poster) ShowPosterDetailsPopup(*Poster);
}
