#include "engine/layout/LayoutElement.h"

#include "engine/layout/Layout.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"

COMPONENT(LayoutElement);

void LayoutElement::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, minSize, preferredSize, flexibleSize, ignoreLayout);
}

void LayoutElement::Change(float& field, float value) {
    if (std::exchange(field, value) != value) Layout::MarkDirty(GetObject());
}

void LayoutElement::SetIgnoreLayout(bool value) {
    if (std::exchange(ignoreLayout, value) == value) return;
    GetRect().ReleaseDrivenSize();
    Layout::MarkDirty(GetObject());
}

void LayoutElement::OnEnable() {
    Layout::MarkDirty(GetObject());
}

void LayoutElement::OnDisable() {
    Layout::MarkDirty(GetObject());
}
