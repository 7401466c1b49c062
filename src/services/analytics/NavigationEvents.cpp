/*
 * Builds the "nav_actions" event from the screen stack and the control that was last pressed, and
 * sends it through the analytics facade. While a deep link runs, the place stored at its start is
 * used instead of the present one, until the end of the link clears it. Purchases pass over the
 * stored place and read the stack afresh.
 */
#include "services/analytics/NavigationEvents.h"

#include "engine/input/InputModule.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "services/analytics/GRAnalyticsManager.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/ScreenNeighbours.h"
#include "ui/framework/screens/UIManager.h"

namespace {

/// Where the player is, and what brought about the next step.
struct NavigationPlace {
    std::string screen;
    std::string popup;
    std::string origin;
};

struct RunningDeepLink {
    std::optional<NavigationPlace> start;
};

// Walks the stack from index 0 and stops at the first screen that is not a popup. A popup is named
// only at index 0: with popups A and B above screen C, the popup is A and the screen is C.
NavigationPlace GetPresentPlace() {
    NavigationPlace place;
    place.origin = GetInputModule().GetLastPressedName();
    const Ref<UIManager> screens = UIManager::Instance();
    for (int i = 0; i < screens->GetScreenCount() && place.screen.empty(); ++i) {
        const Ref<UIScreen> screen = screens->GetScreen(i);
        if (!screen) continue;
        if (!screen.As<PopupContentScreen>()) {
            place.screen = screen->GetTemplateShortName();
        } else if (i == 0) {
            place.popup = screen->GetTemplateShortName();
        }
    }
    return place;
}

void Track(const NavigationPlace& place, std::string_view result, std::string_view productId) {
    JsonObject parameters{{"nav_element_name", place.screen},
                          {"sub_nav_element_name", place.popup},
                          {"origin", place.origin},
                          {"result", result}};
    if (!productId.empty()) parameters["prod_id"] = productId;
    GRAnalyticsManager::Instance()->TrackEvent("nav_actions", std::move(parameters));
}

/// Reports each screen before it enters the stack. It is one of the session's services.
class NavigationReporter : public Component, public IScreenObserver {
public:
    // The stack does not hold the new screen yet, so the place is the one being left and the new
    // screen is the result.
    void OnScreenOpening(std::string_view shortName) override { Analytics::TrackNavActions(shortName); }
};

}  // namespace

COMPONENT(NavigationReporter);

void Analytics::TrackNavActions(std::string_view result, std::string_view productId) {
    Track(WorldService<RunningDeepLink>().start.value_or(GetPresentPlace()), result, productId);
}

void Analytics::TrackPurchaseNavActions(std::string_view productId, std::string_view packageId,
                                        std::string_view offerId) {
    // The three ids are joined by spaces into the result, so no separate "prod_id" is passed.
    Track(GetPresentPlace(), fmt::format("{} {} {}", productId, packageId, offerId), {});
}

void Analytics::TrackDeeplinkStart(std::string_view uri) {
    NavigationPlace place = GetPresentPlace();
    // The pressed control is kept in brackets behind the link, as in "link (ShopButton)"; without
    // one the link stands alone.
    place.origin = place.origin.empty() ? std::string(uri) : fmt::format("{} ({})", uri, place.origin);
    // A second start before the end replaces the stored place.
    WorldService<RunningDeepLink>().start = std::move(place);
}

void Analytics::TrackDeeplinkEnd() {
    WorldService<RunningDeepLink>().start.reset();
}
