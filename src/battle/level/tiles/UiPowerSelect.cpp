#include "battle/level/tiles/UiPowerSelect.h"

#include "battle/board/tables/LevelData.h"
#include "battle/level/controller/BoosterSupply.h"
#include "battle/level/controller/TempPlayer.h"
#include "battle/level/hud/BoosterIcons.h"
#include "battle/level/rules/tables/PowerupData.h"
#include "battle/rules/tables/TriggerScriptData.h"
#include "core/gates/FeatureSwitches.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/routines/PlayersAnswer.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Plate.h"
#include "inventory/tables/ConsumableData.h"
#include "profile/PlayerInfoScript.h"
#include "profile/inventory/ConsumableAmounts.h"
#include "profile/tables/CurrencyData.h"
#include "store/Upsell.h"
#include "ui/framework/screens/ITutorial.h"

COMPONENT(UiPowerSelectItem);
COMPONENT(UiPowerSelect);

namespace {

std::vector<std::string> GetBoosterIds() {
    if (!FeatureSwitches::Boosts_Active()) return TempPlayer::Instance().GetPreGamePowerupIDs();
    std::vector<std::string> ids;
    for (const auto& entry : ConsumableAmounts::GetConsumablePreMatchBoostAmounts()) ids.push_back(entry.consumableId);
    return ids;
}

int GetCount(const std::string& id) {
    return FeatureSwitches::Boosts_Active() ? ConsumableAmounts::GetConsumableBoostAmount(id)
                                            : TempPlayer::Instance().GetPowerupCount(id);
}

bool IsSelected(const std::string& id) {
    if (!FeatureSwitches::Boosts_Active()) return TempPlayer::Instance().IsPreGamePowerupSelected(id);
    return std::ranges::count(GRResourceData::Current().SelectedPreMatchConsumabelIDs, id) > 0;
}

void SetSelected(const std::string& id, bool isSelected) {
    if (!FeatureSwitches::Boosts_Active()) {
        TempPlayer::Instance().SelectPreGamePowerup(id, isSelected);
        return TempPlayer::Instance().Save();
    }
    std::vector<std::string>& chosen = GRResourceData::Current().SelectedPreMatchConsumabelIDs;
    std::erase(chosen, id);
    if (isSelected) chosen.push_back(id);
}

// A power-up borrows its words from a consumable.
const ConsumableData* FindConsumable(const std::string& id) {
    if (FeatureSwitches::Boosts_Active()) return ConsumableDataManager::Instance().GetData(id, AllowNull);
    const PowerupData* powerup = PowerupDataManager::Instance().GetData(id, AllowNull);
    return powerup ? ConsumableDataManager::Instance().GetData(powerup->ConsumableID, AllowNull) : nullptr;
}

// It is the level after the one that unlocks the booster; none if no level does.
std::optional<int> FindFirstLevelWith(const std::string& id) {
    const int unlocking = LevelDataManager::Instance().GetLevelToUnlock(id);
    return unlocking == std::numeric_limits<int>::max() ? std::nullopt : std::optional(unlocking + 1);
}

}  // namespace

void UiPowerSelectItem::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, powerIcon, powerCount, unlockLevelText, countBadge, plusBadge, check, lock);
}

void UiPowerSelectItem::Show(int count, bool isSelected, bool isUseful) {
    const bool isLocked = count < 0;
    powerIcon->SetSprite(BoosterIcons::Get(PowerId));
    // A power-up on the device cannot be bought, so it turns grey when none is left.
    const bool canBuy = count == 0 && FeatureSwitches::Boosts_Active();
    powerIcon->SetEffect((count > 0 || canBuy) && isUseful ? PictureEffect::None : PictureEffect::Grey);
    GetComponentInChildren<Plate>()->SetStyle(isSelected ? "gold" : "paper");
    check->SetActive(isSelected);
    countBadge->SetActive(count > 0 && !isSelected);
    plusBadge->SetActive(canBuy);
    powerCount->SetText(std::to_string(count));

    const std::optional<int> firstLevel = isLocked ? FindFirstLevelWith(PowerId) : std::nullopt;
    lock->SetActive(isLocked);
    unlockLevelText->SetText(firstLevel ? FillText("!!LVL", {*firstLevel}) : "");
}

void UiPowerSelect::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, row, itemTemplate, explanation);
    ACTIONS(f, OnSelectPower);
}

void UiPowerSelect::Build() {
    if (items.empty()) {
        for (const std::string& id : GetBoosterIds()) {
            items.push_back(itemTemplate.Instantiate(row));
            items.back()->PowerId = id;
            items.back()->GetObject().SetName(id);
        }
    }
    const bool areAllLocked = std::ranges::all_of(items, [](const auto& item) { return GetCount(item->PowerId) < 0; });
    if (areAllLocked) explanation->SetTemplateText("!!PREBATTLE_BOOSTERS_LOCKED");
    UpdatePowerupCounts();
}

void UiPowerSelect::SetLevel(const LevelData& next) {
    level = &next;
    UpdatePowerupCounts();
}

bool UiPowerSelect::IsUseful(const std::string& boosterId) const {
    return !level || BoosterSupply::IsUsefulIn(*level, boosterId);
}

void UiPowerSelect::UpdatePowerupCounts() {
    for (const Ref<UiPowerSelectItem> item : items) {
        const int count = GetCount(item->PowerId);
        const bool isUseful = IsUseful(item->PowerId);
        if (count < 1 || !isUseful) SetSelected(item->PowerId, false);
        item->Show(count, IsSelected(item->PowerId), isUseful);
    }
}

void UiPowerSelect::OnSelectPower(Ref<UiPowerSelectItem> item) {
    const std::string& id = item->PowerId;
    Explain(id);
    const int count = GetCount(id);
    if (count >= 0 && !IsUseful(id)) return explanation->SetTemplateText("!!PREBATTLE_NO_SHARDS");
    if (count > 0) {
        SetSelected(id, !IsSelected(id));
        return UpdatePowerupCounts();
    }
    const ConsumableData* consumable = FindConsumable(id);
    if (!consumable || !FeatureSwitches::Boosts_Active()) return;
    if (count == 0) {
        StartRoutine(BuyAndSelect(item, consumable->CurrencyID));
    } else if (const TriggerScriptData* script = consumable->GetTriggerScript()) {
        Neighbour<ITutorial>().ShowBoostTip(script->ID);
    }
}

Routine UiPowerSelect::BuyAndSelect(Ref<UiPowerSelectItem> item, std::string currencyId) {
    const UpsellJob job = UpsellJob::ForBooster(currencyId);
    co_await PlayersAnswer([&](Completion bought) { job.Start(bought); });
    SetSelected(item->PowerId, true);
    UpdatePowerupCounts();
}

void UiPowerSelect::Explain(const std::string& boosterId) {
    const ConsumableData* consumable = FindConsumable(boosterId);
    if (!consumable) return;
    const CurrencyData& currency = *consumable->ConsumableCurrency;
    explanation->SetText(
        FillText("!!PREBATTLE_BOOSTER_LINE", {currency.CurrencyName(), QelLocalization::Get(currency.Description)}));
}
