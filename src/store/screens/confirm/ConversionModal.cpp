/*
 * Shows a dialog that trades one currency for another, or explains hearts when there is nothing to
 * trade. Populate takes the conversions and decides from their number and from the wanted currency
 * which parts are visible. HeartClock and VideoOffer then look after themselves: they poll on each
 * frame and rewrite their labels when the state they remember has changed. The buttons that lead
 * elsewhere replace the `bought` completion and close the dialog, so the next step follows from
 * its answer; the way to the gold offers leaves it open and waits for the outcome.
 */
#include "core/gates/FeatureSwitches.h"
#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/text/TextFormat.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "frontend/links/DeepLinkManager.h"
#include "frontend/navigation/BottomMenuController.h"
#include "frontend/navigation/MenuScreens.h"
#include "frontend/navigation/TopMenuController.h"
#include "inventory/tiles/ItemInfo.h"
#include "inventory/tiles/ItemTileSimple.h"
#include "modes/events/IEventCalendar.h"
#include "modes/pve/ItemFinder.h"
#include "profile/PlayerInfoScript.h"
#include "profile/rules/CountdownTexts.h"
#include "profile/tables/CurrencyData.h"
#include "services/analytics/CommonEvents.h"
#include "services/platform/IAdverts.h"
#include "services/platform/IAgeGate.h"
#include "social/factions/IFactions.h"
#include "store/IStoreEntrance.h"
#include "store/SampleStore.h"
#include "store/StoreConfirmModals.h"
#include "store/Upsell.h"
#include "store/screens/confirm/StoreDialog.h"
#include "store/tables/StoreData.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/PricePlate.h"

namespace {

using StoreConfirmModals::Conversions;

std::string GetName(const std::string& currencyId, int amount) {
    // A currency without a row yields an empty name, so the sentence around it can still be built.
    const CurrencyData* currency = CurrencyDataManager::Instance().GetData(currencyId, AllowNull);
    return currency ? currency->CurrencyName(amount) : "";
}

std::string GetCurrencyConversionDescriptionText(const StoreOrder& order) {
    // Each name is looked up with its own amount. For an order that costs 50 and brings 200, the
    // 50 goes with the currency paid and the 200 with the one received.
    return FillText("!!CURRENCY_CONVERT_COMMON",
                    {{"currency_from_amount", order.GetCost()},
                     {"currency_from", GetName(order.package->CurrencyConvertFrom, order.GetCost())},
                     {"currency_to_amount", order.amount},
                     {"currency_to", GetName(order.package->CurrencyConvertTo, order.amount)}});
}

/// The player's hearts, and the time until the next one or until the end of unlimited ones.
class HeartClock : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, heartCount, infiniteIcon, heartCaption, heartTime);
    }

    void OnFrame() override {
        GRResourceData& inventory = GRResourceData::Current();
        const bool isInfinite = TopMenuController::IsInfiniteHeartsActive();
        // The seconds mean different things: what is left of the unlimited hearts, or the wait for
        // the next refill.
        const int seconds = isInfinite ? Neighbour<IEventCalendar>().GetInfiniteHeartsSecondsLeft()
                                       : inventory.Timers.GetTimeToRefillHealthPack();
        const std::pair now(inventory.HealthPack(), seconds);
        // The labels are rewritten when the hearts or the seconds change, so about once a second
        // while a countdown runs and not on every frame.
        if (std::exchange(shown, now) == now) return;

        infiniteIcon->SetActive(isInfinite);
        heartCount->SetText(isInfinite ? "" : EngineUtils::FormatTruncateLargeNum(inventory.HealthPack()));
        heartCaption->SetTemplateText(isInfinite ? "!!HEARTS_MODAL_INFINITE_INFO_TEXT"
                                                 : "!!HEARTS_MODAL_HEART_INFO_TEXT");
        // Unlimited hearts end here, since a full bank matters only while hearts are being
        // counted.
        if (isInfinite) return heartTime->SetText(CountdownTexts::BuildBoostTimeLeftString(seconds));
        heartTime->SetText(inventory.IsHealthPackBankMax() ? QelLocalization::Get("!!MAX")
                                                           : CountdownTexts::BuildSeasonDaysString(seconds));
    }

