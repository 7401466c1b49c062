#pragma once

#include <optional>

#include "engine/base/Math.h"

class SceneObject;

/// Where a thing of any canvas or camera shows, in the own space of an object on a canvas.
std::optional<Rect> FindPlaceOn(SceneObject& sheet, SceneObject& thing);
