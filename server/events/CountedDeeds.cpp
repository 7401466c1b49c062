#include "server/events/PlayerEvents.h"
#include "server/frame/Deeds.h"
#include "superstars/tables/EraAndStableData.h"
#include "superstars/tables/WrestlerData.h"

namespace {

/// What was done to a wrestler may also count for his class or his rarity alone.
Deed AddGroups(const Deed& deed) {
    Deed counted = deed;
    for (const std::string& type : deed.types) {
        const WrestlerData* form = WrestlerDataManager::Instance().GetData(type, AllowNull);
        if (!form) continue;
        for (const EraAndStableData* group : {form->GetClassData(), form->GetRarityData()}) {
            if (group) counted.types.push_back("group:" + group->ID);
        }
    }
    return counted;
}

void CountForEvents(Call& call, const Deed& deed) {
    PlayerEvents::Of(call).Count(AddGroups(deed));
}
ON_DEED(CountForEvents);

}  // namespace