private:
    Ref<Label> heartCount;
    Ref<SceneObject> infiniteIcon;
    Ref<Label> heartCaption, heartTime;

    // Matches no real count of hearts, so the first frame fills the labels.
    std::pair<int, int> shown{-1, -1};
};

/// Offers the video of a placement while one is ready, and otherwise says why there is none.
class VideoOffer : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, watchButton, videoStatus);
    }

    /// It switches itself off unless the placement pays that currency.
    void Show(std::string newPlacement, std::string_view currencyId) {
        placement = std::move(newPlacement);
        IAdverts& adverts = Neighbour<IAdverts>();
        // An empty `currencyId` means that the dialog has no single wanted currency. It is ruled
        // out explicitly, so that it can't match a placement whose reward currency is empty too.
        const bool isOffered = FeatureSwitches::AdVideo_Active() && Neighbour<IAgeGate>().MayOfferAds() &&
                               !currencyId.empty() && adverts.GetRewardCurrency(placement) == currencyId;
        GetObject().SetActive(isOffered);
        // Loading starts as soon as the offer is shown, and OnFrame picks up the result by
        // polling.
        if (isOffered && !adverts.IsRewardedVideoAvailable(placement)) adverts.LoadRewardedVideo(placement);
    }

    void OnFrame() override {
        IAdverts& adverts = Neighbour<IAdverts>();
        const bool isLoaded = adverts.IsRewardedVideoAvailable(placement);
        const int wait = GRPlayerData::Current().Adverts.GetAdvertAvailableRewardTime(placement);
        const bool canWatch = isLoaded && wait < 1;
        // Folds three questions into one number. A loaded video gives its wait, so 90 seconds stay
        // 90 and a wait of -5 becomes 0, which is the ready state. Without a loaded video the wait
        // plays no part, and the status is `loading` or `never`.
        const int status = isLoaded ? std::max(wait, 0) : adverts.IsVideoLoading() ? loading : never;
        // Everything below runs on a change of status only. That keeps the analytics from counting
        // the same ready video once per frame, while a cooldown still updates its text as the
        // seconds fall.
        if (std::exchange(shownStatus, status) == status) return;

        if (canWatch) Analytics::TrackAdSurfaced("Incentivized", placement);
        watchButton->SetInteractable(canWatch);
        // For status 0 this picks the cooldown text, which the next line passes over in favour of
        // the ready one.
        const char* key = status == loading ? "!!VIDEO_LOADING" : status == never ? "!!VIDEO_NONE" : "!!VIDEO_COOLDOWN";
        videoStatus->SetText(FillText(canWatch ? "!!VIDEO_READY" : key, {CountdownTexts::BuildSeasonDaysString(wait)}));
    }

private:
    // A status is the seconds until the next reward, or one of these.
    static constexpr int loading = -1;
    // Lies at the far end of the range, as `loading` lies below zero, so that neither is taken for
    // a real wait of zero or more seconds.
    static constexpr int never = std::numeric_limits<int>::max();

    Ref<Button> watchButton;
    Ref<Label> videoStatus;

    std::string placement;
    // Empty until the first frame, so any status counts as a change then.
    std::optional<int> shownStatus;
};

