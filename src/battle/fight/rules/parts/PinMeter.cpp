/*
 * One index stands for the handle, and the changes to it are told to the stage through Set. Pushes
 * and forced pins go through MoveBy, which obeys the locks and limits, while centring and resizing
 * go around it. Freezing changes no position but is told the same way.
 */
#include "battle/fight/rules/parts/PinMeter.h"

#include "battle/fight/rules/combat/FightState.h"
#include "battle/fight/rules/parts/FightCues.h"

namespace {

/// With fewer, the centre would be an end.
constexpr int fewestNotches = 3;

}  // namespace

PinMeter::PinMeter(const FightState& state, FightCues& cues, int notchCount)
    : state(state), cues(cues), usualNotchCount(std::max(notchCount, fewestNotches)) {}

// With 7 notches and the handle at 2, the user's side has 2 left and the opponent's 4.
int PinMeter::GetNotchesLeftToPin(PlayerType side) const {
    return side == PlayerType::User ? currentNotchIndex : notchCount - 1 - currentNotchIndex;
}

void PinMeter::ForcePin(PlayerType side) {
    // A push by the whole length reaches the end from anywhere, but MoveBy may still refuse it or
    // stop it one notch short.
    MoveBy(side == PlayerType::User ? -notchCount : notchCount, PinMeterCause::Forced);
}

void PinMeter::Center() {
    if (currentNotchIndex != notchCount / 2) Set(notchCount / 2, PinMeterCause::Reset);
}

void PinMeter::SetNotchCount(int count) {
    const int oldCount = std::exchange(notchCount, count == 0 ? usualNotchCount : std::max(count, fewestNotches));
    // From 7 to 11 notches, a handle at 5 goes to 5 * 11 / 7 = 7. The clamp keeps it off both
    // ends, so resizing cannot begin a pin.
    currentNotchIndex = std::clamp(currentNotchIndex * notchCount / oldCount, 1, notchCount - 2);
    Set(currentNotchIndex, PinMeterCause::Reset);
}

void PinMeter::AddFreezeCounter(int turns) {
    const int before = std::exchange(freezeCounter, std::max(freezeCounter + turns, 0));
    if (freezeCounter != before) Set(currentNotchIndex, PinMeterCause::Freeze);
}

void PinMeter::ProcessPinMeterFreeze() {
    frozenForAbilityUsage = false;
    AddFreezeCounter(-1);
}

void PinMeter::MoveBy(int notches, PinMeterCause cause) {
    const PlayerState& user = state.teams.Get(PlayerType::User).GetActive();
    const PlayerState& opponent = state.teams.Get(PlayerType::Opponent).GetActive();
    if (IsFrozen() || user.IsHeld() || opponent.IsHeld()) return;
    if (state.isMatchOver || state.isInHealthCountdown || state.passiveBattlePhase != AbilityBattlePhase::None) return;

    const int lowest = user.cantBePinned ? 1 : 0;
    const int highest = notchCount - (opponent.cantBePinned ? 2 : 1);
    // The inner clamp keeps a huge count from overflowing the sum.
    const int index = std::clamp(currentNotchIndex + std::clamp(notches, -notchCount, notchCount), lowest, highest);
    if (index != currentNotchIndex) Set(index, cause);
}

void PinMeter::Set(int index, PinMeterCause cause) {
    const int before = std::exchange(currentNotchIndex, index);
    cues.Tell(&FightStage::ShowPinMeter, {before, index, notchCount, freezeCounter, cause});
}
