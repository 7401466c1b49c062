#pragma once

#include "engine/rendering/CameraView.h"
#include "engine/templates/TemplateRef.h"

/// Shows a small set of its own: the models, the lights and the camera of `setTemplate`. The set lives outside the
/// canvas, on a layer that no other view draws, and is switched on together with the view.
class SetView : public CameraView {
public:
    void Describe(Fields& f) override;

    /// It is made on demand, because a parent that fills the set is created before the view.
    SceneObject& GetSet();

    void OnEnable() override;
    void OnDisable() override;
    void OnRemove() override;

private:
    int FindFreeLayer() const;

    TemplateRef<> setTemplate;
    Ref<SceneObject> set;
};