/// Sells its "conversions" of one currency into others, and shows the other ways to what the player wants.
class ConversionModal : public StoreDialog {
public:
    void Describe(Fields& f) override {
        StoreDialog::Describe(f);
        FIELDS(f, tradeArea, prizes, pitch, description, heartClock, video, storeWay, storeText, clubWay, clubText,
               clubButton, offersButton, findButton);
        ACTIONS(f, OnClickInfiniteHearts, OnClickClub, OnClickWatchAd, OnClickOffers, OnClickFind);
    }

private:
    void Populate(const ScreenInfo& info) override {
        const Conversions conversions = info.Get<Conversions>("conversions");
        orders = conversions.orders;
        adPlacement = conversions.adPlacement;
        missing = conversions.missing;
        // Stays empty for several conversions as well as for none, so the parts that depend on one
        // wanted currency, such as the video, are hidden in both cases.
        const std::string wanted = orders.size() == 1 ? orders[0].package->CurrencyConvertTo : "";
        // No orders at all also means hearts: the dialog then explains them and sells nothing.
        const bool isHearts = orders.empty() || wanted == CurrencyIds::HealthPack;

        if (orders.size() > 1) {
            SetTitle("!!SIM_MULTI_CONVERSION");
        } else if (!isHearts) {
            // `orders[0]` exists here: more than one order was handled above, and an empty list
            // counts as hearts.
            SetTitle(orders[0].package->GetCurrencyName());
        } else {
            // The caller's title wins. The name of the package stands in for a missing one if
            // there is an order to take it from.
            SetTitle(conversions.title.empty() && !orders.empty() ? orders[0].package->Name : conversions.title);
        }
        tradeArea->SetActive(!orders.empty());
        orders.empty() ? ExplainHearts() : ShowTrade();
        heartClock->SetActive(isHearts);
        video->Show(adPlacement, wanted);
        // The store, the club and the search are reached by leaving the dialog, so they are hidden
        // when there is no BottomMenuController. The video and the gold offers don't depend on it.
        ShowWaysToHearts(isHearts && BottomMenuController::Instance());
        // Needs a known shortfall, because `missing` is what OnClickOffers passes on to find
        // fitting offers.
        offersButton->SetActive(missing > 0 && wanted == CurrencyIds::SoftCurrency);
        // Can't be true without an order, and OnClickFind relies on that when it reads
        // `orders[0]`.
        const bool isFound = wanted == CurrencyIds::SimTicket || wanted == CurrencyIds::FightCardGenericTicket ||
                             wanted == CurrencyIds::HealthPack || orders.size() > 1;
        findButton->SetActive(isFound && BottomMenuController::Instance());
    }

    void ExplainHearts() {
        const int minutes = CurrencyDataManager::Instance().GetData(CurrencyIds::HealthPack)->RegenerationTimeInMin;
        description->SetText(FillText("!!TOOLTIP_HEARTS", {minutes, GRResourceData::GetHealthPackCapacity()}));
    }

    void ShowTrade() {
        // Clears the tiles of an earlier call, which would otherwise stay beside the new ones.
        prizes->DestroyChildren();
        std::string lines;
        for (const StoreOrder& order : orders) {
            for (const RewardEntry& item : order.GetGoods())
                ItemTileSimple::CreateItemTileSimple(prizes)->Populate(item, false);
            // Each conversion gets a line of its own, with a break between lines but none before
            // the first.
            lines += (lines.empty() ? "" : "\n") + GetCurrencyConversionDescriptionText(order);
        }
        description->SetText(lines);
        // A pitch is written for one package, so several conversions go without.
        if (orders.size() != 1) return pitch->SetText("");
        const StoreData& package = *orders[0].package;
        pitch->SetText(package.UpsellText.empty() ? ItemInfo::Describe(InventoryItem(package.CurrencyConvertTo))
                                                  : package.UpsellText);
    }

    void ShowWaysToHearts(bool canLeave) {
        const bool sellsInfinite = !MiscParams::InfiniteHeartsBoostID().empty();
        // With orders to sell, the store is worth a visit only for unlimited hearts. Without any,
        // it is shown in either case and the text below changes to suit.
        storeWay->SetActive(canLeave && (sellsInfinite || orders.empty()));
        storeText->SetTemplateText(sellsInfinite ? "!!INFINITE_HEARTS_MODAL_BUTTON" : "!!MORE_HEARTS_STORE");

        // Asking the club makes no sense while hearts are unlimited or the bank is full.
        const bool needsHelp =
            !TopMenuController::IsInfiniteHeartsActive() && !GRResourceData::Current().IsHealthPackBankMax();
        // An age lock hides this way altogether. A menu that is merely not unlocked yet keeps its
        // button, and OnClickClub deals with it.
        clubWay->SetActive(canLeave && needsHelp && !Neighbour<IAgeGate>().IsMenuAgeLocked(MenuType::Alliance));
        const bool isMember = !Neighbour<IFactions>().GetPlayerAllianceName().empty();
        clubText->SetTemplateText(isMember ? "!!MORE_HEARTS_CLUB_DESCRIPTION" : "!!MORE_HEARTS_JOIN_CLUB_DESCRIPTION");
        clubButton->SetPriceText(isMember ? "!!MORE_HEARTS_ASK_CLUB" : "!!MORE_HEARTS_JOIN_CLUB");
    }

