/*
 * Shows small scenes made from JSON and checks the effects of a fight at chosen times: which ones
 * play, when they end and what they leave behind. Each test has its own VFXManager, and builds
 * further components with Make where it needs them. References do not keep objects alive, so a
 * reference that has turned empty is the proof that an effect has removed itself. Most waits lie
 * on both sides of a time given in the JSON.
 */
#include "battle/fight/effects/FX_MeleeWeaponTrail.h"
#include "battle/fight/effects/FauxParticleSystem.h"
#include "battle/fight/effects/VFXManager.h"
#include "engine/canvas/Image.h"
#include "engine/effects/Effect.h"
#include "engine/files/Assets.h"
#include "engine/rendering/Light.h"
#include "engine/rendering/MeshRenderer.h"
#include "engine/scene/Transform.h"
#include "support/PlayTest.h"

namespace {

using enum VFXManager::BoostLevel;

class FightEffectsTest : public PlayTest {
protected:
    template <class T>
    Ref<T> Make(std::string_view node) {
        // Finds the component anywhere in the new tree, so it may sit on a child of the node.
        return Show(node)->GetComponentInChildren<T>();
    }

    static std::string MakeBall(std::string_view component) {
        // The text passes through fmt, so each brace of the JSON is doubled and only the single
        // pair takes the component.
        return fmt::format(R"({{"name": "Ball", "class": "MeshRenderer", "mesh": "Ball", "components": [{}],
                               "materials": [{{"shader": "toon", "properties": {{"tint": "red"}}}}]}})",
                           component);
    }
    static float GetAlpha(const MeshRenderer& ball) { return ball.GetMaterial().Get<Color>("tint").a; }

    // Made anew for each test. It needs the screen of the base class, which exists by the time
    // members are initialised.
    VFXManager& effects = *Make<VFXManager>(R"({"use": "battle/vfx-manager"})");
};

TEST_F(FightEffectsTest, ABlowIsBoostedOrWeakenedAgainstItsBaseAndOnlyAWeakOneLeavesTheBoardStill) {
    // The base comes first and the actual damage second. A negative base gives nothing to compare
    // with, so even 500 counts as usual.
    EXPECT_EQ(VFXManager::GetBoostLevel(-1, 500), Usual);
    EXPECT_EQ(VFXManager::GetBoostLevel(100, 100), Usual);
    EXPECT_EQ(VFXManager::GetBoostLevel(100, 120), Boosted);
    EXPECT_EQ(VFXManager::GetBoostLevel(100, 80), Weakened);
    EXPECT_EQ(effects.GetShakeAmount(Weakened), 0);
    EXPECT_GT(effects.GetShakeAmount(Boosted), effects.GetShakeAmount(Usual));
}

TEST_F(FightEffectsTest, WhatIsMissingPlaysNothing) {
    EXPECT_FALSE(effects.PlayVFX(-1, screen, Vec3(0)));
    EXPECT_FALSE(effects.PlayVFX(99, screen, Vec3(0)));
    EXPECT_FALSE(VFXManager::PlayVFX("no-such-effect", screen, Vec3(0)));
    EXPECT_FALSE(VFXManager::PlayVFX("hit", {}, Vec3(0)));
    // The same call with a valid index, which shows that the failures above come from what is
    // missing and not from the manager.
    EXPECT_TRUE(effects.PlayVFX(0, screen, Vec3(0)));
}

TEST_F(FightEffectsTest, SplashesAreUsedAgainOnceTheyHavePlayedAndOutliveNoLayer) {
    const Ref<SceneObject> layer = Show("{}");
    const Ref<Effect> first = effects.PlayBlood(layer, Vec3(0));
    // The first splash is still playing, so a second one is needed. After a second it is free and
    // must be handed out again.
    EXPECT_NE(effects.PlayBlood(layer, Vec3(0)), first);
    RunSeconds(1);
    EXPECT_EQ(effects.PlayBlood(layer, Vec3(0)), first);
    EXPECT_TRUE(first->IsPlaying());
    Destroy(layer);
    // The layer took its splashes with it. The manager must notice that and give a live one, not a
    // reference to a destroyed one.
    EXPECT_TRUE(effects.PlayBlood(screen, Vec3(0)));
}

TEST_F(FightEffectsTest, ADimmingThatIsUndoneHalfWayLeavesNoTrace) {
    const Ref<Image> hall = Make<Image>(R"({"image": "icons/bag"})");
    effects.ImpactDesatCo(&effects.DefeatBackgroundSet, hall->GetObject());
    RunSeconds(0.2);
    EXPECT_NE(hall->GetTint(), Color::White());
    // No set means back to normal. The undoing starts from a half-dimmed tint, and it must still
    // end at exact white.
    effects.ImpactDesatCo(nullptr, hall->GetObject());
    RunSeconds(1);
    EXPECT_EQ(hall->GetTint(), Color::White());
}

