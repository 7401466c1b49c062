#pragma once

#include <gmock/gmock.h>

#include "engine/scene/World.h"

/// A test with a world of its own, whose frames it runs by hand. Nothing is drawn.
class SceneTest : public testing::Test {
protected:
    static constexpr double frameTime = 1.0 / 60;

    static void RunFrames(int count = 1);
    static void RunSeconds(double seconds);
    /// Tells whether `condition` came true within so much time.
    [[nodiscard]] static bool RunUntil(const std::function<bool()>& condition, double seconds = 10);
    /// Builds a template's node, given as text, in the scene.
    static Ref<SceneObject> Build(std::string_view node, Ref<SceneObject> parent = {});

    World world;
};
