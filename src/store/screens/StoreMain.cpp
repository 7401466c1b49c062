/*
 * Builds the store screen out of three tabs and keeps its list in step with the goods. PushRoutine
 * selects a tab before the screen is pushed. SelectTab sets `tabIndex`, settles the badges and
 * calls ShowTab, which clears the list and fills it anew from the shelves. The change signals
 * connected in Setup lead straight to ShowTab, so a late price or offer relists the open tab
 * without starting a new visit. ListOffers, ShowTab and Add all read `tabIndex` or `tileCount`, so
 * a tab has to be selected before anything is listed.
 */
#include <set>

#include "app/session/SessionManager.h"
#include "core/gates/FeatureSwitches.h"
#include "engine/templates/Fields.h"
#include "frontend/navigation/MenuScreens.h"
#include "loot/bags/GrabBagManager.h"
#include "profile/StackCountManager.h"
#include "profile/tables/CurrencyData.h"
#include "store/SampleStore.h"
#include "store/SeasonStore.h"
#include "store/StoreShelves.h"
#include "store/rules/StoreTabs.h"
#include "store/tables/StoreData.h"
#include "store/tiles/FurtherWays.h"
#include "store/tiles/SeasonShelf.h"
#include "store/tiles/StoreTiles.h"
#include "ui/framework/input/ActionInputController.h"
#include "ui/framework/menus/UITabManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

using enum StoreTabType;
using Orders = std::vector<StoreOrder>;

/// In the order of the tab bar.
constexpr std::array tabs{Friends, Bundles, Support};

// The results are positions in `tabs` and `tabBadges`, so a change to the order of those arrays
// has to be made here too. `Cash` and `Gold` have no button of their own and share 2 with
// `Support`; any other value falls back to 0.
int GetTabIndex(StoreTabType tab) {
    if (tab == Bundles) return 1;
    return tab == Support || tab == Cash || tab == Gold ? 2 : 0;
}

// Runs parallel to `tabs`: entry 1 is the badge of `Bundles`, as `tabs[1]` is its tab.
constexpr std::array tabBadges{StackCountType::Stack_StoreOffer_Friends, StackCountType::Stack_StoreOffer_Bundles,
                               StackCountType::Stack_StoreOffer_Support};

/// A pack of diamonds has to be featured to be listed at all, and is a card like the other packs.
bool HasBanner(const StoreOrder& order) {
    // Reads `order.offer` unchecked, so it is for orders that ListOffers made, not for those of
    // ListPackages.
    const OfferTypeEnum type = order.offer->OfferType;
    return GetOfferTabType(type) == Friends || (order.offer->featured && type != OfferTypeEnum::HardCurrency);
}

/// Moves the orders that match out of `orders`.
Orders Take(Orders& orders, const std::function<bool(const StoreOrder&)>& matches) {
    // Both passes keep the relative order. `matches` has to give the same answer twice for an
    // order, or that order would be lost or stand in both lists.
    Orders taken;
    std::ranges::copy_if(orders, std::back_inserter(taken), matches);
    std::erase_if(orders, matches);
    return taken;
}

// Reads `order.package` unchecked, so offers must not be mixed into `packages` before this runs.
Orders TakePackagesOf(Orders& packages, std::string_view currencyId) {
    return Take(packages, [=](const StoreOrder& order) { return order.package->CurrencyConvertTo == currencyId; });
}

/// The store. Its parameter "tab" names the tab that it opens with; `Cash` and `Gold` lead to the diamonds and the
/// coins among the supplies.
class StoreMain : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, tabBar, list, loadingSpinner, shelves, season, swipes);
        ACTIONS(f, OnClickTab);
    }

    void Setup() override {
        shelves->changed.Connect(this, &StoreMain::ShowTab);
        if (!FeatureSwitches::SeparatedTicketStore()) season->Open();
        season->changed.Connect(this, &StoreMain::ShowTab);
        GrabBagManager::Instance()->offersChanged.Connect(this, &StoreMain::ShowTab);

        using Swipe = ActionInputController::ActionType;
        swipes->SetCallback(Swipe::Right, {this, [this](Swipe) { SwipeTab(1); }});
        swipes->SetCallback(Swipe::Left, {this, [this](Swipe) { SwipeTab(-1); }});
        const Ref<StackCountManager> badges = StackCountManager::Instance();
        for (int i = 0; badges && i < std::ssize(tabs); ++i) {
            // The callback reads `tabIndex` when it runs, not when it is made, so the open tab
            // shows 0 whichever tab that is by then.
            badges->SubscribeToChanged(
                tabBadges[i], {this, [this, i](int count) { tabBar->SetStackCount(i, i == tabIndex ? 0 : count); }});
        }
    }

    Routine PushRoutine(ScreenInfo info) override {
        // The tab is chosen and listed before the base class goes on with the push. The request
        // for bags is not awaited; `offersChanged` relists the tab when bags come in later.
        SetupFromCallback(info);
        if (SessionManager::IsLoggedIn())
            GrabBagManager::Instance()->RequestPurchasableBags(GrabBagManager::RequestBagsFilter::Currency, {}, true);
        co_await UIScreen::PushRoutine(info);
    }

    /// Whoever has been here knows of the new offers, so the badge of the store itself goes.
    void OnDisable() override {
        if (const Ref<StackCountManager> badges = StackCountManager::Instance())
            badges->MarkAsSeenThisSession(StackCountType::Stack_StoreOffer);
    }

    void SetupFromCallback(const ScreenInfo& info) override { SelectTab(info.TryGet<StoreTabType>("tab")); }

