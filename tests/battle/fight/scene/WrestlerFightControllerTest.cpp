/*
 * Plays the ring's sequences in a built scene and checks that each one is answered, tells its
 * damage and leaves the wrestlers in the right places. MakeFight lists a whole fight as steps, and
 * the fixture's Open and Play run them whole or skipped. Open sets up a fresh ring and collects
 * its hits, which Play then adds up and compares with the damage of the step. Further tests take
 * away assets, stall an act, or watch positions frame by frame.
 */
#include "battle/fight/scene/WrestlerFightController.h"

#include "battle/fight/scene/set/OSPBattleBGModel.h"
#include "engine/effects/Effect.h"
#include "engine/figures/FigureAsset.h"
#include "engine/files/Assets.h"
#include "engine/files/AtomicFile.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/rendering/Camera.h"
#include "engine/scene/Transform.h"
#include "support/LogCapture.h"
#include "support/SceneTest.h"

namespace {

using enum PlayerType;
using enum RingAttack::Kind;

constexpr RingSeat hero{User, 0};
constexpr RingSeat partner{User, 1};
constexpr RingSeat foe{Opponent, 0};
constexpr RingSeat foesPartner{Opponent, 1};
// The most time that a sequence gets before a test gives up on it, in the seconds of RunUntil.
constexpr double longestSequence = 17;

// The same string fills both fields of an entrant, so the name of a figure is all that a test has
// to give.
std::vector<Entrant> MakeTeam(std::initializer_list<const char*> figures) {
    std::vector<Entrant> team;
    for (const char* figure : figures) team.push_back({figure, figure});
    return team;
}

/// One sequence of a whole fight, and the damage that it has to tell.
struct Step {
    const char* name;
    int damage;
    std::function<void(WrestlerFightController&, Completion)> play;
};

// The attack is captured by value, because the step is played long after this call. Its damage is
// also the total that Play expects. An attack that names neither attacker nor target goes from the
// hero to the foe.
Step Attack(const char* name, RingAttack attack) {
    return {name, attack.damage, [attack](auto& ring, auto done) { ring.PlayDamageSequence(attack, done); }};
}

// The order matters, since each step starts from what the one before has left: a cover comes
// before its count and kick-out, a knock-out before the elimination. The harmless and the unknown
// act must still tell their damage of 3. The last argument of an elimination is the index of the
// one who takes over, -1 for nobody, or the loser's own index if he is to stay lying there.
std::vector<Step> MakeFight() {
    return {
        {"entrance", 0, [](auto& ring, auto done) { ring.PlayEntrance(false, done); }},
        {"brief entrance", 0, [](auto& ring, auto done) { ring.PlayEntrance(true, done); }},
        Attack("lead-up", {.attacker = hero, .tier = 4, .damage = 7, .partnersFollow = true}),
        Attack("partner's blow", {.attacker = partner, .tier = 4, .damage = 100}),
        Attack("blow at a partner", {.attacker = foe, .target = partner, .damage = 5}),
        Attack("confused blow", {.attacker = foe, .target = foe, .damage = 5}),
        Attack("throw", {.attacker = foe, .target = hero, .kind = Move, .act = "suplex", .damage = 31}),
        Attack("harmless act", {.kind = Move, .act = "heal", .damage = 3}),
        Attack("unknown act", {.kind = Move, .act = "nonsense", .damage = 3}),
        {"ability", 0, [](auto& ring, auto done) { ring.PlayAbilitySequence(hero, "power-up", done); }},
        {"partner's passive", 0, [](auto& ring, auto done) { ring.PlayAbilitySequence(foesPartner, "suplex", done); }},
        {"bleeding", 9, [](auto& ring, auto done) { ring.PlayHitReaction(foesPartner, 9, false, done); }},
        Attack("finisher", {.kind = Finisher, .damage = 1001}),
        {"cover", 0, [](auto& ring, auto done) { ring.PlayHold(RingHold::Pin, hero, foe, done); }},
        {"count", 0, [](auto& ring, auto done) { ring.PlayHoldCount(1, done); }},
        {"kick-out", 0, [](auto& ring, auto done) { ring.PlayHoldBreak(done); }},
        {"hold", 0, [](auto& ring, auto done) { ring.PlayHold(RingHold::Submission, foe, hero, done); }},
        Attack("squeeze", {.attacker = foe, .target = hero, .damage = 40, .eliminates = true}),
        {"tap-out", 0, [](auto& ring, auto done) { ring.PlayHoldWon(done); }},
        {"elimination", 0, [](auto& ring, auto done) { ring.PlayCharacterEliminated(hero, 1, done); }},
        {"revival", 0, [](auto& ring, auto done) { ring.PlayerResurrect(hero, done); }},
        {"tag", 0, [](auto& ring, auto done) { ring.PlayTag(hero, done); }},
        Attack("knock-out", {.damage = 77, .eliminates = true}),
        {"last one out", 0, [](auto& ring, auto done) { ring.PlayCharacterEliminated(foe, -1, done); }},
        {"wave", 0,
         [](auto& ring, auto done) {
             // New opponents take the seats here, so the last knock-out has somebody to hit after
             // the foe was put out.
             ring.PlayWave(1, MakeTeam({"owl", "diva"}), done);
         }},
        Attack("last knock-out", {.damage = 78, .eliminates = true}),
        {"last one down", 0, [](auto& ring, auto done) { ring.PlayCharacterEliminated(foe, foe.index, done); }},
        {"victory", 0, [](auto& ring, auto done) { ring.StartVictoryDefeatAnimation(User, done); }},
    };
}

class WrestlerFightControllerTest : public SceneTest {
protected:
    /// `fields` go into the ring's node.
    void Open(std::string_view fields = "", const char* foeFigure = "yeti") {
        // The parent is the canvas of the former ring. It goes as a whole, so that searches
        // through the scene find only the wrestlers of the new one.
        if (ring) Destroy(ring->GetObject().GetParent());
        // Doubled braces are literal ones for fmt. The fields are put in after the last entry of
        // the node, so a text that is not empty must begin with a comma.
        ring = Build(fmt::format(R"({{"canvas": 0, "children": [{{"use": "battle/fight-ring", "anchor": "top" {}}}]}})",
                                 fields))
                   ->GetComponentInChildren<WrestlerFightController>();
        ring->LoadTeam(User, MakeTeam({"comet", "oma", "chef"}));
        ring->LoadTeam(Opponent, MakeTeam({foeFigure, "robot"}));
        // Has to be connected anew each time, because the ring is a new object.
        ring->hitLanded.Connect(ring.Get(), [this](const RingHit& hit) { hits.push_back(hit); });
        RunFrames(2);
    }

