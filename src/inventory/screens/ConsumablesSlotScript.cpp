#include "core/params/MiscParams.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/templates/TemplateRef.h"
#include "frontend/navigation/TopMenuController.h"
#include "inventory/ConsumableSelectionManager.h"
#include "inventory/tables/ConsumableData.h"
#include "inventory/tiles/ConsumableTileScript.h"
#include "loot/bags/GrabBagManager.h"
#include "loot/bags/GrabBagPopup.h"
#include "profile/PlayerInfoScript.h"
#include "roster/SampleRoster.h"
#include "roster/UpgradePrompts.h"
#include "roster/tiles/cards/CharacterBladeScript.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// So many cards fit beside the class wheel; more are shrunk.
constexpr float cardsInRow = 4;
/// The room that the class wheel takes, in cards.
constexpr float wheelWidth = 0.8f;
/// At full size the cards are taller than the room above the paper.
constexpr float largestCardScale = 0.8f;

int GetHeld(const ConsumableData* consumable) {
    return GRResourceData::Current().GetCurrencyAmount(consumable->CurrencyID);
}

/// One wrestler of the coming fight. His card is too small for buttons of its own, so it is tapped as a whole.
class ConsumablesWrestlerItemScript : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, card, heroFrameBaseColor, fadedColor);
    }

    void Populate(WrestlerPtr wrestler, bool isOpponent, int slot) {
        card->Populate(std::move(wrestler), isOpponent, slot);
        card->SetButtonsInteractable(false);
        if (!isOpponent) card->RecolorFrame(heroFrameBaseColor);
    }

    void SetFaded(bool isFaded) { card->SetPortraitTint(isFaded ? fadedColor : Color::White()); }
    void ShowMoves() { card->OnClickMovesInfo(); }

private:
    Ref<CharacterBladeScript> card;
    Color heroFrameBaseColor, fadedColor;
};

/// Where the player packs the consumables for the coming fight. Its parameters "PlayerWrestlerCount" and
/// "OppWrestlerCount" say how many of each side are shown. A choice changes the profile's selection at once.
class ConsumablesSlotScript : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, lineUps, bladeGridHero, bladeGridOpp, bladeTemplate);
        FIELDS(f, EquippedConsumableTiles, description, scroller);
        ACTIONS(f, OnClickConsumable, OnClickWrestler, OnClickClassWheel, OnClickGetMore, OnClickContinue);
    }

    Routine PushRoutine(ScreenInfo info) override {
        const GameStateData& battle = GameStateData::Current();
        const int opponents = info.KeyExists("OppWrestlerCount") ? info.Get<int>("OppWrestlerCount") : INT_MAX;
        PopulateWrestlers(battle.PlayerWrestlers, info.TryGet<int>("PlayerWrestlerCount"), false);
        PopulateWrestlers(battle.OpponentWrestlers, opponents, true);
        const float fit = (cardsInRow + wheelWidth) / (std::max<float>(cards.size(), cardsInRow) + wheelWidth);
        lineUps->SetLocalScale(Vec3(std::min(fit, largestCardScale)));
        PopulateConsumables();
        co_await UIScreen::PushRoutine(info);
    }

    void OnFocus() override {
        UIScreen::OnFocus();
        ConsumableSelectionManager::CleanSelectedConsumables();
        ConsumableSelectionManager::AutoEquipConsumables();
        PopulateConsumables();
    }

    void Back() override {
        if (!ConsumableSelectionManager::HasAnyUselessSelections()) return UIScreen::Back();
        UpgradePrompts::Warn(DisableWarningType::Consumable, "!!CONSUMABLE_USELESS_WARNING_CONFIRM_TITLE",
                             "!!CONSUMABLE_USELESS_WARNING_CONFIRM_DESC", {this, [this] { UIScreen::Back(); }});
    }

