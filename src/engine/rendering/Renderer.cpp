/*
 * Adds the sorting order to the fields that renderers describe.
 */
#include "engine/rendering/Renderer.h"

#include "engine/templates/Fields.h"

void Renderer::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, sortingOrder);
}
