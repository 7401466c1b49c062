#include "modes/events/rules/PlayerAction.h"
#include "server/events/PlayerEvents.h"
#include "server/frame/Deeds.h"
#include "superstars/tables/EraAndStableData.h"
#include "superstars/tables/WrestlerData.h"

namespace {

/// What was done to a wrestler may also count for his class or his rarity alone.
std::vector<std::string> ListTypes(const Deed& deed) {
    std::vector<std::string> types = deed.types;
    for (const std::string& type : deed.types) {
        const WrestlerData* form = WrestlerDataManager::Instance().GetData(type, AllowNull);
        if (!form) continue;
        for (const EraAndStableData* group : {form->GetClassData(), form->GetRarityData()}) {
            if (group) types.push_back("group:" + group->ID);
        }
    }
    return types;
}

void CountForEvents(Call& call, const Deed& deed) {
    PlayerEvents& events = PlayerEvents::Of(call);
    // What letters hold was won before.
    if (deed.condition == "openLetters") return events.StopCounting();
    const std::vector<std::string> types = ListTypes(deed);
    const std::vector<std::string_view> views(types.begin(), types.end());
    events.Count({deed.condition, deed.count, views, deed.comboLength});
}
ON_DEED(CountForEvents);

}  // namespace
