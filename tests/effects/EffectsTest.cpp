/*
 * Checks where spawned effects land on the particle canvas, how a point of the scene is projected
 * onto it, and how a trail picks its control points and its time of flight. Each test gets a
 * fixture with its own canvas controller, whose public settings are changed between spawns, so the
 * order of those steps counts.
 */
#include <gmock/gmock.h>

#include "effects/ParticleCanvasController.h"
#include "effects/TrailVFXSet.h"
#include "engine/rendering/Camera.h"
#include "engine/scene/Transform.h"
#include "support/SceneTest.h"

namespace {

MATCHER(IsNear, "") {
    // A distance that is NaN fails this comparison too, so a division by a zero length does not
    // pass as near.
    return glm::distance(std::get<0>(arg), std::get<1>(arg)) < 0.01f;
}

class EffectsTest : public SceneTest {
protected:
    const Ref<ParticleCanvasController> canvas =
        Instantiate<ParticleCanvasController>("singletons/ParticleCanvasController");
};

TEST_F(EffectsTest, AnEffectLiesOnTheCanvasAtItsSpawnPoint) {
    const Ref<SceneObject> effect = Build(R"({"at": [5, 0], "scale": 3, "children": [{"layer": 4}]})");
    const Ref<SceneObject> point = Build(R"({"at": [100, 50, 7]})");
    canvas->boardScale = 2;
    const Ref<SceneObject> copy = canvas->SpawnVFX(*effect, point, true);
    EXPECT_EQ(copy->GetParent().Get(), &canvas->GetObject());
    // The point's 100 and the effect's own 5 add up, while the point's depth of 7 is dropped. The
    // scale below is the effect's 3 times the board's 2.
    EXPECT_EQ(copy->GetTransform().GetPosition(), Vec3(105, 50, 0));
    EXPECT_EQ(copy->GetTransform().GetLocalScale().x, 6);
    EXPECT_EQ(copy->GetChildren()[0]->GetLayer(), canvas->GetObject().GetLayer());

    canvas->ForceDisableVFX = true;
    const Ref<SceneObject> placed = canvas->SpawnVFX(*effect, Vec3(1, 2, 3));
    // A plain vector is taken as it is, depth included and without the effect's own offset of 5.
    EXPECT_EQ(placed->GetTransform().GetPosition(), Vec3(1, 2, 3));
    EXPECT_FALSE(placed->IsActiveSelf());
}

TEST_F(EffectsTest, WhatACameraLooksAtIsInTheMiddleOfTheCanvas) {
    const Ref<Camera> camera = Build(R"({"class": "Camera", "at": [40, 10, 30]})")->GetComponent<Camera>();
    EXPECT_LT(glm::length(Vec2(canvas->GetProjectedUIPos({40, 10, 0}, camera))), 0.5f);
    EXPECT_GT(canvas->GetProjectedUIPos({45, 10, 0}, camera).x, 50);
}

TEST_F(EffectsTest, TrailsBendByTheirKind) {
    using enum TrailVFXSet::CurveType;
    // New puts its first point 0.3 of the way along and a quarter of the length aside: 1.2 along
    // and 1 up for (4, 0). Both of its bends go up, whether the trail flies right or left. The
    // last case has no length to bend by and still needs three finite points.
    const struct {
        TrailVFXSet::CurveType type;
        Vec3 destination;
        std::vector<Vec3> path;
    } cases[] = {
        {Original, {3, 4, 0}, {{0, 0, 0}, {1.5, 1.2, 0}, {3, 4, 0}}},
        {New, {4, 0, 0}, {{1.2, 1, 0}, {4, 0, 0}}},
        {New, {-4, 4, 0}, {{-0.2, 2.2, 0}, {-4, 4, 0}}},
        {Sine, {4, 0, 0}, {{1, 1, 0}, {3, -1, 0}, {4, 0, 0}}},
        {Sine, {0, 0, 0}, {{0, 0, 0}, {0, 0, 0}, {0, 0, 0}}},
    };
    for (const auto& [type, destination, path] : cases) {
        TrailVFXSet trail;
        trail.curveType = type;
        trail.DestPos = destination;
        EXPECT_THAT(trail.CalculateSplineControlPoints(), testing::Pointwise(IsNear(), path));
    }

    TrailVFXSet trail;
    trail.SetTrailParam(Vec3(0), {3, 4, 0}, 2);
    // Two equal points change neither the time of 2 nor the path from the call before. With a
    // speed, the length along the bend counts: about 5.1 / 10, not the straight 5 / 10.
    trail.SetTrailParam(Vec3(0), Vec3(0));
    EXPECT_EQ(trail.CalculateFlyTime(), 2);
    trail.FlySpeed = 10;
    EXPECT_NEAR(trail.CalculateFlyTime(), 0.51f, 0.005f);
}

}  // namespace
