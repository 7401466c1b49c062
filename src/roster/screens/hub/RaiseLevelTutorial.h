#pragma once

#include "engine/routines/Scheduler.h"

class Component;

/// Leads the tutorial's two lessons about levelling on, by the level of the wrestler who is shown.
class RaiseLevelTutorial {
public:
    /// A screen calls this in every frame.
    void Update(Component& screen, int level);

private:
    RoutineHandle pendingStep;
};
