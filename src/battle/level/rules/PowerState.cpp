/*
 * Counts the destroyed gems that charge a power, and raises events when the charge crosses a
 * threshold. Additions and `MaxOutPowerCharge` go through `SetCharge`, which compares the state
 * before and after. The cost is worked out anew at each call, so a changed battle effect counts at
 * once.
 */
#include "battle/level/rules/PowerState.h"

#include "battle/board/rules/core/PZGameBlock.h"
#include "battle/board/rules/powers/DWBattleEffect.h"
#include "battle/level/rules/tables/PowerData.h"

int PowerState::GetPowerCost() const {
    if (!powerData) return 0;
    const float boost = effects ? effects->GetPowerBoostAmount(powerData->Cost) : 0;
    // The cast cuts off the fraction: a cost of 20 with a boost of -2.5 gives 17.
    return static_cast<int>(static_cast<float>(powerData->Cost) + boost);
}

bool PowerState::IsCharged() const {
    return powerData && powerCharge >= GetPowerCost();
}

bool PowerState::IsInPreChargeState() const {
    return powerData && powerCharge >= GetPowerCost() - powerData->PreChargeThreshold;
}

void PowerState::OnBlockDestroyed(const PZGameBlock& block) {
    if (powerData && block.GetGemType() == powerData->ChargeGemType) AddPowerCharge(1);
}

void PowerState::AddPowerCharge(int amount) {
    // The charge stops at the cost, so surplus gems are lost.
    SetCharge(std::min(powerCharge + amount, GetPowerCost()));
}

void PowerState::MaxOutPowerCharge() {
    SetCharge(GetPowerCost());
}

void PowerState::ClearPowerCharge() {
    powerCharge = 0;
    chargeChanged.Raise(false);
}

void PowerState::SetCharge(int charge) {
    // Both states are read before the change, so an event comes only on crossing. With cost 20 and
    // threshold 5, going from 14 to 15 raises `preCharged`, and 15 to 16 does not.
    const bool wasCharged = IsCharged();
    const bool wasPreCharged = IsInPreChargeState();
    powerCharge = charge;
    if (!wasCharged && IsCharged()) charged.Raise();
    if (!wasPreCharged && IsInPreChargeState()) preCharged.Raise();
    chargeChanged.Raise(IsCharged());
}
