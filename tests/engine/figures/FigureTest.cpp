/*
 * Tests complete figures in a scene, from the bone objects to the pixels in the window. Most tests
 * build a figure from JSON, let an Animator or a direct call change it, and compare bone turns
 * with the poses in the wrestler file. Those that draw open a window first and wait until the
 * figure is ready, since it is not at once. The last one works on the mesh cache alone and damages
 * its file on purpose.
 */
#include "engine/figures/Figure.h"

#include "engine/animation/Animator.h"
#include "engine/clay/ClayMeshCache.h"
#include "engine/figures/ClayRenderer.h"
#include "engine/figures/FigureAsset.h"
#include "engine/graphics/Display.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/RenderQuality.h"
#include "engine/graphics/RenderTexture.h"
#include "engine/graphics/Texture.h"
#include "engine/rendering/ScenePainter.h"
#include "engine/scene/Transform.h"
#include "engine/storage/UserFolder.h"
#include "engine/templates/Fields.h"
#include "engine/templates/Templates.h"
#include "support/SceneTest.h"
#include "support/TestWindow.h"

#include <fstream>

namespace {

const std::string wrestlers = "art/wrestlers/figures-3d.json";

// Picks the model of a child from within its own OnCreate, while the objects of the same template
// are still being created.
class Caster : public Component {
public:
    void OnCreate() override { GetObject().GetComponentInChildren<Figure>()->SetModel("yeti"); }
};
COMPONENT(Caster);

class FigureTest : public SceneTest {
protected:
    // The extra keys follow a comma, so without them the object ends in a trailing comma, which
    // the reader has to accept.
    static Ref<Figure> BuildFigure(std::string_view more = "") {
        return Build(fmt::format(R"({{"class": "Figure", "file": "{}", "modelName": "owl", "startPose": "guard", {}}})",
                                 wrestlers, more))
            ->GetComponent<Figure>();
    }
    static Vec3 GetPlace(Ref<Figure> figure, std::string_view bone) {
        return figure->GetBone(bone).GetTransform().GetPosition();
    }
    static Quat GetTurn(Ref<Figure> figure, std::string_view bone) {
        return figure->GetBone(bone).GetTransform().GetLocalRotation();
    }
    // Reads the expected turn from the same file that the figure uses, so the tests keep working
    // when a pose is redrawn.
    static Quat GetPoseTurn(std::string_view pose, std::string_view bone) {
        const auto file = FigureAsset::LoadFile(wrestlers);
        return file->GetPose(pose).turns[file->GetSkeleton().Get(bone)];
    }
};

TEST_F(FigureTest, ItsBonesAreObjectsThatAreThereOnceAfterCopyAndChange) {
    // Copying a figure that already has bones, and then changing its model, could each leave a
    // second set behind; a single child shows that neither did.
    const Ref<Figure> figure = Instantiate(*BuildFigure());
    figure->SetModel("yeti");
    EXPECT_EQ(figure->GetObject().GetChildren().size(), 1u);
    for (const char* bone : {"Pelvis", "Spine", "Spine1", "Spine2", "Neck", "Head", "R_Prop", "L_Clavicle", "R_UpArm",
                             "L_Forearm", "R_Hand", "L_Thigh", "R_Calf", "L_Calf_2BN", "R_Foot"}) {
        EXPECT_TRUE(figure->GetObject().FindByName(std::string("Puppet_") + bone)) << bone;
    }
    // A failed change has to leave the former model in place, not a half-changed figure.
    EXPECT_THROW(figure->SetModel("nobody"), std::exception);
    EXPECT_EQ(figure->GetModelName(), "yeti");
}

TEST_F(FigureTest, ItsParentMayChooseTheModelWhileBothAreBeingCreated) {
    const Ref<SceneObject> stage =
        Build(fmt::format(R"({{"class": "Caster", "children": [{{"class": "Figure", "file": "{}"}}]}})", wrestlers));
    EXPECT_EQ(stage->GetComponentInChildren<Figure>()->GetModelName(), "yeti");
}

TEST_F(FigureTest, AClipReachesItsPoseOnTimeAndAMirroredFigureUsesTheOtherHand) {
    const Ref<Figure> figure =
        BuildFigure(R"("mirrored": true, "components": [{"class": "Animator", "controller": "wrestler"}])");
    figure->GetComponent<Animator>()->SetTrigger("Punch");
    RunFrames(7);
    // The pose punches with the left arm, so the mirrored figure must show its mirror image on the
    // right. For unit quaternions the dot product is the cosine of half the angle between them, so
    // 1e-4 allows about 1.6 degrees.
    EXPECT_NEAR(glm::dot(GetTurn(figure, "R_UpArm"), Mirror(GetPoseTurn("punch", "L_UpArm"))), 1, 1e-4f);
    EXPECT_GT(GetPlace(figure, "R_Hand").z, 140);
    EXPECT_NE(figure->GetRenderer().squash, Mat4(1));
}

TEST_F(FigureTest, ALaterLayerMovesOnlyItsBones) {
    // The second layer names only the upper arm, but the forearm below it follows as well. The
    // state "free" has no clip, so the layer then lets the kneeling pose through. No frame runs
    // after Play, so it has to reach the bones at once.
    const Ref<Figure> figure = BuildFigure(R"("components": [{"class": "Animator", "controller": {
        "clips": {"kneel": {"steps": [["kneel", 0, 1]]}, "flex": {"steps": [["flex", 0, 1]]}},
        "layers": [{"states": {"kneel": {}}}, {"bones": ["L_UpArm"], "states": {"flex": {}, "free": {}}}]}}])");
    EXPECT_EQ(GetTurn(figure, "L_Forearm"), GetPoseTurn("flex", "L_Forearm"));
    EXPECT_EQ(GetTurn(figure, "R_Forearm"), GetPoseTurn("kneel", "R_Forearm"));
    figure->GetComponent<Animator>()->Play("free", 1);
    EXPECT_EQ(GetTurn(figure, "L_Forearm"), GetPoseTurn("kneel", "L_Forearm"));
}

