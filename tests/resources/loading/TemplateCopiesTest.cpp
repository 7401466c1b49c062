/*
 * Checks how a template's copy enters a scene and how a pool lends out copies and takes them back.
 * The scenes are built from JSON text, and frames run before the copies are examined.
 */
#include "engine/scene/Transform.h"
#include "resources/loading/PoolManager.h"
#include "resources/loading/QelTemplate.h"
#include "support/SceneTest.h"

namespace {

using TemplateCopiesTest = SceneTest;

TEST_F(TemplateCopiesTest, ATemplateTakesThePlaceAndTheNameOfWhatStoodThere) {
    const Ref<SceneObject> holder = Build(R"({"class": "QelTemplate", "layer": 5, "source": "ui/medal",
        "templateOffset": [1, 2, 3], "children": [{"name": "Placeholder"}, {}]})");
    RunFrames();
    const Ref<SceneObject> copy = holder->GetComponent<QelTemplate>()->GetTemplateInstance();
    // Both children have made way for the copy, which keeps the one name that was given among
    // them.
    EXPECT_EQ(holder->CopyChildren(), std::vector{copy});
    EXPECT_EQ(copy->GetName(), "Placeholder");
    EXPECT_EQ(copy->FindByName("caption")->GetLayer(), 5);
    EXPECT_EQ(copy->GetTransform().GetLocalPosition(), Vec3(1, 2, 3));
}

TEST_F(TemplateCopiesTest, APoolHandsOutEachIdleCopyOnce) {
    PoolManager& pool =
        *Build(R"({"class": "PoolManager", "preload": [{"count": 5}, {"source": "ui/medal", "count": 1}]})")
             ->GetComponent<PoolManager>();
    SceneObject& medal = Templates::Get("ui/medal");
    SceneObject& parent = *SceneObject::Create("Parent");
    RunFrames(3);
    // The preload entry with a count of 5 names no source and adds nothing, so one medal waits
    // here.
    ASSERT_EQ(pool.GetObject().GetChildren().size(), 1u);

    const Ref<SceneObject> first = pool.FetchChild(parent, medal);
    EXPECT_TRUE(pool.GetObject().GetChildren().empty());
    pool.ReleaseLater(first, 1);
    RunSeconds(1.1);
    EXPECT_FALSE(first->IsActiveSelf());
    // The delayed release has already returned this copy. Were it listed twice, the two fetches
    // below would both hand it out.
    pool.Release(first);
    EXPECT_EQ(pool.Fetch(medal, {1, 2, 0}, {1, 0, 0, 0}), first);
    EXPECT_NE(pool.FetchChild(parent, medal), first);

    pool.RemoveAll(medal);
    pool.Release(first);
    EXPECT_FALSE(first);
}

}  // namespace
