#include "modes/lineup/rules/LineupSlots.h"

#include <set>

#include "modes/lineup/tables/FightCardSlotTemplateData.h"
#include "superstars/rules/WrestlerItem.h"

LineupSlots::LineupSlots(std::span<const FightCardSlotTemplateData* const> templates) {
    for (const FightCardSlotTemplateData* data : templates) {
        if (data && data->Tier >= 1 && data->Tier <= bucketCount) buckets[data->Tier - 1] = {data, 0, data->SlotCount};
    }
    int first = 0;
    for (Bucket& bucket : buckets) {
        bucket.first = first;
        first += bucket.count;
    }
}

FightCardSlotRequirement LineupSlots::GetRequirement(int slot) const {
    for (const Bucket& bucket : buckets) {
        const int place = slot - bucket.first;
        if (place < 0 || place >= bucket.count) continue;
        return place < std::ssize(bucket.data->SlotReqs) ? bucket.data->SlotReqs[place] : FightCardSlotRequirement();
    }
    return {};
}

LineupSlots::Fault LineupSlots::Check(std::span<const WrestlerPtr> lineup, int leastWrestlers) const {
    if (std::ssize(lineup) != GetCount()) return Fault::WrongSize;
    std::set<std::string> groups;
    for (int slot = 0; slot < GetCount(); ++slot) {
        if (!lineup[slot]) continue;
        const WrestlerItem& wrestler = *lineup[slot];
        if (!groups.insert(wrestler.Form->SSGroupID).second) return Fault::Twice;
        if (wrestler.InFightCard || wrestler.InFactionFeud) return Fault::Booked;
        if (wrestler.IsInjured()) return Fault::Injured;
        if (!GetRequirement(slot).DoesWrestlerMeetRequirements(wrestler)) return Fault::RequirementUnmet;
    }
    return std::ssize(groups) < std::max(leastWrestlers, 1) ? Fault::TooFew : Fault::None;
}