TEST_F(FigureTest, ALayersWeightHoldsItsPoseBackFrameAfterFrame) {
    // The state "still" has no clip, so the start pose "guard" remains as the base under the
    // second layer.
    const Ref<Figure> figure = BuildFigure(R"("components": [{"class": "Animator", "controller": {
        "clips": {"flex": {"steps": [["flex", 0, 1]]}},
        "layers": [{"states": {"still": {}}}, {"weight": 0, "states": {"flex": {}}}]}}])");
    EXPECT_EQ(GetTurn(figure, "L_UpArm"), GetPoseTurn("guard", "L_UpArm"));

    figure->GetComponent<Animator>()->SetLayerWeight(1, 0.5f);
    // Many frames on purpose: if each one blended from the result of the last instead of from the
    // base, half of the rest would vanish every time and the arm would soon arrive at "flex".
    RunFrames(30);
    for (const char* end : {"guard", "flex"}) {
        // A quaternion and its negative are the same turn, hence the absolute value. Below 0.99
        // the arm is more than 16 degrees away from either end.
        EXPECT_LT(std::abs(glm::dot(GetTurn(figure, "L_UpArm"), GetPoseTurn(end, "L_UpArm"))), 0.99f) << end;
    }
    figure->GetComponent<Animator>()->SetLayerWeight(1, 0);
    RunFrames();
    EXPECT_EQ(GetTurn(figure, "L_UpArm"), GetPoseTurn("guard", "L_UpArm"));
}

TEST_F(FigureTest, APortraitIsFinerAndIsKeptBesideTheOrdinaryModel) {
    OpenTestWindow();
    const Ref<Figure> ordinary = BuildFigure();
    const Ref<Figure> portrait = BuildFigure(R"("isPortrait": true)");
    // Both models have to be finished before their cache files can be compared.
    ASSERT_TRUE(RunUntil([&] { return ordinary->IsReady() && portrait->IsReady(); }, 1));

    EXPECT_EQ(FigureAsset::Load(wrestlers, "owl", FigureDetail::Portrait)->GetPrints()->GetSize(), Int2(512));
    const std::filesystem::path cache = UserFolder::Locate("cache/" + wrestlers);
    EXPECT_GT(file_size(cache / "owl-portrait.mesh"), file_size(cache / "owl.mesh") * 3 / 2);
}

