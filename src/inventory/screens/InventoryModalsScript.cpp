#include "core/params/MiscParams.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Plate.h"
#include "frontend/links/DeepLinkManager.h"
#include "inventory/ItemUse.h"
#include "inventory/tiles/ItemInfo.h"
#include "inventory/tiles/RegrowthCountdown.h"
#include "loot/rules/RewardEntry.h"
#include "modes/pve/ItemFinder.h"
#include "profile/SamplePlayer.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "resources/loading/ShowPicture.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Describes one item, and leads to where it is used and found. `InventoryModals` opens it with "inventoryData" (a
/// `const CurrencyData*`) and "amount", or with "inventorySpriteODLPath", "inventoryTitle" and "inventoryDesc".
/// "no_buttons" hides the plates.
class InventoryModalsScript : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, picture, amount, timer, ItemDescription, buttons, ButtonFind, ButtonGetMore, ButtonUse);
        ACTIONS(f, OnTapFind, OnClickGetMore, OnClickUse);
    }

    Routine PushRoutine(ScreenInfo info) override {
        findId.clear();
        use.reset();
        ButtonGetMore->SetActive(false);
        amount->SetText("");
        timer->Show(nullptr);
        if (info.KeyExists("inventoryData")) {
            ShowCurrency(*info.Get<const CurrencyData*>("inventoryData"), info.TryGet<int>("amount"));
        } else {
            Show(info.Get<std::string>("inventorySpriteODLPath"), info.Get<std::string>("inventoryTitle"),
                 info.Get<std::string>("inventoryDesc"));
        }
        ShowButtons(info.TryGet<bool>("no_buttons"));
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    void Show(const std::string& picturePath, const std::string& title, const std::string& description) {
        ShowPicture(picturePath, picture);
        SetTitle(title);
        ItemDescription->SetTemplateText(description);
    }

    void ShowCurrency(const CurrencyData& currency, int count) {
        Show(currency.IconTexture, currency.CurrencyName(count), ItemInfo::Describe(InventoryItem(&currency)));
        use = ItemUse::Find(currency);
        const bool isConsumable = currency.CurrencyCategory == CurrencyCategoryEnum::Consumable;
        if (!isConsumable) findId = currency.ID;
        ButtonGetMore->SetActive(isConsumable);
        // One trick needs no number.
        if (count > (isConsumable ? 1 : 0)) amount->SetText("x" + ItemInfo::FormatAmount(count));
        // Elsewhere the amount is that of a prize, and says nothing about the player's bank.
        const Ref<UIScreen> below = UIManager::Instance()->TopScreen();
        if (below && below->GetTemplateShortName() == "frontEnd_inventory_grid") timer->Show(&currency);
    }

    void ShowButtons(bool noButtons) {
        const bool isAfterPull = static_cast<bool>(UIManager::Instance()->GetScreen("frontEnd_gacha_result"));
        buttons->SetActive(!noButtons);
        ButtonFind->SetActive(!findId.empty() && !isAfterPull);
        ButtonUse->SetActive(use.has_value());
        if (use) ButtonUse->GetComponentInChildren<Plate>()->SetCaption(use->caption);
    }

    void OnTapFind() { ItemFinder::OpenFindPopup(findId); }

    void OnClickGetMore() {
        DeepLinkManager::HandleOnDeepLinkRequested(
            "grindle://dat.Action.grabbag/" + MiscParams::GrabBagUpSell_Consumable(), true);
    }

    void OnClickUse() {
        use->go();
        Close();
    }

    Ref<Image> picture;
    Ref<Label> amount, ItemDescription;
    Ref<RegrowthCountdown> timer;
    Ref<SceneObject> buttons, ButtonFind, ButtonGetMore, ButtonUse;

    /// The item that the find plate looks for; empty for none.
    std::string findId;
    std::optional<ItemUse> use;
};

ScreenInfo MakeInventoryModalsSample() {
    MakeSamplePlayer();
    return ScreenInfo()
        .Add("inventoryData", CurrencyDataManager::Instance().GetData(CurrencyIds::SkinShardToken))
        .Add("amount", 120);
}

}  // namespace

SCREEN("frontEnd_inventory_modal", InventoryModalsScript, MakeInventoryModalsSample);
