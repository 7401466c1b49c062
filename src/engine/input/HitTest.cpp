/*
 * Finds what lies under a screen point and converts points between the screen and an object's
 * space. `FindHits` gathers graphics from the canvases, then colliders sorted front to back, and
 * strikes out those that a filter rejects. Its lists are shared by all calls, so a second call,
 * also one through `FindFrontHit`, overwrites the result of the first.
 */
#include "engine/input/HitTest.h"

#include "engine/base/Log.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Graphic.h"
#include "engine/input/BoxCollider.h"
#include "engine/rendering/Camera.h"
#include "engine/scene/LiveComponents.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"

namespace {

struct ColliderHit {
    Ref<SceneObject> object;
    /// The camera that draws last comes first, then the nearest thing.
    std::pair<float, float> order;
};

/// Kept from call to call, so that a hovering mouse allocates nothing.
struct HitLists {
    std::vector<CanvasHit> graphics;
    std::vector<ColliderHit> colliders;
    std::vector<Ref<SceneObject>> all;
};

void RaycastColliders(Vec2 screenPoint, std::vector<ColliderHit>& hits) {
    for (Component* component : LiveComponents::Of<BoxCollider>()) {
        if (!component->IsActiveAndEnabled()) continue;
        const auto camera = Camera::FindForLayer(component->GetObject().GetLayer());
        if (!camera || !camera->GetScreenRect().Contains(screenPoint)) continue;
        const auto distance = static_cast<BoxCollider*>(component)->Intersect(camera->ScreenPointToRay(screenPoint));
        // Depth is negated so that an ascending sort puts the higher one first: depth 2 at
        // distance 9 gives {-2, 9} and comes before depth 1 at distance 3, {-1, 3}.
        if (distance) hits.push_back({component->GetObject(), {-camera->depth, *distance}});
    }
    std::ranges::sort(hits, {}, &ColliderHit::order);
}

// Climbs from the object to the first ancestor, itself included, that has filters. One refusal
// there rejects the hit; if they all accept, filters further up are not asked. Without a filter on
// the way the hit stands.
bool IsFilteredOut(Ref<SceneObject> object) {
    for (; object; object = object->GetParent()) {
        bool hasFilter = false;
        for (const auto& component : object->GetAllComponents()) {
            const auto* filter = dynamic_cast<const IHitFilter*>(component.get());
            if (filter && !filter->AcceptsHits()) return true;
            hasFilter = hasFilter || filter;
        }
        if (hasFilter) return false;
    }
    return false;
}

}  // namespace

const std::vector<Ref<SceneObject>>& FindHits(Vec2 screenPoint) {
    auto& [graphics, colliders, all] = WorldService<HitLists>();
    // The lists keep their entries from the last call, so they must be emptied before anything is
    // added.
    graphics.clear();
    colliders.clear();
    all.clear();
    Canvas::Raycast(screenPoint, graphics);
    RaycastColliders(screenPoint, colliders);
    for (const CanvasHit& hit : graphics) all.push_back(hit.graphic->GetObject());
    for (const ColliderHit& hit : colliders) all.push_back(hit.object);
    // Striking out single entries, rather than stopping at the first, lets a pointer reach what
    // lies behind a rejected object.
    std::erase_if(all, IsFilteredOut);
    return all;
}

Ref<SceneObject> FindFrontHit(Vec2 screenPoint) {
    const auto& hits = FindHits(screenPoint);
    return hits.empty() ? nullptr : hits.front();
}

Vec2 ScreenToLocalPoint(SceneObject& object, Vec2 screenPoint) {
    const auto canvas = Canvas::Of(object);
    if (!canvas) Throw("{} is on no canvas", object.GetPath());
    return Vec2(object.GetTransform().InverseTransformPoint(canvas->ScreenToWorld(screenPoint)));
}

std::optional<Vec2> LocalToScreenPoint(SceneObject& object, Vec3 localPoint) {
    const Vec3 world = object.GetTransform().TransformPoint(localPoint);
    // The canvas takes precedence; the layer's camera is asked only for objects on none. With
    // neither there is no answer.
    if (const auto canvas = Canvas::Of(object)) return Vec2(canvas->WorldToScreen(world));
    if (const auto camera = Camera::FindForLayer(object.GetLayer())) return Vec2(camera->WorldToScreenPoint(world));
    return std::nullopt;
}