    /// Declines, and goes on with `next` when the dialog has left.
    void LeaveFor(std::function<void()> next) {
        // A second click would wrap the wrapper, and the next step would run twice.
        if (IsBuying() || IsClosing()) return;
        // The capture copies the old `bought` before the assignment replaces it. The caller is
        // told of a failure whatever outcome arrives here, and hears of it before `next` opens
        // anything.
        bought = Completion([declined = bought, next](Outcome) {
            declined.Fail();
            next();
        });
        CloseScreen();
    }

    void OnClickInfiniteHearts() {
        LeaveFor([] { Neighbour<IStoreEntrance>().ShowStore("Support"); });
    }

    // A locked menu says why, and the dialog stays.
    void OnClickClub() {
        // JumpToAlliance is called either way; the difference is whether the dialog closes first.
        const bool leaves = BottomMenuController::IsMenuUnlocked(MenuType::Alliance);
        leaves ? LeaveFor(&DeepLinkManager::JumpToAlliance) : DeepLinkManager::JumpToAlliance();
    }

    void OnClickFind() {
        // The id is captured by value, since the dialog and its orders may be gone when the search
        // opens. With several conversions, the search is for what the first one brings.
        LeaveFor([itemId = orders[0].package->CurrencyConvertTo] { ItemFinder::OpenFindPopup(itemId); });
    }

    // From here on the video answers the caller.
    void OnClickWatchAd() {
        if (IsBuying() || IsClosing()) return;
        // Unlike LeaveFor, this doesn't fail the caller: its completion is handed to the video,
        // whose result becomes the answer. The placement is copied because the dialog closes
        // before the video starts.
        bought = Completion([rewarded = bought, placement = adPlacement](Outcome) {
            Neighbour<IAdverts>().ShowRewardedVideo(placement, rewarded);
        });
        CloseScreen();
    }

    void OnClickOffers() {
        if (IsBuying() || IsClosing()) return;
        // `bought` is left alone and the dialog stays open beneath the offers. If coins were
        // bought, it counts as paid and closes; with any other outcome it remains, and the player
        // can still choose another way.
        const Completion boughtCoins(this, [this](Outcome outcome) {
            sale.isPaid = outcome == Outcome::Done;
            if (sale.isPaid) CloseScreen();
        });
        Upsell::ShowGoldUpsell(missing, boughtCoins, origin.context);
    }

    Ref<SceneObject> tradeArea, prizes;
    Ref<Label> pitch, description;
    Ref<SceneObject> heartClock;
    Ref<VideoOffer> video;
    Ref<SceneObject> storeWay, clubWay;
    Ref<Label> storeText, clubText;
    Ref<PricePlate> clubButton;
    Ref<SceneObject> offersButton, findButton;

    std::string adPlacement;
    int missing = 0;
};

ScreenInfo MakeConversionSample() {
    SampleStore::Ensure();
    const StoreOrder heart = StoreOrder::Of(*StoreDataManager::Instance().GetData(MiscParams::Upsell_HealthPack()));
    // Gives one order and a title and leaves the placement and the missing amount at their
    // defaults, so the sample shows neither the gold offers nor a placement of its own.
    return ScreenInfo().Add("conversions", Conversions{{heart}, "!!HEART_UPSELL_TITLE"});
}

}  // namespace

COMPONENT(HeartClock);
COMPONENT(VideoOffer);
SCREEN("frontEnd_store_convert", ConversionModal, MakeConversionSample);
