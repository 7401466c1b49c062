/*
 * Checks where teammates stand around a spawn point, and when an ability's wind-up ends. The
 * timing test builds two models, one whose clip carries an event and one whose clip has none, runs
 * PlayAbilitySequence as a routine on both and steps them through the same seconds.
 */
#include "battle/scene/WrestlerModel.h"

#include "engine/rendering/Renderer.h"
#include "support/SceneTest.h"

namespace {

class WrestlerModelTest : public SceneTest {
protected:
    /// His only move has these clip events.
    static Ref<WrestlerModel> MakeModel(std::string_view events) {
        // Doubled braces are fmt's escape for single ones, so the one place that gets filled in is
        // the list of events. An empty string leaves that list empty.
        const std::string node = fmt::format(R"({{"class": "WrestlerModel", "components": [
            {{"class": "Figure", "file": "art/wrestlers/figures-3d.json", "modelName": "oma"}},
            {{"class": "Animator", "controller": {{
                "clips": {{"move": {{"steps": [["punch", 1, 0]], "events": [{}]}}}},
                "parameters": {{"Ability_Trigger": "trigger"}},
                "layers": [{{"states": {{"idle": {{}}, "move": {{}}}},
                             "fromAnyState": [{{"to": "move", "when": ["Ability_Trigger"]}}]}}]}}}}]}})",
                                             events);
        return Build(node)->GetComponent<WrestlerModel>();
    }
};

TEST_F(WrestlerModelTest, TeammatesStandInAZigzagAroundTheSpawnPoint) {
    EXPECT_EQ(WrestlerModel::GetPlacement(0, 1, -1), Vec3(0));
    EXPECT_EQ(WrestlerModel::GetPlacement(0, 5, 3), Vec3(-1, 0, 0.5f));
    const Vec3 first = WrestlerModel::GetPlacement(0, 3, -1);
    const Vec3 second = WrestlerModel::GetPlacement(1, 3, -1);
    EXPECT_EQ(Vec2(first.x, second.x), Vec2(0.9f, 0));
    // One stands to each side of the line, so the two are at least 0.8 apart in z.
    EXPECT_TRUE(first.z <= -0.4f && second.z >= 0.4f);
}

TEST_F(WrestlerModelTest, AWindUpEndsWithItsClipsEventOrElseAfterItsTimeLimit) {
    const Ref<WrestlerModel> signalling = MakeModel(R"({"time": 0.5, "name": "ExitCamCo"})");
    const Ref<WrestlerModel> silent = MakeModel("");
    const RoutineHandle signalled = signalling->StartRoutine(signalling->PlayAbilitySequence());
    const RoutineHandle forced = silent->StartRoutine(silent->PlayAbilitySequence());
    RunSeconds(0.7);
    EXPECT_FALSE(signalled.IsActive());

    // This makes 3.3 seconds in all, and the next step 3.7, so the time limit must fall between
    // the two.
    RunSeconds(2.6);
    EXPECT_TRUE(forced.IsActive());
    EXPECT_FALSE(signalling->GetComponent<Renderer>()->IsEnabled());
    RunSeconds(0.4);
    EXPECT_FALSE(forced.IsActive());
    EXPECT_TRUE(silent->GetComponent<Renderer>()->IsEnabled());
}

}  // namespace
