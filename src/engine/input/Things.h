#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"
#include "engine/base/Ref.h"

class SceneObject;

// How plays and lessons name things. "Shop/Row[2]/Buy" is a Buy anywhere inside the third Row anywhere inside a Shop.
// The last step may be "text:Buy now": a label that reads so. Only what is switched on counts.

std::vector<Ref<SceneObject>> FindThings(std::string_view path);
/// The first one; throws when there is none.
SceneObject& GetThing(std::string_view path);

/// `share` is a place in the thing's rectangle, from (0, 0) at the lower left to (1, 1).
std::optional<Vec2> FindScreenPoint(SceneObject& thing, Vec2 share);

/// Whether a finger that hits `hit` uses `thing`, which may take no hits itself, like a caption.
bool IsUsedBy(SceneObject& hit, SceneObject& thing);

/// Where a finger reaches a thing, or else why it does not.
struct Reach {
    std::optional<Vec2> point;
    std::string obstacle;
};
Reach FindReach(SceneObject& thing, Vec2 share = Vec2(0.5f));
/// Takes the first of the things at `path` that can be reached.
Reach FindReach(std::string_view path, Vec2 share = Vec2(0.5f));
