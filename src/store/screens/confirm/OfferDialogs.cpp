// The dialogs of what the store advertises: an offer or a pack, and a wrestler's shards.

#include "core/gates/FeatureSwitches.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/canvas/Image.h"
#include "engine/ornaments/Bar.h"
#include "engine/routines/Waits.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "loot/tiles/CharacterRewardItem.h"
#include "profile/save/Saved.h"
#include "profile/tables/RecipeData.h"
#include "store/SampleStore.h"
#include "store/offers/OffersDataManager.h"
#include "store/rules/StoreSaveData.h"
#include "store/screens/confirm/StoreDialog.h"
#include "store/tables/StoreData.h"
#include "store/tiles/OfferHero.h"
#include "store/tiles/SaleLabels.h"
#include "store/tiles/StoreOfferBonusTile.h"
#include "superstars/tables/PosterData.h"
#include "ui/framework/screens/Screens.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/Countdown.h"
#include "ui/parts/PricePlate.h"

namespace {

using SaleLabels::ShowOnParent;

/// The fill of a piggy bank, and how much is still to be won.
class PiggyBankPanel : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, bankImage, bankTitle, bankDescription, bankFill, bankValues);
    }

    void Show(const OffersData& bank) {
        // Has to be above zero, as the fill is divided by it below; OfferDetailModal checks that
        // before it calls Show. At least one bonus is needed too, because the first lends its icon
        // to the texts.
        const int full = bank.FullAmount();
        const std::string icon = bank.bonuses.front().GetIconPath();
        const bool isFull = bank.IsOfferFull();
        bankImage->SetSprite(Sprite::Load(isFull ? "UI/PiggyBank/bank#full" : "UI/PiggyBank/bank"));
        bankTitle->SetText(isFull ? QelLocalization::Get("!!OFFERS_SBL_PIGGY_BANK_DESC_FULL") : bank.StoreItemTagline);
        // A full bank names its whole amount, any other what is still missing: with 400 of 1000
        // the text gets 600, the bar stands at 0.4 and the values read 400 / 1000.
        bankDescription->SetText(isFull
                                     ? FillText("!!OFFERS_SBL_PIGGY_BANK_PROGRESS_FULL", {icon, full})
                                     : FillText("!!OFFERS_SBL_PIGGY_BANK_PROGRESS", {icon, full - bank.CurrentFill}));
        // Both sides are cast first, since dividing whole numbers would leave the bar at 0 until
        // the bank is full.
        bankFill->SetFillAmount(static_cast<float>(bank.CurrentFill) / static_cast<float>(full));
        bankValues->SetText(FillText("<sprite=\"{0}\"> {1} / {2}", {icon, bank.CurrentFill, full}));

        Analytics::TrackPiggyBankAction("view");
        PiggyBankSaveData& saved = Saved<PiggyBankSaveData>();
        // Looking at the bank here settles a pending forced showing. The profile is saved only in
        // that case, not on each view.
        if (!saved.ShouldForceShow()) return;
        saved.ForceShowBankStatus = PiggyBankSaveData::ForceShownStatus::CompleteShown;
        PlayerInfoScript::SaveGR();
    }

private:
    Ref<Image> bankImage;
    Ref<Label> bankTitle, bankDescription;
    Ref<Bar> bankFill;
    Ref<Label> bankValues;
};

/// Shows all that its "order" brings, and sells it: an offer, a piggy bank or a pack for money.
class OfferDetailModal : public StoreDialog {
public:
    void Describe(Fields& f) override {
        StoreDialog::Describe(f);
        FIELDS(f, goodsArea, hero, promotion, stockText, tagline, power, goodsList, bank, timer);
        ACTIONS(f, OnBuyRefused);
    }

    void OnFrame() override {
        // Without an end the dialog stays open. Once the end has passed, Back is called on every
        // frame that the dialog still lasts, so one refusal doesn't keep it open for good. The
        // time is the server's, so the clock of the device has no say.
        if (end && QZUtils::ServerTimeUtc() >= *end) Back();
    }

private:
    void Populate(const ScreenInfo& info) override {
        const StoreOrder order = info.Get<StoreOrder>("order");
        orders = {order};
        const OfferPtr offer = order.offer;
        SetTitle(order.GetName());

        // A bank whose full amount is zero is shown as ordinary goods, which keeps the division in
        // PiggyBankPanel from meeting a zero.
        const bool isBank = offer && offer->OfferType == OfferTypeEnum::PiggyBank && offer->FullAmount() > 0;
        bank->GetObject().SetActive(isBank);
        goodsArea->SetActive(!isBank);
        isBank ? bank->Show(*offer) : ShowGoods(order);
        // Only a bank can block the button, until it is full. `offer` is known to exist when
        // `isBank` is true, so the second half needs no check of its own.
        buyButton->GetComponent<Button>()->SetInteractable(!isBank || offer->IsOfferFull());

        // The countdown and OnFrame use the same end, so the dialog goes when the timer shown has
        // run out.
        end = SaleLabels::FindEnd(order);
        SaleLabels::ShowCountdown(*timer, end);
    }

