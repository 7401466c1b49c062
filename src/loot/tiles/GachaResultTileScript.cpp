/*
 * Shows one result of a gacha pull, either a superstar with his shards or a group of other items.
 * `Populate` keeps the data and builds the item tiles once, while `ShowSuperstar` and
 * `ShowProgress` draw what may change later. `Refresh` brings the data up to date with the profile
 * and repeats only those two. `data.Form` decides between the two layouts, and the superstar
 * methods rely on it being set.
 */
#include "loot/tiles/GachaResultTileScript.h"

#include "core/text/FillText.h"
#include "engine/canvas/Image.h"
#include "engine/ornaments/Stars.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/SharedSpritesHolder.h"
#include "inventory/tiles/ItemTileScript.h"
#include "loot/evolution/ActivatePromote.h"
#include "profile/inventory/GRResourceData.h"
#include "roster/tiles/Portraits.h"
#include "roster/tiles/RarityStars.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/PosterData.h"
#include "ui/framework/screens/UIManager.h"

COMPONENT(GachaResultTileScript);

void GachaResultTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, superstarGroup, portrait, rarityFrame, classIcon, stars, promotedStars, superstarName, pullCount, newFill,
           oldFill, shardText, shardGain, shardGrid, shardItem, activateButton, promoteButton, otherGrid, otherItem);
    ACTIONS(f, OnClickPortrait, OnClickAction);
}

// Item tiles are added to the grids and none are removed, so a filled tile is updated with
// `Refresh`.
void GachaResultTileScript::Populate(GachaResultTileData newData) {
    data = std::move(newData);
    superstarGroup->SetActive(data.Form != nullptr);
    otherGrid->SetActive(!data.Form);
    if (data.Form) return PopulateSuperstar();
    for (const RewardEntry& reward : data.RewardEntries) {
        const RewardEntry& kept = reward.GetKept();
        otherItem.Instantiate(otherGrid)->Populate(kept, ItemNumberOrientation::Below);
    }
}

void GachaResultTileScript::PopulateSuperstar() {
    superstarName->SetText(data.Form->Name());
    pullCount->SetText(FillText("x{0}", {data.RewardEntries.size()}));
    // A new poster gets a tile of its own, without a number, ahead of the shards.
    if (data.HasNewPoster())
        shardItem.Instantiate(shardGrid)->Populate(data.RewardEntries.front(), ItemNumberOrientation::None);
    for (const auto& [shards, furtherRewards] : data.ListShards()) {
        const Ref<ItemTileScript> tile = shardItem.Instantiate(shardGrid);
        tile->Populate(shards, ItemNumberOrientation::Below, {.itemCountOverride = shards.Amount});
        if (furtherRewards > 0) tile->ShowXtra(furtherRewards);
    }
    ShowSuperstar();
    ShowProgress();
}

void GachaResultTileScript::Refresh() {
    // The data has to be recomputed first, as both methods below draw from it.
    GachaResultTiles::Refresh(data, GRResourceData::Current(), GRResourceData::Current().GetRecruitablePosters());
    if (!data.Form) return;
    ShowSuperstar();
    ShowProgress();
}

void GachaResultTileScript::ShowSuperstar() {
    const WrestlerPtr owned = GRResourceData::Current().GetWrestlerBySSGroupID(data.GroupId);
    // A superstar who is not owned yet gets a temporary item made from his form, so the portrait
    // and the class icon have a source either way.
    const WrestlerPtr wrestler = owned ? owned : std::make_shared<WrestlerItem>(*data.Form);
    const SharedSpritesHolder& sprites = *SharedSpritesHolder::Instance();
    const int rarity = data.Form->Rarity;
    ShowPortrait(portrait, *wrestler);
    rarityFrame->SetSprite(sprites.GetRarityFrameSprite(rarity));
    classIcon->SetSprite(sprites.GetClassIcon(wrestler->GetMainGemType()));

    const bool canPromote = data.Mode == ActivatePromoteMode::Promote;
    // `canPromote` adds 0 or 1: a promotable rarity of 3 passes 4 as the second number, never more
    // than the row's length.
    stars->SetStars(rarity, std::min(rarity + canPromote, rarityRowLength));
    promotedStars->GetObject().SetActive(canPromote);
    SetEarnedStars(*promotedStars, rarity + 1);
}

void GachaResultTileScript::ShowProgress() {
    const int held = data.InventoryShardAmount;
    // Without a cost the held shards are their own measure, so the bar is full with any and empty
    // with none. The lower limit of 1 prevents a division by zero.
    const float full = static_cast<float>(std::max(data.ShardCost > 0 ? data.ShardCost : held, 1));
    newFill->SetFillAmount(std::min(static_cast<float>(held) / full, 1.0f));
    // Both fills use the same measure. With 20 shards before the pull, 35 now and a cost of 50,
    // they stand at 0.4 and 0.7, and the gap is the gain.
    oldFill->SetFillAmount(std::min(static_cast<float>(data.PreGachaInventoryShardAmount()) / full, 1.0f));
    shardText->SetText(data.ShardCost > 0 ? FillText("{0} / {1}", {held, data.ShardCost}) : FillText("{0}", {held}));
    // An empty `Mode` also differs from `Promote`, hence the first test.
    const bool canJoin = data.Mode && data.Mode != ActivatePromoteMode::Promote;
    if (data.HasJoined || canJoin) {
        // These replace the amounts set above, so this block has to come after them.
        newFill->SetFillAmount(1);
        oldFill->SetFillAmount(0);
        shardText->SetTemplateText(data.HasJoined ? "!!GACHA_JOINS" : "!!GACHA_READY_TO_ACTIVATE");
    }
    shardGain->SetText(data.GachaShardAmount > 0 ? FillText("+{0}", {data.GachaShardAmount}) : "");

    promoteButton->SetActive(data.Mode == ActivatePromoteMode::Promote);
    activateButton->SetActive(canJoin);
}

void GachaResultTileScript::OnClickPortrait() {
    const PosterData* poster = PosterDataManager::Instance().GetPosterBySSGroupId(data.GroupId);
    // The screen gets an item made from the result's form, even if the player owns the superstar
    // in another one.
    UIManager::Instance()->QueuePush("frontEnd_poster_detail",
                                     ScreenInfo()
                                         .Add("poster", poster)
                                         .Add("wrestler", std::make_shared<WrestlerItem>(*data.Form))
                                         .Add("showDetails", true));
}

void GachaResultTileScript::OnClickAction() {
    const WrestlerPtr owned = GRResourceData::Current().GetWrestlerBySSGroupID(data.GroupId);
    // Somebody who is not owned yet cannot be refused here and goes straight on to the next step.
    if (owned && ActivatePromote::RefuseIfBooked(*owned)) return;
    if (data.Mode) ActivatePromote::Show(*data.Mode, data.Form->ID);
}
