/*
 * The roster's badge number is the sum of two passes: one over the held posters, and one over all
 * groups of human characters, where shards decide. Both only read the current inventory.
 */
#include "profile/StackCountManager.h"
#include "profile/inventory/GRResourceData.h"
#include "roster/rules/ShardProgress.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/PosterData.h"

namespace {

/// The superstars that can be recruited, activated or promoted.
int CountRosterNews() {
    const GRResourceData& inventory = GRResourceData::Current();
    int count = 0;
    for (const GRResourceData::HeldPoster& held : inventory.Posters) {
        if (held.poster->WrestlerToRecruit && !inventory.OwnsWrestlerOf(*held.poster)) ++count;
    }
    for (const SSGroupData* group : SSGroupDataManager::Instance().GetDatabase()) {
        if (group->CharacterType != CharacterType::Human) continue;
        if (const WrestlerPtr owned = inventory.GetWrestlerBySSGroupID(group->ID)) {
            // The bool adds 0 or 1, so an owned wrestler counts once at most. Activation is asked
            // only for groups that the player does not own.
            count += HasShardsToPromote(*owned);
        } else if (WrestlerDataManager::Instance().CanActivateNow(group->ID, inventory)) {
            ++count;
        }
    }
    return count;
}
BADGE(Stack_Roster, CountRosterNews);

}  // namespace
