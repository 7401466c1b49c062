/*
 * Runs pins and submissions from start to release. At most one is active, and only on a wrestler
 * in the ring, which `CanBeHeld` checks for both kinds. A pin is worked off by gem damage in
 * `Struggle` and counted down in `EndHeldTurn`; a submission lasts while its gems are on the board
 * and hurts at the end of each turn. Both share one hold state, whose gem counts mean damage for a
 * pin and gems for a submission. Every way out passes through `Release`, which wipes that state,
 * so records are made before it.
 */
#include "battle/fight/rules/parts/FightHolds.h"

#include "battle/board/rules/powers/GemModifiers.h"
#include "battle/fight/rules/Fight.h"
#include "battle/fight/rules/buffs/BattleStateBuffs.h"
#include "battle/fight/rules/sparring/AIvsAILog.h"
#include "core/params/MiscParams.h"

namespace {

/// What the gems of his hold turn into. They belong to the side that has held him.
GemMark GetReplacement(const PlayerState& held) {
    const auto& [first, second] = held.hold.submissionReplaceGemModifierParams;
    return {static_cast<int>(!held.Type), held.hold.submissionReplaceGemModifier, ToBoxedValue(first),
            ToBoxedValue(second)};
}

int GetKickOutProgress(const PlayerState& player, int gemDamage) {
    const PinnedState state{true, player.HP, player.MaxHP, static_cast<float>(player.increasedDamageWhilePinned)};
    const float multiplier = GetPinnedDamageUniversalMultiplier(state) * GetPinnedDamageBonusMultiplier(state);
    // The fraction is cut off, and a negative multiplier cannot make the pin harder to break.
    return std::max(static_cast<int>(static_cast<float>(gemDamage) * multiplier), 0);
}

}  // namespace

PlayerState* FightHolds::GetHeld() const {
    for (const PlayerType side : {PlayerType::User, PlayerType::Opponent}) {
        if (PlayerState& player = fight.GetActive(side); player.IsHeld()) return &player;
    }
    return nullptr;
}

bool FightHolds::CanBeHeld(const PlayerState& target) const {
    // Someone outside the ring, without health, or facing or being a held wrestler cannot be put
    // in a hold.
    return &target == &fight.GetActive(target.Type) && !target.Eliminated() && !GetHeld();
}

void FightHolds::ForcePin(const PlayerState& target) {
    fight.state.SetOutcomeTrigger(OutcomeTrigger::finisher);
    // This moves only the meter. The pin itself begins when `StartPinIfDue` finds the meter at
    // that side's end.
    if (CanBeHeld(target)) fight.pinMeter.ForcePin(target.Type);
}

void FightHolds::MovePinMeter(const PlayerState& mover, int notches) {
    // A modifier can slow a push down to nothing but not turn it round: 3 with a modifier of -5
    // gives 0. A move that already goes backwards gets no worse: -2 with -3 stays -2.
    notches = std::max(notches + mover.GetBuffs().GetPinMovementModifier(notches), std::min(notches, 0));
    if (fight.targets.GetCurrentTarget(mover).Eliminated()) notches *= MiscParams::PinBarMovementMultiplierNoHealth();
    // Both sides share one meter, so the opponent's gain is a step in the negative direction.
    fight.pinMeter.IncrementNotchIndex(mover.Type == PlayerType::User ? notches : -notches);
}

void FightHolds::IncreaseDamageWhilePinned(PlayerState& player, int percent) {
    player.increasedDamageWhilePinned += percent;
}