TEST_F(FigureTest, ItIsDrawnInThreeCallsWithInkTwoTonesAndARim) {
    OpenTestWindow();
    Build(R"({"class": "Camera", "at": [0, 200, 1400], "fieldOfView": 30, "nearClip": 500, "farClip": 2000})");
    const Ref<Figure> figure = BuildFigure(R"("turn": [0, 60, 0])");
    ASSERT_TRUE(RunUntil([&] { return figure->IsReady(); }, 1));

    // The counter keeps running across tests, so only the difference belongs to this figure.
    const int64_t callsBefore = Mesh::GetDrawCallCount();
    WorldService<ScenePainter>().PaintWindow();
    EXPECT_EQ(Mesh::GetDrawCallCount() - callsBefore, 3);
    const Bitmap picture = RenderTexture::ReadWindowPixels(Display::GetWindowSize());
    for (const char* tone : {"#22122b", "#b9744a", "#864a30", "#8ff0e4"}) {
        // Counts exact matches only, so pixels blended along edges do not help a tone over the
        // limit.
        EXPECT_GT(std::ranges::count(picture.GetPixels(), Pixel::From(*Color::FromHex(tone))), 200) << tone;
    }
}

TEST_F(FigureTest, ThinnedItHasHalfTheTrianglesAndLooksTheSame) {
    OpenTestWindow();
    Build(R"({"class": "Camera", "at": [0, 200, 1400], "fieldOfView": 30, "nearClip": 500, "farClip": 2000})");
    const auto draw = [&](float tolerance) {
        // The tolerance must be set before the figure is built, because it decides how the mesh is
        // made.
        WorldService<RenderQuality>().clayTolerance = tolerance;
        const Ref<Figure> figure = BuildFigure(R"("turn": [0, 60, 0])");
        EXPECT_TRUE(RunUntil([&] { return figure->IsReady(); }, 1));
        WorldService<ScenePainter>().PaintWindow();
        const int indexCount = FigureAsset::Load(wrestlers, "owl")->GetMesh()->GetIndexCount();
        // The first figure has to be gone before the second round, or it would stand in that
        // picture too. The frame afterwards lets the removal take effect.
        Destroy(figure->GetObject());
        RunFrames();
        return std::pair(RenderTexture::ReadWindowPixels(Display::GetWindowSize()), indexCount);
    };
    const auto [whole, wholeCount] = draw(0);
    const auto [thinned, thinnedCount] = draw(0.7f);
    EXPECT_LT(thinnedCount, wholeCount / 2);

    int drawn = 0;
    int changed = 0;
    for (size_t i = 0; i < whole.GetPixels().size(); ++i) {
        // The first pixel serves as the background colour, so this counts the pixels that the
        // figure covers. If it covers 10000, fewer than 500 may change clearly in green.
        drawn += whole.GetPixels()[i] != whole.GetPixels()[0];
        changed += std::abs(whole.GetPixels()[i].g - thinned.GetPixels()[i].g) > 40;
    }
    EXPECT_LT(changed, drawn / 20);
}

TEST_F(FigureTest, AMeshComesFromDiskUnlessItsDescriptionChangedOrTheFileIsDamaged) {
    const auto file = FigureAsset::LoadFile(wrestlers);
    const std::filesystem::path path = UserFolder::Locate("cache/test.mesh");
    // Description and model are passed separately so that they can disagree: the index count then
    // tells whether the mesh was read from disk or made from the given model.
    const auto countFor = [&](std::string_view description, std::string_view model) {
        return ClayMeshCache(path, description).ReadOrMake(file->ReadModel(model)).indices.size();
    };
    const size_t comet = countFor("first", "comet");
    // Asks for another model under the same description, so getting the first count back proves
    // that the file was used.
    EXPECT_EQ(countFor("first", "oma"), comet);
    const size_t oma = countFor("second", "oma");
    EXPECT_NE(oma, comet);

    // Opening for both reading and writing keeps the content, so six bytes change while the length
    // stays the same. The temporary stream closes at the end of the statement, before the cache
    // reads the file.
    std::fstream(path, std::ios::in | std::ios::out).seekp(1000) << "damage";
    EXPECT_EQ(countFor("second", "comet"), comet);
    // Now the length is wrong instead. The mesh made in the step before was stored under "second"
    // too, so reading it back would give the count of the other model.
    std::filesystem::resize_file(path, 5000);
    EXPECT_EQ(countFor("second", "oma"), oma);
}

}  // namespace
