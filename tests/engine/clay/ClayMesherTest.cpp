/*
 * Meshes small clay figures written as JSON snippets and measures the result. The helpers wrap a
 * snippet into a complete figure description, which FigureFile turns into a model for MeshClay.
 * Volume, ink distance and bone weights are then compared with values worked out by hand, and
 * senseless pieces must already fail while being read.
 */
#include "engine/clay/ClayMesher.h"

#include <gtest/gtest.h>

#include <numbers>

#include "engine/figures/FigureFile.h"

namespace {

/// An upright arm: "Upper" from 0 to 60, "Lower" from there on.
ClayModel ReadParts(std::string_view parts) {
    // The text ends inside the open "more" array, so the argument is a bare list of parts
    // separated by commas; the closing brackets are added below.
    const std::string text = R"({"skeleton": {"Upper": {}, "Lower": {"on": "Upper", "at": [0, 60, 0], "helper": true}},
        "colours": {"red": ["#f00", "#800"], "blue": ["#00f", "#008"]}, "cast": {"it": {"more": [)";
    return FigureFile(text + std::string(parts) + "]}}}", "test").ReadModel("it");
}

ClayModel ReadPieces(std::string_view pieces) {
    return ReadParts(fmt::format(R"({{"name": "part", "colour": "red", "cell": 2, "pieces": [{}]}})", pieces));
}

/// Right only for a closed surface whose triangles all face outwards.
float MeasureVolume(const ClayMesh& mesh) {
    // The volume of a closed surface does not depend on the origin. Moving it off centre keeps
    // gaps from cancelling out or adding nothing because they lie in a plane through the origin.
    const auto corner = [&](size_t i) { return mesh.vertices[mesh.indices[i]].position + Vec3(50, 70, 90); };
    float volume = 0;
    for (size_t i = 0; i < mesh.indices.size(); i += 3)
        volume += glm::dot(corner(i), glm::cross(corner(i + 1), corner(i + 2))) / 6;
    return volume;
}

TEST(ClayMesherTest, ShapesBecomeClosedSurfacesOfTheirOwnVolume) {
    constexpr float pi = std::numbers::pi_v<float>;
    constexpr float ball = 4 * pi / 3;
    // Balls and boxes are given by half their extent: 20 * 40 * 30 = 24000 for the box. "both"
    // adds a mirrored ball at x = -30, clear of the first. The kept box spans x from 0 to 60 and
    // so leaves half of the large ball, 4000 of 8000.
    const struct {
        const char* pieces;
        float volume;
    } cases[] = {
        {R"({"ball": [10, 20, 15]})", ball * 3000},
        {R"({"box": [10, 20, 15], "round": 2, "turn": [20, 30, 0]})", 24000},
        {R"({"limb": [[0, 0, 0], [0, 30, 0]], "r": 12})", ball * 1728 + pi * 144 * 30},
        {R"({"plate": "M0 0H40V30Z", "thick": 8})", 48 * 36 * 8},
        {R"({"ball": 12, "at": [30, 0, 0], "both": true})", 2 * ball * 1728},
        {R"({"ball": 20}, {"ball": 12, "cut": true, "k": 1})", ball * (8000 - 1728)},
        {R"({"ball": 20}, {"box": 30, "at": [30, 0, 0], "keep": true, "k": 1})", ball * 4000},
    };
    for (const auto& [pieces, volume] : cases) {
        EXPECT_NEAR(MeasureVolume(MeshClay(ReadPieces(pieces))), volume, volume * 0.04f) << pieces;
    }
}

TEST(ClayMesherTest, ALaterPartInksAndHidesWhatLiesUnderIt) {
    const ClayMesh mesh = MeshClay(ReadParts(R"(
        {"name": "under", "colour": "red", "cell": 2, "pieces": [{"ball": 20}]},
        {"name": "over", "colour": "blue", "cell": 2, "pieces": [{"ball": 15, "at": [0, 20, 0]}]})"));
    for (const ClayVertex& vertex : mesh.vertices) {
        // The light tone of red marks vertices of the lower part. Their ink is the distance to the
        // upper ball, capped at noLine.
        const bool isUnder = vertex.light == Vec3(1, 0, 0);
        const float distance = glm::distance(vertex.position, Vec3(0, 20, 0)) - 15;
        ASSERT_NEAR(vertex.ink, isUnder ? std::min(distance, ClayVertex::noLine) : ClayVertex::noLine, 0.01f);
        // The top of the lower ball lies at the centre of the upper one, at distance -15, so this
        // fails unless hidden clay is removed.
        ASSERT_GT(distance, -7);
    }
}

TEST(ClayMesherTest, AJointHandsItsFleshToTheHelper) {
    const ClayModel model = ReadPieces(R"({"on": "Upper", "limb": [[0, 0, 0], [0, 60, 0]], "r": 15},
                                          {"on": "Lower", "limb": [[0, 0, 0], [0, 60, 0]], "r": 15})");
    for (const ClayVertex& vertex : MeshClay(model).vertices) {
        ASSERT_NEAR(glm::dot(vertex.weights, Vec4(1)), 1, 1e-5f);
        const float aboveJoint = vertex.position.y - 60;
        // Between 3 and 30 units from the joint the weights pass from one bone to the next, so no
        // bone has to dominate there.
        if (std::abs(aboveJoint) > 3 && std::abs(aboveJoint) < 30) continue;
        const std::string& strongest = model.skeleton.bones[static_cast<size_t>(vertex.bones.x)].name;
        ASSERT_EQ(strongest, aboveJoint < -3 ? "Upper" : aboveJoint > 3 ? "Lower" : "Lower_2BN") << aboveJoint;
        ASSERT_GT(vertex.weights.x, 0.9f);
    }
}

TEST(ClayMesherTest, RefusesPiecesThatMakeNoSense) {
    // In turn: no piece at all, a cut with nothing to cut from, an unknown bone, no shape, an arc
    // command in the path, and a line lacking its second coordinate.
    for (const char* pieces : {"", R"({"ball": 5, "cut": true})", R"({"on": "Tail", "ball": 5})", R"({"r": 3})",
                               R"({"plate": "M0 0A1 1", "thick": 1})", R"({"plate": "M0 0L1", "thick": 1})"}) {
        EXPECT_THROW(ReadPieces(pieces), std::exception) << pieces;
    }
}

}  // namespace
