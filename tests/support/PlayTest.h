#pragma once

#include "engine/robot/Robot.h"
#include "engine/scene/SceneObject.h"
#include "support/SceneTest.h"

/// A scene test with a screen-sized canvas and the robot of the plays to use it.
class PlayTest : public SceneTest {
protected:
    /// Builds a template's node on the canvas.
    Ref<SceneObject> Show(std::string_view node) { return Build(node, screen); }
    /// Throws, and so fails the test, at the first line that cannot be played.
    void Play(std::string_view script) { robot.Play(script); }

    Ref<SceneObject> screen = Build(R"({"name": "Screen", "canvas": 0})");
    Robot robot{[] { RunFrames(); }};
};
