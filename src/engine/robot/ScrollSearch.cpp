/*
 * Brings a thing within a finger's reach by moving the scroll views around it. If the path finds
 * something, Step lets ScrollIntoView move the views that hold it. If not, TurnPage moves a scroll
 * view named in the path by one page, so that a later Step may find the thing.
 */
#include "engine/robot/ScrollSearch.h"

#include "engine/input/InputModule.h"
#include "engine/input/Things.h"
#include "engine/widgets/ScrollView.h"

namespace {

/// Pages overlap, so that every cell is whole on one of them.
constexpr float pageFraction = 0.5f;
constexpr float edgeMargin = 40;

Vec2 GetAxes(const ScrollView& view) {
    return {view.horizontal, view.vertical};
}

}  // namespace

void ScrollIntoView(SceneObject& thing, Vec2 share) {
    const Rect rect = thing.FindRect() ? thing.GetRect().GetLocalRect() : Rect();
    for (Ref<SceneObject> above = thing.GetParent(); above; above = above->GetParent()) {
        const Ref<ScrollView> view = above->GetComponent<ScrollView>();
        if (!view || !view->IsEnabled() || !view->content || !thing.IsInside(view->content->GetObject())) continue;
        const RectTransform& viewport = view->GetViewport();
        // Worked out anew for each view, since scrolling an inner one may have moved the thing.
        const Vec3 inWorld = thing.GetTransform().TransformPoint(Vec3(rect.min + rect.size * share, 0));
        const Vec2 point(viewport.GetTransform().InverseTransformPoint(inWorld));
        const Vec2 way = (point - viewport.GetLocalRect().GetCenter()) * GetAxes(*view);
        // Near the view's edge a bar or the edge itself may be in the finger's way.
        const Vec2 safeReach = viewport.GetSize() / 2.0f - edgeMargin;
        // A viewport 400 high leaves 160 each way: a point 150 off the centre stays, one 200 off
        // is centred as far as the range allows. Below a size of 80 the reach would be negative,
        // so zero takes its place.
        if (glm::all(glm::lessThanEqual(glm::abs(way), glm::max(safeReach, 0.0f)))) continue;
        view->SetOffset(glm::clamp(view->GetOffset() + Vec2(way.x, -way.y), Vec2(0), view->GetRange()));
    }
}

void ScrollSearch::Step(std::string_view path, Vec2 share) {
    if (GetInputModule().IsBlocked()) return;
    const std::vector<Ref<SceneObject>> things = FindThings(path);
    things.empty() ? TurnPage(path) : ScrollIntoView(*things.front(), share);
}

void ScrollSearch::TurnPage(std::string_view path) {
    // Slashes after this belong to the text that is looked for.
    const size_t end = std::min(path.find("text:"), path.size());
    for (size_t slash = path.find('/'); slash < end; slash = path.find('/', slash + 1)) {
        for (const Ref<SceneObject> scope : FindThings(path.substr(0, slash))) {
            const Ref<ScrollView> view = scope->GetComponent<ScrollView>();
            if (!view || !view->IsEnabled()) continue;
            const Vec2 offset = view->GetViewport().GetSize() * GetAxes(*view) * (pageFraction * nextPage++);
            // With a viewport 400 high and a range of 500 the offsets are 0, 200, 400 and 500,
            // then 0 again.
            if (glm::all(glm::greaterThanEqual(offset, view->GetRange() * GetAxes(*view)))) nextPage = 0;
            return view->SetOffset(glm::min(offset, view->GetRange()));
        }
    }
}
