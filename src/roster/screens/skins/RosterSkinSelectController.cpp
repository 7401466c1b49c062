/*
 * Shows the looks of one wrestler as tiles next to a staged figure, and lets the player wear, try
 * on and buy them. PushRoutine stores the wrestler that the other methods read; after that,
 * shownLook holds what the figure wears, and Refresh redraws the texts and tiles from it. A tap on
 * a tile ends in OnSkinSelected, which changes the figure alone or asks the server first, while a
 * tap on a price plate goes through OnPlateTapped to a store, upsell or skin popup. When the focus
 * returns, skins that wait for their presentation come first, and boosts and tiles are redrawn
 * only if there are none.
 */
#include <algorithm>

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Plate.h"
#include "inventory/tables/BoostData.h"
#include "profile/SamplePlayer.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/inventory/NewSkinsStackManager.h"
#include "profile/tables/CurrencyData.h"
#include "roster/SkinAvailability.h"
#include "roster/UpgradePrompts.h"
#include "roster/UpgradeRequests.h"
#include "roster/tiles/RosterSkinSelectTileScript.h"
#include "store/StoreConfirmModals.h"
#include "store/tables/OffersData.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/stage/FrontEndWrestlerController.h"
#include "superstars/tables/looks/SkinData.h"
#include "superstars/tables/looks/SkinVisualData.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/Visibility.h"

namespace {

/// A list of boosts that has opened by itself closes after so many seconds.
constexpr float showBoostDuration = 2;

/// One boost that collecting looks earns.
class RosterSkinSelectBoostTileScript : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, boostStatus, boostDescription, activeColor, inactiveColor);
    }

    void Populate(const SkinBoostsData& row, int skinCount) {
        // The threshold is inclusive: a row with SkinCount 3 is active at 3 owned looks and still
        // asks for them at 2.
        const bool isActive = skinCount >= row.SkinCount;
        // AllowNull lets a row name a boost that the table lacks, so the pointer is tested before
        // its description is built.
        const BoostData* boost = BoostDataManager::Instance().GetData(row.BoostID, AllowNull);
        boostStatus->SetText(FillText(isActive ? "!!SKINS_ACTIVE" : "!!SKINS_REQUIRES", {row.SkinCount}));
        boostDescription->SetText(boost ? boost->GetBoostDescriptionForceUpdate(true) : "");
        boostDescription->SetColor(isActive ? activeColor : inactiveColor);
    }

private:
    Ref<Label> boostStatus, boostDescription;
    Color activeColor, inactiveColor;
};

/// The wardrobe of the wrestler "wrestler". A tap puts on a look that the player has, and tries on any other, which
/// changes only the figure on this stage.
class RosterSkinSelectController : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, stage, list, skinsOwned, currentSkinName, infoPanels, boostButton, boostList, boostContainer,
               boostTemplate);
        ACTIONS(f, OnClickViewMode, OnClickInfo, OnClickBoosts, OnClickNoBoosts);
    }

    Routine PushRoutine(ScreenInfo info) override {
        wrestler = info.Get<WrestlerPtr>("wrestler");
        // The wrestler has to be stored before this connection, because the handler runs Refresh,
        // which dereferences it.
        GRResourceData::Current().onProcessInventoryUpdate.Connect(this,
                                                                   &RosterSkinSelectController::OnInventoryChanged);
        ShowLook(wrestler->EquipedSkinVisual);
        // This also gives activeBoostCount its first value, against which OnFocus later compares.
        PopulateSkinBoosts();
        co_await UIScreen::PushRoutine(info);
    }

    void PostPush() override {
        UIScreen::PostPush();
        // Skins that were already waiting when the screen opened are presented as "auto", so none
        // of them is put on afterwards. The boosts open by themselves only when no presentation
        // covers them.
        if (!TryStartUnlockSequence(true)) FlashBoosts();
    }

    // A purchase brings the focus back twice: from its popup or from the store, and from its presentation.
    void OnFocus() override {
        UIScreen::OnFocus();
        // Leaving here keeps the old activeBoostCount. The focus that follows the presentation can
        // then still notice a boost that the new skin has activated.
        if (TryStartUnlockSequence(false)) return;
        // The old count must be read first, since PopulateSkinBoosts counts again from 0. Going
        // from 1 active boost to 2 opens the list for a moment.
        const int activeBefore = activeBoostCount;
        PopulateSkinBoosts();
        if (activeBoostCount != activeBefore) FlashBoosts();
        Refresh();
        // The exchange empties the field, so a later focus does not put the same look on again.
        // OnSkinSelected applies its usual checks, so a locked wrestler gets the message instead
        // of the look.
        if (const SkinVisualData* look = std::exchange(lookAfterUnlock, nullptr)) OnSkinSelected(look);
    }

    // While the panels are hidden, going back only brings them back; the screen itself closes on
    // the next call.
    void Back() override { infoPanels->IsVisible() ? UIScreen::Back() : OnClickViewMode(); }

