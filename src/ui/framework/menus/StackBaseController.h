#pragma once

#include "ui/framework/menus/MenuType.h"
#include "ui/framework/screens/UIScreen.h"

/// Base of a screen that keeps a menu of the bottom bar shown while it is on the stack: the one that its parameter
/// "MenuType" names.
class StackBaseController : public UIScreen {
public:
    Routine PushRoutine(ScreenInfo info) override;
    Routine PopRoutine() override;

protected:
    MenuType type = MenuType::None;
};
