/*
 * Offers two items for each boost that is not persistent: one asks the server to extend its event,
 * the other to remove it. The functions only send requests, and nothing here changes the boost
 * locally.
 */
#include "devtools/menu/DebugPage.h"
#include "inventory/tables/BoostData.h"
#include "modes/events/rules/BoostEventCalendar.h"
#include "net/protocol/CalendarRecords.h"
#include "net/transport/QZServerOp.h"

namespace {

constexpr int hour = 60 * 60;

std::vector<DebugItem> ListBoosts() {
    std::vector<DebugItem> items;
    for (const BoostData* boost : BoostDataManager::Instance().GetDatabase()) {
        if (boost->DurationType == Boost_Duration_Type::Persistent) continue;
        // Copies the ID, so the function does not depend on the table's row. The length sent is 60
        // * 60 = 3600.
        items.push_back({boost->ID + ": one hour more", [id = boost->ID] {
                             MakeOp(
                                 DebugExtendEventRequest{id, std::string(BoostEventCalendar::EVENT_TYPE_BOOST), hour})
                                 ->Execute();
                         }});
        items.push_back({boost->ID + ": end", [id = boost->ID] { MakeOp(DebugRemoveEventRequest{id})->Execute(); }});
    }
    return items;
}
DEBUG_PAGE("Boosts", ListBoosts);

}  // namespace
