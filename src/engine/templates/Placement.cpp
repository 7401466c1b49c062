/*
 * Turns the placing keys of a template node into the anchors, pivot, size, offsets, position,
 * rotation and scale of its object. PlaceNode takes the keys in a fixed order, because later steps
 * overrule parts of what earlier ones set. A key that is absent leaves its part as it was, for
 * instance as a used template gave it.
 */
#include "engine/templates/Placement.h"

#include <algorithm>

#include "engine/scene/RectTransform.h"
#include "engine/templates/FieldValues.h"
#include "engine/templates/TemplateNode.h"

namespace {

// Both corners are shares of the parent's size, with y counted upwards. Where min and max differ
// on an axis, the rectangle stretches along it.
struct NamedAnchor {
    std::string_view name;
    Vec2 min;
    Vec2 max;
};

const NamedAnchor namedAnchors[] = {
    {"center", {0.5f, 0.5f}, {0.5f, 0.5f}}, {"fill", {0, 0}, {1, 1}},       {"top", {0.5f, 1}, {0.5f, 1}},
    {"bottom", {0.5f, 0}, {0.5f, 0}},       {"left", {0, 0.5f}, {0, 0.5f}}, {"right", {1, 0.5f}, {1, 0.5f}},
    {"top-left", {0, 1}, {0, 1}},           {"top-right", {1, 1}, {1, 1}},  {"bottom-left", {0, 0}, {0, 0}},
    {"bottom-right", {1, 0}, {1, 0}},       {"wide", {0, 0.5f}, {1, 0.5f}}, {"top-wide", {0, 1}, {1, 1}},
    {"bottom-wide", {0, 0}, {1, 0}},        {"tall", {0.5f, 0}, {0.5f, 1}}, {"left-tall", {0, 0}, {0, 1}},
    {"right-tall", {1, 0}, {1, 1}},
};

void ReadAnchor(JsonView json, RectTransform& rect) {
    if (json.IsText()) {
        const auto anchor = std::ranges::find(namedAnchors, json.AsText(), &NamedAnchor::name);
        if (anchor == std::end(namedAnchors)) Throw("There is no anchor \"{}\"", json.AsText());
        rect.SetAnchors(anchor->min, anchor->max);
        // A name also puts the pivot in the middle of its anchors: "top-wide" spans (0, 1) to (1,
        // 1), so the pivot becomes (0.5, 1). Anchors given as numbers leave the pivot alone.
        rect.SetPivot((anchor->min + anchor->max) * 0.5f);
    } else if (json.GetSize() == 2) {
        rect.SetAnchors(json.AsVec2(), json.AsVec2());
    } else {
        const Vec4 shares = json.AsVec4();
        rect.SetAnchors({shares.x, shares.y}, {shares.z, shares.w});
    }
}

/// `inset` is left, top, right, bottom. It counts on the axes along which the rectangle stretches.
void ApplyInset(Vec4 inset, RectTransform& rect) {
    const auto stretches = glm::notEqual(rect.GetAnchorMin(), rect.GetAnchorMax());
    // Offsets point right and up, so right and top change their sign. With "fill", the inset 10,
    // 20, 30, 40 gives the offsets (10, 40) and (-30, -20); with "wide", only their x values are
    // used and y keeps what it had.
    rect.SetOffsets(glm::mix(rect.GetOffsetMin(), Vec2(inset.x, inset.w), stretches),
                    glm::mix(rect.GetOffsetMax(), -Vec2(inset.z, inset.y), stretches));
}

void ReadPosition(JsonView json, SceneObject& object) {
    const Vec3 position = json.GetSize() == 3 ? json.AsVec3() : Vec3(json.AsVec2(), 0);
    object.GetTransform().SetLocalPosition(position);
    if (RectTransform* rect = object.FindRect()) rect->SetAnchoredPosition(Vec2(position));
}

}  // namespace

void PlaceNode(TemplateNode& node) {
    SceneObject& object = node.GetObject();
    const JsonView anchor = node.Take("anchor");
    if (anchor) ReadAnchor(anchor, object.GetRect());
    // Comes after the anchor, so that it overrules the pivot which a named anchor brings.
    if (const JsonView pivot = node.Take("pivot")) object.GetRect().SetPivot(pivot.AsVec2());
    if (const JsonView box = node.Take("box")) object.GetRect().SetSizeDelta(box.AsVec2());
    // Along a stretched axis the offsets become zero, so there the rectangle fills its anchors and
    // "box" counts only on the other axis. "at" and "inset" must come later, or this would undo
    // them.
    if (anchor) ApplyInset(Vec4(0), object.GetRect());
    if (const JsonView at = node.Take("at")) ReadPosition(at, object);
    if (const JsonView inset = node.Take("inset")) ApplyInset(inset.AsVec4(), object.GetRect());

    Transform& transform = object.GetTransform();
    if (const JsonView turn = node.Take("turn")) {
        Quat rotation;
        ReadField(turn, rotation);
        transform.SetLocalRotation(rotation);
    }
    if (const JsonView scale = node.Take("scale")) {
        // Two numbers leave the depth at scale 1.
        transform.SetLocalScale(scale.GetSize() == 2 ? Vec3(scale.AsVec2(), 1) : scale.AsVec3());
    }
}
