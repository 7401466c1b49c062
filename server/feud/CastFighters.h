#pragma once

#include "server/feud/FeudScore.h"
#include "server/feud/StoredFeuds.h"
#include "social/feud/rules/FactionFeudMember.h"

class CastMember;

/// How the cast takes part in feuds.
namespace CastFighters {

/// Line-ups like those of `model`, with as many superstars in each. A good player's are a little stronger.
FeudMemberRecord MakeMember(const CastMember& castMember, const FeudMemberRecord& model);

/// One of the two is beaten, and the other is hurt. Returns what the attacker has done.
FeudScore Fight(const CastMember& attacker, FactionFeudMember::Lineup& lineup, const CastMember* defender,
                FactionFeudMember::Lineup& target);

}  // namespace CastFighters

/// What is left of a superstar after a fight, from 0 to 1 of his full health. Nobody gets better. Adds the loss to the
/// attacker's score.
void WoundFeudWrestler(WrestlerItem& wrestler, double healthLeft, FeudScore& score);
