/*
 * Tests the real wrestler file rather than a made-up one. Each cast member is meshed and has its
 * faces drawn. Poses are then taken by name or built by hand, turned into a Stance of one model,
 * and judged by where the bones end up. Mirroring and blending are checked on the poses
 * themselves.
 */
#include "engine/figures/FigureFile.h"

#include <gtest/gtest.h>

#include "engine/clay/ClayMesher.h"
#include "engine/figures/Stance.h"
#include "engine/files/Assets.h"
#include "engine/graphics/Bitmap.h"

namespace {

class FigureFileTest : public testing::Test {
protected:
    Stance Stand(const Pose& pose) const { return Stance(model, pose, {0, 300, 1400}, Vec3(0)); }

    // The order of these members matters: the model is read from the file, and the skeleton is a
    // reference into the model.
    const FigureFile file{Assets::ReadText("art/wrestlers/figures-3d.json"), "wrestlers"};
    const ClayModel model = file.ReadModel("mothwing");
    const Skeleton& skeleton = model.skeleton;
};

TEST_F(FigureFileTest, EveryWrestlerHasASoundMeshAndFacesThatDiffer) {
    ASSERT_EQ(file.GetCast().size(), 12u);
    for (const std::string& name : file.GetCast()) {
        SCOPED_TRACE(name);
        const ClayMesh mesh = MeshClay(file.ReadModel(name));
        EXPECT_GT(mesh.indices.size() / 3, 12'000u);
        EXPECT_LT(mesh.indices.size() / 3, 27'000u);
        // Views the vertices as one run of floats, which holds only while ClayVertex consists of
        // nothing but floats.
        const std::span numbers(&mesh.vertices[0].position.x,
                                mesh.vertices.size() * sizeof(ClayVertex) / sizeof(float));
        EXPECT_TRUE(std::ranges::all_of(numbers, [](float number) { return std::isfinite(number); }));

        const std::vector<std::string> prints = file.GetPrints(name);
        // Faces follow one other print, so face 0 is at index 1. Pixels are compared because
        // different SVG texts could still draw the same picture.
        const Bitmap calm = Bitmap::FromSvg(prints.at(1 + file.GetPose("stand").face));
        const Bitmap hurt = Bitmap::FromSvg(prints.at(1 + file.GetPose("hit").face));
        EXPECT_FALSE(std::ranges::equal(calm.GetPixels(), hurt.GetPixels()));
    }
}

TEST_F(FigureFileTest, PosesRestOnTheFloorOrFlyAndTheCapeStaysAboveIt) {
    for (const std::string_view name : {"stand", "guard", "punch", "slam", "kneel", "tap", "lie", "kick", "held"}) {
        SCOPED_TRACE(name);
        const Stance stance = Stand(file.GetPose(name));
        if (name == "kick" || name == "held") {
            EXPECT_GT(stance.GetClearance(), 40);
        } else {
            // Allows from 6.1 below the floor to 0.1 above it: a body may sink in a little but not
            // hover.
            EXPECT_NEAR(stance.GetClearance(), -3, 3.1f);
        }
        for (const int bone : model.capeBones) EXPECT_GT(stance.GetPlace(bone).y, 0);
    }
}

TEST_F(FigureFileTest, ALegThatReachesBackPushesTheCapeAway) {
    Pose pose;
    const float hanging = Stand(pose).GetPlace(model.capeBones.back()).z;
    // Only the thigh turns, so any shift of the last cape bone comes from the leg. Backwards is
    // towards negative z.
    pose.turns[skeleton.Get("L_Thigh")] = FromEulerDegrees({50, 0, 0});
    EXPECT_LT(Stand(pose).GetPlace(model.capeBones.back()).z, hanging - 20);
}

TEST_F(FigureFileTest, AMirroredPoseIsTheMirrorImage) {
    const Stance left = Stand(file.GetPose("punch"));
    const Stance right = Stand(file.GetPose("punch").GetMirrored(skeleton));
    // Makes sure that the punch really reaches forward; two figures at rest would match without
    // proving anything.
    EXPECT_GT(left.GetPlace(skeleton.Get("L_Hand")).z, 100);
    for (int bone = 0; bone < skeleton.GetCount(); ++bone) {
        // The twin is the index of the same bone on the other side, so left is compared with
        // right.
        const Vec3 mirrored = Mirror(right.GetPlace(skeleton.bones[bone].twin));
        if (skeleton.bones[bone].name == "R_Prop") continue;
        EXPECT_LT(glm::distance(left.GetPlace(bone), mirrored), 0.1f) << skeleton.bones[bone].name;
    }
}

TEST_F(FigureFileTest, HipsLeadAndHandsFollow) {
    Pose target;
    // All bones get the same target, so a difference halfway can only come from their timing: the
    // pelvis has done 50 of 100 degrees when the hand has done 39.
    target.turns.fill(FromEulerDegrees({100, 0, 0}));
    const Pose halfway = Pose().GetBlended(target, 0.5f, skeleton);
    EXPECT_NEAR(glm::degrees(glm::angle(halfway.turns[skeleton.Get("Pelvis")])), 50, 0.1f);
    EXPECT_NEAR(glm::degrees(glm::angle(halfway.turns[skeleton.Get("R_Hand")])), 39, 0.1f);
}

}  // namespace
