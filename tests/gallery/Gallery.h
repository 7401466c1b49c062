#pragma once

#include "engine/scene/Component.h"
#include "engine/templates/TemplateRef.h"

class Button;
class Label;

/// The frame around the gallery's pages: a menu with a plate for each template in gallery/pages/, and a strap with
/// the open page's name and the way back.
class Gallery : public Component {
public:
    void Describe(Fields& f) override;

    void OpenPage(std::string name);
    void OpenMenu();

    void OnCreate() override;

private:
    Ref<SceneObject> stage;
    Ref<SceneObject> menu;
    Ref<SceneObject> plates;
    Ref<SceneObject> back;
    Ref<Label> title;
    TemplateRef<Button> plate;
};