bool FightHolds::StartPinIfDue() {
    // The opponent is only assumed here when the user is not pinned; the check below settles
    // whether he is.
    const PlayerType side = fight.pinMeter.IsPlayerPinned(PlayerType::User) ? PlayerType::User : PlayerType::Opponent;
    PlayerState& player = fight.GetActive(side);
    if (!fight.pinMeter.IsPlayerPinned(side) || !CanBeHeld(player)) return false;

    TeamInfo& team = fight.state.teams.Get(side);
    // At least 1, because with 0 a struggle without any progress would already free him.
    const int needed = std::max(team.accumulatedDamage, 1);
    player.pinned = true;
    player.hold = {pinCounts, pinCounts, GemType::Rainbow, needed, needed};
    ++player.pinCount;
    ++team.pinnedCount;
    // `EndHeldTurn` does not count while extra turns are left, so those earned before the pin must
    // not delay it.
    fight.state.ExtraTurnCount = 0;
    fight.state.SetOutcomeTrigger(OutcomeTrigger::finisher);
    if (fight.log) fight.log->OnPinned(player);
    fight.cues.Tell(&FightStage::ShowPin, DescribePin(PinRecord::Step::Cover, player));
    return true;
}

void FightHolds::StartSubmission(PlayerState& target, const HoldState& hold, const AbilityState* move) {
    if (!CanBeHeld(target)) return;
    target.inSubmission = true;
    target.hold = hold;
    // These values replace whatever the caller's hold contained. The submission gems have to be on
    // the board already, since they are counted now and a count of 0 lets him escape at the end of
    // the turn.
    target.hold.pinnedCounter = -1;
    target.hold.submissionTurnCount = 0;
    target.hold.pinnedGemCount = target.hold.origPinnedGemCount = CountSubmissionGems();
    holdingMove = move;
    fight.state.ExtraTurnCount = 0;
    fight.state.SetOutcomeTrigger(OutcomeTrigger::finisher);
    if (fight.log) ++fight.log->GetStats(target).submissionCount;
    fight.cues.Tell(&FightStage::ShowHold, DescribeHold(HoldRecord::Step::Grip, target));
}

void FightHolds::Struggle(PlayerState& player, int gemDamage) {
    // Progress is capped at what is left: 120 against 80 is recorded as 80 and leaves 0, not -40.
    const int progress = std::min(GetKickOutProgress(player, gemDamage), player.hold.pinnedGemCount);
    player.hold.pinnedGemCount -= progress;
    PinRecord record = DescribePin(PinRecord::Step::Struggle, player);
    record.progress = progress;
    fight.cues.Tell(&FightStage::ShowPin, record);
    // `alwaysBreakPin` frees him at the first struggle whatever the progress, and outranks
    // `cantBreakPin`, which holds him even with nothing left to work off.
    if (player.alwaysBreakPin || (player.hold.pinnedGemCount < 1 && !player.cantBreakPin)) Escape(player, false);
}

// Gives true only when a pin has been counted out. From a counter of 2, one call leaves 1 and
// gives false, and the next leaves 0 and gives true. After a submission turn the answer is false,
// even if he has fallen.
bool FightHolds::EndHeldTurn(PlayerState& player) {
    if (player.inSubmission) EndSubmissionTurn(player);
    if (!player.pinned || fight.state.ExtraTurnCount > 0) return false;

    // A wrestler who cannot lose is up at the last moment.
    if (player.cantLose && player.hold.pinnedCounter == 1) {
        Escape(player, false);
        return false;
    }
    --player.hold.pinnedCounter;
    fight.cues.Tell(&FightStage::ShowPin, DescribePin(PinRecord::Step::Count, player));
    return player.hold.pinnedCounter < 1;
}

void FightHolds::EndSubmissionTurn(PlayerState& player) {
    // An extra turn puts off the squeeze, but not the check for gems at the end.
    if (fight.state.ExtraTurnCount < 1) {
        ++player.hold.submissionTurnCount;
        const HealthChange change = fight.health.ApplySilently(player, player.hold.submissionDamage);
        // For a fallen wrestler the gems are left alone here; `Release` replaces them when he is
        // eliminated.
        if (!player.Eliminated()) GemModifiers::CountDownSubmissionGems(fight.game.GetBoard(), GetReplacement(player));
        // The countdown may have turned some gems, so they are counted again before the record is
        // made.
        player.hold.pinnedGemCount = CountSubmissionGems();
        HoldRecord record = DescribeHold(HoldRecord::Step::Squeeze, player);
        record.health = change;
        fight.cues.Tell(&FightStage::ShowHold, record);
    }
    // Counted afresh, because on an extra turn the stored number was not renewed.
    if (!player.Eliminated() && CountSubmissionGems() < 1) Escape(player, false);
}

