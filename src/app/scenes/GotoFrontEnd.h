#pragma once

#include "engine/scene/Component.h"
#include "ui/framework/scenes/rules/ReturnLocation.h"

/// Leaves a battle for a place deep in the front end, and keeps the loading screen up until that place is open.
class GotoFrontEnd : public Component {
public:
    /// Ignored while such a return is under way.
    static void To(ReturnLocation location);

private:
    Routine Go();
};
