#pragma once

#include "engine/base/Event.h"

class BattleEffects;
class PowerData;
class PZGameBlock;

/// The charge of one wrestler's power during one battle. Without a power it never charges.
class PowerState {
public:
    const PowerData* const powerData;

    /// Raised when the charge reaches the cost.
    Event<> charged;
    /// Raised when the charge comes near the cost, for the wrestler's wind-up pose.
    Event<> preCharged;
    /// Raised last, after every change, with whether the power can be fired now.
    Event<bool> chargeChanged;

    /// The battle's `effects` may change the cost, and must outlive this.
    explicit PowerState(const PowerData* powerData, const BattleEffects* effects = nullptr)
        : powerData(powerData), effects(effects) {}

    int GetPowerCharge() const { return powerCharge; }
    int GetPowerCost() const;
    bool IsCharged() const;
    bool IsInPreChargeState() const;

    /// A gem of exactly the power's colour adds 1.
    void OnBlockDestroyed(const PZGameBlock& block);
    void AddPowerCharge(int amount);
    void MaxOutPowerCharge();
    void ClearPowerCharge();

private:
    void SetCharge(int charge);

    const BattleEffects* effects;
    int powerCharge = 0;
};
