/*
 * Each team stores one target per wrestler, and normally all of them point at the other side's
 * wrestler in the ring. TakeAim may swap one of them for a random target when a blow begins, and
 * GetCurrentTarget reads it back while the blow runs. BringIntoRing makes the actual change of
 * wrestlers, then resets the targets and the boost. The helpers at the top weigh up a tag for the
 * computer.
 */
#include "battle/fight/rules/parts/FightTargets.h"

#include "battle/fight/rules/Fight.h"
#include "battle/fight/rules/abilities/computer/AILevelData.h"

namespace {

using Targeting = TargetingEffectInfo::Types;

/// The healthiest of the partners who pass the test, the first among equals; null when none does.
PlayerState* FindHealthiestPartner(const TeamInfo& team, auto passes) {
    PlayerState* best = nullptr;
    for (PlayerState& partner : team.GetStanding()) {
        if (&partner != &team.GetActive() && passes(partner) && (!best || partner.HP > best->HP)) best = &partner;
    }
    return best;
}

// The fraction is a share of full health, 1 being all of it: with 0.25 and a maximum of 2000, 500
// health is just enough.
bool HasHealth(const PlayerState& player, float fraction) {
    return static_cast<float>(player.HP) >= fraction * static_cast<float>(player.MaxHP);
}

PlayerState* FindPartnerWithMostMoves(const TeamInfo& team) {
    const auto countMoves = [&](const PlayerState& partner) {
        // A partner weaker than the wrestler in the ring counts as having no moves, so he is not
        // tagged in for them.
        return partner.HP >= team.GetActive().HP ? partner.GetUseableAbilitySlots().size() : 0;
    };
    // Starting at 1 means that nobody matches when no partner has a useable move, and the result
    // is null. With counts of 0, 2 and 2, the healthier of the last two is chosen.
    size_t most = 1;
    for (const PlayerState& partner : team.GetStanding()) most = std::max(most, countMoves(partner));
    return FindHealthiestPartner(team, [&](const PlayerState& partner) { return countMoves(partner) == most; });
}

/// The reasons for a tag, from the strongest to the weakest.
PlayerState* FindPartnerToTag(const TeamInfo& team, const PlayerState& enemy) {
    const PlayerState& me = team.GetActive();
    const auto hasFinisher = [](PlayerState& partner) {
        return partner.IsFinisherReady() && partner.GetAILevel() >= 0;
    };
    if (PlayerState* partner = FindHealthiestPartner(team, hasFinisher)) return partner;

    // Without AI level data this reason is skipped and the later ones still apply.
    if (const AILevelData* level = AILevelData::Of(me); level && !HasHealth(me, level->TagHPThresholdPercent_Self)) {
        const auto isFit = [&](const PlayerState& partner) {
            return HasHealth(partner, level->TagHPThresholdPercent_Partner);
        };
        if (PlayerState* partner = FindHealthiestPartner(team, isFit)) return partner;
    }
    // An average turn of the enemy would finish him: 300 damage against 300 health is enough,
    // against 301 it is not.
    if (enemy.CalcAverageDamagePerTurn() >= static_cast<float>(me.HP)) {
        const auto isHealthier = [&](const PlayerState& partner) { return partner.HP > me.HP; };
        if (PlayerState* partner = FindHealthiestPartner(team, isHealthier)) return partner;
    }
    return me.GetUseableAbilitySlots().empty() ? FindPartnerWithMostMoves(team) : nullptr;
}

}  // namespace

// This relies on the slot having been set by TakeAim or RefreshTargets.
PlayerState& FightTargets::GetCurrentTarget(const PlayerState& attacker) const {
    return *fight.state.teams.Get(attacker.Type).currentTargets.at(attacker.teamIndex);
}

FightTargets::Aim FightTargets::TakeAim(PlayerState& attacker) {
    // A reference to the stored pointer, so the choice made below is what GetCurrentTarget finds.
    PlayerState*& target = fight.state.teams.Get(attacker.Type).currentTargets.at(attacker.teamIndex);
    // Set first, so that an earlier random target does not linger and there is a target even
    // without candidates.
    target = &fight.GetActive(!attacker.Type);
    const bool isConfused = attacker.statusEffects.FindTargetingEffect(Targeting::Confusion);
    if (!isConfused && !attacker.statusEffects.FindTargetingEffect(Targeting::Berserk))
        return {*target, TargetCause::Chosen};

    const std::vector<PlayerState*> candidates =
        AILevelData::GetTUICharacterList(fight.state.teams, attacker, isConfused);
    if (!candidates.empty()) target = AILevelData::GetTUICharacter(candidates, fight.GetRandom());
    // Confusion takes precedence when both effects are present.
    return {*target, isConfused ? TargetCause::Confusion : TargetCause::Berserk};
}

void FightTargets::RefreshTargets() {
    for (const PlayerType side : {PlayerType::User, PlayerType::Opponent})
        std::ranges::fill(fight.state.teams.Get(side).currentTargets, &fight.GetActive(!side));
}

void FightTargets::BringIntoRing(PlayerState& entering, TagRecord::Cause cause) {
    TeamInfo& team = fight.state.teams.Get(entering.Type);
    // Taken before the active index moves, because GetActive gives the newcomer afterwards.
    const PlayerState& leaving = team.GetActive();
    if (&leaving == &entering) return;
    team.activeIndex = entering.teamIndex;
    // Only a tag starts the cooldown; being called out or replacing somebody leaves it as it was.
    // The record below carries the new value.
    if (cause == TagRecord::Cause::Tagged) team.tagCooldown = FightState::GetTagCooldown(leaving);
    fight.cues.Tell(&FightStage::ShowTag, {entering.Type, &leaving, &entering, cause, team.tagCooldown});
    RefreshTargets();
    fight.UpdateFightBoost();
}

bool FightTargets::IsProtected(const PlayerState& target) const {
    const auto has = [](Targeting type) {
        return [type](const PlayerState& player) { return player.statusEffects.HasTargetingEffect(type); };
    };
    // His own taunt is asked first, as it exposes him even when he has stealth too.
    if (has(Targeting::Taunt)(target)) return false;
    return has(Targeting::Stealth)(target) ||
           std::ranges::any_of(fight.state.teams.Get(target.Type).GetStanding(), has(Targeting::Taunt));
}

void FightTargets::SetNewTarget(const PlayerState& me) {
    // A pin or a hold ties both wrestlers to the ring, so nobody may be called out meanwhile.
    if (fight.holds.GetHeld()) return;
    if (PlayerState* target = AILevelData::GetAITargetingPlayerState(me, fight.state.teams.Get(!me.Type).players))
        BringIntoRing(*target, TagRecord::Cause::CalledOut);
}

void FightTargets::ReplaceFallen(PlayerType side) {
    const TeamInfo& team = fight.state.teams.Get(side);
    if (team.IsBeaten()) return;
    PlayerState* chosen = AILevelData::GetAITargetingPlayerState(fight.GetActive(!side), team.players);
    // If the rules choose nobody, the first one standing comes in; the check for a beaten team
    // guarantees that there is one.
    BringIntoRing(chosen ? *chosen : team.GetStanding().front(), TagRecord::Cause::Replaces);
}

int FightTargets::GetBestTeammateIndex(PlayerType side, bool allowAnyAvailable) const {
    const TeamInfo& team = fight.state.teams.Get(side);
    const PlayerState* best = FindPartnerToTag(team, fight.GetActive(!side));
    if (!best && allowAnyAvailable) best = FindHealthiestPartner(team, [](const PlayerState&) { return true; });
    return best ? best->teamIndex : -1;
}
