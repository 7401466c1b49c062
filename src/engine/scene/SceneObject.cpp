/*
 * Keeps the tree of scene objects, in which a parent owns its children and a child points back
 * with a plain pointer. A move takes the owning pointer out with Detach and hands it to AttachTo,
 * which links both directions again. Changes to the tree raise a revision counter from the changed
 * place up to the root, so a reader can compare numbers instead of searching. New objects and
 * components are made dormant and woken by the Lifecycle once they are in place.
 */
#include "engine/scene/SceneObject.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/RectTransform.h"

namespace {

constexpr unsigned layerCount = 32;

}  // namespace

SceneObject::SceneObject(std::string name) : name(std::move(name)) {
    transform = AddComponent<Transform>().Get();
}

SceneObject::~SceneObject() = default;

Ref<SceneObject> SceneObject::Create(std::string name, Ref<SceneObject> parent) {
    SceneObject& object = Lifecycle::CreateDormant(std::move(name), parent ? *parent : Lifecycle::Get().GetSceneRoot());
    // Taken before Wake runs any hook: if a hook destroys the object, the caller gets an empty
    // handle and not a dangling reference.
    const Ref created = object;
    Lifecycle::Get().Wake(object);
    return created;
}

std::string SceneObject::GetPath() const {
    // The recursion ends at a root, because GetParent does not show the hidden holder above it.
    return GetParent() ? parent->GetPath() + "/" + name : name;
}

void SceneObject::SetLayer(int newLayer) {
    // The detour through unsigned wraps negative numbers into the range too: 35 becomes 3, and -1
    // becomes 31.
    layer = static_cast<int>(static_cast<unsigned>(newLayer) % layerCount);
    MarkChanged();
}

void SceneObject::SetLayerOfSubtree(int newLayer) {
    ForEachInSubtree([&](SceneObject& object) { object.SetLayer(newLayer); });
}

RectTransform& SceneObject::GetRect() {
    if (!rect) Lifecycle::AddDormant(*this, ComponentClass::Of<RectTransform>());
    return *rect;
}

void SceneObject::SetActive(bool active) {
    // A repeated value must neither raise the revision nor tell the parent's components of a
    // change.
    if (isActiveSelf == active) return;
    isActiveSelf = active;
    MarkChanged();
    Lifecycle::Get().RefreshActivity(*this);
    if (parent) Lifecycle::Tell(*parent, &Component::OnChildrenChanged);
}

Ref<SceneObject> SceneObject::GetParent() const {
    return parent && !parent->isHiddenRoot ? parent : nullptr;
}

void SceneObject::SetParent(Ref<SceneObject> newParent, Keep keep) {
    SceneObject& target = newParent ? *newParent : Lifecycle::Get().GetSceneRoot();
    if (!IsAlive()) Throw("{} was destroyed and cannot be moved", name);
    if (&target == parent || isBeingDestroyed) return;
    // A cycle would cut the subtree off from the root, and upward walks such as MarkChanged would
    // never end.
    if (target.IsInside(*this)) Throw("{} cannot become a part of itself", GetPath());
    if (isInScene && !target.isInScene) Throw("{} cannot leave the scene", GetPath());

    // Kept for the message below, since Detach clears the parent pointer.
    SceneObject& oldParent = *parent;
    // The world pose depends on the chain of parents, so it has to be read before the move.
    const Vec3 position = transform->GetPosition();
    const Quat rotation = transform->GetRotation();
    const Vec3 scale = transform->GetScale();
    AttachTo(target, Detach());
    if (rect && rect->GetAnchorMin() != rect->GetAnchorMax()) rect->ReleaseDrivenSize();
    // Works only after AttachTo, because the pose is converted into the space of the new parent.
    if (keep == Keep::WorldPose) transform->SetWorldPose(position, rotation, scale);

    // Comes after the pose is settled, so that hooks run from here on see the finished move.
    Lifecycle::Get().Wake(*this);
    Lifecycle::Tell(oldParent, &Component::OnChildrenChanged);
    Lifecycle::TellSubtree(*this, &Component::OnParentChanged);
}

// The pointer passed as self must own this very object. The parent is set first, so that
// OnPoseChanged raises the revision along the new chain.
void SceneObject::AttachTo(SceneObject& newParent, std::unique_ptr<SceneObject> self) {
    parent = &newParent;
    parent->children.push_back(std::move(self));
    transform->OnPoseChanged();
    if (rect) rect->Refresh();
}

