/*
 * Gathers the graphics below each canvas into a batch to draw, and finds those under a screen
 * point. Both uses go through Walk, which descends the object tree and hands down alpha, clip and
 * hit flags, and both take the canvases in the order of GetDrawingOrder. GetBatch keeps a batch
 * until its key changes. HideCoveredOverlays stores what is hidden in those kept batches, so it
 * has to run before DrawOverlays to have an effect on the frame.
 */
#include "engine/canvas/Canvas.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>
#include <ranges>

#include "engine/base/Guard.h"
#include "engine/canvas/CanvasBatch.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Covers.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/Mask.h"
#include "engine/files/Assets.h"
#include "engine/graphics/Display.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/SpriteRenderer.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/templates/TemplateNode.h"

namespace {

Vec2 GetScreenCenter() {
    return Display::GetUnitSize() / 2.0f;
}

/// What groups, masks and canvases hand down to the graphics below them.
struct Inherited {
    float alpha = 1;
    bool blocksRaycasts = true;
    bool hitTesting = true;
    std::optional<Rect> clip;

    void Add(const CanvasGroup& group) {
        alpha *= group.GetAlpha();
        blocksRaycasts &= group.BlocksRaycasts();
    }
};

/// Groups reach into a canvas that sorts itself; masks do not.
Inherited InheritFromAbove(const SceneObject& object) {
    // Starts at the parent, because Walk adds the object's own group itself. Two enabled groups of
    // alpha 0.5 above give 0.25.
    Inherited inherited;
    for (auto above = object.GetParent(); above; above = above->GetParent()) {
        const Ref<CanvasGroup> group = above->GetComponent<CanvasGroup>();
        if (group && group->IsEnabled()) inherited.Add(*group);
    }
    return inherited;
}

/// Calls `visit` for the graphics that `canvas` draws, from back to front, in the subtrees that `enter` accepts.
template <class Enter, class Visit>
void Walk(const Canvas& canvas, const SceneObject& object, Inherited inherited, const Enter& enter,
          const Visit& visit) {
    // Only remembered at first: a mask clips the children and not the graphics on its own object.
    const Mask* mask = nullptr;
    for (const auto& component : object.GetAllComponents()) {
        // Comparing classes is much faster than a cast that fails.
        const ComponentClass& type = component->GetClass();
        if (&type == &ComponentClass::Of<Canvas>()) {
            const auto& nested = static_cast<const Canvas&>(*component);
            // The canvas being walked passes this test. A nested one that is disabled or sorts
            // itself ends the walk here, with everything below it.
            if (&nested != &canvas && (!nested.IsEnabled() || nested.OverridesSorting())) return;
            inherited.hitTesting &= nested.IsHitTesting();
        } else if (&type == &ComponentClass::Of<SpriteRenderer>()) {
            // Left out with its whole subtree, even if the renderer is disabled.
            return;
        } else if (&type == &ComponentClass::Of<CanvasGroup>() && component->IsEnabled()) {
            inherited.Add(static_cast<const CanvasGroup&>(*component));
        } else if (&type == &ComponentClass::Of<Mask>() && component->IsEnabled()) {
            mask = static_cast<const Mask*>(component.get());
        }
    }
    // Asked once all components are read, so a group counts for the graphics beside it whatever
    // their order. A refusal also drops the children, which is right because nothing handed down
    // can recover: alpha only shrinks, flags only turn false and clips only get smaller.
    if (!enter(inherited)) return;

    for (const auto& component : object.GetAllComponents()) {
        if (!component->IsActiveAndEnabled()) continue;
        if (auto* graphic = dynamic_cast<Graphic*>(component.get())) visit(*graphic, inherited);
    }
    if (mask) inherited.clip = inherited.clip ? inherited.clip->Intersect(mask->GetClipRect()) : mask->GetClipRect();
    for (const auto& child : object.GetChildren()) {
        if (child->IsActiveSelf()) Walk(canvas, *child, inherited, enter, visit);
    }
}

// A unit size of 640 by 360 gives x from -320 to 320 and y from -180 to 180, so that 0,0 is the
// centre.
Mat4 GetOverlayProjection() {
    constexpr float depthRange = 10000;
    const Vec2 reach = GetScreenCenter();
    return glm::ortho(-reach.x, reach.x, -reach.y, reach.y, -depthRange, depthRange);
}

// The override makes the canvas draw itself even inside another one, where its order would
// otherwise count for nothing.
void BuildCanvas(TemplateNode& node, JsonView sortingOrder) {
    const Ref<Canvas> canvas = node.GetObject().GetOrAddComponent<Canvas>();
    canvas->SetSortingOrder(sortingOrder.AsInt());
    canvas->SetOverrideSorting(true);
    node.GetObject().GetRect();
}

}  // namespace

COMPONENT(Canvas);
TEMPLATE_WORD("canvas", BuildCanvas);

Canvas::Canvas() = default;
Canvas::~Canvas() = default;

void Canvas::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, sortingLayer, sortingOrder, overrideSorting, hitTesting, camera);
}

