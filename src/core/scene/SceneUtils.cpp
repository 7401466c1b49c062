/*
 * Provides shortcuts for changing transforms and for copying, finding and destroying scene
 * objects. The functions work directly on the objects they are given; the only state kept between
 * calls is a counter for unique names. A failed search is answered in two ways: the search through
 * parents returns null, while the search of the whole scene throws.
 */
#include "core/scene/SceneUtils.h"

#include "engine/scene/World.h"
#include "engine/templates/Fields.h"

namespace EngineUtils {
namespace {

// The vector is taken by value, so the caller gets a changed copy in which the other two axes are
// as before. The axis must be 0, 1 or 2.
Vec3 WithAxis(Vec3 vector, int axis, float value) {
    vector[axis] = value;
    return vector;
}

std::vector<Ref<SceneObject>> Collect(SceneObject& root, const std::function<bool(const SceneObject&)>& matches) {
    // The matches are gathered before the caller sees them, so it can destroy or move them without
    // disturbing the walk.
    std::vector<Ref<SceneObject>> found;
    root.ForEachInSubtree([&](SceneObject& object) {
        if (matches(object)) found.emplace_back(object);
    });
    return found;
}

}  // namespace

void SetLocalPositionX(Transform& transform, float x) {
    transform.SetLocalPosition(WithAxis(transform.GetLocalPosition(), 0, x));
}

void SetLocalPositionY(Transform& transform, float y) {
    transform.SetLocalPosition(WithAxis(transform.GetLocalPosition(), 1, y));
}

void SetLocalPositionZ(Transform& transform, float z) {
    transform.SetLocalPosition(WithAxis(transform.GetLocalPosition(), 2, z));
}

void AddLocalPosition(Transform& transform, Vec3 offset) {
    transform.SetLocalPosition(transform.GetLocalPosition() + offset);
}

void SetLocalScaleX(Transform& transform, float x) {
    transform.SetLocalScale(WithAxis(transform.GetLocalScale(), 0, x));
}

void SetLocalScaleY(Transform& transform, float y) {
    transform.SetLocalScale(WithAxis(transform.GetLocalScale(), 1, y));
}

void SetLocalScaleZ(Transform& transform, float z) {
    transform.SetLocalScale(WithAxis(transform.GetLocalScale(), 2, z));
}

Ref<SceneObject> InstantiateAt(Ref<SceneObject> original, Ref<SceneObject> parent, Vec3 localPosition,
                               Quat localRotation) {
    // Without an original, an empty object takes its place, so callers can still use the result as
    // a parent or a marker.
    const Ref<SceneObject> copy = original ? Instantiate(*original, parent) : SceneObject::Create("Empty", parent);
    // Position and rotation are set after the parent is known, since they are relative to it. They
    // replace those of the original.
    copy->GetTransform().SetLocalPosition(localPosition);
    copy->GetTransform().SetLocalRotation(localRotation);
    return copy;
}

Ref<SceneObject> InstantiateWithUniqueID(SceneObject& original, std::string_view name) {
    // One counter serves all names and is not reset: "coin" and then "gem" give "coin_0" and
    // "gem_1".
    static int nextId = 0;
    const Ref<SceneObject> copy = Instantiate(original);
    copy->SetName(fmt::format("{}_{}", name, nextId++));
    return copy;
}

void ClearSceneObjectList(std::vector<Ref<SceneObject>>& objects) {
    // The list is emptied before the first object is destroyed, so code that runs during the
    // destruction finds no dying objects in it.
    for (const Ref<SceneObject>& object : std::exchange(objects, {})) Destroy(object);
}

std::vector<Ref<SceneObject>> FindChildrenContains(SceneObject& root, std::string_view partOfName) {
    return Collect(root,
                   [&](const SceneObject& object) { return object.GetName().find(partOfName) != std::string::npos; });
}

std::vector<Ref<SceneObject>> FindChildrenWithTag(SceneObject& root, std::string_view tag) {
    return Collect(root, [&](const SceneObject& object) { return object.GetTag() == tag; });
}

Ref<SceneObject> FindParentGameObjectInHierarchy(Ref<SceneObject> object, std::string_view name) {
    // The object itself is tested first, and it must not be null. The loop ends at the object
    // without a parent, so the topmost one is not tested, even if its name matches.
    for (; object->GetParent(); object = object->GetParent()) {
        if (object->GetName() == name) return object;
    }
    return nullptr;
}

SceneObject& FindSceneObject(std::string_view name) {
    // Inactive objects are skipped, so an object that exists but is switched off also leads to the
    // exception.
    const Ref<SceneObject> object = World::GetRoot().FindByName(name, Inactive::Skip);
    if (!object) Throw("There is no scene object named \"{}\"", name);
    return *object;
}

void ThrowMissingComponent(const std::type_info& type, std::string_view name, bool includeChildren) {
    Throw("There is no {} on \"{}\"{}", GetTypeName(type), name, includeChildren ? " or in any of its children" : "");
}

Ref<Component> GetOrAddComponent(SceneObject& object, const ComponentClass& componentClass) {
    for (const auto& component : object.GetAllComponents()) {
        // Classes are compared by identity, so a component of a derived class does not count and a
        // new one is added.
        if (&component->GetClass() == &componentClass) return *component;
    }
    return object.AddComponent(componentClass);
}

Ref<Component> CopyComponent(const Component& source, SceneObject& destination) {
    // A component of this class that is already there is reused and its fields are overwritten.
    // Copying two of one class to the same object therefore leaves one, with the values of the
    // second.
    const Ref<Component> copy = GetOrAddComponent(destination, source.GetClass());
    source.GetClass().GetFields().Copy(copy.Get(), &source);
    destination.MarkChanged();
    return copy;
}

}  // namespace EngineUtils