    /// Expects the step to be answered once and to tell all its damage. It is skipped after so many frames, if any.
    void Play(const Step& step, std::optional<int> framesToSkip = {}) {
        SCOPED_TRACE(step.name);
        hits.clear();
        // Shared with the completion, because a failed wait leaves this method early while the
        // ring may still answer or drop the step later.
        const auto answers = std::make_shared<std::vector<Outcome>>();
        step.play(*ring, Completion([answers](Outcome outcome) { answers->push_back(outcome); }));
        if (framesToSkip) {
            RunFrames(*framesToSkip);
            // No frame runs between the skip and the checks, so Skip itself must give the answer
            // and tell all remaining damage.
            ring->Skip();
        } else {
            ASSERT_TRUE(RunUntil([&] { return !answers->empty(); }, longestSequence));
        }
        // Matches exactly one answer, so a second call or a dropped completion fails as well.
        EXPECT_THAT(*answers, testing::ElementsAre(Outcome::Done));
        EXPECT_FALSE(ring->IsPlaying());
        int total = 0;
        for (const RingHit& hit : hits) {
            // The running total grows inside the comparison: hits of 300 and 700 must report 300
            // and then 1000 so far.
            EXPECT_EQ(hit.damageSoFar, total += hit.damage);
            // Compares addresses, so only the final element may call itself the last, even if two
            // hits are equal in value.
            EXPECT_EQ(hit.isLast, &hit == &hits.back());
        }
        EXPECT_EQ(total, step.damage);
    }

