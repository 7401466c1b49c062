#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "profile/tables/CurrencyData.h"
#include "resources/loading/ShowPicture.h"
#include "social/factions/AllianceManager.h"
#include "social/factions/FactionActions.h"
#include "social/factions/SampleFaction.h"
#include "social/factions/tables/AllianceLogoData.h"
#include "social/factions/tiles/FactionTiles.h"
#include "store/Upsell.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/PricePlate.h"

namespace {

using LogoCallback = Callback<const AllianceLogoData*>;

/// Shows all crests, and hands the chosen one to whoever has asked. A faction can buy some of them here.
class FactionChooseLogoController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, chosenLogoText, chosenLogoImage, logoLockedText, list, buyButton, useButton);
        ACTIONS(f, OnTileSelected, OnClickBuy, OnClickConfirm);
    }

    Routine PushRoutine(ScreenInfo info) override {
        onSelectLogo = info.Get<LogoCallback>("chooseLogoCallback");
        std::vector<const AllianceLogoData*> logos;
        std::ranges::copy(AllianceLogoDataManager::Instance().GetDatabase(), std::back_inserter(logos));
        std::ranges::sort(logos, {}, &AllianceLogoData::Index);
        list->Show<FactionLogoTileController>(
            std::move(logos), [this](auto& tile, const AllianceLogoData* each) { tile.Populate(each, each == logo); });
        SetSelectedFactionLogo(info.Get<const AllianceLogoData*>("logoData"));
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    void SetSelectedFactionLogo(const AllianceLogoData* newLogo) {
        logo = newLogo;
        chosenLogoText->SetTemplateText(logo->Name);
        ShowPicture(logo->Filename, chosenLogoImage);
        list->Refresh();

        const AllianceData& wearer = FactionLogoTileController::GetWearer();
        const bool isUnlocked = logo->IsUnlocked(wearer.Level);
        const bool isAvailable = wearer.IsLogoAvailable(logo->Filename);
        // Nobody can buy anything for a faction that he has yet to found.
        const bool isForSale = isUnlocked && !isAvailable && AllianceManager::Instance()->GetPlayerAlliance();
        std::string obstacle(Trim(logo->GetRequirements()));
        if (isUnlocked) obstacle = isAvailable || isForSale ? "" : QelLocalization::Get("!!FACTION_LOGO_BUY_LATER");
        logoLockedText->SetText(obstacle);
        useButton->GetObject().SetActive(!isForSale);
        useButton->SetInteractable(isAvailable);
        buyButton->GetObject().SetActive(isForSale);
        if (isForSale) buyButton->SetPrice(logo->Cost.CurrencyID, logo->Cost.CurrencyAmount);
    }

    void OnTileSelected(Ref<FactionLogoTileController> tile) { SetSelectedFactionLogo(tile->GetLogo()); }

    void OnClickBuy() {
        const UpsellJob price{.currencyId = logo->Cost.CurrencyID,
                              .amountCost = logo->Cost.CurrencyAmount,
                              .actionText = "!!CURRENCY_CASH_FACTION_LOGO_PURCHASE",
                              .analytics = {ProposalLocationType::faction, "purchase_logo"}};
        price.Start(Completion(this, [this](Outcome outcome) {
            if (outcome == Outcome::Done && !buying.IsActive()) buying = StartRoutine(Buy());
        }));
    }

    Routine Buy() {
        const auto op = FactionActions::MakeChange(SyndicatePurchaseLogoRequest{logo->ID});
        co_await op->SendAndBlock();
        if (op->succeeded) OnClickConfirm();
    }

    void OnClickConfirm() {
        onSelectLogo(logo);
        CloseScreen();
    }

    Ref<Label> chosenLogoText, logoLockedText;
    Ref<Image> chosenLogoImage;
    Ref<TileList> list;
    Ref<PricePlate> buyButton;
    Ref<Button> useButton;

    LogoCallback onSelectLogo;
    const AllianceLogoData* logo = nullptr;
    RoutineHandle buying;
};

ScreenInfo MakeLogosSample() {
    MakeSampleFaction();
    return ScreenInfo()
        .Add("logoData", AllianceLogoDataManager::Instance().GetDefaultLogoData())
        .Add("chooseLogoCallback", LogoCallback());
}

}  // namespace

SCREEN("frontEnd_allianceChooseLogo", FactionChooseLogoController, MakeLogosSample);