private:
    // One look counts as owned even without any acquired id, so two ids give 3. The label and the
    // boost thresholds both use this number.
    int GetOwnedCount() const { return static_cast<int>(wrestler->acquiredSkinIDs.size()) + 1; }

    // Only texts and tiles follow an inventory change; the figure and the boosts stay as they are.
    void OnInventoryChanged(bool) { Refresh(); }

    void ShowLook(const SkinVisualData* look) {
        // This comes before Refresh, which compares shownLook with the equipped look and with each
        // tile. The wrestler's own equipped look is not changed here.
        shownLook = look;
        stage->SpawnWrestlerModel(wrestler, look);
        Refresh();
    }

    void Refresh() {
        // This is a copy, so sorting it leaves the order in the shared group data alone. The
        // stable sort keeps looks of equal display order in their table order.
        std::vector<const SkinVisualData*> looks = wrestler->Form->SSGroup->SkinVisuals;
        std::ranges::stable_sort(looks, SkinDataManager::SortByDisplayOrder);
        skinsOwned->SetText(fmt::format("{}/{}", GetOwnedCount(), looks.size()));
        const char* sentence = shownLook == wrestler->EquipedSkinVisual ? "!!SKINS_CURRENT" : "!!SKINS_TRYING_ON";
        const std::string name = shownLook ? QelLocalization::Get(shownLook->SkinName.GetKey()) : "";
        currentSkinName->SetText(FillText(sentence, {{"gear_name", name}}));
        list->Show<RosterSkinSelectTileScript>(
            looks, [this](RosterSkinSelectTileScript& tile, const SkinVisualData* look) {
                tile.Populate(wrestler, look, {this, &RosterSkinSelectController::OnSkinSelected},
                              {this, &RosterSkinSelectController::OnPlateTapped});
                tile.SetSelected(look == shownLook);
            });
    }

    // Wearing and buying

    void OnSkinSelected(const SkinVisualData* look) {
        // The state is looked up at each tap, since a look may have been acquired after the tiles
        // were drawn.
        const bool isAcquired = SkinAvailability::Of(*look).state == SkinAvailability::State::Acquired;
        // A look that is not owned, or is worn already, needs no request. This stands before the
        // lock check, so a locked wrestler can still try looks on.
        if (!isAcquired || look == wrestler->EquipedSkinVisual) return ShowLook(look);
        if (wrestler->IsSkinLocked()) {
            SimplePopupController::Instance()->ShowMessage("!!SKINS_SUPERSTAR_LOCKED_TITLE",
                                                           "!!SKINS_SUPERSTAR_LOCKED_BODY");
            return;
        }
        StartRoutine(SetSkin(look));
    }

    Routine SetSkin(const SkinVisualData* look) {
        const ServerOp op = UpgradeRequests::WearSkin(wrestler, *look);
        co_await op->SendAndBlock();
        // After a refusal the figure and shownLook stay as they were.
        if (!op->succeeded) co_return;
        // A skin that has been worn no longer counts as new.
        NewSkinsStackManager::Instance()->Remove(look->GetSkinDataID());
        ShowLook(look);
    }

    void OnPlateTapped(const SkinVisualData* look) {
        const SkinAvailability availability = SkinAvailability::Of(*look);
        // An offer wins over the skin's own price, even when the state is Purchasable.
        if (availability.offer)
            return StoreConfirmModals::Show(StoreOrder::Of(availability.offer), {},
                                            {{ProposalLocationType::roster, "skin"}});
        if (availability.state != SkinAvailability::State::Purchasable) return OpenModal(look);

        // The skin row is read only past the Purchasable check above.
        const SkinData& skin = *availability.skin;
        // With a cost of 100, holding 99 is short and holding 100 is not.
        const bool isShort = GRResourceData::Current().GetCurrencyAmount(skin.Currency->ID) < skin.Cost;
        // Only missing shards lead to the upsell popup. A shortage of another currency is left to
        // WhenAffordable below.
        if (isShort && skin.Currency->CurrencyCategory == CurrencyCategoryEnum::SkinShardToken) {
            const bool isPremium = skin.Currency->ID == "SkinShardPremium";
            return UIManager::Instance()->QueuePush("frontEnd_skin_upsell",
                                                    ScreenInfo().Add("cost", skin.Cost).Add("isPremium", isPremium));
        }
        // Nothing is bought at this point: the callback opens the popup whose button sends the
        // purchase.
        UpgradePrompts::WhenAffordable(skin.Currency->ID, skin.Cost, {this, [this, look] { OpenModal(look); }});
    }

    void OpenModal(const SkinVisualData* look) {
        UIManager::Instance()->QueuePush("frontEnd_skin_modal",
                                         ScreenInfo().Add("wrestler", wrestler).Add("skinVisual", look));
    }

    /// A skin that has arrived while the screen was open is put on after its presentation.
    bool TryStartUnlockSequence(bool isAuto) {
        const auto ids = NewSkinsStackManager::Instance()->GetSkinIDsForUnlockPresentation(wrestler->Form->SSGroupID);
        // The result tells callers whether a presentation has been queued, in which case they
        // leave their own redrawing for later.
        if (ids.empty()) return false;
        // If several skins arrived together, all are presented but only the first is remembered to
        // be put on.
        if (!isAuto) lookAfterUnlock = SkinDataManager::Instance().GetData(ids.front())->SkinVisual;
        UIManager::Instance()->QueuePush("frontEnd_skin_unlock_presentation",
                                         ScreenInfo().Add("skinIDs", ids).Add("isAuto", isAuto));
        return true;
    }

    // Boosts

    void PopulateSkinBoosts() {
        const auto rows =
            SkinBoostsDataManager::Instance().GetBoostsOfGivenBoostGroupID(wrestler->Form->SSGroup->SkinBoostGroupID);
        // The rows are built anew on each call, so the old tiles and the old count have to go
        // first, or both would add up.
        boostContainer->DestroyChildren();
        activeBoostCount = 0;
        for (const SkinBoostsData* row : rows) {
            boostTemplate.Instantiate(boostContainer)->Populate(*row, GetOwnedCount());
            // The comparison adds 1 or 0 and must match the test in the tile's Populate.
            // Thresholds 2, 4 and 6 with 4 looks owned give 2.
            activeBoostCount += GetOwnedCount() >= row->SkinCount;
        }
        // FlashBoosts reads this flag too, so a group without boosts never opens an empty list by
        // itself.
        boostButton->SetInteractable(!rows.empty());
    }

    void ShowSkinBoosts(bool isShown) {
        // A pending automatic close is dropped first; otherwise it could shut a list that the
        // player has just opened by hand.
        hideBoostRoutine.Stop();
        boostList->SetVisible(isShown);
        boostButton->GetComponentInChildren<Plate>()->SetCaption(isShown ? "!!SKINS_HIDE_BOOSTS"
                                                                         : "!!SKINS_VIEW_BOOSTS");
    }

    void FlashBoosts() {
        if (!boostButton->IsInteractableSelf()) return;
        ShowSkinBoosts(true);
        // The handle is stored after ShowSkinBoosts, which stops whatever routine the handle held
        // before.
        hideBoostRoutine = StartRoutine(HideBoostsLater());
    }

    Routine HideBoostsLater() {
        co_await Seconds(showBoostDuration);
        ShowSkinBoosts(false);
    }

    void OnClickBoosts() { ShowSkinBoosts(!boostList->IsVisible()); }
    void OnClickNoBoosts() { ToolTip::Explain(boostButton->GetObject(), "!!SKIN_NO_BOOSTS"); }
    void OnClickInfo(Ref<SceneObject> plate) { ToolTip::Explain(*plate, "!!SKINS_INFO"); }
    void OnClickViewMode() { infoPanels->SetVisible(!infoPanels->IsVisible()); }

    Ref<FrontEndWrestlerController> stage;
    Ref<TileList> list;
    Ref<Label> skinsOwned, currentSkinName;
    /// They are hidden while the player only looks at the figure.
    Ref<FadeVisibility> infoPanels;
    Ref<Button> boostButton;
    Ref<FadeVisibility> boostList;
    Ref<SceneObject> boostContainer;
    TemplateRef<RosterSkinSelectBoostTileScript> boostTemplate;

    WrestlerPtr wrestler;
    // The look on the figure, which differs from the equipped one while the player tries something
    // on.
    const SkinVisualData* shownLook = nullptr;
    // Set when a presentation is queued on focus, and used up by the next focus that finds nothing
    // to present; null means there is nothing to put on.
    const SkinVisualData* lookAfterUnlock = nullptr;
    int activeBoostCount = 0;
    RoutineHandle hideBoostRoutine;
};

ScreenInfo MakeRosterSkinSelectSample() {
    return ScreenInfo().Add("wrestler", MakeSamplePlayer().GetWrestler("CH_oma"));
}

}  // namespace

COMPONENT(RosterSkinSelectBoostTileScript);
SCREEN("frontEnd_roster_skin_select", RosterSkinSelectController, MakeRosterSkinSelectSample);
