#include "support/SceneTest.h"

#include "engine/app/Frame.h"
#include "engine/templates/Templates.h"

void SceneTest::RunFrames(int count) {
    for (int i = 0; i < count; ++i) RunFrame(frameTime);
}

void SceneTest::RunSeconds(double seconds) {
    RunFrames(static_cast<int>(std::lround(seconds / frameTime)));
}

bool SceneTest::RunUntil(const std::function<bool()>& condition, double seconds) {
    for (double waited = 0; waited < seconds && !condition(); waited += frameTime) RunFrames();
    return condition();
}

Ref<SceneObject> SceneTest::Build(std::string_view node, Ref<SceneObject> parent) {
    return Templates::Build(JsonDocument::Parse(node).GetRoot(), parent);
}
