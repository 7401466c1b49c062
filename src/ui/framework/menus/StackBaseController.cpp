/*
 * Shows the bottom bar's menu before the screen is pushed and hides that same menu before it is
 * popped.
 */
#include "ui/framework/menus/StackBaseController.h"

#include "ui/framework/menus/IBottomBar.h"

Routine StackBaseController::PushRoutine(ScreenInfo info) {
    // Kept for `PopRoutine`, which gets no info.
    type = info.Get<MenuType>("MenuType");
    Neighbour<IBottomBar>().ShowSingleMenu(type, false, true);
    co_await UIScreen::PushRoutine(info);
}

Routine StackBaseController::PopRoutine() {
    Neighbour<IBottomBar>().HideMenu(type);
    co_await UIScreen::PopRoutine();
}
