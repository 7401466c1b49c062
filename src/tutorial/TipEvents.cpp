#include "tutorial/TipEvents.h"

#include "services/analytics/GRAnalyticsManager.h"
#include "tutorial/tables/PopupTipsData.h"

void Analytics::TrackTipsPopup(std::string_view tipId, std::optional<int> millisecondsOpen) {
    const PopupTipsData* tip = PopupTipsDataManager::Instance().GetData(tipId, AllowNull);
    if (!tip) return;
    JsonObject event{{"tutorial_type", tip->TipCode}, {"description", tip->Description}, {"tutorial_context", tipId}};
    if (millisecondsOpen) {
        event["dismiss_timer"] = *millisecondsOpen;
        event["dismiss_button"] = "True";
    }
    GRAnalyticsManager::Instance()->TrackEvent(millisecondsOpen ? "tutorial_step_ends" : "tutorial_step_starts",
                                               std::move(event));
}
