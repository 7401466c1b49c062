/*
 * Runs the popup of one bag from its description to its prizes. The mode decides which buttons
 * show and where the contents come from: a purchase or a token through GrabBagManager, a cash
 * contract, a mission's claim callback, or a local roll for tests. All these ways end in DoReveal,
 * whose routine handle also tells that an opening is under way. News is held before a bag is asked
 * for and released on failure or when the player leaves the prizes, so that toasts and counters do
 * not spoil the show.
 */
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/base/WhenDone.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Plate.h"
#include "frontend/navigation/TopMenuController.h"
#include "loot/bags/GrabBagManager.h"
#include "loot/bags/GrabBagPopup.h"
#include "loot/rules/LootRolls.h"
#include "loot/rules/RewardLists.h"
#include "loot/screens/bags/GrabBagModalTileScript.h"
#include "loot/screens/bags/GrabBagReveal.h"
#include "loot/tables/GrabBagData.h"
#include "loot/tiles/CharacterRewardItem.h"
#include "profile/EconomyEvents.h"
#include "profile/PlayerInfoScript.h"
#include "profile/SamplePlayer.h"
#include "profile/tables/CurrencyData.h"
#include "services/platform/IAdverts.h"
#include "store/StoreConfirmModals.h"
#include "store/Upsell.h"
#include "store/contracts/CashContracts.h"
#include "store/tables/CashContractData.h"
#include "ui/framework/overlays/ToastController.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/Screens.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/Countdown.h"
#include "ui/parts/PricePlate.h"

namespace {

using enum GrabBagMode;
using Rewards = std::vector<RewardEntry>;
using Transaction = std::optional<GRAnalyticsTransaction>;

/// What lasts longer has no timer.
constexpr int64_t longestTimer = 30 * 24 * 60 * 60;

/// Shows a bag, sells or opens it, and presents what comes out. `GrabBagPopup` names its parameters.
class GrabBagModalScript : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, reveal, details, quickButtons, Tagline, DescriptionText, TileRoot, tileTemplate, NumAvailable,
               TimerText, lblCustomDescBottom, buyButton, buyAgainButton, openButton, openAgainButton,
               MissionReward_RootNode, MissionReward_ProgressDescription, MissionReward_ProgressCheckmarks,
               MissionReward_ClaimButtonRoot);
        ACTIONS(f, OnClickBuy, OnClickOpen, OnClickClaim, OnClickQuickBack);
    }

    Routine PushRoutine(ScreenInfo info) override {
        bag = info.Get<GrabBag>("grabbag");
        mMode = info.TryGet<GrabBagMode>("grabbag_mode");
        mIsTest = info.TryGet<bool>("isTest");
        mAdsPlacementType = info.TryGet<std::string>("ad_placement_type");
        lblCustomDescBottom->SetText(QelLocalization::Get(info.TryGet<std::string>("custom_desc_bottom")));
        ShowContents();
        if (mMode == MissionReward) ShowMission(info);
        ShowDetails();
        // Tokens and currency can change while the popup is open, for instance after a purchase,
        // and the buttons depend on what is held.
        GRResourceData::Current().onProcessInventoryUpdate.Connect(this, [this](bool) { RefreshDisplay(); });
        GrabBagManager::Instance()->offersChanged.Connect(this, &GrabBagModalScript::OnOffersChanged);
        co_await PopupContentScreen::PushRoutine(info);
    }

    Routine PopRoutine() override {
        // The popup can close straight from the prizes, where the counters are still held.
        ReleaseNews();
        // The contract is shown again if a bag of it was claimed here and the player still has
        // one.
        if (hasClaimedContractBag && GRPlayerData::Current().CashContract) StoreConfirmModals::ShowActiveContract();
        co_await PopupContentScreen::PopRoutine();
    }

    // During an opening the back key skips the show instead of closing the popup over it.
    void Back() override { IsOpening() ? reveal->SkipAll() : PopupContentScreen::Back(); }

