#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"
#include "tutorial/TutorialTargets.h"

class CanvasGroup;

/// The base of what points at the things of a lesson. It follows them wherever they move, in real time, so it also
/// moves while the game is paused.
class TutorialPointer : public Component {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;

    /// Fades out, and then removes itself.
    void Leave() { isLeaving = true; }

protected:
    /// One frame of fading in, or out while there is nothing to point at. Returns false once the pointer has left.
    bool Fade(bool hasPlace);

    TutorialTargetsPtr things;
    Vec2 offset{0};

private:
    Ref<CanvasGroup> group;
    bool isLeaving = false;
};
