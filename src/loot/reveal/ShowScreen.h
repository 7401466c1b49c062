#pragma once

#include "ui/framework/screens/UIScreen.h"

/// The base of screens that show something off and then let the player go on. The optional parameter "callback" is a
/// `Completion` that is done when the player has left.
class ShowScreen : public UIScreen {
public:
    Routine PushRoutine(ScreenInfo info) override;
    Routine PopRoutine() override;
    void OnRemove() override;

private:
    Completion closed;
};
