/*
 * Runs effects in a test scene frame by frame and looks at the particles and meshes that result.
 * Particle systems are built from JSON keys, advanced, and read through their swarm. Trails and
 * lines are judged by the bounds of their meshes, which are relative to the object that carries
 * them.
 */
#include "engine/effects/Effect.h"

#include "engine/effects/Line.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/effects/Trail.h"
#include "engine/scene/Transform.h"
#include "support/SceneTest.h"

namespace {

struct EffectTest : SceneTest {
    // The keys become the last members of the JSON object, so they must not be empty or end in a
    // comma.
    static Ref<ParticleSystem> MakeParticles(std::string_view keys) {
        const std::string node = fmt::format(R"({{"class": "ParticleSystem", "sprite": "effects/dot", {}}})", keys);
        return Build(node)->GetComponent<ParticleSystem>();
    }
};

TEST_F(EffectTest, AsManyAreBornAsBurstAndRateSay) {
    // A lifetime of 9 keeps every particle alive for the second that is counted. Half a second at
    // a rate of 21 makes 10.5, of which 10 are whole. The loop of 0.3 seconds bursts at 0, 0.3,
    // 0.6 and 0.9, giving 4 * 2 = 8.
    const std::pair<const char*, size_t> afterOneSecond[] = {
        {R"("burst": 5, "duration": 0)", 5},         {R"("rate": 21, "duration": 0.5)", 10},
        {R"("rate": 21, "delay": 0.5)", 10},         {R"("burst": 2, "duration": 0.3, "loop": true)", 8},
        {R"("burst": 5, "playOnEnable": false)", 0}, {R"("burst": 5000)", ParticleSwarm::mostParticles},
    };
    for (const auto& [keys, count] : afterOneSecond) {
        const Ref<ParticleSystem> particles = MakeParticles(fmt::format(R"("lifetime": 9, {})", keys));
        RunSeconds(1);
        EXPECT_EQ(particles->GetSwarm().GetParticles().size(), count) << keys;
    }
}

TEST_F(EffectTest, FactorsAndStartColorShapeNewParticles) {
    const Ref<ParticleSystem> particles = MakeParticles(R"("rate": 30, "speed": 10, "spread": 0, "size": 8)");
    ParticleSwarm& swarm = particles->GetSwarm();
    // Set before the first frame, because the particles are born with these values. The rate
    // becomes 210 a second, which is 3.5 for a frame of a sixtieth, so 3 appear. Without spread
    // the whole speed of 10 * 3 points upwards.
    swarm.rateFactor = 7;
    swarm.speedFactor = 3;
    swarm.sizeFactor = 2;
    particles->SetStartColor({1, 0, 0});
    RunFrames();
    ASSERT_EQ(swarm.GetParticles().size(), 3u);
    const Particle& particle = swarm.GetParticles().front();
    EXPECT_NEAR(particle.velocity.y, 30, 0.001);
    EXPECT_NEAR(particle.size, 16, 0.001);
    EXPECT_EQ(particle.color, (Color{1, 0, 0}));
}

TEST_F(EffectTest, ParticlesKeepTheirGapAndTakeEitherAngleAboutAsOften) {
    const Ref<ParticleSystem> particles =
        MakeParticles(R"("burst": 41, "area": [200, 0], "gap": [40, 0], "angle": [-10, 10], "eitherAngle": true)");
    RunFrames();
    const std::span<const Particle> born = particles->GetSwarm().GetParticles();
    float sum = 0;
    for (size_t index = 0; index < born.size(); ++index) {
        EXPECT_EQ(std::abs(born[index].angle), 10);
        // The running sum may be off by two particles at most, so the signs have to balance all
        // along and not just at the end.
        EXPECT_LE(std::abs(sum += born[index].angle), 20);
        if (index == 0) continue;
        // Only neighbours in order of birth keep the gap; 41 particles could not all be 40 apart
        // within a width of 200.
        EXPECT_GE(std::abs(born[index].offset.x - born[index - 1].offset.x), 40);
    }
}

TEST_F(EffectTest, ParticlesAreBornOnTheEdgesOrDrawnToTheMiddle) {
    const auto isOnEdge = [](const Particle& born) {
        // The area is a full size around the object, so 200 by 100 has its edges at 100 and 50 on
        // either side.
        return std::abs(born.offset.x) == 100 || std::abs(born.offset.y) == 50;
    };
    const Ref<ParticleSystem> frame = MakeParticles(R"("burst": 40, "area": [200, 100], "onEdge": true)");
    const Ref<ParticleSystem> filled =
        MakeParticles(R"("burst": 40, "area": [200, 100], "onEdge": true, "towardsCenter": 1)");
    RunFrames();
    EXPECT_TRUE(std::ranges::all_of(frame->GetSwarm().GetParticles(), isOnEdge));
    EXPECT_TRUE(std::ranges::none_of(filled->GetSwarm().GetParticles(), isOnEdge));
}

TEST_F(EffectTest, OnlyWorldSpaceParticlesStayBehind) {
    // The mesh is local to its object. Once that moves to x = 100, a particle left at the world's
    // origin appears at -100, while one that moves along stays at 0.
    for (const auto& [inWorld, expectedX] : {std::pair(true, -100), std::pair(false, 0)}) {
        const Ref<ParticleSystem> particles = MakeParticles(fmt::format(R"("burst": 1, "worldSpace": {})", inWorld));
        RunFrames();
        particles->GetTransform().SetPosition({100, 0, 0});
        RunFrames();
        EXPECT_NEAR(particles->GetMesh().GetBounds().GetCenter().x, expectedX, 0.01);
    }
}

TEST_F(EffectTest, ATrailFollowsItsObjectAndOutlivesTheStop) {
    const Ref<Effect> comet = Effect::Spawn("comet", {}, {500, 0, 0});
    const Ref<Trail> trail = comet->GetComponentInChildren<Trail>();
    for (int step = 0; step <= 10; ++step) {
        comet->GetTransform().SetPosition({500 + 10 * step, 0, 0});
        RunFrames();
    }
    // The object went from 500 to 600 and the mesh is relative to where it is now, so the oldest
    // point lies at -100 and the newest at 0.
    const Rect bounds = trail->GetMesh().GetBounds();
    EXPECT_NEAR(bounds.min.x, -100, 0.01);
    EXPECT_NEAR(bounds.GetMax().x, 0, 0.01);

    RunSeconds(2);
    // Time alone must not end this effect. After Stop it lingers for some frames, then destroys
    // itself, which empties the Ref.
    ASSERT_TRUE(comet);
    comet->Stop();
    RunFrames(2);
    EXPECT_TRUE(comet);
    EXPECT_TRUE(RunUntil([&] { return !comet; }, 1));
}

TEST_F(EffectTest, ALineKeepsItsWidthAroundACornerAndSurvivesDoubledPoints) {
    const Ref<Line> line = Build(R"({"class": "Line", "width": 10})")->GetComponent<Line>();
    // The doubled first point makes a segment without length, which has no direction to derive a
    // width from. Half the width, 5, widens the bounds at the sides and the corner, but the ends
    // stay flush at x = 0 and y = 100.
    line->SetPoints(std::array{Vec2(0, 0), Vec2(0, 0), Vec2(100, 0), Vec2(100, 100)});
    const Rect bounds = line->GetMesh().GetBounds();
    EXPECT_LT(glm::distance(bounds.min, Vec2(0, -5)), 0.01f);
    EXPECT_LT(glm::distance(bounds.GetMax(), Vec2(105, 100)), 0.01f);
}

}  // namespace
