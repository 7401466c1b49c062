#include "tutorial/TipEvents.h"

#include "services/analytics/GRAnalyticsManager.h"

void Analytics::TrackTipsPopup(std::string_view tipId, std::string_view code, std::string_view description,
                               std::optional<TipDismissal> dismissal) {
    JsonObject event{{"tutorial_type", code}, {"description", description}, {"tutorial_context", tipId}};
    if (dismissal) {
        event["dismiss_timer"] = dismissal->millisecondsOpen;
        event["dismiss_button"] = dismissal->wasButtonUsed ? "True" : "False";
    }
    GRAnalyticsManager::Instance()->TrackEvent(dismissal ? "tutorial_step_ends" : "tutorial_step_starts",
                                               std::move(event));
}
