#pragma once

#include "engine/scene/Component.h"

/// On a low-end device, takes away the objects that a template lists as too heavy, whenever it is switched on.
class HideLowrezObjectScript : public Component {
public:
    void Describe(Fields& f) override;
    void OnEnable() override;

private:
    std::vector<Ref<SceneObject>> objectsToHide;
    bool shouldDestroy = false;
};

/// Shows the listed parts of a character on strong devices only.
class HideWrestlerMeshForLowRez : public Component {
public:
    void Describe(Fields& f) override;
    void OnFirstFrame() override;

private:
    std::vector<Ref<SceneObject>> meshToHide;
};
