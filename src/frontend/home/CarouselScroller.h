#pragma once

#include "engine/scene/Component.h"

/// Moves the endless carousel beside it (`ScrollLoopController`) on by itself: a tile rests for some seconds, and then
/// the next glides in. After a drag the nearest tile snaps into the middle, and the interrupted rest goes on.
class CarouselScroller : public Component {
public:
    void Describe(Fields& f) override;
    void OnEnable() override { RestartScrollRoutine(); }
    void OnFrame() override;

    /// Snaps to the nearest tile, which then has its whole rest.
    void RestartScrollRoutine();
    void StopScrollRoutine() { scrolling.Stop(); }
    /// Goes to the next or the previous tile at once, as a swipe does.
    void Step(bool isRight);

private:
    Routine Run(int firstStep);
    Routine GlideTo(int index);

    float RegularAdCycleSec = 9;
    float adScrollSec = 1;
    /// A flung carousel snaps once it is slower than this, in units a second.
    float adRecoveryMinVelocity = 10;

    float secondsRested = 0;
    bool wasDragged = false;
    RoutineHandle scrolling;
};