    void ShowGoods(const StoreOrder& order) {
        // Null for a pack sold for money; the texts then come from `order.package`, and there is
        // no promotion.
        const OfferPtr offer = order.offer;
        hero->Show(order);
        power->Show(order);
        ShowOnParent(*promotion, offer ? offer->StoreItemPromotion : "");
        ShowOnParent(*stockText, order.DescribeStock());
        const std::string& description = offer ? offer->StoreItemDescription : order.package->Description;
        const std::string& shortText = offer ? offer->StoreItemTagline : order.package->Tagline;
        // The description is preferred, and the tagline fills in when it is empty.
        tagline->SetText(description.empty() ? shortText : description);

        goodsList->DestroyChildren();
        const std::vector<RewardEntry> goods = order.GetGoods();
        // Relies on GetGoods putting the gifts last and including all of them; otherwise the wrong
        // tiles would be marked, or the unsigned subtraction would wrap. Five goods with two gifts
        // give 3, so the tiles at 3 and 4 are gifts. A pack gives the full size, and none is
        // marked.
        const size_t firstGift = goods.size() - (offer ? offer->gifts.size() : 0);
        for (size_t i = 0; i < goods.size(); ++i) StoreOfferBonusTile::Add(goodsList, goods[i], i >= firstGift);
    }

    void OnBuyRefused() { Screens::Refuse("!!PIGGY_BANK_NOT_FULL"); }

    Ref<SceneObject> goodsArea;
    Ref<OfferHero> hero;
    Ref<Label> promotion, stockText, tagline;
    Ref<OfferPowerSlot> power;
    Ref<SceneObject> goodsList;
    Ref<PiggyBankPanel> bank;
    Ref<Countdown> timer;

    /// The dialog closes then, unless it is being paid.
    std::optional<DateTime> end;
};

/// Sells the shards of its "order", which is an offer of the season store, and fills the wrestler's bar with them.
class CharacterShardModal : public StoreDialog {
public:
    void Describe(Fields& f) override {
        StoreDialog::Describe(f);
        FIELDS(f, hero, shardTile, stockText, question, power);
    }

private:
    void Populate(const ScreenInfo& info) override {
        const StoreOrder order = info.Get<StoreOrder>("order");
        orders = {order};
        // Only the first of the goods is sold as shards here, and `at` throws if the order brings
        // none. The dialog also reads `order.offer` unchecked, so it can't be opened with a pack.
        shards = order.GetGoods().at(0);
        // Without a poster the name of the item itself is used, in the question as well as in the
        // title.
        const PosterData* poster = OfferHero::FindPoster(shards);
        const std::string name = poster ? QelLocalization::Get(poster->Name) : shards.GetItemName();
        // A name given to the offer replaces the wrestler's in the title only; the question keeps
        // the wrestler's.
        SetTitle(order.offer->StoreItemName.empty() ? name : order.offer->StoreItemName);
        question->SetText(FillText("!!BUY_CHARACTER_PIECES", {"A3122E", shards.Amount, name}));
        ShowOnParent(*stockText, order.DescribeStock());

        const bool showsWrestler = FeatureSwitches::SeparatedTicketStore();
        hero->GetObject().SetActive(showsWrestler);
        // The power slot starts switched off in either case, and is asked to show the order only
        // together with the wrestler.
        power->GetObject().SetActive(false);
        if (showsWrestler) {
            hero->Show(order);
            power->Show(order);
        }
        GRResourceData::Current().TrackCurrentShardAmounts();
        // Has to be read before the sale. Celebrate builds the bar from this amount plus the
        // shards bought, and a balance read afterwards would count them twice.
        heldBefore = GRResourceData::Current().GetCurrencyAmount(shards.GetItemID());
        // Shows the bar as it stands now, with nothing obtained and nobody waiting for it.
        FillTile(0, {});
    }

    Routine Celebrate() override {
        hero->Cheer();
        // The routine goes on only when the tile has answered `filled`, so the dialog doesn't move
        // on in the middle of the filling.
        co_await Answer([this](Completion filled) { FillTile(shards.Amount, filled); });
    }

    void FillTile(int obtained, Completion filled) {
        shardTile->createdStatus = CharacterRewardItem::CreatedStatus::Store;
        // Set ahead of Populate, so that the tile works from the amount held before the sale. With
        // 30 held and 10 sold, the first call passes 30 and 0 and holds the processing back; the
        // one from Celebrate passes 30 and 10 and lets it run.
        shardTile->overrideCharacterData = CharacterRewardItem::CharacterData{
            .ID = shards.GetItemID(),
            .ShardsNeeded = RecipeDataManager::Instance().GetRecipeFromCurrency(shards.GetItemID()).shardCount,
            .ShardsOwned = heldBefore,
            .ShardsObtained = obtained,
            .DeferProcessing = obtained == 0};
        shardTile->Populate(shards, filled);
    }

    Ref<OfferHero> hero;
    Ref<CharacterRewardItem> shardTile;
    Ref<Label> stockText, question;
    Ref<OfferPowerSlot> power;

    RewardEntry shards;
    // Stays fixed from Populate on, so both calls of FillTile start the bar at the same point.
    int heldBefore = 0;
};

ScreenInfo MakeSample(std::string_view offerId) {
    SampleStore::Ensure();
    return ScreenInfo().Add("order", StoreOrder::Of(OffersDataManager::Instance()->FindOffer(offerId)));
}

ScreenInfo MakeOfferSample() {
    return MakeSample("Storm");
}

ScreenInfo MakeShardSample() {
    // Has to name an offer that brings shards, since the dialog looks up their recipe to size the
    // bar.
    return MakeSample("Offer_Season_diva");
}

}  // namespace

COMPONENT(PiggyBankPanel);
SCREEN("frontEnd_store_detail", OfferDetailModal, MakeOfferSample);
SCREEN("frontEnd_store_shards", CharacterShardModal, MakeShardSample);
