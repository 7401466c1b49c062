#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

/// Says how a prop is mirrored when the wrestler on the opponent's side holds it.
class PropOptionScript : public Component {
public:
    /// The way in which some of the prop's objects are mirrored.
    struct PropList {
        std::vector<Ref<SceneObject>> objects;
        /// The objects' scale is multiplied by this.
        Vec3 axis{1};
        /// Unless this is zero, it becomes their rotation, in degrees.
        Vec3 rotation{0};

        void Describe(Fields& f);
    };

    void Describe(Fields& f) override;
    void Flip();

private:
    std::vector<PropList> flips;
};