void Canvas::OnCreate() {
    RectTransform& rect = GetRect();
    // No size and both anchors in one point is taken to mean that nobody laid the canvas out, so
    // it is stretched over its parent. Any other rectangle is kept.
    if (rect.GetSizeDelta() == Vec2(0) && rect.GetAnchorMin() == rect.GetAnchorMax()) rect.SetAnchors(Vec2(0), Vec2(1));
    OnParentChanged();
    // Of the two, only the name is a described field, so the index is worked out from it here.
    layerIndex = FindSortingLayer(sortingLayer);
}

// A canvas that stretches, and has no rectangle above it to stretch over, covers the screen.
void Canvas::OnParentChanged() {
    const Ref<SceneObject> parent = GetObject().GetParent();
    if (parent && parent->FindRect()) return;
    for (const int axis : {0, 1}) {
        // Each axis is decided alone: a canvas with a width of its own but no height is given just
        // the height.
        if (GetRect().GetOwnSize()[axis] == 0) GetRect().DriveSize(axis, Display::GetUnitSize()[axis]);
    }
}

void Canvas::FitAllToScreen() {
    for (const Ref<Canvas> canvas : FindAll<Canvas>()) {
        if (canvas) canvas->OnParentChanged();
    }
}

int Canvas::FindSortingLayer(std::string_view name) {
    // Read once, on the first call. The index counts from 0 at the back.
    static const JsonDocument layers = Assets::ReadJson("sorting-layers.json");
    for (size_t i = 0; i < layers.GetRoot().GetSize(); ++i) {
        if (layers.GetRoot()[i].AsText() == name) return static_cast<int>(i);
    }
    Throw("There is no sorting layer \"{}\"", name);
}

void Canvas::SetSortingLayer(std::string name) {
    // Looked up first, since an unknown name throws: the name and the index then both keep their
    // old values and still agree.
    layerIndex = FindSortingLayer(name);
    sortingLayer = std::move(name);
}

void Canvas::SetOverrideSorting(bool value) {
    // The graphics move between the outer canvas's batch and this one's own, so what was gathered
    // is out of date.
    if (std::exchange(overrideSorting, value) != value) GetObject().MarkChanged();
}

Ref<Canvas> Canvas::Of(const SceneObject& object) {
    return object.GetComponentInParents<Canvas>();
}

Ref<Canvas> Canvas::FindOuter() const {
    const Ref<SceneObject> parent = GetObject().GetParent();
    return parent ? Of(*parent) : nullptr;
}

// Climbs to the outermost canvas, so the camera field of a nested one is ignored, even if it
// overrides the sorting.
Ref<Camera> Canvas::GetCamera() const {
    const Ref<Canvas> outer = FindOuter();
    return outer ? outer->GetCamera() : Ref(camera.Get());
}

// An outermost canvas needs only to be active and enabled. A nested one must also override the
// sorting, and one disabled canvas anywhere above it is enough to stop it.
bool Canvas::DrawsItself() const {
    if (!IsActiveAndEnabled()) return false;
    for (Ref<Canvas> outer = FindOuter(); outer; outer = outer->FindOuter()) {
        if (!overrideSorting || !outer->IsEnabled()) return false;
    }
    return true;
}

FaderSide Canvas::GetFaderSide() const {
    static const int firstLayerAbove = FindSortingLayer(aboveFaderLayer);
    // If the layer of the fader were at index 4, index 3 would be below and 4 already above.
    return layerIndex < firstLayerAbove ? FaderSide::Below : FaderSide::Above;
}

// Sorted anew on each call, which is why a new order, layer or camera needs no notice. The list is
// shared and refilled in place: a loop over it must not lead to another call of this method.
const std::vector<Canvas*>& Canvas::GetDrawingOrder() {
    static std::vector<Canvas*> order;
    const auto getRank = [](const Canvas* canvas) {
        // Compared from left to right: the round, then cameras before overlays (false sorts before
        // true), then layer and order. An overlay of order -5 is therefore still in front of a
        // camera's canvas of order 100 in the same round. Equal ranks keep the order in which the
        // live components are listed.
        return std::tuple(canvas->GetFaderSide(), !canvas->GetCamera(), canvas->layerIndex, canvas->sortingOrder);
    };
    order.clear();
    for (Component* component : LiveComponents::Of<Canvas>()) {
        auto* canvas = static_cast<Canvas*>(component);
        if (canvas->DrawsItself()) order.insert(std::ranges::upper_bound(order, getRank(canvas), {}, getRank), canvas);
    }
    return order;
}

Vec3 Canvas::ScreenToWorld(Vec2 screenPoint) const {
    const Ref<Camera> viewer = GetCamera();
    if (!viewer) return {screenPoint - GetScreenCenter(), 0};
    const Ray ray = viewer->ScreenPointToRay(screenPoint);
    const Vec3 normal = GetTransform().TransformDirection({0, 0, 1});
    // The ray's way to the plane through the canvas's position: a plane 10 units ahead, met
    // head-on by a direction of length 1, gives 10 / 1 = 10.
    const float distance =
        glm::dot(GetTransform().GetPosition() - ray.origin, normal) / glm::dot(ray.direction, normal);
    return ray.origin + ray.direction * distance;
}