private:
    void PopulateWrestlers(const GameStateData::Team& team, int count, bool isOpponent) {
        for (int slot = 0; slot < std::min<int>(count, team.size()); ++slot) {
            if (!team[slot]) continue;
            cards.push_back(bladeTemplate.Instantiate(isOpponent ? bladeGridOpp : bladeGridHero));
            cards.back()->Populate(team[slot], isOpponent, slot);
        }
    }

    /// Fades all other cards; with none, no card is faded.
    void SetSSHighlighted(Ref<ConsumablesWrestlerItemScript> highlighted) {
        for (const Ref<ConsumablesWrestlerItemScript> card : cards) card->SetFaded(highlighted && card != highlighted);
    }

    void OnClickWrestler(Ref<ConsumablesWrestlerItemScript> card) {
        SetSSHighlighted(card);
        card->ShowMoves();
    }

    void OnClickClassWheel() { UIManager::Instance()->QueuePush("all_rps_popup"); }

    void PopulateConsumables() {
        ConsumableSelectionManager::FillSelectionsToMax();
        ShowSlots(0);
        ShowInventoryList();
    }

    void ShowSlots(int slotToSelect) {
        selectedSlot = slotToSelect;
        for (int slot = 0; slot < std::ssize(EquippedConsumableTiles); ++slot) {
            const std::string id = ConsumableSelectionManager::GetSelectedId(slot);
            ConsumableTileScript& tile = *EquippedConsumableTiles[slot];
            tile.Populate(ConsumableDataManager::Instance().GetData(id, AllowNull), ConsumableTileMode::EquipSlot,
                          slot);
            tile.SetSelected(slot == selectedSlot);
        }
        const ConsumableTileScript& selected = *EquippedConsumableTiles[selectedSlot];
        const Usefulness use =
            selected.Consumable ? ConsumableSelectionManager::IsUseful(*selected.Consumable) : Usefulness();
        description->Show(selected, use.GetUsefulReasonLocString());
    }

    void ShowInventoryList() {
        std::vector<const ConsumableData*> held;
        for (const ConsumableData* row : ConsumableDataManager::Instance().GetDatabase()) {
            if (!row->IsLevelBooster() && GetHeld(row) > 0) held.push_back(row);
        }
        std::ranges::stable_sort(held, std::greater(), GetHeld);
        scroller->Show<ConsumableTileScript>(held, [](ConsumableTileScript& tile, const ConsumableData* row) {
            tile.Populate(row, ConsumableTileMode::PrepInventory);
        });
    }

    void OnClickConsumable(Ref<ConsumableTileScript> tile) {
        SetSSHighlighted({});
        if (tile->TileMode == ConsumableTileMode::EquipSlot) return ShowSlots(tile->SlotNum);
        std::vector<std::string>& selection = GRPlayerData::Current().SelectedConsumableIDs;
        // One that is packed already stays where it is, and its slot says so.
        const auto packed = std::ranges::find(selection, tile->Consumable->ID) - selection.begin();
        if (packed < std::ssize(EquippedConsumableTiles)) return EquippedConsumableTiles[packed]->PlayPulse();
        selection.at(selectedSlot) = tile->Consumable->ID;
        ShowSlots(selectedSlot);
        EquippedConsumableTiles[selectedSlot]->PlayPulse();
        scroller->Refresh();
    }

    void OnClickGetMore() {
        GrabBagManager::Instance()->RequestPurchasableBags(GrabBagManager::RequestBagsFilter::Currency,
                                                           Completion(this, OfferMore));
    }

    static void OfferMore(Outcome) {
        if (!UIManager::Instance()->IsScreenTransitionIdle()) return;
        const GrabBag* bag = GrabBagManager::Instance()->FindOffer(MiscParams::GrabBagUpSell_Consumable());
        if (bag) return GrabBagPopup::Show(*bag, GrabBagMode::Store);
        TopMenuController::Instance()->ShowStore("Offers");
    }

    void OnClickContinue() { Back(); }

    Ref<Transform> lineUps;
    Ref<SceneObject> bladeGridHero, bladeGridOpp;
    TemplateRef<ConsumablesWrestlerItemScript> bladeTemplate;
    std::vector<Ref<ConsumableTileScript>> EquippedConsumableTiles;
    Ref<ConsumableDescription> description;
    Ref<TileList> scroller;

    std::vector<Ref<ConsumablesWrestlerItemScript>> cards;
    int selectedSlot = 0;
};

ScreenInfo MakeConsumablesSlotSample() {
    SampleRoster::Ensure();
    using SampleRoster::GetWrestler;
    GameStateData& battle = GameStateData::Current();
    battle.PlayerWrestlers = {GetWrestler("SS_mothwing"), GetWrestler("SS_oma"), GetWrestler("SS_comet")};
    battle.OpponentWrestlers = {GetWrestler("SS_lobster"), GetWrestler("SS_yeti"), GetWrestler("SS_phantom")};
    GRPlayerData::Current().SelectedConsumableIDs = {"Consumable_Thaw", "Consumable_Heal"};
    return ScreenInfo().Add("PlayerWrestlerCount", 3).Add("OppWrestlerCount", 3);
}

}  // namespace

COMPONENT(ConsumablesWrestlerItemScript);
SCREEN("frontEnd_consumables_slot", ConsumablesSlotScript, MakeConsumablesSlotSample);
