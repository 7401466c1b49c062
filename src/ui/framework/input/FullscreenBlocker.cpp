/*
 * Switches the object in `root` on and off, and does nothing when none is set.
 */
#include "ui/framework/input/FullscreenBlocker.h"

#include "engine/templates/Fields.h"

COMPONENT(FullscreenBlocker);

void FullscreenBlocker::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, root);
}

void FullscreenBlocker::SetActive(bool blocks) {
    if (root) root->SetActive(blocks);
}
