#pragma once

#include <memory>

#include "engine/scene/Component.h"

struct AnimationClip;

/// Clips that a template carries for the code around it to choose from.
class ClipHolder : public Component {
public:
    std::vector<std::shared_ptr<const AnimationClip>> clips;

    void Describe(Fields& f) override;
};

/// A character's clip and the camera's clip that goes with it.
struct SingleAnimationSet {
    std::shared_ptr<const AnimationClip> Char;
    std::shared_ptr<const AnimationClip> Cam;

    void Describe(Fields& f);
};
