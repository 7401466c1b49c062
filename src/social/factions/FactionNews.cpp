#include "social/factions/FactionNews.h"

#include "core/text/FillText.h"
#include "frontend/home/MainMenuController.h"
#include "frontend/navigation/BottomMenuController.h"
#include "frontend/navigation/MenuScreens.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"

namespace {

bool IsAmongFactions() {
    const auto isOpen = [](MenuType menu) {
        return static_cast<bool>(UIManager::Instance()->GetScreen(MenuScreens::GetTemplateID(menu)));
    };
    return isOpen(MenuType::Alliance) || isOpen(MenuType::No_Alliance);
}

}  // namespace

Routine FactionNews::TellOfKick(std::string factionName) {
    while (!MainMenuController::Instance() || !SimplePopupController::Instance()) co_await RealSeconds(1);
    SimplePopupController::Instance()->ShowMessage("!!ALLIANCE_KICK_TITLE",
                                                   FillText("!!ALLIANCE_KICK_MESSAGE", {{"faction", factionName}}));
}

Routine FactionNews::FollowMembership() {
    const auto isBusy = [] {
        return SimplePopupController::Instance()->IsActive() || InputLock::IsLocked() ||
               UIManager::Instance()->IsScreenBusy();
    };
    // What has changed the membership may be about to say so.
    co_await NextFrame();
    while (MainMenuController::Instance() && IsAmongFactions()) {
        if (!isBusy()) co_return BottomMenuController::Instance()->OnClickAllianceMenu();
        co_await NextFrame();
    }
}
