#include "gallery/Gallery.h"

#include "engine/templates/Fields.h"

COMPONENT(Gallery);

void Gallery::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, stage);
    ACTIONS(f, OpenPage);
}

void Gallery::OpenPage(std::string name) {
    stage->DestroyChildren();
    Instantiate("gallery/pages/" + name, stage);
}