private:
    bool IsOpening() const { return opening.IsActive(); }
    // A bag without a currency counts as none held, so the callers need no check of their own.
    int GetHeld() const {
        return bag.Data->Currency ? GRResourceData::Current().GetCurrencyAmount(bag.Data->Currency->ID) : 0;
    }
    // A token stands for one whole bag, whatever the bag costs in the store.
    int GetPrice() const { return bag.useToken ? 1 : bag.Data->Cost; }

    void ShowContents() {
        SetTitle(bag.Data->DisplayName);
        DescriptionText->SetText(QelLocalization::Get(bag.Data->Description));
        ShowTagline();
        // The list of groups is a temporary made for this loop, so each group can be moved into
        // its tile.
        for (GrabBagInfo::PoolGroup& group : GrabBagInfo::GeneratePool(*bag.Data))
            tileTemplate.Instantiate(TileRoot)->Populate(std::move(group));
    }

    void ShowTagline() {
        const std::optional<GRCashContract>& contract = GRPlayerData::Current().CashContract;
        const auto [least, most] = std::pair(bag.Data->PullCountMin, bag.Data->PullCountMax);
        // Without contract data the ordinary tagline with the number of pulls is used, even in
        // this mode.
        if (mMode == CashContractBag && contract && contract->data) {
            // The bag about to be opened is counted in: with 2 claimed out of 30, the numbers are
            // 3 and 30.
            Tagline->SetText(FillText("!!CASHCONTRACT_BAG_OPEN_COUNT",
                                      {contract->BagCountAlreadyClaimed + 1, contract->data->bagCount}));
        } else {
            Tagline->SetText(
                FillText(least == most ? "!!GRAB_BAG_TAG_LINE_ONE" : "!!GRAB_BAG_TAG_LINE", {least, most}));
        }
    }

    void ShowMission(const ScreenInfo& info) {
        const bool canClaim = info.TryGet<bool>("grabbag_reward_available");
        // Exactly one of the two is shown, the progress or the claim button.
        MissionReward_RootNode->SetActive(!canClaim);
        MissionReward_ClaimButtonRoot->SetActive(canClaim);
        MissionReward_ProgressDescription->SetText(info.TryGet<std::string>("grabbag_progress_description"));
        // With a progress of 2 and three marks, the marks 0 and 1 are on and mark 2 is off.
        for (int i = 0; i < std::ssize(MissionReward_ProgressCheckmarks); ++i)
            MissionReward_ProgressCheckmarks[i]->SetActive(i < info.TryGet<int>("grabbag_progress"));
    }

    /// The closed bag with all about it, as before anything was opened.
    void ShowDetails() {
        // Back at the closed bag, the next opening begins with the slow drop again.
        mQuickReveal = false;
        reveal->ShowBag(*bag.Data);
        quickButtons->SetActive(false);
        details->SetActive(true);
        RefreshDisplay();
    }

    void RefreshDisplay() {
        // A store bag is either sold for its price or opened with a token, never both, so the
        // price plates and the open buttons exclude each other in this mode.
        const bool isForSale = mMode == Store && !bag.useToken;
        for (const Ref<PricePlate>& plate : {buyButton, buyAgainButton}) {
            plate->GetObject().SetActive(isForSale);
            if (isForSale) GrabBagPopup::ShowPrice(*bag.Data, *plate);
        }
        const bool opensToken = (mMode == Store && bag.useToken) || mMode == RewardedVideoBag;
        openButton->SetActive(opensToken || mMode == CashContractBag);
        // Opening again needs a token in hand, while the first open button stays visible without
        // one: its tap can then lead to the upsell or the video.
        openAgainButton->SetActive(opensToken && GetHeld() > 0);
        // ShowVideo sets the open button, the count and the timer by its own rules, so the lines
        // below must not run after it.
        if (mMode == RewardedVideoBag) return ShowVideo();

        NumAvailable->GetObject().GetParent()->SetActive(mMode == Store);
        const std::string stock = bag.useToken ? FillText("{0}", {GetHeld()}) : GrabBagPopup::DescribeStock(bag);
        NumAvailable->SetText(FillText("!!NUM_AVAILABLE", {stock}));
        // Zero seconds hide the timer, which is how a bag that is not for sale goes without one.
        // When a sale runs out, the offers are asked for again.
        ShowTimer("{0}", isForSale ? bag.Sale.GetTimeLeft() : 0, {this, &GrabBagModalScript::AskForOffers});
    }

    /// The bag's tokens come from a video, which cannot be watched all the time.
    void ShowVideo() {
        const int64_t wait = GRPlayerData::Current().Adverts.GetAdvertAvailableRewardTime(mAdsPlacementType);
        const int held = GetHeld();
        // A token in hand goes before the video. With none held and 120 seconds to wait, the
        // button is hidden and the timer runs for 120 seconds; with one held, the button opens the
        // bag and no timer shows.
        openButton->SetActive(held > 0 || wait < 1);
        openButton->GetComponentInChildren<Plate>()->SetCaption(held > 0 ? "!!OPEN" : "!!WATCH_VIDEO_AD");
        NumAvailable->GetObject().GetParent()->SetActive(held > 0);
        NumAvailable->SetText(FillText("!!NUM_AVAILABLE", {held}));
        // The end of the wait calls RefreshDisplay, which comes back here and brings the button
        // out.
        ShowTimer("!!WATCH_VIDEO_COOLDOWN", held > 0 ? 0 : wait, {this, &GrabBagModalScript::RefreshDisplay});
    }

    void ShowTimer(std::string pattern, int64_t seconds, Callback<> onEnd) {
        // From 1 second up to one less than 30 days, which is 2,592,000 seconds. Zero and negative
        // times hide the timer as well.
        const bool isShown = seconds > 0 && seconds < longestTimer;
        TimerText->GetObject().GetParent()->SetActive(isShown);
        TimerText->pattern = std::move(pattern);
        // The end is reckoned from the server's clock, not from the device's.
        if (isShown) TimerText->Start(QZUtils::ServerTimeUtc() + std::chrono::seconds(seconds), std::move(onEnd));
    }

    /// The bag may have been restocked, or sold out.
    void AskForOffers() {
        if (!bag.useToken)
            GrabBagManager::Instance()->RequestPurchasableBags(GrabBagManager::RequestBagsFilter::Currency);
    }

    void OnOffersChanged() {
        // Token bags do not depend on the store's offers, so a missing offer must not mark them as
        // sold out.
        if (bag.useToken) return;
        if (const GrabBag* offer = GrabBagManager::Instance()->FindOffer(bag.ID)) {
            bag = *offer;
        } else {
            // An offer that is gone is shown as sold out; the bag stays on view, and
            // GetAndOpenFunction refuses to sell it.
            bag.SetStock(0);
        }
        RefreshDisplay();
    }

    void OnClickBuy() { GetAndOpenFunction(true); }

    void OnClickOpen() {
        if (mMode == CashContractBag) {
            // This way does not pass through GetAndOpenFunction, so it needs its own guard against
            // a second tap.
            if (!IsOpening()) opening = StartRoutine(OpenContractBag());
        } else if (mMode == RewardedVideoBag && GetHeld() < 1) {
            // The outcome of the video is not looked at. What counts is whether a token has
            // arrived: if so the bag opens, otherwise the button and the timer are brought up to
            // date.
            Neighbour<IAdverts>().ShowRewardedVideo(mAdsPlacementType, Completion(this, [this](Outcome) {
                                                        GetHeld() > 0 ? GetAndOpenFunction(false) : RefreshDisplay();
                                                    }));
        } else {
            GetAndOpenFunction(false);
        }
    }

    void GetAndOpenFunction(bool isBuy) {
        // The order of the checks matters: a running show blocks everything, a test bag needs
        // neither stock nor currency, and a sold-out bag is refused before the player is asked to
        // get more currency for it.
        if (IsOpening()) return;
        if (mIsTest) return OpenTestBag();
        // Stock and sale time bind a purchase alone. A token can be opened at any time.
        if (isBuy && (bag.Stock < 1 || bag.Sale.GetTimeLeft() < 1)) return Screens::Refuse("!!GRAB_BAG_SOLD_OUT");
        if (GetHeld() < GetPrice()) return OfferCurrency(isBuy);
        // The hold must come before the request, because the answer may change the inventory
        // before the reveal has begun.
        HoldNews();
        GrabBagManager::Instance()->RequestGrabBagBuyOpen(
            bag.ID, 1, isBuy,
            {this,
             [this, isBuy](const std::vector<GrabBagOpenData>& items, const Transaction& transaction) {
                 // Opening a token is not reported as a purchase here.
                 if (isBuy && transaction) TrackGrabBagOpenItem(*transaction);
                 Reveal(items);
             }},
            Completion(this, [this](Outcome outcome) {
                // The dispatcher has told the player why.
                if (outcome == Outcome::Done) return;
                ReleaseNews();
                // The request may have failed because the offer on view was out of date.
                AskForOffers();
            }));
    }

    void OfferCurrency(bool isBuy) {
        const UpsellJob job{.currencyId = bag.Data->Currency->ID,
                            .amountCost = GetPrice(),
                            .actionText = "!!GRAB_BAG_ACTION",
                            .analytics = {ProposalLocationType::store, "store"}};
        // Once the currency is there, all checks run again from the start, since the bag may have
        // sold out in the meantime.
        job.Start(WhenDone(this, [this, isBuy] { GetAndOpenFunction(isBuy); }));
    }

    void TrackGrabBagOpenItem(const GRAnalyticsTransaction& transaction) const {
        Analytics::TrackGameTransaction(bag.ID, bag.Data->DisplayName, -1, 0, transaction);
    }

    Routine OpenContractBag() {
        HoldNews();
        std::optional<Rewards> rewards;
        // The routine handle is set from before the claim, so the popup counts as opening while
        // the answer is still awaited.
        co_await CashContracts::Claim(&rewards);
        hasClaimedContractBag = rewards.has_value();
        // No list at all means that the claim failed, and the bag stays on view. An empty list
        // goes on to DoReveal, which closes the popup.
        if (!rewards) co_return ReleaseNews();
        co_await DoReveal(*rewards);
    }

    void OnClickClaim() {
        if (IsOpening()) return;
        HoldNews();
        // The claim belongs to whoever opened the popup; this screen just hands over what to do
        // with the items.
        GetInfoParam().TryGet<Callback<GrabBagManager::Claimant>>("grabbag_claim")(
            {this, [this](const std::vector<GrabBagOpenData>& items, const Transaction& transaction) {
                 if (transaction) TrackGrabBagOpenItem(*transaction);
                 Reveal(items);
             }});
    }

    /// For looking at the show without a server.
    void OpenTestBag() { opening = StartRoutine(DoReveal(LootRolls::RollBag(*bag.Data))); }

    void Reveal(const std::vector<GrabBagOpenData>& items) {
        Rewards rewards;
        for (const GrabBagOpenData& item : items) {
            // Items that cannot be turned into a reward are left out. If none remains, DoReveal
            // has nothing to show.
            if (auto reward = item.ToRewardEntry()) rewards.push_back(std::move(*reward));
        }
        // DoReveal takes its own copy, as the local list is gone long before the show ends.
        opening = StartRoutine(DoReveal(rewards));
    }

    /// A server may not tell what was in the bag.
    Routine DoReveal(Rewards rewards) {
        // There is nothing to play, so the popup closes, and PopRoutine releases what is held.
        if (rewards.empty()) co_return CloseScreen();
        details->SetActive(false);
        quickButtons->SetActive(false);
        // The close button is away for the length of the show and returns after the newcomers.
        popupFrame->SetShowCloseButton(false);
        co_await reveal->Play(rewards, mQuickReveal);
        co_await AnnounceNewcomers(rewards);
        // The toasts may come now that the prizes are known. The counters stay held until the
        // player goes back or closes the popup.
        heldToasts.Release();
        mQuickReveal = true;
        quickButtons->SetActive(CanOpenAgain());
        popupFrame->SetShowCloseButton(true);
    }

    /// Those whom a poster or the shards from the bag have completed.
    static Routine AnnounceNewcomers(Rewards rewards) {
        for (const RewardEntry& reward : RewardCombine::SumKept(rewards)) {
            if (CharacterRewardItem::Completes(reward)) co_await CharacterRewardItem::Announce(reward);
        }
    }

    bool CanOpenAgain() const {
        // A video bag brings up the quick buttons even with no token left; RefreshDisplay keeps
        // the open-again button itself hidden until there is one.
        if (mMode == RewardedVideoBag) return true;
        // Contract and mission bags are opened one at a time, so the close button is what remains.
        if (mMode != Store) return false;
        return bag.useToken ? GetHeld() > 0 : bag.Stock > 0 && bag.Sale.GetTimeLeft() > 0;
    }

    void OnClickQuickBack() {
        ReleaseNews();
        ShowDetails();
    }

    /// Neither a toast nor the counters may give away what is in the bag. The gains fly when the player has left
    /// the prizes.
    void HoldNews() {
        // Either controller may be absent, and then there is nothing to hold.
        if (const auto toasts = ToastController::Instance()) heldToasts = toasts->Block();
        if (const auto topMenu = TopMenuController::Instance()) heldCounters = topMenu->HoldCounters();
    }

    void ReleaseNews() {
        heldToasts.Release();
        heldCounters.Release();
    }

    Ref<GrabBagReveal> reveal;
    Ref<SceneObject> details, quickButtons;
    Ref<Label> Tagline, DescriptionText;
    Ref<SceneObject> TileRoot;
    TemplateRef<GrabBagModalTileScript> tileTemplate;
    Ref<Label> NumAvailable;
    Ref<Countdown> TimerText;
    Ref<Label> lblCustomDescBottom;
    Ref<PricePlate> buyButton, buyAgainButton;
    Ref<SceneObject> openButton, openAgainButton;
    Ref<SceneObject> MissionReward_RootNode;
    Ref<Label> MissionReward_ProgressDescription;
    std::vector<Ref<SceneObject>> MissionReward_ProgressCheckmarks;
    Ref<SceneObject> MissionReward_ClaimButtonRoot;

    GrabBag bag;
    GrabBagMode mMode = Store;
    bool mIsTest = false;
    std::string mAdsPlacementType;
    /// The bag has been opened once, so the next one drops in faster.
    bool mQuickReveal = false;
    // PopRoutine reads it to decide whether to go back to the contract.
    bool hasClaimedContractBag = false;
    // It is active from the start of a reveal, or of a contract claim, until the routine ends.
    RoutineHandle opening;
    Hold heldToasts, heldCounters;
};

ScreenInfo MakeGrabBagSample() {
    MakeSamplePlayer();
    // The test flag makes the sample roll its contents locally, without a request.
    return ScreenInfo()
        .Add("grabbag", GrabBag(GrabBagDataManager::Instance().GetData("FanBag"), false))
        .Add("isTest", true);
}

}  // namespace

SCREEN("frontEnd_grabBag", GrabBagModalScript, MakeGrabBagSample);