private:
    void OnClickTab(StoreTabType tab) { SelectTab(tab); }

    void SwipeTab(int step) {
        // A swipe made over a dialog on top of the store must not turn the tabs beneath it. Adding
        // the size keeps the sum from going below zero: from tab 0 a step of -1 gives (0 + 3 - 1)
        // % 3 = 2, and from tab 2 a step of 1 gives 6 % 3 = 0.
        if (UIManager::Instance()->TopScreen().Get() == this)
            SelectTab(tabs[(tabIndex + tabs.size() + step) % tabs.size()]);
    }

    void SelectTab(StoreTabType tab) {
        // The new index has to be in place before the badges are touched, since their callbacks
        // compare with it.
        const int leftIndex = std::exchange(tabIndex, GetTabIndex(tab));
        tabBar->SetDefaultOnTab(tabIndex);
        tabBar->SwitchTabButtons(tabIndex, true);
        if (const Ref<StackCountManager> badges = StackCountManager::Instance()) {
            // The tab being left is marked as well, which covers offers that arrived while it was
            // open. On the first selection `leftIndex` is -1 and there is none to mark.
            if (leftIndex >= 0) badges->MarkAsSeenThisSession(tabBadges[leftIndex]);
            badges->MarkAsSeenThisSession(tabBadges[tabIndex]);
        }
        // Has to come before ShowTab, or offers reported on the last visit would stay silent on
        // this one.
        reportedOffers.clear();
        ShowTab();
        // `firstCoinsIndex` is set while ShowTab lists the supplies, so the scroll has to follow
        // it.
        list->ScrollTo(tab == Gold ? firstCoinsIndex : 0);
        // The rows rise again when the list is switched on.
        list->GetObject().SetActive(false);
        list->GetObject().SetActive(true);
    }

    void ShowTab() {
        Orders cards = ListOffers();
        // On the `Friends` tab HasBanner holds for all offers, so `cards` ends up empty there and
        // the branch below can ignore it.
        Orders banners = Take(cards, HasBanner);
        list->Clear();
        tileCount = 0;
        if (tabs[tabIndex] == Friends) {
            ShowWrestlers(banners);
        } else {
            Add<StoreOfferTile>(banners, {.columns = 1});
            tabs[tabIndex] == Support ? ShowSupplies(cards) : Add<StorePackTile>(cards, {});
        }
        // While prices are loading the empty list makes no claim that there is nothing to buy. The
        // spinner shows just as long as no cell is there, so a reload leaves listed goods in view.
        list->emptyText = shelves->IsLoadingPrices() ? "" : "!!STORE_NO_ITEMS";
        loadingSpinner->SetActive(shelves->IsLoadingPrices() && list->GetNumberOfCells() == 0);
    }

    Orders ListOffers() {
        Orders orders;
        for (const OfferPtr& offer : shelves->ListOffers()) {
            // Offers of the season store are kept out of the ordinary tiles, as ShowWrestlers
            // gives the season a shelf of its own.
            if (GetOfferTabType(offer->OfferType) == tabs[tabIndex] && offer->OfferType != OfferTypeEnum::SeasonStore)
                orders.push_back(StoreOrder::Of(offer));
        }
        return orders;
    }

    // The season store stands right under the first banner, where it is seen without scrolling.
    void ShowWrestlers(const Orders& banners) {
        // With three banners, one goes above the season shelf and two below. With none, both
        // ranges are empty and the shelf comes first.
        const auto others = banners.begin() + (banners.empty() ? 0 : 1);
        Add<StoreOfferTile>({banners.begin(), others}, {.columns = 1});
        SeasonShelf::AddTo(*list, season);
        Add<StoreOfferTile>({others, banners.end()}, {.columns = 1});
        FurtherWays::AddGrabBags(*list);
    }

    void ShowSupplies(const Orders& offers) {
        Orders packages = shelves->ListPackages();
        Add<StorePackTile>(TakePackagesOf(packages, CurrencyIds::HardCurrency), {"!!CURRENCY_HARD"});
        // Counts the banners already added by ShowTab too: after one banner and six packs of
        // diamonds the coins begin at 7.
        firstCoinsIndex = tileCount;
        Add<StorePackTile>(TakePackagesOf(packages, CurrencyIds::SoftCurrency), {"!!CURRENCY_SOFT"});
        // What is left here converts to neither diamonds nor coins. The offers join only now,
        // after both calls of TakePackagesOf, and stand ahead of those packages.
        packages.insert(packages.begin(), offers.begin(), offers.end());
        Add<StorePackTile>(packages, {"!!STORE_SHELF_CORNER"});
        FurtherWays::AddAdverts(*list);
    }

    template <class Tile>
    void Add(const Orders& orders, const ListSection& section) {
        AddStoreTiles<Tile>(*list, orders, section, {}, tileCount);
        for (const StoreOrder& order : orders) {
            // Packages without an offer are not reported, yet they take up a position. The
            // position sent is that of the tile itself, from 0, because the count goes up
            // afterwards.
            if (order.offer && reportedOffers.insert(order.offer->ID).second)
                order.TrackProposal(ProposalActionType::load, {.order = tileCount});
            ++tileCount;
        }
    }

    Ref<UITabManager> tabBar;
    Ref<TileList> list;
    Ref<SceneObject> loadingSpinner;
    Ref<StoreShelves> shelves;
    Ref<SeasonStore> season;
    Ref<ActionInputController> swipes;

    // Stays -1 until the first SelectTab.
    int tabIndex = -1;
    int tileCount = 0;
    int firstCoinsIndex = 0;
    /// A tab is listed again after every change, but the analytics hear of each offer once for each visit.
    std::set<std::string> reportedOffers;
};

ScreenInfo MakeStoreMainSample() {
    SampleStore::Ensure();
    return ScreenInfo().Add("tab", Bundles);
}

}  // namespace

SCREEN("frontEnd_store", StoreMain, MakeStoreMainSample);
MENU(Store, "frontEnd_store");
