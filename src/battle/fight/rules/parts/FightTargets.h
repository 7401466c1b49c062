#pragma once

#include "battle/fight/rules/records/HealthRecords.h"
#include "battle/fight/rules/records/TurnRecords.h"

struct Fight;

/// Who is in the ring, and whom each wrestler attacks. A side's target is the other side's wrestler in the ring, so
/// choosing a target calls him in, and tagging a partner in makes him the target.
class FightTargets {
public:
    struct Aim {
        PlayerState& target;
        TargetCause cause;
    };

    explicit FightTargets(Fight& fight) : fight(fight) {}

    /// Whom his running blow or move goes to.
    PlayerState& GetCurrentTarget(const PlayerState& attacker) const;
    /// Decides that for a blow or a move that begins: confusion and berserk strike at random.
    Aim TakeAim(PlayerState& attacker);
    /// Everybody aims at the other side's wrestler in the ring again.
    void RefreshTargets();

    void BringIntoRing(PlayerState& entering, TagRecord::Cause cause);
    /// Whether stealth or a partner's taunt keeps him from being chosen.
    bool IsProtected(const PlayerState& target) const;
    /// The computer's choice for `me`, by the rules of his AI level. Without a choice the target stays.
    void SetNewTarget(const PlayerState& me);
    /// The other side chooses who follows the fallen wrestler in the ring, if anybody is left.
    void ReplaceFallen(PlayerType side);
    /// The place of the partner whom the computer would tag in; -1 for none.
    int GetBestTeammateIndex(PlayerType side, bool allowAnyAvailable) const;

private:
    Fight& fight;
};
