#include "battle/GameStateData.h"
#include "battle/fight/scene/WrestlerFightController.h"
#include "battle/fight/scene/animation/BoneMirrors.h"
#include "battle/fight/scene/animation/FightPackages.h"
#include "battle/fight/scene/animation/StrikeExclusionScript.h"
#include "devtools/WrestlerAnimDebug.h"
#include "engine/figures/Figure.h"
#include "engine/scene/Transform.h"
#include "support/DemoTables.h"
#include "support/SceneTest.h"

namespace {

class WrestlerAnimationTest : public SceneTest {
protected:
    /// It goes between the states "rest" and "busy" by the parameter "Busy".
    static Ref<Animator> BuildAnimator(std::string_view behaviour) {
        return Build(R"({"class": "Animator", "controller": {
            "parameters": {"Busy": false, "In_Idle": true, "Anim_Interrupt": false, "TagEvent": false, "Speed": 1, "Tier_ID": 2,
                           "Wrestler_Scale": 1.5},
            "layers": [{"states": {"rest": {"clip": "", "transitions": [{"to": "busy", "when": ["Busy"]}]},
                                   "busy": {"clip": "", "transitions": [{"to": "rest", "when": ["!Busy"]}], "behaviours": [)" +
                     std::string(behaviour) + "]}}}]}}")
            ->GetComponent<Animator>();
    }

    static void SetBusy(Animator& animator, bool isBusy) {
        animator.SetBool("Busy", isBusy);
        RunFrames(2);
    }

    static Ref<Figure> BuildFigure(std::string_view more) {
        return Build(fmt::format(R"({{"class": "Figure", "file": "art/wrestlers/figures-3d.json", "modelName": "robot",
                                     "startPose": "punch", {}}})",
                                 more))
            ->GetComponent<Figure>();
    }
};

TEST_F(WrestlerAnimationTest, LeavingAnExitStateEndsTheRingsSequenceUnlessItWasInterrupted) {
    const auto ring = Build(R"({"use": "battle/fight-ring"})")->GetComponent<WrestlerFightController>();
    ring->LoadTeam(PlayerType::User, {{"oma"}});
    const Ref<Animator> animator =
        BuildAnimator(R"({"class": "WrestlerAnimSmb", "IsExitSeqence": true, "SetTagEvent": true})");
    ring->PlayAbilitySequence({PlayerType::User, 0}, "taunt", {});
    for (const bool isInterrupted : {true, false}) {
        animator->SetBool("Anim_Interrupt", isInterrupted);
        SetBusy(*animator, true);
        EXPECT_FALSE(animator->GetBool("In_Idle"));
        SetBusy(*animator, false);
        EXPECT_EQ(ring->IsPlaying(), isInterrupted);
        EXPECT_TRUE(animator->GetBool("TagEvent"));
    }
}

TEST_F(WrestlerAnimationTest, SpeedAndScaleHoldForTheStateOnly) {
    Build(R"({"use": "battle/fight-ring"})");
    const Ref<Animator> animator = BuildAnimator(R"({"class": "ScaleAnimSmb", "RestrictToFrontEnd": false},
        {"class": "AnimSpeedSmb", "SpeedParameter": "Speed", "ControlParameter": "Tier_ID",
         "ControlSpeedList": [{"control_index": 1, "speed": 2}, {"control_index": 2, "speed": 3}]})");
    for (const bool isBusy : {true, false}) {
        SetBusy(*animator, isBusy);
        EXPECT_EQ(animator->GetFloat("Speed"), isBusy ? 3 : 1);
        EXPECT_EQ(animator->GetTransform().GetLocalScale().x, isBusy ? 1.5f : 1);
    }
}

TEST_F(WrestlerAnimationTest, AnExcludedBlowGivesWayToTheFirstThatIsAllowed) {
    const auto script = Build(R"({"class": "StrikeExclusionScript", "exclusion_list": [
        {"tier": 4, "var": 2, "type": "stand"}, {"tier": 1, "var": 1, "type": "ground"}, {"tier": 1, "var": 2, "type": "ground"}]})")
                            ->GetComponent<StrikeExclusionScript>();
    using enum StrikePosition;
    EXPECT_EQ(script->ProcessExclusionList(4, 2, stand, 3), 1);
    EXPECT_EQ(script->ProcessExclusionList(4, 2, ground, 3), 2);
    EXPECT_EQ(script->ProcessExclusionList(1, 2, ground, 3), 3);
    EXPECT_EQ(script->ProcessExclusionList(1, 2, ground, 2), 2);
}

