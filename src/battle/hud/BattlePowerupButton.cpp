/*
 * Runs a booster's button in a level. The sign of `count` decides everything: above 0 the booster
 * can be used, at 0 it can be bought, and below 0 it is locked. Init stores the count and redraws
 * the button, OnClick uses the booster or offers to buy it, and OnRefused explains the lock. A
 * purchase refreshes the boosts before the new count is read.
 */
#include "battle/hud/BattlePowerupButton.h"

#include "battle/board/tables/LevelData.h"
#include "battle/controller/GRGame.h"
#include "battle/hud/BattleTopPanel.h"
#include "battle/hud/BattleVFXController.h"
#include "battle/hud/BoosterIcons.h"
#include "battle/rules/tables/TriggerScriptData.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "inventory/tables/ConsumableData.h"
#include "profile/inventory/ConsumableAmounts.h"
#include "store/IStore.h"
#include "ui/framework/overlays/UIToolTipController.h"
#include "ui/framework/screens/ITutorial.h"

COMPONENT(BattlePowerupButton);

namespace {

constexpr float tipWidth = 400;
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
    // The icon is fetched only for a new booster. The comparison must come before the ID is moved
    // away in the next line.
    if (id != boostID) powerupIcon->SetSprite(BoosterIcons::Get(id));
    boostID = std::move(id);
    count = newCount;
    button->SetInteractable(count >= 0);
    powerupIcon->SetEffect(count >= 0 ? PictureEffect::None : PictureEffect::Grey);
    // A count of 120 reads 99. Counts of 0 and below also set the text, but the badge is active
    // only above 0.
    counterLabel->SetText(std::to_string(std::min(count, highestShownCount)));
    counterBadge->SetActive(count > 0);
    emptyMark->SetActive(count == 0);
    lockedMark->SetActive(count < 0);
}

void BattlePowerupButton::OnClick() {
    BattleTopPanel::Instance()->UpdateBoosts();
    // Outside the player's turn, a click does no more than refresh the boosts.
    if (!IsPlayersTurn()) return;
    count > 0 ? Use() : OfferToBuy();
}

void BattlePowerupButton::OnRefused() {
    // An unknown booster gives null here instead of an error, and then no tip is shown.
    const ConsumableData* consumable = ConsumableDataManager::Instance().GetData(boostID, AllowNull);
    const TriggerScriptData* script = consumable ? consumable->GetTriggerScript() : nullptr;
    if (count >= 0 || !script) return;
    // The tables count levels from 0 and the player from 1, so a result of 9 is shown as level 10.
    const int level = LevelDataManager::Instance().GetLevelToUnlock(boostID) + 1;
    ShowTip(QelLocalization::Get(script->Description) + "\n" + FillText("!!HUD_BOOSTER_LOCKED", {level}));
}

void BattlePowerupButton::OfferToBuy() {
    const std::string currencyId = ConsumableAmounts::GetConsumableBoostCurrencyID(boostID);
    // An empty currency means that this booster is not for sale, so the player only gets a tip.
    if (currencyId.empty()) return ShowTip(QelLocalization::Get("!!HUD_BOOSTER_NONE"));
    const Completion bought(this, [this](Outcome outcome) {
        BattleTopPanel::Instance()->UpdateBoosts();
        // The turn may have passed while the store was open. The booster is then kept and not used
        // at once. The refresh above runs whatever the outcome.
        if (outcome == Outcome::Done && count > 0 && IsPlayersTurn()) Use();
    });
    Neighbour<IStore>().StartUpsell({currencyId, 1, "!!BOOST_UPSELL_TITLE"}, bought);
}

void BattlePowerupButton::Use() {
    // The place is stored before UsePowerup, so that effects started by that call can already find
    // this button's position.
    BattleVFXController::Instance()->currentPowerUpItemPos = GetTransform().GetPosition();
    if (Neighbour<ITutorial>().IsAnyTutorialActive()) Neighbour<ITutorial>().OnEventEntered(GetObject());
    GRGame::Instance()->UsePowerup(boostID);
}

void BattlePowerupButton::ShowTip(std::string text) {
    // The tail points up at the button, as the tip hangs below it.
    UIToolTipController::Config below{.tailDirection = UIToolTipController::TailDirection::Up};
    UIToolTipController::Instance()->Show(GetObject(), below, std::move(text), tipWidth);
}
