#include "battle/level/hud/BattlePowerChargeMeter.h"

#include "battle/board/view/BoardView.h"
#include "battle/board/view/marks/HudFlights.h"
#include "battle/controller/BattleEvents.h"
#include "battle/level/controller/GRGame.h"
#include "battle/level/rules/LevelRun.h"
#include "battle/level/rules/tables/PowerData.h"
#include "core/gates/FeatureSwitches.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/SharedSpritesHolderDW.h"
#include "resources/audio/SoundEffect.h"
#include "roster/tiles/Portraits.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/screens/ITutorial.h"

COMPONENT(BattlePowerChargeMeter);

namespace {

constexpr float meterTipWidth = 480;
constexpr float tutorialDelay = 1.75f;

}  // namespace

void BattlePowerChargeMeter::Describe(Fields& f) {
    BattleCounterIcon::Describe(f);
    FIELDS(f, view, portrait, abilityIconImage, powerChargeSlider, powerChargeCounter);
    FIELDS(f, abilityButtonRoot, preReadyVFX, readyVFX, readySound);
    ACTIONS(f, OnTriggerAbility);
}

void BattlePowerChargeMeter::Setup(std::shared_ptr<LevelRun> newRun, const WrestlerItem* wrestler) {
    run = std::move(newRun);
    const PowerData* power = run->power.state.powerData;
    GetObject().SetActive(power && wrestler);
    if (!power || !wrestler) return;

    ShowPortrait(portrait, *wrestler);
    icon->SetSprite(SharedSpritesHolderDW::Instance()->GetGemSprite(power->ChargeGemType));
    ShowPortrait(abilityIconImage, power->Icon);
    isFiring = false;
    ShowCharge(0, run->power.state.GetPowerCost());
    view->GetComponent<HudFlights>()->powerChargeMeter = this;
    run->power.fired.Connect(this, [this](const PowerShot&) { isFiring = true; });
    run->power.finished.Connect(this, [this] {
        isFiring = false;
        ShowCharge(0, shownCost);
    });
}

void BattlePowerChargeMeter::OnLateFrame() {
    if (!run) return;
    const PowerState& state = run->power.state;
    const int cost = state.GetPowerCost();
    if (isFiring) {
        ShowCharge(cost, cost);
    } else if (view->IsUpToDate()) {
        // More gems may be flying than the power had room for, and the gauge must not sink for them.
        const int arrived = std::max(state.GetPowerCharge() - GetDelayCount(), shownCharge);
        ShowCharge(std::min(arrived, state.GetPowerCharge()), cost);
    }

    const bool isOpen = !run->turns.IsWon() && !isFiring;
    const bool takesGems = isOpen && shownCharge + GetDelayCount() < cost;
    view->GetComponent<HudFlights>()->chargeGemType = takesGems ? state.powerData->ChargeGemType : GemType::None;
    preReadyVFX->SetActive(isOpen && state.IsInPreChargeState());
    ShowAbilityTriggerButton(isOpen && shownCharge >= cost);
}

void BattlePowerChargeMeter::ShowCharge(int charge, int cost) {
    if (charge == shownCharge && cost == shownCost) return;
    shownCharge = charge;
    shownCost = cost;
    powerChargeCounter->SetText(fmt::format("{}/{}", charge, cost));
    powerChargeSlider->SetFillAmount(cost > 0 ? static_cast<float>(charge) / static_cast<float>(cost) : 1);
}

void BattlePowerChargeMeter::ShowAbilityTriggerButton(bool isShown) {
    if (abilityButtonRoot->IsActiveSelf() == isShown) return;
    abilityButtonRoot->SetActive(isShown);
    readyVFX->SetActive(isShown);
    if (!isShown) return;
    PlaySoundEffect(readySound);
    if (FeatureSwitches::UseQelCoreTutorial()) Neighbour<ITutorial>().DelayCheckTrigger("battle", tutorialDelay);
}

void BattlePowerChargeMeter::OnTriggerAbility() {
    GRGame& battle = *GRGame::Instance();
    if (!battle.CanAcceptUserInput(true)) return;
    if (!battle.CheckForPowerUsage()) ExplainPower();
}

void BattlePowerChargeMeter::ExplainPower() {
    Analytics::TrackBattleAction("attempt uncharged power");
    const PowerState& state = run->power.state;
    const PowerData& power = *state.powerData;
    const std::string color = QelLocalization::Get("!!GEM_" + ToUpper(GetEnumName(power.ChargeGemType)));
    const std::string reason = state.IsCharged() ? QelLocalization::Get("!!HUD_POWER_NOT_NOW")
                                                 : FillText("!!ABILITY_MATCH_COST_DESC", {state.GetPowerCost(), color});
    const std::string tip = fmt::format("<color=redShade>{}</color>\n{}\n{}", QelLocalization::Get(power.Name),
                                        QelLocalization::Get(power.Description), reason);
    ToolTip::ShowBelow(powerChargeSlider->GetObject(), tip, meterTipWidth);
}
