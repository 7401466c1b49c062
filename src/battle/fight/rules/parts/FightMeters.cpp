/*
 * Meters, cooldowns and costs change inside a callback that ChangeMeters runs. It notes the state
 * of one side's moves, lets the callback work, and tells the stage of the moves that then look
 * different. The public methods differ in the callback and in the cause they hand over, so a new
 * kind of change gets its record by taking the same way.
 */
#include "battle/fight/rules/parts/FightMeters.h"

#include "battle/fight/rules/Fight.h"
#include "core/params/MiscParams.h"

namespace {

// Both the old and the new fill start as the present one; ChangeMeters puts the noted old value in
// afterwards.
MeterRecord::Meter Describe(const PlayerState& owner, const AbilityState& move) {
    return {&owner, &move, move.CostFilled, move.CostFilled, move.MaxFillAmount, move.CurrentCooldown};
}

// Empty move slots are skipped, and the amount is worked out for each move, so it may differ
// within one wrestler.
void FillMoves(PlayerState& player, auto getAmount) {
    for (std::optional<AbilityState>& move : player.AbilitySet) {
        if (move) move->FillAbilityMeter(getAmount(*move));
    }
}

}  // namespace

template <class Change>
void FightMeters::ChangeMeters(PlayerType side, MeterCause cause, Change change) {
    // Without a stage the change still has to happen, but nothing needs to be noted.
    if (!fight.cues.HasStage()) return change();

    std::vector<MeterRecord::Meter> before;
    // This goes over all players, not just the standing ones, so that Eliminate can report the
    // meters of a wrestler who is out by then.
    for (const std::unique_ptr<PlayerState>& player : fight.state.teams.Get(side).players) {
        for (const std::optional<AbilityState>& move : player->AbilitySet) {
            if (move) before.push_back(Describe(*player, *move));
        }
        for (const AbilityState& passive : player->PassiveAbilitySet) before.push_back(Describe(*player, passive));
    }
    change();
    MeterRecord record{.cause = cause};
    // The notes point at the players and moves themselves, so a change must not add, remove or
    // relocate any of them.
    for (const MeterRecord::Meter& old : before) {
        MeterRecord::Meter now = Describe(*old.owner, *old.move);
        now.before = old.before;
        if (now.after != old.after || now.size != old.size || now.cooldown != old.cooldown)
            record.meters.push_back(now);
    }
    if (!record.meters.empty()) fight.cues.Tell(&FightStage::ShowMeters, std::move(record));
}

int FightMeters::FillAbilityMeter(const PlayerState& owner, AbilityState& move, int amount) {
    if (owner.Eliminated()) return 0;
    const int before = move.CostFilled;
    ChangeMeters(owner.Type, MeterCause::Move, [&] { move.FillAbilityMeter(amount); });
    return move.CostFilled - before;
}

void FightMeters::FillFromGems(PlayerType side, const std::array<int, gemColors.size()>& chargeByColor) {
    ChangeMeters(side, MeterCause::Gems, [&] {
        for (PlayerState& player : fight.state.teams.Get(side).GetStanding()) {
            FillMoves(player, [&](const AbilityState& move) {
                // Only a coloured cost has a slot in the array, hence the test before the lookup.
                const GemType color = move.Item.Form->CostType;
                const int charge = IsColoredGem(color) ? chargeByColor[GetGemSlot(color)] : 0;
                // Buffs apply only where gems of that colour were matched, and the floor of 0
                // keeps gems from draining a meter.
                return charge > 0 ? std::max(player.GetBuffs().ApplyMoveChargeCount(charge, color), 0) : 0;
            });
        }
    });
}

void FightMeters::OnBeginTurn(PlayerType side) {
    const bool isExtraTurn = fight.state.takingExtraTurn;
    const auto getCharge = [&](const PlayerState& player, const AbilityState& move) {
        if (fight.state.testers.chargesComputer && fight.state.IsCPU(side)) return move.MaxFillAmount;
        // The order of the cases matters: a submission drains one point per normal turn, before
        // the pin and skipped turns are looked at.
        if (player.inSubmission) return isExtraTurn ? 0 : -1;
        if (player.pinned || player.statusEffects.ShouldSkipTurn()) return 0;
        const bool isCharged = move.IsFinisher() || !MiscParams::AutoAbilityChargeUpFinisherOnly();
        return isCharged ? MiscParams::AutoAbilityChargeUpAmount() : 0;
    };
    ChangeMeters(side, MeterCause::TurnStart, [&] {
        for (PlayerState& player : fight.state.teams.Get(side).GetStanding()) {
            // An extra turn leaves the cooldowns alone, while the automatic charge is still given.
            if (!isExtraTurn) player.CoolDownAbilities();
            FillMoves(player, [&](const AbilityState& move) { return getCharge(player, move); });
        }
    });
}

void FightMeters::Spend(const PlayerState& owner, AbilityState& move) {
    ChangeMeters(owner.Type, MeterCause::Spent, [&] { move.Use(); });
}

void FightMeters::Eliminate(PlayerState& player) {
    ChangeMeters(player.Type, MeterCause::Spent, [&] { player.Eliminate(); });
}

void FightMeters::UpdateBoostRelatedValue() {
    for (const PlayerType side : {PlayerType::User, PlayerType::Opponent}) {
        ChangeMeters(side, MeterCause::Move, [&] {
            for (PlayerState& player : fight.state.teams.Get(side).GetStanding()) player.UpdateAbilityMaxFillAmount();
        });
    }
}