    // The seat must be taken, because the result of the search is used without a check. The
    // reference is to the model in the scene and lasts as long as that model does.
    static WrestlerModel& GetModel(RingSeat seat) {
        const auto models = FindAll<WrestlerModel>();
        return **std::ranges::find(models, seat, [](const Ref<WrestlerModel>& model) { return model->seat; });
    }

    /// Where everybody belongs, and whether he is seen, down or in a hold.
    static std::string DescribeCast() {
        std::string text;
        for (const Ref<WrestlerModel> model : FindAll<WrestlerModel>()) {
            const Performer& performer = model->GetPerformer();
            // A hold is recognised by the struggling act that the performer is playing.
            const bool isHeld = performer.FindAct("struggle") != nullptr;
            if (model->IsSeen())
                text +=
                    fmt::format("{} at {} {}, down {}, held {}\n", model->GetObject().GetName(),
                                performer.GetMark().place.x, performer.GetMark().place.z, performer.IsDown(), isHeld);
        }
        return text;
    }

    Ref<WrestlerFightController> ring;
    // Holds the hits of the current step only when Play is used, which clears it first. Tests that
    // call the ring directly gather them from Open onwards.
    std::vector<RingHit> hits;
};

TEST_F(WrestlerFightControllerTest, ASkipLeavesEverybodyWhereTheWholeSequenceWould) {
    const LogCapture log;
    // Plays the fight in a new ring and notes the cast after each step, so the runs can be
    // compared step by step.
    const auto playFight = [&](std::optional<int> framesToSkip) {
        Open();
        std::vector<std::string> outcomes;
        for (const Step& step : MakeFight()) {
            Play(step, framesToSkip);
            // Gives movements that outlast the sequence time to finish, since a skipped step and a
            // whole one are only expected to agree once everybody has settled.
            RunSeconds(2.5);
            outcomes.push_back(fmt::format("after {}:\n{}", step.name, DescribeCast()));
        }
        return outcomes;
    };
    const std::vector<std::string> whole = playFight({});
    // Skips once before any frame has run and once after 25 frames, when a longer sequence is
    // already under way.
    for (const int frames : {0, 25}) {
        const std::vector<std::string> skipped = playFight(frames);
        // Both lists have one entry for each step of MakeFight, so they are equally long.
        for (size_t i = 0; i < whole.size(); ++i) EXPECT_EQ(skipped[i], whole[i]) << frames << " frames";
    }
    EXPECT_THAT(log.errors, testing::IsEmpty());
    EXPECT_THAT(log.warnings, testing::IsEmpty()) << "no sequence needs its deadline";
}

TEST_F(WrestlerFightControllerTest, EverySequenceEndsWithoutATemplateOrAModel) {
    const LogCapture log;
    for (const char* field : {"setTemplate", "defaultArena", "modelTemplate", "introTemplate"}) {
        SCOPED_TRACE(field);
        // Overrides one template field of the ring at a time with a name that leads nowhere.
        Open(fmt::format(R"(, "{}": "missing")", field));
        for (const Step& step : MakeFight()) Play(step);
    }
    // Here the templates are in place, but the foe's figure does not exist.
    Open("", "nobody");
    for (const Step& step : MakeFight()) Play(step);
    // A sequence cut off by its deadline logs a warning, so an empty list shows that all of them
    // ended by themselves. Errors about the missing assets are not checked.
    EXPECT_THAT(log.warnings, testing::IsEmpty());
}

// The parameter is the name of one file of acts, which the test replaces with an empty one.
class MissingActsTest : public WrestlerFightControllerTest, public testing::WithParamInterface<const char*> {};

TEST_P(MissingActsTest, EverySequenceEnds) {
    const LogCapture log;
    const TemporaryFolder folder;
    const std::filesystem::path file = folder / fmt::format("animations/acts/{}.json", GetParam());
    std::filesystem::create_directories(file.parent_path());
    // An empty object is still valid JSON, so the file can be read but has no acts in it.
    ASSERT_TRUE(WriteFileAtomically(file, "{}"));
    // Must come before Open, so that the ring already sees the replaced file. The hold is declared
    // after the folder and is therefore released before the folder is deleted.
    const Hold root = Assets::AddRoot(folder.GetPath());
    Open();
    for (const Step& step : MakeFight()) Play(step);
}
INSTANTIATE_TEST_SUITE_P(, MissingActsTest, testing::Values("body", "blows", "holds", "moods", "reactions", "throws"));

TEST_F(WrestlerFightControllerTest, AnActThatHangsIsCutShortByTheDeadline) {
    const LogCapture log;
    Open();
    ring->PlayDamageSequence({.damage = 12}, {});
    RunFrames(3);
    ASSERT_TRUE(GetModel(hero).GetPerformer().IsBusy());
    const auto stuck = [&] {
        // Set again at every poll, so the act stays frozen even if something gives the performer a
        // new speed meanwhile.
        GetModel(hero).GetPerformer().speed = 0;
        return !ring->IsPlaying();
    };
    ASSERT_TRUE(RunUntil(stuck, longestSequence));
    // The damage must be told although the blow never gets to its contact, and the single warning
    // comes from the deadline.
    ASSERT_EQ(hits.size(), 1u);
    EXPECT_EQ(hits[0].damage, 12);
    EXPECT_EQ(log.warnings.size(), 1u);
}

TEST_F(WrestlerFightControllerTest, ABlowLandsWithABurstAndAFreeze) {
    Open();
    RunSeconds(1);
    ring->PlayDamageSequence({.kind = Move, .act = "headbutt"}, {});
    ASSERT_TRUE(RunUntil([&] { return !hits.empty(); }, 2));
    EXPECT_TRUE(FindFirst<Effect>());
    // Projects the foe's seat to the screen and picks it again from that point, which must lead
    // back to the same seat.
    EXPECT_EQ(ring->FindWrestlerAt(ring->GetScreenPoint(foe)), foe);

    const Vec3 atContact = GetModel(foe).GetPerformer().GetPlace("head");
    // Within three frames of the contact the head has hardly moved, which is the freeze. Ten
    // frames later it must be well away, so the freeze has ended.
    RunFrames(3);
    EXPECT_LT(glm::distance(GetModel(foe).GetPerformer().GetPlace("head"), atContact), 1);
    RunFrames(10);
    EXPECT_GT(glm::distance(GetModel(foe).GetPerformer().GetPlace("head"), atContact), 10);
}

TEST_F(WrestlerFightControllerTest, TheLastOfSeveralHitsWeighsDoubleAndTakesTheRest) {
    Open();
    Play(Attack("flurry", {.kind = Move, .act = "flurry", .damage = 1000}));
    ASSERT_GT(hits.size(), 2u);
    // The last hit counts as two shares, so the damage is divided by one more than the number of
    // hits. Four hits would give 1000 / 5 = 200 for each of the first three and 400 for the last.
    // The last one also takes what the division leaves over, hence the tolerance.
    const int share = 1000 / (static_cast<int>(hits.size()) + 1);
    EXPECT_EQ(hits.front().damage, share);
    EXPECT_NEAR(hits.back().damage, 2 * share, 2);
}

TEST_F(WrestlerFightControllerTest, AListenerMayBeginTheNextSequenceAtAHit) {
    Open();
    ring->hitLanded.Connect(ring.Get(), [&](const RingHit& hit) {
        // Only a hit before the end of the flurry starts the counter-attack. The flurry's final
        // hit reports 500 so far, and the new blow lands on the hero, so neither sets off another.
        if (hit.target == foe && hit.damageSoFar < 500)
            ring->PlayDamageSequence({.attacker = foe, .target = hero, .damage = 8}, {});
    });
    ring->PlayDamageSequence({.kind = Move, .act = "flurry", .damage = 500}, {});
    ASSERT_TRUE(RunUntil([&] { return !ring->IsPlaying(); }));
    ASSERT_EQ(hits.size(), 3u);
    // The new sequence cuts the flurry short, and the rest of its damage comes as one hit. So the
    // first share and the rest make up 500, and the blow of 8 comes third.
    EXPECT_EQ(hits[0].damage + hits[1].damage, 500);
    EXPECT_EQ(hits[2].target, hero);
}

TEST_F(WrestlerFightControllerTest, AWholeTeamStrikesWithinThreeSeconds) {
    Open();
    // Measured on the world's clock, so the speed of the machine has no influence.
    const double start = World::GetClock().GetTime();
    for (const int index : {0, 1, 2})
        Play(Attack("blow", {.attacker = {User, index}, .tier = 3, .damage = 1, .partnersFollow = index < 2}));
    EXPECT_LT(World::GetClock().GetTime() - start, 3);
}

TEST_F(WrestlerFightControllerTest, NobodyRunsThroughAPartnerInACombinationOrATag) {
    Open();
    float nearest = std::numeric_limits<float>::max();
    const auto watchUntilOver = [&] {
        return RunUntil([&] {
            for (const int index : {0, 1, 2}) {
                const auto getChest = [](int who) {
                    // The remainder closes the circle, so index 2 is compared with 0 and all three
                    // pairs are measured.
                    return GetModel({User, who % 3}).GetPerformer().GetPlace("chest");
                };
                // Taken at each poll, so the value is the closest that any pair came during the
                // whole sequence.
                nearest = std::min(nearest, glm::distance(getChest(index), getChest(index + 1)));
            }
            return !ring->IsPlaying();
        });
    };
    for (const int index : {0, 1, 2}) {
        ring->PlayDamageSequence({.attacker = {User, index}, .tier = 2, .partnersFollow = index < 2}, {});
        ASSERT_TRUE(watchUntilOver());
    }
    EXPECT_GT(nearest, 76) << "in the combination";
    // Lets the team get back to its places, and the minimum is then reset so that the combination
    // does not count towards the tag.
    RunSeconds(2);
    nearest = std::numeric_limits<float>::max();
    ring->PlayTag(partner, {});
    ASSERT_TRUE(watchUntilOver());
    EXPECT_GT(nearest, 76) << "in the tag";
}

TEST_F(WrestlerFightControllerTest, OneWhoIsOutLimpsAwayOnHisFeetAndIsGone) {
    Open();
    Play(Attack("knock-out", {.eliminates = true}));
    const Performer& loser = GetModel(foe).GetPerformer();
    // Kept as a number, because the performer will have moved by the time it is compared.
    const float fell = loser.GetMark().place.x;
    ring->PlayCharacterEliminated(foe, RingCast::nobody, {});
    ASSERT_TRUE(RunUntil([&] { return !ring->IsPlaying(); }));
    // The sequence is over before he has left: he is still seen, upright and more than 100 further
    // out. Only a second later is he gone.
    EXPECT_TRUE(GetModel(foe).IsSeen());
    EXPECT_GT(loser.GetPlace("hips").y, 100);
    EXPECT_GT(loser.GetPlace("hips").x, fell + 100);
    RunSeconds(1);
    EXPECT_FALSE(GetModel(foe).IsSeen());
}

TEST_F(WrestlerFightControllerTest, TheLastOneLiesThereWhileTheWinnerCelebratesAndMayBeRevived) {
    Open();
    Play(Attack("knock-out", {.eliminates = true}));
    // His own index as the successor means that nobody takes his place and he stays on the ground.
    // The victory begins at once, without waiting for this sequence.
    ring->PlayCharacterEliminated(foe, foe.index, {});
    ring->StartVictoryDefeatAnimation(User, {});
    RunSeconds(3);
    EXPECT_TRUE(GetModel(foe).IsSeen());
    EXPECT_TRUE(GetModel(foe).GetPerformer().IsDown());

    // Reviving must also work in the middle of the celebration, and it has to bring him back to
    // his feet.
    ring->PlayerResurrect(foe, {});
    ASSERT_TRUE(RunUntil([&] { return !ring->IsPlaying(); }));
    EXPECT_FALSE(GetModel(foe).GetPerformer().IsDown());
}

TEST_F(WrestlerFightControllerTest, TheTallestHatStaysBelowThePinMeter) {
    constexpr float lowerEdgeOfPinMeter = 124;
    // Measured for a build of 1 and scaled by the figure's build below, because the hat grows with
    // its wearer.
    constexpr float headToTopOfHat = 106;
    Open("", "chef");
    const Camera& camera = FindFirst<RingCamera>()->GetCamera();
    // Twelve looks half a second apart cover six seconds of idle movement and camera work.
    for (int look = 0; look < 12; ++look) {
        RunSeconds(0.5);
        const Vec3 hat =
            GetModel(foe).GetPerformer().GetPlace("head") + Vec3(0, headToTopOfHat * GetModel(foe).GetBuild(), 0);
        // Screen heights grow upwards, so this difference is the distance from the upper edge down
        // to the hat.
        EXPECT_GT(camera.GetScreenRect().GetMax().y - camera.WorldToScreenPoint(hat).y, lowerEdgeOfPinMeter);
    }
}

TEST_F(WrestlerFightControllerTest, EveryFinishersHitsAndTheFacesAtThemAreClearOfTheHud) {
    const auto file = FigureAsset::LoadFile("art/wrestlers/figures-3d.json");
    for (const std::string& figure : file->GetCast()) {
        SCOPED_TRACE(figure);
        Open("", figure.c_str());
        const Camera& camera = FindFirst<RingCamera>()->GetCamera();
        const Rect box = camera.GetScreenRect();
        // Leaves out 76 at either side, 30 at the bottom and 130 at the top, where the larger
        // strip is the one taken from the maximum.
        const Rect clear = Rect::FromCorners(box.min + Vec2(76, 30), box.GetMax() - Vec2(76, 130));
        // The foe has the figure under test and strikes, so the face looked at is that of the hero
        // who is hit. Each Open makes a new ring, so this listener goes with the old one.
        ring->hitLanded.Connect(ring.Get(), [&](const RingHit& hit) {
            const Vec2 face = camera.WorldToScreenPoint(GetModel(hero).GetPerformer().GetPlace("head"));
            for (const Vec2 point : {hit.screenPoint, face})
                EXPECT_TRUE(clear.Contains(point)) << point.x << " " << box.GetMax().y - point.y;
        });
        Play(Attack("finisher", {.attacker = foe, .target = hero, .kind = Finisher, .damage = 900}));
    }
}

TEST_F(WrestlerFightControllerTest, AnUnknownArenaIsTheTheatreAndTheSetGoesWithItsScreen) {
    Build(R"({"use": "ui/services"})");
    Open();
    for (const auto& [name, loaded] : {std::pair("UI/Backgrounds/BackYard", "BackYard"),
                                       {"Moon", "Theatre"},
                                       {"Fairground", "Fairground"},
                                       {"", "Theatre"}}) {
        // Only the last part of a path counts, while an unknown or empty name falls back to the
        // theatre.
        ring->LoadBattleBG(name);
        // Checked without running a frame, so the former set has to be gone as soon as the new one
        // is loaded.
        ASSERT_EQ(FindAll<OSPBattleBGModel>().size(), 1u);
        EXPECT_EQ(FindFirst<OSPBattleBGModel>()->GetObject().GetName(), loaded);
    }

    std::optional<Outcome> answer;
    ring->PlayEntrance(false, Completion([&](Outcome outcome) { answer = outcome; }));
    RunSeconds(0.5);
    // Destroyed in the middle of the entrance, the ring must still settle the completion, as
    // dropped and not as done.
    Destroy(ring->GetObject());
    RunFrames(2);
    EXPECT_EQ(answer, Outcome::Dropped);
    EXPECT_FALSE(FindFirst<WrestlerModel>());
}

}  // namespace
