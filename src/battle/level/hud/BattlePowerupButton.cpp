#include "battle/level/hud/BattlePowerupButton.h"

#include "battle/board/tables/LevelData.h"
#include "battle/level/controller/GRGame.h"
#include "battle/level/hud/BattleTopPanel.h"
#include "battle/level/hud/BattleVFXController.h"
#include "battle/level/hud/BoosterIcons.h"
#include "battle/rules/tables/TriggerScriptData.h"
#include "core/gates/FeatureSwitches.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "inventory/tables/ConsumableData.h"
#include "profile/inventory/ConsumableAmounts.h"
#include "store/Upsell.h"
#include "ui/framework/overlays/ToolTip.h"

COMPONENT(BattlePowerupButton);

namespace {

constexpr float boosterTipWidth = 400;
constexpr int highestShownCount = 99;

bool IsPlayersTurn() {
    return GRGame::Instance()->CanAcceptUserInput(true);
}

}  // namespace

void BattlePowerupButton::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, button, powerupIcon, counterBadge, counterLabel, emptyMark, lockedMark);
    ACTIONS(f, OnClick, OnRefused);
}

void BattlePowerupButton::Init(std::string id, int newCount) {
    if (id != boostID) powerupIcon->SetSprite(BoosterIcons::Get(id));
    boostID = std::move(id);
    count = newCount;
    // A power-up on the device shows no count and cannot be bought, so it turns grey when none is left.
    const bool isConsumable = FeatureSwitches::Boosts_Active();
    const bool answers = isConsumable ? count >= 0 : count > 0;
    button->SetInteractable(answers);
    powerupIcon->SetEffect(answers ? PictureEffect::None : PictureEffect::Grey);
    counterLabel->SetText(std::to_string(std::min(count, highestShownCount)));
    counterBadge->SetActive(isConsumable && count > 0);
    emptyMark->SetActive(isConsumable && count == 0);
    lockedMark->SetActive(count < 0);
}

void BattlePowerupButton::OnClick() {
    BattleTopPanel::Instance()->UpdateBoosts();
    if (!IsPlayersTurn()) return;
    count > 0 ? Use() : OfferToBuy();
}

void BattlePowerupButton::OnRefused() {
    if (count == 0) return ShowTip(QelLocalization::Get("!!HUD_BOOSTER_NONE"));
    const ConsumableData* consumable = ConsumableDataManager::Instance().GetData(boostID, AllowNull);
    const TriggerScriptData* script = consumable ? consumable->GetTriggerScript() : nullptr;
    if (count > 0 || !script) return;
    const int level = LevelDataManager::Instance().GetLevelToUnlock(boostID) + 1;
    ShowTip(QelLocalization::Get(script->Description) + "\n" + FillText("!!HUD_BOOSTER_LOCKED", {level}));
}

void BattlePowerupButton::OfferToBuy() {
    const std::string currencyId = ConsumableAmounts::GetConsumableBoostCurrencyID(boostID);
    const Completion bought(this, [this](Outcome outcome) {
        BattleTopPanel::Instance()->UpdateBoosts();
        if (outcome == Outcome::Done && count > 0 && IsPlayersTurn()) Use();
    });
    UpsellJob::ForBooster(currencyId).Start(bought);
}

void BattlePowerupButton::Use() {
    BattleVFXController::Instance()->currentPowerUpItemPos = GetTransform().GetPosition();
    GRGame::Instance()->UsePowerup(boostID);
}

void BattlePowerupButton::ShowTip(std::string text) {
    ToolTip::ShowBelow(GetObject(), std::move(text), boosterTipWidth);
}