// Needs a parent. Moving the pointer out first leaves an empty slot, so erasing it does not delete
// the object; the caller now owns it. The old parent is marked here, as later walks from the
// object no longer reach it.
std::unique_ptr<SceneObject> SceneObject::Detach() {
    const auto place = parent->children.begin() + GetSiblingIndex();
    std::unique_ptr<SceneObject> self = std::move(*place);
    parent->children.erase(place);
    std::exchange(parent, nullptr)->MarkChanged();
    return self;
}

bool SceneObject::IsInside(const SceneObject& ancestorOrSelf) const {
    return this == &ancestorOrSelf || (parent && parent->IsInside(ancestorOrSelf));
}

std::vector<Ref<SceneObject>> SceneObject::CopyChildren() const {
    std::vector<Ref<SceneObject>> copy;
    copy.reserve(children.size());
    for (const auto& child : children) copy.push_back(*child);
    return copy;
}

size_t SceneObject::GetSiblingIndex() const {
    if (!parent) return 0;
    return std::ranges::find(parent->children, this, &std::unique_ptr<SceneObject>::get) - parent->children.begin();
}

void SceneObject::SetSiblingIndex(size_t index) {
    if (!parent) return;
    auto& siblings = parent->children;
    const auto from = siblings.begin() + GetSiblingIndex();
    // The list holds at least this object, so size minus one cannot wrap. A larger index, such as
    // the SIZE_MAX of SetAsLastSibling, means the last place.
    const auto to = siblings.begin() + std::min(index, siblings.size() - 1);
    if (from == to) return;
    // Rotating shifts only the siblings in between and keeps their order. In A B C D, moving A to
    // 2 gives B C A D, and moving D to 1 gives A D B C.
    if (from < to) {
        std::rotate(from, from + 1, to + 1);
    } else {
        std::rotate(to, from, from + 1);
    }
    MarkChanged();
    Lifecycle::Tell(*parent, &Component::OnChildrenChanged);
}

void SceneObject::DestroyChildren() {
    // Works on a copy, because destroying changes the live list. A handle that a hook has emptied
    // meanwhile is skipped by Destroy.
    for (const Ref<SceneObject> child : CopyChildren()) Destroy(child);
}

void SceneObject::MarkChanged() {
    for (SceneObject* object = this; object; object = object->parent) ++object->revision;
}

// Siblings may share a name, so a dead end in one goes on to the next. For "Panel/Title", each
// child called Panel is searched for Title until one has it.
Ref<SceneObject> SceneObject::FindByPath(std::string_view path) {
    const size_t slash = path.find('/');
    for (const auto& child : children) {
        if (child->name != path.substr(0, slash)) continue;
        if (slash == path.npos) return *child;
        if (const auto found = child->FindByPath(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

Ref<SceneObject> SceneObject::FindByName(std::string_view wanted, Inactive inactive) {
    return FindIf([&](SceneObject& object) { return object.name == wanted; }, inactive);
}

Ref<Component> SceneObject::AddComponent(const ComponentClass& componentClass) {
    if (!IsAlive()) Throw("{} was destroyed and takes no {}", name, componentClass.name);
    Component& component = Lifecycle::AddDormant(*this, componentClass);
    const Ref added = component;
    // Outside the scene the component stays dormant until its object is woken.
    if (isInScene) Lifecycle::Get().Wake(component);
    return added;
}

void Destroy(Ref<SceneObject> object) {
    if (object) Lifecycle::Get().Destroy(*object);
}

void Destroy(Ref<Component> component) {
    if (component) Lifecycle::Get().Destroy(*component);
}

// The plain pointer is kept because Destroy empties the handle, while the memory lasts until the
// end of the frame. A handle that is still filled afterwards means that nothing was destroyed, so
// OnRemove must not run.
void DestroyNow(Ref<SceneObject> object) {
    SceneObject* doomed = object.Get();
    Destroy(object);
    if (doomed && !object) Lifecycle::RunOnRemove(*doomed);
}

void DestroyNow(Ref<Component> component) {
    Component* doomed = component.Get();
    Destroy(component);
    if (doomed && !component) Lifecycle::RunOnRemove(*doomed);
}
