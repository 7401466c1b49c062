#include "battle/controller/BattleEvents.h"
#include "battle/fight/controller/BattleServerController.h"
#include "battle/fight/hud/moves/SampleFight.h"
#include "battle/fight/rules/FightDirector.h"
#include "battle/fight/rules/combat/FightState.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/templates/Fields.h"
#include "inventory/rules/ConsumableUsefulness.h"
#include "inventory/tables/ConsumableData.h"
#include "inventory/tiles/ConsumableTileScript.h"
#include "profile/PlayerInfoScript.h"
#include "profile/tables/CurrencyData.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Why a consumable is not used, in the player's words.
struct Objection {
    std::string title;
    std::string body;
};

/// The opened case of its parameter "Fight". A consumable is used only after the fight has allowed it and the server
/// has taken it, and the popup stays over the board until then, so nothing is paid for that cannot be played.
class ConsumablesUseController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, consumableTiles, description, useButton, cantUseButton);
        ACTIONS(f, OnClickConsumable, OnClickUse);
    }

    Routine PushRoutine(ScreenInfo info) override {
        fight = info.Get<std::shared_ptr<FightDirector>>("Fight");
        const std::vector<TeamInfo::ConsumableInfo>& slots = fight->GetState().teams.Get(PlayerType::User).Consumables;
        for (int slot = 0; slot < std::ssize(consumableTiles); ++slot) {
            const bool isPacked = slot < std::ssize(slots);
            const ConsumableData* row =
                isPacked ? ConsumableDataManager::Instance().GetData(slots[slot].consumableId) : nullptr;
            consumableTiles[slot]->Populate(row, ConsumableTileMode::Battle, slot, isPacked ? slots[slot].count : 0);
        }
        const auto rate = [this](const Ref<ConsumableTileScript>& tile) { return RateForNow(tile->SlotNum); };
        OnClickConsumable(std::ranges::max(consumableTiles, {}, rate));
        co_await PopupContentScreen::PushRoutine(info);
    }

    void CloseScreen() override {
        if (!isPaying) PopupContentScreen::CloseScreen();
    }

private:
    /// What frees a pinned wrestler comes first, then whatever can be used, and then what is left.
    int RateForNow(int slot) const {
        const TeamInfo& users = fight->GetState().teams.Get(PlayerType::User);
        if (slot >= std::ssize(users.Consumables) || users.Consumables[slot].count < 1) return 0;
        if (fight->CanUseConsumable(slot) != FightRefusal::None) return 1;
        return users.Consumables[slot].abilityState.IsDefensive() ? 3 : 2;
    }

    /// The selected slot must hold a consumable.
    std::optional<Objection> FindObjection() const {
        const ConsumableData& consumable = *selected->Consumable;
        const FightRefusal refusal = fight->CanUseConsumable(selected->SlotNum);
        if (selected->EquipAmount < 1 || GRResourceData::Current().GetCurrencyAmount(consumable.CurrencyID) < 1) {
            const std::string name = consumable.ConsumableCurrency->CurrencyName();
            return Objection{FillText("!!CONSUMABLE_EXHAUSTED_TITLE", {{"item_name", name}}),
                             FillText("!!CONSUMABLE_EXHAUSTED_BODY", {{"item_name", name}})};
        }
        if (refusal == FightRefusal::None) return {};
        return Objection{consumable.GetUselessTitleLocStr(), ExplainRefusal(consumable, refusal)};
    }

    std::string ExplainRefusal(const ConsumableData& consumable, FightRefusal refusal) const {
        if (refusal == FightRefusal::NotNow) return QelLocalization::Get("!!CONSUMABLE_CASE_NOT_NOW");
        if (refusal == FightRefusal::NotHeld)
            return QelLocalization::Get("!!BATTLEWARNING_USELESS_CONSUMABLE_NOT_PINNED");
        const Usefulness use = fight->IsUsefulInBattle(consumable);
        return use ? QelLocalization::Get("!!MOVE_NO_EFFECT") : use.GetUsefulReasonLocString();
    }

    void OnClickConsumable(Ref<ConsumableTileScript> tile) {
        if (isPaying) return;
        selected = tile;
        for (const Ref<ConsumableTileScript> other : consumableTiles) other->SetSelected(other == tile);
        const std::optional<Objection> objection = tile->Consumable ? FindObjection() : Objection();
        description->Show(*tile, objection ? objection->body : "");
        useButton->SetActive(!objection);
        cantUseButton->SetActive(objection.has_value());
    }

    Routine OnClickUse() {
        if (isPaying || IsClosing() || !selected->Consumable) co_return;
        if (const std::optional<Objection> objection = FindObjection()) {
            SimplePopupController::Instance()->ShowMessage(objection->title, objection->body);
            co_return;
        }
        const std::string id = selected->Consumable->ID;
        Outcome payment = Outcome::Failed;
        isPaying = true;
        co_await Answer([&](Completion spent) { BattleServerController::UseConsumable(id, spent); }, &payment);
        isPaying = false;
        if (payment != Outcome::Done) co_return;
        Analytics::AddBattleConsumableUsed(id);
        fight->UseConsumable(selected->SlotNum);
        CloseScreen();
    }

    std::vector<Ref<ConsumableTileScript>> consumableTiles;
    Ref<ConsumableDescription> description;
    Ref<SceneObject> useButton, cantUseButton;

    std::shared_ptr<FightDirector> fight;
    Ref<ConsumableTileScript> selected;
    bool isPaying = false;
};

ScreenInfo MakeConsumablesUseSample() {
    return ScreenInfo().Add("Fight", MakeSampleFight());
}

}  // namespace

SCREEN("battle_consumable_use", ConsumablesUseController, MakeConsumablesUseSample);
