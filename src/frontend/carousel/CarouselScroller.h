#pragma once

#include "engine/scene/Component.h"

/// Moves the endless carousel beside it (`ScrollLoopController`) on by itself: a tile rests for some seconds, and then
/// the next glides in. A swipe or a turn of the wheel brings the next or the previous tile. After a slow drag the
/// nearest one snaps into the middle, and the interrupted rest goes on.
class CarouselScroller : public Component {
public:
    void Describe(Fields& f) override;
    void OnFrame() override;

    /// Snaps to the nearest tile, which then has its whole rest.
    void RestartScrollRoutine();

private:
    void OnReleased();
    void GlideTo(int index);
    void Glide(float seconds);

    float RegularAdCycleSec = 9;
    float adScrollSec = 1;
    /// In units a second. Whatever lets the carousel go at least this fast is a swipe.
    float swipeMinVelocity = 250;

    bool wasDragged = false;
    int indexBeforeDrag = 0;
    float secondsRested = 0;

    /// These are the content's places at both ends of the glide, which is over after `adScrollSec`.
    float glideStart = 0;
    float glideEnd = 0;
    float secondsGlided = std::numeric_limits<float>::max();
};
