/*
 * Walks the old team in order and looks up each member anew in the owner's roster, testing every
 * candidate against the picks already made in `renewed`.
 */
#include "modes/pvp/rules/AttackLineUp.h"

#include "superstars/rules/WrestlerItem.h"

std::vector<WrestlerPtr> RenewAttackLineUp(std::span<const WrestlerPtr> lineUp, const IWrestlerOwner& owner) {
    std::vector<WrestlerPtr> renewed;
    const auto isFree = [&](const WrestlerPtr& wrestler) {
        return wrestler && !wrestler->InFightCard && !wrestler->InFactionFeud &&
               std::ranges::count(renewed, wrestler) == 0;
    };
    for (const WrestlerPtr& member : lineUp) {
        if (!member) continue;
        const WrestlerPtr owned = owner.FindWrestlerOfGroup(member->Form->SSGroupID);
        if (isFree(owned)) {
            renewed.push_back(owned);
            continue;
        }
        const auto substitute = std::ranges::find_if(owner.GetWrestlers(), isFree);
        // With nobody free, the place is dropped and the team comes back shorter.
        if (substitute != owner.GetWrestlers().end()) renewed.push_back(*substitute);
    }
    return renewed;
}
