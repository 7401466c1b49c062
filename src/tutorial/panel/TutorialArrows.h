#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"
#include "engine/templates/TemplateRef.h"
#include "tutorial/TutorialTargets.h"

class CanvasGroup;

/// Arrows that hop at some things, each above its own, or below it near the top of the screen.
class TutorialArrows : public Component {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnLateFrame() override;

    void Begin(TutorialTargetsPtr newThings, Vec2 newOffset);
    /// Fades out, and then removes itself.
    void Leave() { isLeaving = true; }

private:
    /// Points down.
    TemplateRef<> arrow;
    Ref<CanvasGroup> group;

    TutorialTargetsPtr things;
    Vec2 offset{0};
    std::vector<Ref<SceneObject>> arrows;
    float time = 0;
    bool isLeaving = false;
};
