#pragma once

#include "engine/scene/Transform.h"

// What scene scripts need beyond the engine's own operations. Copying below a parent is `Instantiate`; clearing a
// parent, searching by name and setting layers are operations of `SceneObject`.
namespace EngineUtils {

void SetLocalPositionX(Transform& transform, float x);
void SetLocalPositionY(Transform& transform, float y);
void SetLocalPositionZ(Transform& transform, float z);
void AddLocalPosition(Transform& transform, Vec3 offset);
void SetLocalScaleX(Transform& transform, float x);
void SetLocalScaleY(Transform& transform, float y);
void SetLocalScaleZ(Transform& transform, float z);

/// Unlike `Instantiate`, gives the copy a pose of its own. Without an original it makes an empty object.
Ref<SceneObject> InstantiateAt(Ref<SceneObject> original, Ref<SceneObject> parent, Vec3 localPosition = Vec3(0),
                               Quat localRotation = noRotation);
/// Names the copy "Tile_0", "Tile_1" and so on, with one counter for all names.
Ref<SceneObject> InstantiateWithUniqueID(SceneObject& original, std::string_view name);
/// Destroys the objects and empties the list.
void ClearSceneObjectList(std::vector<Ref<SceneObject>>& objects);

// Both search the object itself and everything below it, active or not.
std::vector<Ref<SceneObject>> FindChildrenContains(SceneObject& root, std::string_view partOfName);
std::vector<Ref<SceneObject>> FindChildrenWithTag(SceneObject& root, std::string_view tag);
/// Looks at the object and those above it, but not at the root of its tree.
Ref<SceneObject> FindParentGameObjectInHierarchy(Ref<SceneObject> object, std::string_view name);

/// An active object anywhere in the scene. Throws when there is none.
SceneObject& FindSceneObject(std::string_view name);
[[noreturn]] void ThrowMissingComponent(const std::type_info& type, std::string_view name, bool includeChildren);

/// That object's `T`, or with `includeChildren` the first on an active object below it. Throws when there is none.
template <class T>
T& FindSceneObject(std::string_view name, bool includeChildren) {
    SceneObject& object = FindSceneObject(name);
    const Found<T> found =
        includeChildren ? object.GetComponentInChildren<T>(Inactive::Skip) : object.GetComponent<T>();
    if (!found) ThrowMissingComponent(typeid(T), name, includeChildren);
    return *found;
}

/// The component of exactly that class.
Ref<Component> GetOrAddComponent(SceneObject& object, const ComponentClass& componentClass);
/// Gives `destination` a component of the same class, unless it has one, and the template fields of `source`.
Ref<Component> CopyComponent(const Component& source, SceneObject& destination);

/// Copies the first `T` on or below `source` that is active. Empty when there is none.
template <std::derived_from<Component> T>
Ref<T> CopyComponentInChildren(SceneObject& source, SceneObject& destination) {
    const Ref<T> found = source.GetComponentInChildren<T>(Inactive::Skip);
    return found ? CopyComponent(*found, destination).template As<T>() : nullptr;
}

}  // namespace EngineUtils
