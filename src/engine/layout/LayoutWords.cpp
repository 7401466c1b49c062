// The words of the template format that lay things out; docs/canvas.md describes them.

#include "engine/base/Log.h"
#include "engine/layout/GridLayout.h"
#include "engine/layout/LayoutElement.h"
#include "engine/layout/LinearLayout.h"
#include "engine/layout/SizeFitter.h"
#include "engine/templates/TemplateNode.h"

namespace {

template <class T>
T& Add(TemplateNode& node) {
    node.GetObject().GetRect();
    return *node.GetObject().GetOrAddComponent<T>();
}

void BuildRow(TemplateNode& node, JsonView children) {
    Add<HorizontalLayout>(node);
    node.BuildChildren(children);
}

void BuildColumn(TemplateNode& node, JsonView children) {
    Add<VerticalLayout>(node);
    node.BuildChildren(children);
}

void BuildGrid(TemplateNode& node, JsonView children) {
    Add<GridLayout>(node);
    node.BuildChildren(children);
}

void BuildFitter(TemplateNode& node, JsonView value) {
    const std::string_view sides = value.AsText();
    if (sides != "width" && sides != "height" && sides != "both") Throw("It takes \"width\", \"height\" or \"both\"");
    SizeFitter& fitter = Add<SizeFitter>(node);
    fitter.SetFits(Horizontal, sides != "height");
    fitter.SetFits(Vertical, sides != "width");
}

/// One number counts along the row or column that the node stands in; there its content then asks for no room.
void BuildFlexible(TemplateNode& node, JsonView share) {
    LayoutElement& element = Add<LayoutElement>(node);
    if (share.IsArray()) {
        for (const Axis axis : {Horizontal, Vertical}) element.SetFlexible(axis, share.AsVec2()[axis]);
        return;
    }
    const Ref<SceneObject> parent = node.GetObject().GetParent();
    const Axis axis = parent && parent->GetComponent<VerticalLayout>() ? Vertical : Horizontal;
    element.SetFlexible(axis, share.AsFloat());
    element.SetPreferred(axis, 0);
}

void BuildMinSize(TemplateNode& node, JsonView size) {
    for (const Axis axis : {Horizontal, Vertical}) Add<LayoutElement>(node).SetMin(axis, size.AsVec2()[axis]);
}

void BuildIgnoreLayout(TemplateNode& node, JsonView ignore) {
    Add<LayoutElement>(node).SetIgnoreLayout(ignore.AsBool());
}

}  // namespace

TEMPLATE_WORD("row", BuildRow);
TEMPLATE_WORD("col", BuildColumn);
TEMPLATE_WORD("grid", BuildGrid);
TEMPLATE_WORD("fitContent", BuildFitter);
TEMPLATE_WORD("flex", BuildFlexible);
TEMPLATE_WORD("minSize", BuildMinSize);
TEMPLATE_WORD("ignoreLayout", BuildIgnoreLayout);
