#include "ui/framework/menus/StackBaseController.h"

#include "ui/framework/menus/MenuBaseScript.h"

Routine StackBaseController::PushRoutine(ScreenInfo info) {
    type = info.Get<MenuType>("MenuType");
    IMenuBar::Get().ShowSingleMenu(type, false, true);
    co_await UIScreen::PushRoutine(info);
}

Routine StackBaseController::PopRoutine() {
    IMenuBar::Get().HideMenu(type);
    co_await UIScreen::PopRoutine();
}
