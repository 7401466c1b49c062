#include <gmock/gmock.h>

#include "engine/templates/Fields.h"
#include "resources/ResourceTest.h"
#include "resources/bundles/AnimationPackage.h"
#include "resources/bundles/ODBManager.h"
#include "support/LogCapture.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class StrikePackage : public AnimationPackage {
public:
    struct Strike {
        Clip Char;
        Clip Cam;
        Clip other;

        void Describe(Fields& f) { FIELDS(f, Char, Cam, other); }
    };

    void Describe(Fields& f) override {
        AnimationPackage::Describe(f);
        FIELDS(f, strike);
    }

    Strike strike;
};
COMPONENT(StrikePackage);

class AnimationPackageTest : public ResourceTest {
protected:
    static Ref<Animator> BuildAnimator() {
        return Build(R"({"class": "Animator", "controller": {
            "clips": {"strike_Char": {}, "strike_other": {}, "strike_Cam_P1": {}, "strike_Cam_P2": {}, "old_P1": {},
                      "old_P2": {}, "punch": {}},
            "layers": [{"states": {"old_P1": {}}}]}})")
            ->GetComponent<Animator>();
    }

    static Names GetOverridden(const Animator& animator) {
        Names slots;
        for (const auto& [slot, clip] : animator.GetController()->clips) {
            if (animator.GetClip(slot) != clip) slots.push_back(slot);
        }
        return slots;
    }

    ODBManager& packages = *SceneObject::Create("Packages")->AddComponent<ODBManager>();
    Ref<Animator> character = BuildAnimator();
    Ref<Animator> camera = BuildAnimator();
};

TEST_F(AnimationPackageTest, ClipsGoToTheCharacterAndToHisSideOfTheCamera) {
    const Ref<SceneObject> wrestler = Build(R"({"class": "StrikePackage", "pkgType": "LEAFNODE",
        "strike": {"Char": "wrestler/kick", "Cam": "wrestler/kick", "other": "wrestler/kick"},
        "genericSets": [{"clipNameToMap": "unknown", "clip": "wrestler/kick"},
                        {"clipNameToMap": "strike_Char", "clip": "wrestler/hit"}]})");
    for (const char* slot : {"old_P1", "old_P2"}) camera->SetOverride(slot, AnimationClip::Load("wrestler/hit"));

    packages.LoadODBPackageFromResource(character, camera,
                                        {.pkgType = ODBPackageType::LEAFNODE, .wrestlerObj = wrestler});
    EXPECT_EQ(GetOverridden(*character), Names{"strike_Char"});
    EXPECT_EQ(character->GetClip("strike_Char"), AnimationClip::Load("wrestler/kick")) << "the first of two counts";
    EXPECT_EQ(GetOverridden(*camera), (Names{"old_P1", "strike_Cam_P2"}));
}

TEST_F(AnimationPackageTest, APackageWaitsForItsBundleAndAMissingOneChangesNothing) {
    FakeBundleSource& server = AddServer();
    for (const auto& [name, overridden] : {std::pair("Nobody", Names{}), {"Brawler", Names{"punch"}}}) {
        const RoutineHandle load = World::StartRoutine(packages.LoadODBPackageCo(
            character, nullptr,
            {.pkgType = ODBPackageType::DW_ANIM, .animPackageName = name, .bundleName = "odb/anim"}));
        RunFrames(3);
        EXPECT_TRUE(load.IsActive());
        server.FinishDownloads(Outcome::Done);
        RunFrames(3);
        EXPECT_EQ(load.GetState(), RoutineState::Finished);
        EXPECT_EQ(GetOverridden(*character), overridden);
    }
}

TEST_F(AnimationPackageTest, OnlyATemplateThatIsMissingIsFetchedAndWhatNothingBringsIsReported) {
    FakeBundleSource& server = AddServer();
    const LogCapture log;
    for (const char* name : {"Here", "Later", "Nowhere"}) {
        const std::string path = fmt::format("map/themes/{}", name);
        const auto write = [&] { WriteAsset("templates/" + path + ".json", "{}"); };
        if (path.ends_with("Here")) write();
        World::StartRoutine(ODBManager::LoadTemplate(path, ODBPackageType::MAP));
        if (path.ends_with("Later")) write();
        server.FinishDownloads(Outcome::Done);
        RunFrames(3);
    }
    EXPECT_THAT(server.requested, ElementsAre("odb/map/later", "odb/map/nowhere"));
    EXPECT_THAT(log.warnings, ElementsAre(HasSubstr("Nowhere")));
}

TEST_F(AnimationPackageTest, NobodyWaitsLongForATemplateFromASlowServer) {
    FakeBundleSource& server = AddServer();
    const RoutineHandle load = World::StartRoutine(ODBManager::LoadTemplate("map/themes/Slow", ODBPackageType::MAP));
    RunSeconds(5);
    EXPECT_TRUE(load.IsActive());
    RunSeconds(5);
    EXPECT_EQ(load.GetState(), RoutineState::Finished);
    server.FinishDownloads(Outcome::Done);
}

}  // namespace
