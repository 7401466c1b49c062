#pragma once

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"

class CanvasGroup;

/// Fades a whole canvas out for the time of a presentation. Once it has faded back in, it leaves no trace.
class CanvasFader : public Component {
public:
    void FadeStart(float seconds);
    void FadeBackIn(float seconds);

private:
    Routine FadeTo(float alpha, float seconds);
    Routine FadeInAndLeave(float seconds);

    Ref<CanvasGroup> group;
    bool addedGroup = false;
    float startAlpha = 1;
    RoutineHandle fade;
};
