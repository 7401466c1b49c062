#include <set>

#include "battle/fight/scene/acts/PerformerFixture.h"
#include "battle/rules/tables/AbilityData.h"
#include "engine/figures/ClayRenderer.h"
#include "engine/figures/FigureAsset.h"
#include "engine/files/Assets.h"
#include "engine/files/AtomicFile.h"
#include "engine/files/TemporaryFolder.h"
#include "support/DemoTables.h"

namespace {

struct Ball {
    Vec3 center;
    float radius;
};

/// Measured on the bones of the figure as it is drawn. `place` is as an act names it, for a performer on the left.
Ball Measure(const Performer& performer, const BodyPlace& place) {
    Figure& figure = performer.GetFigure();
    const ClayModel& model = figure.GetModel();
    const Skeleton::Bone& bone = model.skeleton.bones[place.bone];
    const bool isMirrored = !performer.GetMark().facesRight;
    const float size = place.bone == model.head ? model.headSize : bone.isLimb ? model.limbSize : model.trunkSize;
    const Vec3 point = place.point * (place.bone == model.head ? size : 1);
    const Transform& joint =
        figure.GetBone(isMirrored ? model.skeleton.bones[bone.twin].name : bone.name).GetTransform();
    const Vec3 local =
        figure.GetTransform().InverseTransformPoint(joint.TransformPoint(isMirrored ? Mirror(point) : point));
    return {figure.GetTransform().TransformPoint(figure.GetRenderer().squash * Vec4(local, 1)),
            place.radius * size * joint.GetScale().y};
}

float GetGap(Ball one, Ball other) {
    return glm::distance(one.center, other.center) - one.radius - other.radius;
}

/// Goes through what the game ships, with the smallest, a middling and the biggest wrestler.
class ActsTest : public PerformerFixture {
protected:
    static constexpr std::array<const char*, 3> builds{"comet", "owl", "yeti"};

    /// Starts every act for every pair of builds, on alternating sides, and hands it to `check`. A wrestler's own act
    /// is performed by him alone.
    void ForEachAct(const std::function<void(const Act&)>& check) {
        const FigureFile& figures = actor->GetFigure().GetAsset()->GetFile();
        const std::vector<std::string> cast = figures.GetCast();
        std::vector<std::string> leaders(builds.begin(), builds.end());
        std::ranges::copy_if(cast, std::back_inserter(leaders),
                             [](const auto& name) { return !std::ranges::count(builds, name); });
        bool isLeft = false;
        for (const std::string& leader : leaders) {
            for (const std::string other : builds) {
                isLeft = !isLeft;
                for (const std::string& name : library.GetNames()) {
                    const Act* act = library.Find(name);
                    ASSERT_TRUE(act) << name;
                    const std::string owner = name.substr(0, name.find('/'));
                    const bool isHis =
                        std::ranges::count(cast, owner) ? owner == leader : std::ranges::count(builds, leader);
                    if (!isHis || (!act->isPaired && other != builds[0])) continue;
                    SCOPED_TRACE(fmt::format("{}: {} with {}", name, leader, other));
                    Enter(leader, other, isLeft);
                    if (actor->FindAct(name) != act) continue;
                    LeadUpTo(*act, owner);
                    Start(name);
                    check(*act);
                }
            }
        }
    }

    void LeadUpTo(const Act& act, const std::string& owner) {
        if (act.name == "tag")
            partner->Place({actor->GetMark().place * Vec3(-0.6f, 0, 0), !actor->GetMark().facesRight});
        if (act.name == "get-up") actor->Perform("knockout");
        if (act.findsHimDown) {
            partner->Perform("knockout");
        } else if (owner != act.name && library.Find(owner)) {
            Start(owner);
        }
        actor->Skip();
        partner->Skip();
        time = 0;
    }

    /// In one frame, unless a hit lies on the way.
    void RunTo(float goal) {
        actor->speed = (goal - std::exchange(time, goal)) / static_cast<float>(frameTime);
        RunFrames();
    }

