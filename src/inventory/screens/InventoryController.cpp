#include "app/session/SessionManager.h"
#include "core/Neighbour.h"
#include "engine/canvas/Sprite.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Plate.h"
#include "frontend/navigation/MenuScreens.h"
#include "inventory/InventoryModals.h"
#include "inventory/rules/InventoryListing.h"
#include "inventory/tiles/InventoryTileScript.h"
#include "loot/bags/GrabBagManager.h"
#include "loot/bags/GrabBagPopup.h"
#include "profile/CurrencyManager.h"
#include "profile/SamplePlayer.h"
#include "profile/StackCountManager.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "services/segmentation/SegmentationEvents.h"
#include "social/factions/IFactions.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/menus/StackBubble.h"
#include "ui/framework/screens/UIScreen.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/framework/widgets/DropDownControllerScript.h"

namespace {

const char* GetInventoryTypeText(InventoryType type) {
    switch (type) {
    case InventoryType::Loot: return "!!GEM_LOOT";
    case InventoryType::Gear: return "!!HUB_TAB_GEAR";
    case InventoryType::Firmware: return "!!GRABBAG_VORNXP_ALL";
    case InventoryType::ResearchTokens: return "!!RESEARCH_TOKENS";
    case InventoryType::Shards: return "!!BLUEPRINT_PIECE";
    case InventoryType::Stratagems: return "!!CONSUMABLES";
    }
    return "";
}

const char* GetSortDisplayName(InventorySort sort) {
    return sort == InventorySort::Amount ? "!!SORT_AMOUNT" : "!!SORT_ALPHABETICAL";
}

/// The event that tells segmentation of a look into the category; null for one without.
const char* GetTrigger(InventoryType type) {
    switch (type) {
    case InventoryType::Firmware: return "trigger.interstitial_inventory_xp_tokens";
    case InventoryType::ResearchTokens: return "trigger.interstitial_inventory_ability_tokens";
    case InventoryType::Stratagems: return "trigger.interstitial_inventory_consumables";
    default: return nullptr;
    }
}

/// The player's bag: all that he holds, one category at a time. `InventoryListing` decides what is listed.
class InventoryController : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, list, tabs, heading, sortDropDown, reversePlate, tokenBadge, SortRefresh_Show);
        ACTIONS(f, OnClickCategory, OnClickSortReverse, OnClickTile);
    }

    void Setup() override {
        sortDropDown->onSelectIndex.Connect(this, &InventoryController::OnClickSortType);
        GRResourceData::Current().onProcessInventoryUpdate.Connect(this, [this](bool) { isStale = true; });
    }

    Routine PushRoutine(ScreenInfo info) override {
        StackCountManager::Instance()->SubscribeToChanged(StackCountType::Stack_Inventory,
                                                          {this, &InventoryController::OnInventoryStackCountChanged});
        ChooseCategory(InventoryType::Loot);
        Populate();
        if (SessionManager::IsLoggedIn()) RequestNews();
        co_await UIScreen::PushRoutine(info);
    }

    void OnFocus() override {
        Populate();
        UIScreen::OnFocus();
    }

    void OnFrame() override {
        if (std::exchange(isStale, false)) Populate();
    }

private:
    /// The list stands at once, and is filled anew when the server has answered.
    void RequestNews() {
        const Completion markStale(this, [this](Outcome) { isStale = true; });
        GrabBagManager::Instance()->RequestPurchasableBags(GrabBagManager::RequestBagsFilter::Token, markStale);
        CurrencyManager::RefreshAllCurrencyRegenerationTimer(Completion(this, [this](Outcome) { isStale = true; }));
    }

    void ChooseCategory(InventoryType type) {
        currentInventoryType = type;
        sort = InventoryListing::GetSorts(type).front();
        isAscending = InventoryListing::IsUsuallyAscending(type);
        heading->SetTemplateText(GetInventoryTypeText(type));
        for (size_t i = 0; i < tabs.size(); ++i)
            tabs[i]->GetComponentInChildren<Plate>()->SetStyle(static_cast<InventoryType>(i) == type ? "gold" : "teal");
        FillSortDropDown();
        if (const char* trigger = GetTrigger(type)) Analytics::TriggerInterstitialForRemoteVars(trigger);
    }

    void FillSortDropDown() {
        sortDropDown->ResetDropDownData();
        for (const InventorySort option : InventoryListing::GetSorts(currentInventoryType)) {
            sortDropDown->DefineDropDownDataItem(
                {.index = static_cast<int>(option), .textA = GetSortDisplayName(option), .isSelected = option == sort});
        }
    }

    /// The list stays scrolled as far as it was.
    void Populate() {
        const InventoryListing::Player player{GRResourceData::Current().CurrencyInventory,
                                              GrabBagManager::Instance()->tokenGrabBags,
                                              !Neighbour<IFactions>().GetPlayerAllianceName().empty()};
        std::vector<InventoryEntry> entries = InventoryListing::List(currentInventoryType, player);
        InventoryListing::Sort(entries, sort, isAscending);
        list->Show<InventoryTileScript>(std::move(entries), &InventoryTileScript::Populate);
        reversePlate->GetComponentInChildren<Plate>()->SetIcon(
            Sprite::Load(isAscending ? "icons/sort#rising" : "icons/sort"));
    }

    void ShowFromTop() {
        Populate();
        list->ScrollTo(0);
        SortRefresh_Show->Play();
    }

    void OnClickCategory(int index) {
        ChooseCategory(static_cast<InventoryType>(index));
        ShowFromTop();
    }

    void OnClickSortType(int index) {
        sort = static_cast<InventorySort>(index);
        if (sort == InventorySort::Amount && currentInventoryType == InventoryType::Loot) isAscending = false;
        ShowFromTop();
    }

    void OnClickSortReverse() {
        isAscending = !isAscending;
        ShowFromTop();
    }

    void OnClickTile(Ref<InventoryTileScript> tile) {
        const InventoryEntry& entry = tile->GetEntry();
        entry.bag ? GrabBagPopup::ShowHeld(*entry.bag) : InventoryModals::ShowLoot(*entry.currency, entry.amount);
    }

    void OnInventoryStackCountChanged(int count) { tokenBadge->SetCount(count); }

    Ref<TileList> list;
    /// One for each category.
    std::vector<Ref<SceneObject>> tabs;
    Ref<Label> heading;
    Ref<DropDownControllerScript> sortDropDown;
    Ref<SceneObject> reversePlate;
    /// It counts the bags that can be opened.
    Ref<StackBubbleSpawner> tokenBadge;
    Ref<UITweenController> SortRefresh_Show;

    InventoryType currentInventoryType = InventoryType::Loot;
    InventorySort sort = InventorySort::Amount;
    bool isAscending = false;
    /// The player's things have changed since the list was filled.
    bool isStale = false;
};

ScreenInfo MakeInventorySample() {
    MakeSamplePlayer();
    return {};
}

}  // namespace

SCREEN("frontEnd_inventory_grid", InventoryController, MakeInventorySample);
MENU(Inventory, "frontEnd_inventory_grid");
