/*
 * Opening the hub means queueing its screen with the wrestler and the origin as parameters, and
 * then darkening the background over half a second if there is one.
 */
#include "roster/IRosterHub.h"

#include "frontend/loading/ScreenFades.h"
#include "ui/framework/screens/UIManager.h"

void IRosterHub::OpenCharacterHub(WrestlerPtr wrestler, PanelFromEnum panelFrom) {
    constexpr float darkeningSeconds = 0.5f;
    UIManager::Instance()->QueuePush(std::string(screenName),
                                     ScreenInfo().Add("wrestler", std::move(wrestler)).Add("panelFrom", panelFrom));
    if (const auto background = GlobalBGScreenFadeController::Instance()) background->DarkenPanel({}, darkeningSeconds);
}
