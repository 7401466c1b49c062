/*
 * Registers the template words that build widgets. Most of them first lay the look over the node
 * with `UseLook`, then write the word's own value into a named field of that look. A button or
 * toggle given a bool skips the look and gets the bare component. Scroll views also build their
 * content as a child and arrange it once the node is complete.
 */
#include "engine/layout/LayoutGroup.h"
#include "engine/layout/SizeFitter.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/templates/TemplateNode.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Dropdown.h"
#include "engine/widgets/HitArea.h"
#include "engine/widgets/InputField.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/Toggle.h"

// A widget's word makes its node a copy of a template in ui/. The key `look` names another one.

namespace {

/// If its look is missing, it is still a widget to the code around it.
template <class Widget>
void UseLook(TemplateNode& node, std::string_view usual) {
    try {
        node.Use(node.Take("look").AsText(usual));
    } catch (const std::exception&) {
        node.GetObject().AddComponent<Widget>();
        // Passing the error on also skips the rest of the word, whose `SetField` calls need the
        // parts of the look.
        throw;
    }
}

void SetField(TemplateNode& node, std::string_view path, JsonView value) {
    const FieldPlace place = FindField(node.GetObject(), path);
    if (!place) Throw("Its look has no {}", path);
    place.type->Read(place.address, value, node.GetObject());
}

/// For `true` in place of a caption: the node brings its own looks.
void AddBare(TemplateNode& node, const ComponentClass& widget) {
    const Ref<SceneObject> object = node.GetObject();
    object->AddComponent(widget);
    // The check waits for the end of the build, so that a `Graphic` the node brings itself is
    // found and no `HitArea` is added to it.
    node.AfterBuild([object] {
        if (!object->GetComponent<Graphic>()) object->AddComponent<HitArea>();
        object->GetComponent<Graphic>()->SetRaycastTarget(true);
    });
}

/// What stands on a plate sinks with it.
void FillPlate(TemplateNode& node, JsonView caption) {
    SetField(node, "Caption.text", caption);
    if (node.Has("icon")) SetField(node, "Plate.icon.sprite", node.Take("icon"));
    if (const Ref<SceneObject> face = node.GetObject().FindByName("PlateFace")) node.TakeChildren(*face);
}

void BuildButton(TemplateNode& node, JsonView caption) {
    if (caption.IsBool()) return AddBare(node, ComponentClass::Of<Button>());
    UseLook<Button>(node, "ui/button");
    // A button with an icon and no caption takes this size in place of the one from its look.
    if (caption.AsText().empty() && node.Has("icon")) node.GetObject().GetRect().SetSize(Vec2(HitArea::leastSize));
    FillPlate(node, caption);
}
TEMPLATE_WORD("button", BuildButton);

void BuildToggle(TemplateNode& node, JsonView caption) {
    if (caption.IsBool()) return AddBare(node, ComponentClass::Of<Toggle>());
    UseLook<Toggle>(node, "ui/toggle");
    FillPlate(node, caption);
}
TEMPLATE_WORD("toggle", BuildToggle);

void BuildSlider(TemplateNode& node, JsonView value) {
    UseLook<Slider>(node, "ui/slider");
    // Writes the field directly, so no clamping happens and no event is raised at this point.
    SetField(node, "value", value);
}
TEMPLATE_WORD("slider", BuildSlider);

void BuildInput(TemplateNode& node, JsonView placeholder) {
    UseLook<InputField>(node, "ui/input");
    SetField(node, "placeholder.text", placeholder);
}
TEMPLATE_WORD("input", BuildInput);

void BuildDropdown(TemplateNode& node, JsonView options) {
    UseLook<Dropdown>(node, "ui/dropdown");
    SetField(node, "options", options);
}
TEMPLATE_WORD("dropdown", BuildDropdown);

/// A list reaches across its view and is as long as what it holds.
void ArrangeContent(ScrollView& view) {
    RectTransform& content = *view.content;
    const Vec2 scrolls(view.horizontal, view.vertical);
    content.SetPivot({0, 1});
    // In a vertical view `scrolls` is (0, 1), so the corners are {0, 1} and {1, 1}: the content
    // spans the width, hangs from the top and keeps only the height of its size delta. A
    // horizontal view gives {0, 0} and {0, 1}, and the width is kept instead.
    content.Place({0, scrolls.y}, {1 - scrolls.x, 1}, Vec2(0), content.GetSizeDelta() * scrolls);
    // Content without a layout group keeps the length it was given.
    if (!content.GetComponent<LayoutGroup>()) return;
    const Ref<SizeFitter> fitter = content.GetObject().GetOrAddComponent<SizeFitter>();
    fitter->SetFits(Horizontal, view.horizontal);
    fitter->SetFits(Vertical, view.vertical);
}

void BuildScroll(TemplateNode& node, JsonView content) {
    UseLook<ScrollView>(node, "ui/scroll");
    const Ref<ScrollView> view = node.GetObject().GetComponent<ScrollView>();
    view->horizontal = node.Take("horizontal").AsBool(false);
    // Exactly one direction scrolls, which `ArrangeContent` relies on.
    view->vertical = !view->horizontal;
    view->content = node.BuildChild(content, view->GetViewport().GetObject()).GetRect();
    node.AfterBuild([view] { ArrangeContent(*view); });
}
TEMPLATE_WORD("scroll", BuildScroll);

}  // namespace
