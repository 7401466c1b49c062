#pragma once

#include "engine/scene/SceneObject.h"

/// The code around a template counts on all that it holds. If a damaged file has cost some of that, plain things that
/// nobody sees stand in for it, so that the rest of the screen works.
class StandIns {
public:
    /// Gives every link of the object's components that leads nowhere something to lead to.
    static void Complete(SceneObject& object);
    /// A prototype with a plain component of that class, for a template that is missing or lacks it, which is reported.
    static SceneObject& GetPrototype(std::string_view path, const std::string& className);
};
