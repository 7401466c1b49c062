#pragma once

#include <string>
#include <vector>

#include "engine/base/Math.h"

class Component;
class SceneObject;

/// Each fault is one sentence that names its object.
using Faults = std::vector<std::string>;

/// Finds what a player would see to be wrong below `root`: content that is invisible, texts that overflow, overlap,
/// leave `room` or still hold a key or a placeholder, and parts of a tile that stick out of it.
Faults FindVisibleFaults(SceneObject& root, const Rect& room);
/// Finds links that the template leaves empty, click actions that nothing calls, and calls that nobody knows.
Faults FindLooseEnds(Component& component);
/// Finds actions none of whose widgets has room for a thumb. It switches widgets on, scrolls and runs frames.
Faults FindActionsOutOfReach(SceneObject& root);
