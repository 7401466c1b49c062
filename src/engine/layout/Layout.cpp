#include "engine/layout/Layout.h"

#include <algorithm>
#include <climits>

#include "engine/base/Guard.h"
#include "engine/layout/SizeFitter.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"

namespace {

/// A root is the topmost object of an unbroken chain of layout groups: what changes in the chain stays inside it.
struct DirtyRoots {
    std::vector<Ref<SceneObject>> waiting;
    std::vector<Ref<SceneObject>> due;
    Ref<SceneObject> inWork;
};

template <class T>
T* FindEnabled(const SceneObject& object) {
    T* component = object.GetComponent<T>().Get();
    return component && component->IsEnabled() ? component : nullptr;
}

SceneObject& FindRoot(SceneObject& object) {
    const Ref<SceneObject> parent = object.GetParent();
    return parent && FindEnabled<LayoutGroup>(*parent) ? FindRoot(*parent) : object;
}

void Enqueue(SceneObject& root) {
    if (!root.GetComponent<LayoutController>()) return;
    std::vector<Ref<SceneObject>>& waiting = WorldService<DirtyRoots>().waiting;
    if (std::ranges::find(waiting, Ref(root)) == waiting.end()) waiting.push_back(root);
}

enum class Depth { Chain, Subtree };

void Arrange(SceneObject& object, Axis axis, Depth reach) {
    if (auto* fitter = FindEnabled<SizeFitter>(object)) fitter->Arrange(axis);
    auto* group = FindEnabled<LayoutGroup>(object);
    if (!group && reach == Depth::Chain) return;
    if (group) {
        group->Arrange(axis);
        group->MoveChildren(axis);
    }
    for (size_t i = 0; i < object.GetChildren().size(); ++i) {
        SceneObject& child = *object.GetChildren()[i];
        if (child.IsActiveSelf()) Arrange(child, axis, reach);
    }
}

void Rebuild(SceneObject& object, Depth reach) {
    Ref<SceneObject>& inWork = WorldService<DirtyRoots>().inWork;
    const Ref<SceneObject> outerWork = std::exchange(inWork, object);
    Guarded(&object, "Layout", [&] {
        Arrange(object, Horizontal, reach);
        Arrange(object, Vertical, reach);
    });
    inWork = outerWork;
}

/// Keeps the largest wish of the highest priority.
struct RankedWish {
    float value = -1;
    int priority = INT_MIN;

    void Offer(float wish, int wishPriority) {
        if (wish < 0 || wishPriority < priority) return;
        value = wishPriority > priority ? wish : std::max(value, wish);
        priority = wishPriority;
    }
};

}  // namespace

void Layout::MarkDirty(SceneObject& object) {
    if (!object.IsActiveInHierarchy()) return;
    SceneObject& root = FindRoot(object);
    if (WorldService<DirtyRoots>().inWork != &root) Enqueue(root);
}

void Layout::MarkDirtyAnyway(SceneObject& object) {
    if (object.IsActiveInHierarchy()) Enqueue(FindRoot(object));
}

void Layout::RebuildNow(SceneObject& object) {
    Rebuild(object, Depth::Subtree);
}

void Layout::Update() {
    // Laying out one root may resize another. Layouts that keep unsettling each other go on in the next frame.
    constexpr int mostRounds = 16;
    DirtyRoots& roots = WorldService<DirtyRoots>();
    if (roots.inWork || !roots.due.empty()) return;
    for (int round = 0; round < mostRounds && !roots.waiting.empty(); ++round) {
        roots.due.swap(roots.waiting);
        for (const Ref<SceneObject> root : roots.due) {
            if (root) Rebuild(*root, Depth::Chain);
        }
        roots.due.clear();
    }
}

LayoutSize Layout::Measure(SceneObject& object, Axis axis) {
    RankedWish min;
    RankedWish preferred;
    RankedWish flexible;
    const auto offer = [&](const LayoutSize& size, int priority) {
        min.Offer(size.min, priority);
        preferred.Offer(size.preferred, priority);
        flexible.Offer(size.flexible, priority);
    };
    for (const auto& component : object.GetAllComponents()) {
        auto* element = component->IsEnabled() ? dynamic_cast<ILayoutElement*>(component.get()) : nullptr;
        if (element) offer(element->GetLayoutSize(axis), element->GetLayoutPriority());
    }
    const SizeFitter* fitter = FindEnabled<SizeFitter>(object);
    const float ownSize = object.FindRect() ? object.FindRect()->GetOwnSize()[axis] : 0;
    if (fitter && fitter->Fits(axis)) {
        offer({.flexible = 0}, ILayoutElement::ownSizePriority);
        if (const float most = fitter->GetMaxSize(axis); most >= 0) {
            min.value = std::min(min.value, most);
            preferred.value = std::min(preferred.value, most);
        }
    } else if (ownSize > 0) {
        offer({ownSize, ownSize, 0}, ILayoutElement::ownSizePriority);
    }
    // A preferred size that ranks above the minimum may undercut it.
    const float least =
        std::max(0.0f, preferred.priority > min.priority ? std::min(min.value, preferred.value) : min.value);
    return {least, std::max(least, preferred.value), flexible.value};
}
