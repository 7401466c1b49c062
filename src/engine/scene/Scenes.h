#pragma once

#include <string>

#include "engine/base/Completion.h"

/// Changes the scene: destroys every root but the persistent parent, then builds "templates/scenes/<name>.json".
class Scenes {
public:
    /// At the beginning of the next frame. A later request replaces an earlier one, which is dropped.
    /// If the scene cannot be built, `done` fails and the old scene stays.
    static void Load(std::string name, Completion done = {});
    static const std::string& GetCurrentName();
    /// The frame's step for a requested scene.
    static void LoadRequested();
};