    static std::set<float> GetKeyTimes(const Act& act) {
        std::set<float> times;
        for (const std::vector<ActKey>& part : act.parts) {
            for (const ActKey& key : part) times.insert(key.time);
        }
        return times;
    }

    void ExpectGripsToHold(const Act& act) {
        for (const size_t role : {0, 1}) {
            const Performer& own = role == 0 ? *actor : *partner;
            const Performer& other = role == 0 ? *partner : *actor;
            for (const ActKey& key : act.parts[role]) {
                if (key.time != time || act.pace > 0) continue;
                for (const ActGrip& grip : key.grips) {
                    if (!grip.isOwn && !act.isPaired) continue;
                    const float gap = GetGap(Measure(own, grip.limb), Measure(grip.isOwn ? own : other, grip.target));
                    EXPECT_LT(gap, 8) << "A grip of role " << role << " misses at " << time;
                }
            }
        }
    }

    void ExpectAboveTheMat(const Performer& performer) {
        for (const char* place :
             {"head", "hips", "L_hand", "R_hand", "L_foot", "R_foot", "L_elbow", "R_elbow", "L_knee", "R_knee"}) {
            const Ball ball = Measure(performer, library.GetPlace(place));
            EXPECT_GT(ball.center.y, ball.radius / 3) << place << " is in the mat at " << time;
        }
    }

    void ExpectApart() {
        for (const char* own : {"head", "chest", "hips"}) {
            for (const char* other : {"head", "chest", "hips"}) {
                const Ball one = Measure(*actor, library.GetPlace(own));
                const Ball two = Measure(*partner, library.GetPlace(other));
                EXPECT_GT(GetGap(one, two), -0.4f * (one.radius + two.radius))
                    << own << " is in " << other << " at " << time;
            }
        }
    }

