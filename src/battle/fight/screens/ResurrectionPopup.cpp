/*
 * Shows a popup that offers a fallen wrestler's revival for hard currency and reports the answer
 * through a Completion. PushRoutine fills the parts from the given ScreenInfo. Yes leads to
 * Resurrect, either directly or by way of an upsell when the balance is short, and Resurrect
 * checks the balance again before it accepts. Closing without that fails the Completion.
 */
#include "battle/fight/rules/RevivalOffer.h"
#include "battle/fight/screens/FightScreens.h"
#include "core/text/FillText.h"
#include "engine/base/WhenDone.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "loot/rules/RewardEntry.h"
#include "profile/PlayerInfoScript.h"
#include "profile/tables/CurrencyData.h"
#include "store/Upsell.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/stage/CharacterLoader.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/PricePlate.h"

namespace {

/// Offers the revival of its parameter "Offer" for the "Wrestler" who fell last. The `Completion` "Accepted" is done
/// when the player wants it and can pay; whoever asked then charges him.
class ResurrectionPopup : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, figure, xpLabel, lootImages, costPlate, balanceLabel);
        ACTIONS(f, YesClicked, NoClicked);
    }

    Routine PushRoutine(ScreenInfo info) override {
        offer = info.Get<RevivalOffer>("Offer");
        // Unlike the offer and the wrestler, this one may be missing: the sample below passes
        // none.
        accepted = info.TryGet<Completion>("Accepted");
        figure->Load(*info.Get<std::shared_ptr<const WrestlerItem>>("Wrestler"));
        xpLabel->SetText(FillText("!!FIGHT_XP_GAIN", {offer.xp}));
        // A lootCount of 2 shows images 0 and 1 and hides the rest. A count above the number of
        // images shows them all. The comparison is by value, even if one side is signed and the
        // other is not.
        for (size_t i = 0; i < lootImages.size(); ++i) lootImages[i]->SetActive(std::cmp_less(i, offer.lootCount));
        ShowPrice();
        co_await PopupContentScreen::PushRoutine(info);
    }

    void OnFocus() override {
        // The balance may have changed while something else had the focus, such as a purchase, so
        // the price and balance are drawn again.
        ShowPrice();
        PopupContentScreen::OnFocus();
    }

    // The frame's close button and the back key end up here too. After `Resurrect` the answer has been given.
    void CloseScreen() override {
        accepted.Fail();
        PopupContentScreen::CloseScreen();
    }

private:
    static int GetBalance() { return GRResourceData::Current().GetCurrencyAmount(CurrencyIds::HardCurrency); }
    bool CanPay() const { return GetBalance() >= offer.cost; }

    void ShowPrice() {
        costPlate->SetPrice(CurrencyIds::HardCurrency, offer.cost, CanPay());
        // A reward of one unit is built only to learn the path of the currency's icon.
        const std::string icon = RewardEntry(CurrencyIds::HardCurrency, 1).GetIconPath();
        balanceLabel->SetText(FillText("!!OUT_OF_MOVES_BALANCE", {icon, GetBalance()}));
    }

    void YesClicked() {
        if (CanPay()) return Resurrect();
        // The upsell is given the full price and not the missing part: with a cost of 15 and a
        // balance of 5, it gets 15.
        const UpsellJob diamonds{.currencyId = CurrencyIds::HardCurrency,
                                 .amountCost = offer.cost,
                                 .actionText = "!!CURRENCY_CASH_CONTINUE_BATTLE",
                                 .analytics = {ProposalLocationType::battle, "revive"}};
        diamonds.Start(WhenDone(this, [this] { Resurrect(); }));
    }

    void NoClicked() { CloseScreen(); }

    void Resurrect() {
        // The upsell may end after the popup has begun to close, or with the balance still too
        // low, so both are checked here again.
        if (IsClosing() || !CanPay()) return;
        // Done has to come before CloseScreen, which would otherwise fail the Completion first.
        accepted.Done();
        CloseScreen();
    }

    Ref<CharacterLoader> figure;
    Ref<Label> xpLabel;
    std::vector<Ref<SceneObject>> lootImages;
    Ref<PricePlate> costPlate;
    Ref<Label> balanceLabel;

    RevivalOffer offer;
    Completion accepted;
};

ScreenInfo MakeResurrectionSample() {
    ScreenInfo info = FightScreens::MakeSample();
    // The sample state must be filled before this reads the first wrestler of its team.
    const std::shared_ptr<const WrestlerItem> fallen = GameStateData::Current().PlayerWrestlers[0];
    return info.Add("Offer", RevivalOffer{.cost = 15, .xp = 60, .lootCount = 2}).Add("Wrestler", fallen);
}

}  // namespace

SCREEN("battle_resurrection_popup", ResurrectionPopup, MakeResurrectionSample);
