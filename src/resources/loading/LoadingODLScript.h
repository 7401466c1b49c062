#pragma once

#include "engine/scene/Component.h"

class CanvasGroup;

/// The belt plate that turns in an image's place while its picture is on its way. It shows only if that takes a
/// while, and it goes on while the game is paused.
class LoadingODLScript : public Component {
public:
    static Ref<LoadingODLScript> Create(SceneObject& image);

    void Describe(Fields& f) override;
    void OnFrame() override;

    /// A plate that cannot be seen goes at once.
    void FadeAndDestroy();

private:
    void TurnPlate();

    Ref<CanvasGroup> topAlpha;
    Ref<SceneObject> plate;
    float showAfter = 0.5f;
    float fadeTime = 0.1f;

    float age = 0;
    bool isFadingOut = false;
};
