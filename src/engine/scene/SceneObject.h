#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Ref.h"
#include "engine/scene/ComponentClass.h"

class Component;
class RectTransform;
class Transform;

enum class Inactive { Skip, Include };
enum class Keep { LocalPose, WorldPose };

/// What a search for a `T` gives: a handle, or for an interface a pointer that is good for the current call.
template <class T>
using Found = std::conditional_t<std::is_base_of_v<Object, T>, Ref<T>, T*>;

/// A thing in the scene: a name, a place, children and components. Its parent owns it. Searches look at the object
/// itself first, then depth first in sibling order, which is also the drawing order.
class SceneObject final : public Object {
public:
    /// Without a parent it becomes a root of the scene. It starts on its parent's layer.
    static Ref<SceneObject> Create(std::string name, Ref<SceneObject> parent = {});
    ~SceneObject() override;

    const std::string& GetName() const { return name; }
    void SetName(std::string newName) { name = std::move(newName); }
    /// "Root/Child/Name"
    std::string GetPath() const;
    std::string GetLogName() const override { return GetPath(); }
    const std::string& GetTag() const { return tag; }
    void SetTag(std::string newTag) { tag = std::move(newTag); }
    /// 0 to 31.
    int GetLayer() const { return layer; }
    void SetLayer(int newLayer);
    void SetLayerOfSubtree(int newLayer);

    Transform& GetTransform() const { return *transform; }
    /// Gives the object a rectangle if it has none yet.
    RectTransform& GetRect();
    RectTransform* FindRect() const { return rect; }

    bool IsActiveSelf() const { return isActiveSelf; }
    bool IsActiveInHierarchy() const { return isActiveInHierarchy; }
    void SetActive(bool active);

    /// Empty for a root.
    Ref<SceneObject> GetParent() const;
    void SetParent(Ref<SceneObject> newParent, Keep keep = Keep::LocalPose);
    bool IsInside(const SceneObject& ancestorOrSelf) const;
    /// A view of the live list: a loop that adds, moves or destroys children takes `CopyChildren`.
    std::span<const std::unique_ptr<SceneObject>> GetChildren() const { return children; }
    std::vector<Ref<SceneObject>> CopyChildren() const;
    size_t GetSiblingIndex() const;
    void SetSiblingIndex(size_t index);
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    void SetAsLastSibling() { SetSiblingIndex(SIZE_MAX); }
    void DestroyChildren();

    /// Rises whenever something in the subtree moved, was switched, added, removed or called `MarkChanged`.
    uint64_t GetRevision() const { return revision; }
    void MarkChanged();

    /// `path` leads from child to child: "Panel/Title".
    Ref<SceneObject> FindByPath(std::string_view path);
    Ref<SceneObject> FindByName(std::string_view wanted, Inactive inactive = Inactive::Include);
    /// The first object of the subtree that `test` accepts. `Skip` leaves out children that are switched off.
    template <class Test>
    SceneObject* FindIf(Test&& test, Inactive inactive = Inactive::Include);
    /// `visit` must leave the hierarchy as it is.
    template <class Visit>
    void ForEachInSubtree(Visit&& visit, Inactive inactive = Inactive::Include) {
        FindIf([&](SceneObject& object) { return visit(object), false; }, inactive);
    }

    /// In the scene, `OnCreate` and `OnEnable` have run when this returns.
    template <class T>
    Ref<T> AddComponent() {
        return Ref<T>::FromId(AddComponent(ComponentClass::Of<T>()).GetId());
    }
    Ref<Component> AddComponent(const ComponentClass& componentClass);
    template <class T>
    Ref<T> GetOrAddComponent() {
        const Ref<T> present = GetComponent<T>();
        return present ? present : AddComponent<T>();
    }

    /// The transform comes first. A view of the live list, like `GetChildren`.
    std::span<const std::unique_ptr<Component>> GetAllComponents() const { return components; }
    template <class T>
    Found<T> GetComponent() const {
        return FindComponent<T>();
    }
    template <class T>
    std::vector<Found<T>> GetComponents() const;
    template <class T>
    Found<T> GetComponentInChildren(Inactive inactive = Inactive::Include);
    template <class T>
    std::vector<Found<T>> GetComponentsInChildren(Inactive inactive = Inactive::Include);
    /// Looks at the object itself first.
    template <class T>
    Found<T> GetComponentInParents() const;

private:
    friend class Lifecycle;
    friend class Transform;

    explicit SceneObject(std::string name);

    template <class T>
    T* FindComponent() const;
    template <class T>
    void CollectComponents(std::vector<Found<T>>& found) const;
    void AttachTo(SceneObject& newParent, std::unique_ptr<SceneObject> self);
    std::unique_ptr<SceneObject> Detach();

    std::string name;
    std::string tag;
    int layer = 0;
    bool isActiveSelf = true;
    bool isActiveInHierarchy = false;
    /// False for a prototype, and for a tree that is still being built: no hook runs there.
    bool isInScene = false;
    bool isBeingDestroyed = false;
    bool isHiddenRoot = false;  // one of the two holders, of the scene's roots and of the prototypes
    uint64_t revision = 0;
    SceneObject* parent = nullptr;
    Transform* transform = nullptr;
    RectTransform* rect = nullptr;
    std::vector<std::unique_ptr<Component>> components;
    std::vector<std::unique_ptr<SceneObject>> children;
};

/// Runs `OnDisable`, takes the object out of the tree and empties every `Ref` to it and to all in it. `OnRemove`
/// runs and the memory goes at the end of the frame. An empty handle is fine.
void Destroy(Ref<SceneObject> object);
void Destroy(Ref<Component> component);
/// Also runs `OnRemove` at once.
void DestroyNow(Ref<SceneObject> object);
void DestroyNow(Ref<Component> component);

template <class Test>
SceneObject* SceneObject::FindIf(Test&& test, Inactive inactive) {
    if (test(*this)) return this;
    for (const auto& child : children) {
        if (inactive == Inactive::Skip && !child->isActiveSelf) continue;
        if (SceneObject* found = child->FindIf(test, inactive)) return found;
    }
    return nullptr;
}

template <class T>
T* SceneObject::FindComponent() const {
    for (const auto& component : components) {
        if (T* found = dynamic_cast<T*>(component.get())) return found;
    }
    return nullptr;
}

template <class T>
void SceneObject::CollectComponents(std::vector<Found<T>>& found) const {
    for (const auto& component : components) {
        if (T* match = dynamic_cast<T*>(component.get())) found.push_back(match);
    }
}

template <class T>
std::vector<Found<T>> SceneObject::GetComponents() const {
    std::vector<Found<T>> found;
    CollectComponents<T>(found);
    return found;
}

template <class T>
Found<T> SceneObject::GetComponentInChildren(Inactive inactive) {
    T* found = nullptr;
    FindIf([&](SceneObject& object) { return (found = object.FindComponent<T>()) != nullptr; }, inactive);
    return found;
}

template <class T>
std::vector<Found<T>> SceneObject::GetComponentsInChildren(Inactive inactive) {
    std::vector<Found<T>> found;
    ForEachInSubtree([&](SceneObject& object) { object.CollectComponents<T>(found); }, inactive);
    return found;
}

template <class T>
Found<T> SceneObject::GetComponentInParents() const {
    for (const SceneObject* object = this; object; object = object->parent) {
        if (T* found = object->FindComponent<T>()) return found;
    }
    return nullptr;
}
