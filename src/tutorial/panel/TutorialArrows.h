#pragma once

#include "engine/templates/TemplateRef.h"
#include "tutorial/panel/TutorialPointer.h"

/// Arrows that hop at some things, each above its own, below it near the top of the screen, or to the right of a plate
/// in the left column.
class TutorialArrows : public TutorialPointer {
public:
    void Describe(Fields& f) override;
    void OnLateFrame() override;

    void Begin(TutorialTargetsPtr newThings, Vec2 newOffset);

private:
    /// Points down.
    TemplateRef<> arrow;

    std::vector<Ref<SceneObject>> arrows;
    float time = 0;
};