bool FightHolds::KickOut(PlayerState& player) {
    if (!player.IsHeld()) return false;
    Escape(player, true);
    return true;
}

// The record and the counters come first, as they need the hold that `Release` clears.
void FightHolds::Escape(PlayerState& player, bool isByMove) {
    if (player.pinned) {
        PinRecord record = DescribePin(PinRecord::Step::KickOut, player);
        record.isByMove = isByMove;
        fight.cues.Tell(&FightStage::ShowPin, record);
        ++fight.state.teams.Get(player.Type).pinnedKickoutCount;
        if (fight.log) ++fight.log->GetStats(player).pinnedKickoutCount;
    } else {
        HoldRecord record = DescribeHold(HoldRecord::Step::Escape, player);
        // He is free, so the record shows none left even if a move freed him while gems were still
        // on the board.
        record.gemsLeft = 0;
        record.isByMove = isByMove;
        fight.cues.Tell(&FightStage::ShowHold, record);
        if (fight.log) ++fight.log->GetStats(player).submissionBreakCount;
    }
    // `Release` clears the flag, and only a broken pin sends the meter back to the centre.
    const bool wasPinned = player.pinned;
    Release(player);
    if (wasPinned) fight.pinMeter.Center();
}

void FightHolds::OnFallen(PlayerState& player) {
    PlayerState* held = GetHeld();
    // A held wrestler who falls is released without a record of an escape. If the one who falls is
    // the other, the held wrestler gets free as in any escape.
    if (held == &player) Release(player);
    if (held && held != &player) Escape(*held, false);
}

void FightHolds::Release(PlayerState& player) {
    // The replacement gems are described by the hold, so this has to come before the hold is
    // reset.
    if (player.inSubmission) ReplaceSubmissionGems(player);
    if (player.pinned) player.increasedDamageWhilePinned = 0;
    player.pinned = player.inSubmission = false;
    player.hold = {};
    holdingMove = nullptr;
}

void FightHolds::ReplaceSubmissionGems(const PlayerState& player) {
    const PZGameBoard& board = fight.game.GetBoard();
    // The marks left on the board are turned over to the side that held him, so no later hold
    // counts them as its own.
    for (const CellIndex cell : board.GetModifiedGems(GemModifier::Submission))
        GemModifiers::ReplaceSubmissionMark(*board.GetBlock(cell), GetReplacement(player));
}

int FightHolds::CountSubmissionGems() const {
    return fight.game.GetBoard().GetModifiedGems(GemModifier::Submission).GetCount();
}

// The count is the number of counts so far: a counter that began at 3 and stands at 2 gives 1.
PinRecord FightHolds::DescribePin(PinRecord::Step step, const PlayerState& player) const {
    return {.step = step,
            .who = &player,
            .by = &fight.GetActive(!player.Type),
            .count = player.hold.origPinnedCounter - player.hold.pinnedCounter,
            .damageNeeded = player.hold.origPinnedGemCount,
            .damageLeft = player.hold.pinnedGemCount,
            .bonusPercent = player.increasedDamageWhilePinned};
}

// The health part says that nothing has changed; the squeeze puts its own change in its place.
HoldRecord FightHolds::DescribeHold(HoldRecord::Step step, const PlayerState& player) const {
    return {.step = step,
            .who = &player,
            .by = &fight.GetActive(!player.Type),
            .move = holdingMove,
            .gemsAtStart = player.hold.origPinnedGemCount,
            .gemsLeft = player.hold.pinnedGemCount,
            .color = player.hold.pinnedGemType,
            .damagePerTurn = player.hold.submissionDamage,
            .health = {&player, player.HP, player.HP, 0}};
}