TEST_F(WrestlerAnimationTest, PackagesFillTheSlotsThatTheirFieldsName) {
    const auto animator = Build(R"({"class": "Animator", "controller": {
        "clips": {"Attack_Char": {}, "Gen_Victory_Dummy_03": {}, "Gen_Victory_Dummy_04": {}, "Gen_Victory_Tag_A_Dummy_04": {}},
        "layers": [{"states": {"Attack_Char": {}}}]}})")
                              ->GetComponent<Animator>();
    const auto kick = AnimationClip::Load("wrestler/kick");
    Build(R"({"class": "OSPWeaponPackage", "Attack": {"Char": "wrestler/kick"}})")
        ->GetComponent<AnimationPackage>()
        ->LoadAnimationPackage(*animator, PlayerType::User, false);
    EXPECT_EQ(animator->GetClip("Attack_Char"), kick);

    const auto victory = Build(R"({"class": "VictoryAnimationPackage", "Victory": "wrestler/kick"})")
                             ->GetComponent<VictoryAnimationPackage>();
    for (const int index : {3, 4}) victory->LoadAnimationPackage(*animator, index, true);
    EXPECT_EQ(animator->GetClip("Gen_Victory_Dummy_03"), kick);
    EXPECT_NE(animator->GetClip("Gen_Victory_Dummy_04"), kick);

    const auto strikes = Build(R"({"class": "StrikeAnimPackage",
        "Strike_Cam": {"T01_04": {"P1": "wrestler/kick"}, "T03_02": {"P1": "wrestler/kick"}, "T04_03": {"P2": "wrestler/kick"}}})");
    EXPECT_EQ(strikes->GetComponent<StrikeAnimPackage>()->GetComboVariationCount(), (std::array{4, 1, 2, 1}));
}

TEST_F(WrestlerAnimationTest, AMirrorOfTheBonesHoldsAStillPoseAndGivesItBack) {
    const Ref<Figure> plain = BuildFigure(R"("mirrored": false)");
    const Ref<Figure> figure =
        BuildFigure(R"("components": [{"class": "AnimMirrorScript", "mirrorXY": true, "mirrorPos": true,
        "Offset": 0, "DefaultFlipAxis": [1, -1, -1], "FlipAxisForPelvis": [1, -1, -1]}])");
    const auto getPlace = [](const Figure& of, const char* bone) {
        return of.GetBone(bone).GetTransform().GetPosition();
    };
    for (int frame = 0; frame < 2; ++frame) {
        RunFrames();
        EXPECT_LT(glm::distance(getPlace(*figure, "R_Hand"), Mirror(getPlace(*plain, "L_Hand"))), 0.01f);
    }
    figure->GetComponent<AnimMirrorScript>()->mirrorXY = false;
    RunFrames();
    EXPECT_LT(glm::distance(getPlace(*figure, "R_Hand"), getPlace(*plain, "R_Hand")), 0.01f);
}

TEST_F(WrestlerAnimationTest, TheSimpleMirrorChoosesItsPlaneBoneByBone) {
    const Ref<Figure> plain = BuildFigure(R"("mirrored": false)");
    const Ref<Figure> figure =
        BuildFigure(R"("components": [{"class": "SimpleMirrorAnimation", "mirrorXY": true, "settings": [
        {"name": "Puppet_L_UpArm", "offset": 0}, {"name": "Puppet_Head", "offset": 0, "mirrorXY": false}]}])");
    RunFrames(2);
    const auto getTurn = [](const Figure& of, const char* bone) {
        return of.GetBone(bone).GetTransform().GetLocalRotation();
    };
    const Quat arm = getTurn(*plain, "L_UpArm");
    EXPECT_NEAR(glm::dot(getTurn(*figure, "R_UpArm"), Quat(arm.w, -arm.x, -arm.y, arm.z)), 1, 1e-5);
    EXPECT_NEAR(glm::dot(getTurn(*figure, "Head"), Mirror(getTurn(*plain, "Head"))), 1, 1e-5);
}

TEST_F(WrestlerAnimationTest, TheDebugCycleShowsEachWrestlerOnceAndKeepsItsPlaceForEachKind) {
    const DemoTables tables;
    GameStateData battle;
    WrestlerAnimDebug debug;
    std::vector<std::string> shown;
    do {
        debug.CycleDebugWrestlers(battle, CharacterType::Zombie);
        shown.push_back(debug.DebugP1Wrestlers[0].SS);
    } while (std::ranges::count(shown, shown.back()) == 1);
    EXPECT_GT(shown.size(), 3u);
    EXPECT_EQ(shown.front(), "CH_comet_5");
    EXPECT_EQ(shown.back(), shown.front());

    debug.CycleDebugWrestlers(battle, CharacterType::Human);
    EXPECT_EQ(debug.DebugP1Wrestlers[0].SS, shown[1]);
    EXPECT_EQ(debug.DebugP2Wrestlers[0].SS, shown[0]);
}

}  // namespace
