#include "core/text/FillText.h"
#include "engine/templates/Fields.h"
#include "engine/templates/TemplateRef.h"
#include "engine/text/Label.h"
#include "engine/widgets/Plate.h"
#include "inventory/ItemUse.h"
#include "inventory/tables/ConsumableData.h"
#include "inventory/tiles/ItemInfo.h"
#include "inventory/tiles/ItemTileScript.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pve/tiles/RewardRedirectList.h"
#include "profile/SamplePlayer.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

int GetOwnedAmount(const InventoryItem& item) {
    const GRResourceData& inventory = GRResourceData::Current();
    if (item.Poster) return inventory.GetPosterCount(item.Poster);
    return inventory.GetCurrencyAmount(item.Consumable ? item.Consumable->CurrencyID : item.GetItemID());
}

/// One of several items that the popup offers as tabs.
class FindItemItemTile : public Component {
public:
    Ref<ItemTileScript> attachedItem;
    Ref<SceneObject> SelectedRoot;

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, attachedItem, SelectedRoot);
    }
};

/// The popup that says where an item can be won. It takes "target_currency" (a `RewardEntry`), and may get
/// "target_currencyList" (more of them, shown as tabs), "item_NO_redirect", which hides the places, and "offers_use",
/// which adds a plate that leads to where the item is used.
class FindItemController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, ItemGrid_Root, ItemTileHolderTemplate, itemTile, val_ItemDesc, val_OwnCount, redirectSection,
               redirectList, useButton);
        ACTIONS(f, OnClickUse);
    }

    Routine PushRoutine(ScreenInfo info) override {
        targetItem = info.Get<RewardEntry>("target_currency");
        items = info.TryGet<std::vector<RewardEntry>>("target_currencyList");
        offersUse = info.TryGet<bool>("offers_use");
        redirectSection->SetActive(!info.TryGet<bool>("item_NO_redirect"));
        ItemGrid_Root->SetActive(!items.empty());
        ItemGrid_Root->DestroyChildren();
        tabs.clear();
        while (tabs.size() < items.size()) tabs.push_back(ItemTileHolderTemplate.Instantiate(ItemGrid_Root));
        PopulateItems();
        co_await PopupContentScreen::PushRoutine(info);
    }

    /// A skip or a purchase may have changed the amounts and the places.
    void OnFocus() override {
        PopulateItems();
        PopupContentScreen::OnFocus();
    }

private:
    void PopulateItems() {
        const InventoryItem& item = targetItem.ItemRewarded;
        SetTitle(item.GetItemName());
        itemTile->Populate(targetItem, ItemNumberOrientation::None, {.suppressInfo = true});
        val_ItemDesc->SetText(ItemInfo::Describe(item));
        val_OwnCount->SetText(FillText("!!GEAR_ITEM_COUNT", {{"amount", GetOwnedAmount(item)}}));
        redirectList->Populate(item.GetItemID());
        use = offersUse && item.Currency ? ItemUse::Find(*item.Currency) : std::nullopt;
        useButton->SetActive(use.has_value());
        if (use) useButton->GetComponentInChildren<Plate>()->SetCaption(use->caption);
        for (size_t index = 0; index < tabs.size(); ++index) {
            const Callback<Ref<SceneObject>> choose(this, [this, index](Ref<SceneObject>) {
                targetItem = items[index];
                PopulateItems();
            });
            tabs[index]->attachedItem->Populate(
                items[index], ItemNumberOrientation::Overlapping,
                {.itemCountOverride = GetOwnedAmount(items[index].ItemRewarded), .onClick = choose});
            tabs[index]->SelectedRoot->SetActive(items[index].GetItemID() == item.GetItemID());
        }
    }

    void OnClickUse() { use->go(); }

    Ref<SceneObject> ItemGrid_Root, redirectSection, useButton;
    TemplateRef<FindItemItemTile> ItemTileHolderTemplate;
    Ref<ItemTileScript> itemTile;
    Ref<Label> val_ItemDesc, val_OwnCount;
    Ref<RewardRedirectList> redirectList;

    RewardEntry targetItem;
    std::vector<RewardEntry> items;
    std::vector<Ref<FindItemItemTile>> tabs;
    bool offersUse = false;
    std::optional<ItemUse> use;
};

ScreenInfo MakeFindItemSample() {
    MakeSamplePlayer();
    Campaign::Progress().AddQuestToCompList(0, QuestDataManager::GetDataWithDifficulty(QuestData::FIRST_QUEST_ID, 0),
                                            3);
    const std::vector items{RewardEntry("XP_Small"), RewardEntry("HealthPack"), RewardEntry("Shard_oma")};
    return ScreenInfo().Add("target_currency", items.front()).Add("target_currencyList", items).Add("offers_use", true);
}

}  // namespace

COMPONENT(FindItemItemTile);
SCREEN("frontEnd_find_item", FindItemController, MakeFindItemSample);
