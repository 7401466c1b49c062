#include "engine/input/Things.h"

#include "engine/base/Log.h"
#include "engine/graphics/Display.h"
#include "engine/input/BoxCollider.h"
#include "engine/input/HitTest.h"
#include "engine/input/InputModule.h"
#include "engine/input/PointerHandlers.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/text/Label.h"

namespace {

using Things = std::vector<Ref<SceneObject>>;

constexpr std::string_view textMark = "text:";

bool IsNamed(const SceneObject& object, std::string_view step) {
    if (!step.starts_with(textMark)) return object.GetName() == step;
    const Ref<Label> label = object.GetComponent<Label>();
    return label && label->GetText() == step.substr(textMark.size());
}

Things FindNamed(const Things& scopes, std::string_view step) {
    Things found;
    for (const Ref<SceneObject> scope : scopes) {
        const auto collect = [&](SceneObject& object) {
            if (scope != &object && IsNamed(object, step) && !std::ranges::count(found, Ref(object))) {
                found.push_back(object);
            }
        };
        scope->ForEachInSubtree(collect, Inactive::Skip);
    }
    return found;
}

// An object may really be called "slots[2]", so the whole step is tried first.
Things FindStep(const Things& scopes, std::string_view step) {
    const Things named = FindNamed(scopes, step);
    const size_t bracket = step.rfind('[');
    if (!named.empty() || bracket == step.npos || step.starts_with(textMark)) return named;
    const Things all = FindNamed(scopes, step.substr(0, bracket));
    const size_t index = std::stoul(std::string(step.substr(bracket + 1)));
    return index < all.size() ? Things{all[index]} : Things();
}

}  // namespace

Things FindThings(std::string_view path) {
    Things found{World::GetRoot()};
    while (true) {
        const size_t slash = path.starts_with(textMark) ? path.npos : path.find('/');
        found = FindStep(found, path.substr(0, slash));
        if (slash == path.npos) return found;
        path.remove_prefix(slash + 1);
    }
}

SceneObject& GetThing(std::string_view path) {
    const Things things = FindThings(path);
    if (things.empty()) Throw("there is no {}", path);
    return *things.front();
}

std::optional<Vec2> FindScreenPoint(SceneObject& thing, Vec2 share) {
    if (const Ref<BoxCollider> box = thing.GetComponent<BoxCollider>()) {
        return LocalToScreenPoint(thing, box->center + box->size * Vec3(share - 0.5f, 0));
    }
    const Rect rect = thing.FindRect() ? thing.GetRect().GetLocalRect() : Rect();
    return LocalToScreenPoint(thing, Vec3(rect.min + rect.size * share, 0));
}

bool IsUsedBy(SceneObject& hit, SceneObject& thing) {
    if (hit.IsInside(thing)) return true;
    if (const Ref<SceneObject> widget = FindHandler<IClickHandler>(hit)) {
        return widget == FindHandler<IClickHandler>(thing);
    }
    const Ref<SceneObject> dragged = FindHandler<IDragHandler>(hit);
    return dragged && dragged == FindHandler<IDragHandler>(thing) && !FindHandler<IClickHandler>(thing);
}

Reach FindReach(SceneObject& thing, Vec2 share) {
    const auto refuse = [&](std::string_view why) { return Reach{{}, fmt::format("{} {}", thing.GetPath(), why)}; };
    const std::optional<Vec2> point = FindScreenPoint(thing, share);
    if (!point || !Rect{Vec2(0), Display::GetUnitSize()}.Contains(*point)) return refuse("is off the screen");
    const Ref<SceneObject> hit = FindFrontHit(*point);
    if (!hit) return refuse("takes no touches there");
    if (!IsUsedBy(*hit, thing)) return refuse(fmt::format("is covered: a finger there hits {}", hit->GetPath()));
    return {point, {}};
}

Reach FindReach(std::string_view path, Vec2 share) {
    if (GetInputModule().IsBlocked()) return {{}, "input is blocked"};
    Reach reach{{}, fmt::format("there is no {}", path)};
    for (const Ref<SceneObject> thing : FindThings(path)) {
        reach = FindReach(*thing, share);
        if (reach.point) break;
    }
    return reach;
}