Vec2 Canvas::WorldToScreen(Vec3 world) const {
    const Ref<Camera> viewer = GetCamera();
    return viewer ? Vec2(viewer->WorldToScreenPoint(world)) : Vec2(world) + GetScreenCenter();
}

void Canvas::Raycast(Vec2 screenPoint, std::vector<CanvasHit>& hits) {
    // Canvases append from back to front, and only what is added from here on is turned round, so
    // earlier entries of `hits` keep their places.
    const size_t first = hits.size();
    for (Canvas* canvas : GetDrawingOrder()) canvas->AppendHits(screenPoint, hits);
    std::reverse(hits.begin() + first, hits.end());
}

void Canvas::AppendHits(Vec2 screenPoint, std::vector<CanvasHit>& hits) {
    const Vec3 point = ScreenToWorld(screenPoint);
    // The alpha of groups is not asked, so fading a group out does not by itself stop hits;
    // `blocksRaycasts` does.
    const auto canBeHit = [&](const Inherited& inherited) {
        return inherited.blocksRaycasts && inherited.hitTesting && (!inherited.clip || inherited.clip->Contains(point));
    };
    Walk(*this, GetObject(), InheritFromAbove(GetObject()), canBeHit, [&](Graphic& graphic, const Inherited&) {
        if (!graphic.IsRaycastTarget()) return;
        const Mat4& toWorld = graphic.GetTransform().GetWorldMatrix();
        // A graphic scaled to nothing along an axis has no inverse matrix to bring the point into
        // its space, so it is ruled out before that is tried.
        const bool hasArea = glm::cross(Vec3(toWorld[0]), Vec3(toWorld[1])) != Vec3(0);
        if (hasArea && graphic.IsHitAt(graphic.GetTransform().InverseTransformPoint(point))) hits.push_back({graphic});
    });
}

CanvasBatch& Canvas::GetBatch() {
    if (!batch) batch = std::make_unique<CanvasBatch>();
    const Inherited fromAbove = InheritFromAbove(GetObject());
    // The matrix and the alpha from above are part of the key because they go into every vertex,
    // and a parent can change them.
    const BatchKey key{GetObject().GetRevision(), GetTransform().GetWorldMatrix(), fromAbove.alpha,
                       PixelState::GetCurrent()};
    // The new key is stored in the same step. On a match the batch stays as it is, including what
    // HideBehind recorded in it.
    if (std::exchange(batchKey, key) == key) return *batch;

    batch->Clear();
    const auto isVisible = [](const Inherited& inherited) {
        return inherited.alpha > 0 && !(inherited.clip && inherited.clip->IsEmpty());
    };
    Walk(*this, GetObject(), fromAbove, isVisible, [&](Graphic& graphic, const Inherited& inherited) {
        Guarded(&graphic, "Drawing",
                [&] { batch->Add(graphic, graphic.GetTransform().GetWorldMatrix(), inherited.alpha, inherited.clip); });
    });
    return *batch;
}

void Canvas::HideCoveredOverlays() {
    Covers& covers = WorldService<Covers>();
    covers.Clear();
    // From front to back, so that each batch meets the covers of everything in front of it.
    // Canvases with a camera are passed over, as the pixels are worked out with the overlay
    // projection. A batch refilled between this and its drawing has lost its record and is drawn
    // whole.
    for (Canvas* canvas : std::views::reverse(GetDrawingOrder())) {
        if (canvas->GetCamera()) continue;
        Guarded(canvas, "Drawing",
                [&] { canvas->GetBatch().HideBehind(covers, GetOverlayProjection(), Display::GetPictureRect()); });
    }
}

bool Canvas::IsCovered(const Texture& texture) {
    bool isCovered = false;
    for (const Canvas* canvas : GetDrawingOrder()) {
        const std::optional<bool> isHidden = canvas->batch ? canvas->batch->IsHidden(texture) : std::nullopt;
        // One visible use settles it. A canvas without the texture, or without a batch yet, has no
        // say, and if that goes for all of them the answer is false.
        if (isHidden == false) return false;
        isCovered |= isHidden == true;
    }
    return isCovered;
}

void Canvas::DrawOverlays(FaderSide side) {
    Draw({}, GetOverlayProjection(), side);
}

void Canvas::DrawFor(Camera& camera, FaderSide side) {
    Draw(camera, camera.GetProjectionMatrix() * camera.GetViewMatrix(), side);
}

void Canvas::Draw(Ref<Camera> camera, const Mat4& viewProjection, FaderSide side) {
    for (Canvas* canvas : GetDrawingOrder()) {
        // An empty camera picks the overlays, for which GetCamera is empty too.
        if (canvas->GetCamera() != camera || canvas->GetFaderSide() != side) continue;
        Guarded(canvas, "Drawing", [&] { canvas->GetBatch().Draw(viewProjection); });
    }
}