TEST_F(FightEffectsTest, ASwooshFollowsItsLimbEndsByItselfAndComesBackWhenSwitchedOnAgain) {
    // The tip circles the base at a distance of 100, one turn a second. Points live for 0.3
    // seconds, so the trail spans a little under a third of a circle.
    const Ref<FX_MeleeWeaponTrail> trail = Make<FX_MeleeWeaponTrail>(R"({"children": [
        {"class": "FX_MeleeWeaponTrail", "base": "Base", "tip": "Tip", "emitTime": 0.5, "lifeTime": 0.3,
         "colors": [], "sizes": []},
        {"class": "FX_Rotation", "degreesPerSecond": [0, 0, 360], "children": [{"name": "Base"}, {"name": "Tip", "at": [100, 0]}]}]})");
    for (int round = 0; round < 2; ++round) {
        RunSeconds(0.4);
        // After 0.4 of the 0.5 seconds of emission the trail is at full length. Its outer corners
        // must lie on the circle, and the newest quad must end at the tip.
        const auto quads = trail->GetMesh().GetQuads();
        ASSERT_GT(quads.size(), 8u);
        for (const CanvasQuad& quad : quads) EXPECT_NEAR(glm::length(quad.corners[1].position), 100, 2);
        EXPECT_LT(glm::distance(quads.back().corners[2].position, Vec2(trail->tip->GetPosition())), 0.1f);
        // This reaches 0.9 seconds, past the 0.8 at which the last point has died: 0.5 of emission
        // and 0.3 of life.
        RunSeconds(0.5);
        EXPECT_FALSE(trail->IsPlaying());
        trail->GetObject().SetActive(false);
        trail->GetObject().SetActive(true);
    }
}

TEST_F(FightEffectsTest, DecoratingParticlesWarmUpPauseAndDieOut) {
    static constexpr char node[] =
        R"({{"class": "FauxParticleSystem", "sprite": "effects/dot", "rate": 10, "loop": true, {}}})";
    const Ref<FauxParticleSystem> warm = Make<FauxParticleSystem>(fmt::format(node, R"("WarmUp": true)"));
    // No frame has run yet. At 10 particles a second, nine or more can only come from the warm-up.
    EXPECT_GE(warm->GetSwarm().GetParticles().size(), 9u);
    warm->isPaused = true;
    const Ref<FauxParticleSystem> few = Make<FauxParticleSystem>(fmt::format(node, R"("DieOutCount": 5)"));
    const Ref<FauxParticleSystem> late = Make<FauxParticleSystem>(fmt::format(node, R"("DieOutCount": 5, "delay": 1)"));
    RunSeconds(0.9);
    // In 0.9 seconds the rate would allow about nine, so five shows that the count holds it back.
    EXPECT_EQ(few->GetSwarm().GetParticles().size(), 5u);
    RunSeconds(0.8);
    EXPECT_FALSE(few->GetObject().IsActiveSelf());
    // After 1.7 seconds, less the delay of 1, this one has had time for seven particles and also
    // stops at five. The earlier one has already switched its object off, and the paused one has
    // run empty.
    EXPECT_EQ(late->GetSwarm().GetParticles().size(), 5u);
    EXPECT_TRUE(warm->GetSwarm().GetParticles().empty());
}

TEST_F(FightEffectsTest, AMeshStaysSeeThroughOnlyWhileItIsAskedTo) {
    const Ref<MeshRenderer> ball =
        Make<MeshRenderer>(MakeBall(R"({"class": "MaterialTransparencyEffect", "fallOff": 0.1})"));
    // The wish has to be renewed each frame. Once the calls stop, 0.2 seconds are more than the
    // fall-off of 0.1, and the ball is solid again.
    for (int frame = 0; frame < 20; ++frame) Play("call Ball SetTransparency(true)");
    EXPECT_LT(GetAlpha(*ball), 0.2f);
    RunSeconds(0.2);
    EXPECT_EQ(GetAlpha(*ball), 1);
}

TEST_F(FightEffectsTest, TimedPartsEndWhereTheyShould) {
    const Ref<MeshRenderer> ball = Make<MeshRenderer>(MakeBall(R"({"class": "VFX_MeshFadeOut", "FadeStartDelay": 1})"));
    const Ref<Light> light =
        Make<Light>(R"({"components": ["Light", {"class": "FX_LightCurves", "GraphIntensityMultiplier": 3}]})");
    const Ref<SceneObject> doomed = Show(R"({"class": "FX_Destroy", "timer": 1.5})");
    // The checks are made at 0.9 and at 2.4 seconds. The fade starts at 1 and the object is
    // destroyed at 1.5, so both fall between them.
    RunSeconds(0.9);
    EXPECT_EQ(GetAlpha(*ball), 1);
    EXPECT_TRUE(doomed);
    RunSeconds(1.5);
    EXPECT_EQ(GetAlpha(*ball), 0);
    EXPECT_FLOAT_EQ(light->intensity, 3);
    EXPECT_FALSE(doomed);
}

TEST_F(FightEffectsTest, EveryEffectOfTheGameRemovesItselfOnceStopped) {
    const std::vector<std::string> files = Assets::List("templates/effects", ".json");
    // Without this, a wrong folder would give an empty list and the loop would pass without
    // testing anything.
    ASSERT_FALSE(files.empty());
    for (const std::filesystem::path file : files) {
        const Ref<Effect> effect = Effect::Spawn(file.stem().string(), {}, Vec3(0));
        RunFrames(3);
        ASSERT_TRUE(effect) << file;
        effect->Stop();
        // Stopping is not removal: particles may play out first, but the object must be gone
        // within five seconds.
        EXPECT_TRUE(RunUntil([&] { return !effect; }, 5)) << file;
    }
}

}  // namespace
