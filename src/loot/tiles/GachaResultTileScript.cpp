#include "loot/tiles/GachaResultTileScript.h"

#include "core/text/FillText.h"
#include "engine/canvas/Image.h"
#include "engine/ornaments/Stars.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "inventory/tiles/ItemTileScript.h"
#include "loot/evolution/ActivatePromote.h"
#include "profile/inventory/GRResourceData.h"
#include "roster/tiles/RarityStars.h"
#include "roster/tiles/WrestlerTileScript.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/popups/SimplePopupController.h"

COMPONENT(GachaResultTileScript);

void GachaResultTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, superstarGroup, portrait, stars, promotedStars, superstarName, pullCount, newFill, oldFill, shardText,
           shardGain, shardGrid, shardItem, activateButton, promoteButton, otherGrid, otherItem);
    ACTIONS(f, OnClickAction);
}

void GachaResultTileScript::Populate(GachaResultTileData newData) {
    data = std::move(newData);
    superstarGroup->SetActive(data.Form != nullptr);
    otherGrid->SetActive(!data.Form);
    if (data.Form) return PopulateSuperstar();
    for (const RewardEntry& reward : data.RewardEntries)
        otherItem.Instantiate(otherGrid)->Populate(reward, ItemNumberOrientation::Below);
}

void GachaResultTileScript::PopulateSuperstar() {
    superstarName->SetText(data.Form->Name());
    pullCount->SetText(FillText("x{0}", {data.RewardEntries.size()}));
    if (data.HasNewPoster())
        shardItem.Instantiate(shardGrid)->Populate(data.RewardEntries.front(), ItemNumberOrientation::None);
    for (const auto& [shards, furtherRewards] : data.ListShards()) {
        const Ref<ItemTileScript> tile = shardItem.Instantiate(shardGrid);
        tile->Populate(shards, ItemNumberOrientation::Below, {.itemCountOverride = shards.Amount});
        if (furtherRewards > 0) tile->ShowXtra(furtherRewards);
    }
    ShowProgress();
}

void GachaResultTileScript::Refresh() {
    GachaResultTiles::Refresh(data, GRResourceData::Current(), GRResourceData::Current().GetRecruitablePosters());
    if (data.Form) ShowProgress();
}

void GachaResultTileScript::ShowProgress() {
    const WrestlerPtr owned = GRResourceData::Current().GetWrestlerBySSGroupID(data.GroupId);
    portrait->Populate(owned ? owned : std::make_shared<WrestlerItem>(*data.Form));
    portrait->SetRarityGroup(false);
    const bool canPromote = data.Mode == ActivatePromoteMode::Promote;
    stars->SetStars(data.Form->Rarity, std::min(data.Form->Rarity + canPromote, rarityRowLength));
    promotedStars->GetObject().SetActive(canPromote);
    SetEarnedStars(*promotedStars, data.Form->Rarity + 1);

    const int held = data.InventoryShardAmount;
    const float full = static_cast<float>(std::max(data.ShardCost > 0 ? data.ShardCost : held, 1));
    newFill->SetFillAmount(std::min(static_cast<float>(held) / full, 1.0f));
    oldFill->SetFillAmount(std::min(static_cast<float>(data.PreGachaInventoryShardAmount()) / full, 1.0f));
    shardText->SetText(data.ShardCost > 0 ? FillText("{0} / {1}", {held, data.ShardCost}) : FillText("{0}", {held}));
    shardGain->SetText(FillText("+{0}", {data.GachaShardAmount}));

    promoteButton->SetActive(canPromote);
    activateButton->SetActive(data.Mode && !canPromote);
}

void GachaResultTileScript::OnClickAction() {
    const WrestlerPtr owned = GRResourceData::Current().GetWrestlerBySSGroupID(data.GroupId);
    if (owned && owned->InFightCard) {
        SimplePopupController::Instance()->ShowMessage("!!WARNINGMESSAGE_CHARACTERLOCKED_FIGHTCARD",
                                                       "!!WARNINGMESSAGE_CHARACTERLOCKED_FIGHTCARD_DESC");
    } else if (data.Mode) {
        ActivatePromote::Show(*data.Mode, data.Form->ID);
    }
}
