#pragma once

#include "engine/scene/Component.h"

/// The frame around the gallery's pages. A page is a template in gallery/pages/.
class Gallery : public Component {
public:
    void Describe(Fields& f) override;

    void OpenPage(std::string name);

private:
    Ref<SceneObject> stage;
};