    ActLibrary& library = ActLibrary::Get();
    float time = 0;
};

TEST_F(ActsTest, GripsHoldAndNoBodyGoesThroughTheMatOrTheOther) {
    ForEachAct([this](const Act& act) {
        for (const float keyTime : GetKeyTimes(act)) {
            for (const float goal : {(time + keyTime) / 2, keyTime}) {
                RunTo(goal);
                ExpectAboveTheMat(*actor);
                if (!act.isPaired) continue;
                ExpectAboveTheMat(*partner);
                ExpectApart();
            }
            ExpectGripsToHold(act);
        }
    });
}

TEST_F(ActsTest, NoJointJumpsExceptUnderAHit) {
    constexpr std::array joints{"head", "L_elbow", "R_elbow", "L_hand", "R_hand", "L_knee", "R_knee"};
    ForEachAct([&](const Act& act) {
        if (partner->GetFigure().GetModelName() != builds[0]) return;
        // For each joint of both, its last place and its last two steps.
        std::map<std::pair<size_t, const char*>, std::tuple<std::optional<Vec3>, float, float>> tracks;
        actor->speed = 1;
        for (; time < act.length + 0.2f; time += frameTime) {
            RunFrames();
            for (size_t role = 0; role < (act.isPaired ? 2 : 1); ++role) {
                const bool isHit = std::ranges::any_of(act.parts[role], [&](const ActKey& key) {
                    return key.ease == ActKey::Ease::Jump && std::abs(key.time - time) < 0.1f;
                });
                for (const char* joint : joints) {
                    auto& [last, before, middle] = tracks[{role, joint}];
                    const Vec3 place = (role == 0 ? actor : partner)->GetPlace(joint);
                    const float step = glm::distance(place, last.value_or(place));
                    if (!isHit) {
                        EXPECT_LT(middle, 45 + 2 * std::max(before, step)) << joint << role << " jumps at " << time;
                    }
                    last = place;
                    before = std::exchange(middle, step);
                }
            }
        }
    });
}

TEST_F(ActsTest, EveryActEndsInTimeWithItsHitsAndLeavesBothOnTheirMarks) {
    static constexpr float longestAct = 5;
    ForEachAct([this](const Act& act) {
        if (act.loops && act.pace == 0) return;
        EXPECT_LE(act.length, longestAct);
        actor->speed = 60;
        ASSERT_TRUE(RunUntilDone());
        EXPECT_EQ(std::ssize(hits), act.hitCount);
        if (!act.isPaired || !act.then.empty()) return;
        for (const Ref<Performer>& performer : {actor, partner}) {
            EXPECT_LT(glm::distance(performer->GetTransform().GetPosition(), performer->GetMark().place), 30);
        }
    });
}

TEST_F(ActsTest, EveryAttackCanKnockDown) {
    for (const std::string& name : library.GetNames()) {
        const Act& act = *library.Find(name);
        if (!act.isPaired || act.hitCount == 0 || actor->FindAct(name) != &act) continue;
        Enter("comet", "yeti");
        Start(name, true);
        actor->Skip();
        EXPECT_EQ(std::ssize(hits), act.hitCount) << name;
        EXPECT_TRUE(partner->IsDown()) << name;
        EXPECT_LT(partner->GetPlace("head").y, 70) << name;
    }
}

TEST_F(ActsTest, EveryWrestlerHasFourActsOfHisOwn) {
    for (const std::string& name : actor->GetFigure().GetAsset()->GetFile().GetCast()) {
        Enter(name + "#Gala", "yeti");
        for (const std::string act : {"idle", "entrance", "finisher", "victory"}) {
            EXPECT_EQ(actor->FindAct(act)->name, name + "/" + act);
        }
        EXPECT_GT(actor->FindAct("finisher")->hitCount, 0) << name;
    }
}

TEST_F(ActsTest, NoTwoFilesHaveTheSamePoseOrAct) {
    std::set<std::string> known;
    for (const std::string& path : Assets::List("animations/acts", ".json")) {
        const JsonDocument file = Assets::ReadJson(path);
        for (const char* kind : {"poses", "acts"}) {
            for (const auto& [name, json] : file.GetRoot()[kind].GetMembers())
                EXPECT_TRUE(known.insert(fmt::format("{} {}", kind, name)).second) << path << ": " << name;
        }
    }
}

TEST_F(ActsTest, APackagesActTakesThePlaceOfAnOwnOneAsLongAsThePackageIsThere) {
    const TemporaryFolder package;
    std::filesystem::create_directories(package / "animations/acts");
    ASSERT_TRUE(WriteFileAtomically(package / "animations/acts/again.json",
                                    R"({"acts": {"suplex": {"keys": [[0.1, "guard"]]}},
                                        "cues": {"suplex": {"events": [{"time": 0, "name": "PlayPackageSound"}]}}})"));
    Start("suplex");
    {
        const Hold root = Assets::AddRoot(package.GetPath());
        library.Refresh();
        EXPECT_FALSE(library.Find("suplex")->isPaired);
        EXPECT_TRUE(library.FindCues("suplex"));
        EXPECT_TRUE(library.Find("body-slam")->isPaired);
        EXPECT_TRUE(RunUntilDone());
        EXPECT_GT(hits.size(), 0u) << "The running act goes on as it began";
    }
    library.Refresh();
    EXPECT_TRUE(library.Find("suplex")->isPaired);
    EXPECT_FALSE(library.FindCues("suplex"));
}

TEST_F(ActsTest, EveryMoveOfTheDemoNamesAnActOfItsWrestler) {
    const DemoTables tables;
    for (const AbilityData* move : AbilityDataManager::Instance().GetDatabase()) {
        // The ids are "Move_<figure>_<slot>".
        const size_t begin = move->ID.find('_') + 1;
        Enter(move->ID.substr(begin, move->ID.rfind('_') - begin), "yeti");
        EXPECT_TRUE(actor->FindAct(move->AnimTrigger)) << move->ID;
    }
}

}  // namespace
