/*
 * Loads figures through the character loader, the stage and the preview panel, and checks which
 * figure is shown, in which animation state and at what time. The fixture prepares the figures
 * that the tests use most, and a fake server ends downloads when told to, so a test decides when a
 * load is over. Loads that are given Listen() report into one shared list, in the order in which
 * they end. Screens are built from short descriptions, and frames or seconds are then run to let
 * animations, walks and turns proceed.
 */
#include "engine/animation/Animator.h"
#include "engine/figures/Figure.h"
#include "engine/figures/FigureAsset.h"
#include "engine/rendering/Camera.h"
#include "engine/scene/Transform.h"
#include "loot/tables/SSPreviewData.h"
#include "resources/ResourceTest.h"
#include "superstars/stage/CharacterLoader.h"
#include "superstars/stage/CharacterModelScript.h"
#include "superstars/stage/CharacterPreviewPanel.h"
#include "superstars/stage/FrontEndWrestlerController.h"
#include "superstars/stage/PropScripts.h"
#include "superstars/tables/looks/CharacterPropData.h"
#include "superstars/tables/looks/SkinVisualData.h"
#include "support/LogCapture.h"
#include "support/ProfileTest.h"

namespace {

using testing::ElementsAre;

class StageTest : public ProfileTest {
protected:
    /// If an earlier test has opened a window, worker threads make the figures. The tests want them at once.
    StageTest() {
        // The pointers stay in figures so that the finished assets live as long as the test. A
        // name with '#' is a template followed by its skin variant.
        for (const char* name : {"comet", "oma", "owl", "owl#Gala", "yeti"}) {
            figures.push_back(FigureAsset::Load(std::string(CharacterModelScript::figureFile), name));
            while (!figures.back()->Finish()) std::this_thread::yield();
        }
    }

    static std::string GetShown(const CharacterLoader& loader) {
        return loader.GetModel() ? loader.GetModel()->GetFigure().GetModelName() : "nobody";
    }
    // Needs a loaded model, unlike GetShown, which answers "nobody" when there is none.
    static std::string GetState(const CharacterLoader& loader) {
        return std::string(loader.GetModel()->GetAnimator().GetState().name);
    }

    CharacterLoader& MakeLoader() { return *Show(R"({"use": "wrestlers/figure"})")->GetComponent<CharacterLoader>(); }
    Completion Listen() {
        return Completion([this](Outcome outcome) { outcomes.push_back(outcome); });
    }

    // From here on loads wait for the fake source, so a figure that should be there at once has to
    // be loaded before this call.
    FakeBundleSource& AddServer() {
        QelResourceManager::Instance()->forceLoadODBSS = true;
        return *SceneObject::Create("Server")->AddComponent<FakeBundleSource>();
    }
    // One answered download can lead the loader to ask for the next, which is why answering and
    // running frames alternate for several rounds instead of happening once.
    static void Serve(FakeBundleSource& server, Outcome outcome) {
        for (int round = 0; round < 10; ++round) {
            server.FinishDownloads(outcome);
            RunFrames();
        }
    }

    std::vector<Outcome> outcomes;
    std::vector<std::shared_ptr<FigureAsset>> figures;
};

TEST_F(StageTest, EveryLookHasAFigureAndEverySkinChangesIt) {
    const auto file = FigureAsset::LoadFile(std::string(CharacterModelScript::figureFile));
    for (const SkinVisualData* look : SkinVisualDataManager::Instance().GetDatabase()) {
        SCOPED_TRACE(look->ID);
        const ClayModel model = file->ReadModel(CharacterModelScript::GetModelName(*look));
        // For a look without a skin, being able to read its model is the whole check.
        if (!look->GetSkinData()) continue;
        const ClayModel plain = file->ReadModel(look->Template);
        // A skin has to add at least one part to its template, and if the template is painted, the
        // light tone has to differ too. An unpainted template satisfies the second check before
        // its paint is read.
        EXPECT_GT(model.parts.size(), plain.parts.size());
        EXPECT_TRUE(!plain.paint || plain.paint->tones.light != model.paint->tones.light);
    }
}

TEST_F(StageTest, TheNewestRequestWinsAndGetsTheTriggerWhileTheOldFigureStays) {
    CharacterLoader& loader = MakeLoader();
    loader.LoadWrestler("CH_yeti_3");
    FakeBundleSource& server = AddServer();
    loader.LoadSuperStarGroup("SS_oma", Listen());
    // This overtakes the request for SS_oma, whose completion is told Dropped as the first of the
    // two outcomes.
    loader.LoadLook(SkinVisualDataManager::Instance().GetData("Look_owl_Gala"), Listen());
    // The trigger is kept for the figure on its way: the yeti on show stays idle, and the owl
    // plays it on arrival.
    loader.SetTrigger("Victory");
    RunFrames(3);
    EXPECT_EQ(GetShown(loader), "yeti");
    EXPECT_EQ(GetState(loader), "idle");

    Serve(server, Outcome::Done);
    EXPECT_EQ(GetShown(loader), "owl#Gala");
    EXPECT_EQ(GetState(loader), "victory");
    EXPECT_THAT(outcomes, ElementsAre(Outcome::Dropped, Outcome::Done));
    // The overtaken request may have asked for bundles as well, so the list may hold more than
    // these two.
    EXPECT_THAT(server.requested, testing::IsSupersetOf({"odb/characters/owl_owl", "odb/characters/owl_owl_tex.gala"}));
}

TEST_F(StageTest, AFailedDownloadIsReportedAndTheProgramsOwnFigureShown) {
    LogCapture log;
    CharacterLoader& loader = MakeLoader();
    FakeBundleSource& server = AddServer();
    loader.LoadWrestler("CH_oma");
    Serve(server, Outcome::Failed);
    EXPECT_EQ(GetShown(loader), "oma");
    // The warning names the look that could not be fetched, not the wrestler that was asked for.
    EXPECT_THAT(log.warnings, testing::Contains(testing::HasSubstr("Look_oma")));
}

TEST_F(StageTest, AnUnknownWrestlerIsTheFirstPlayableAndAMissingFigureChangesNothing) {
    CharacterLoader& loader = MakeLoader();
    loader.LoadWrestler("CH_nobody");
    // No frame has run yet. With the asset finished by the fixture and no server to wait for, the
    // figure appears within the call.
    EXPECT_EQ(GetShown(loader), "comet");

    LogCapture log;
    // The template exists but has no such variant. The load must fail as a whole and must not fall
    // back to the plain oma, so the comet stays.
    SkinVisualData broken;
    broken.Template = "oma";
    broken.SkinVariant = "Pyjamas";
    loader.LoadLook(&broken, Listen());
    EXPECT_THAT(outcomes, ElementsAre(Outcome::Failed));
    EXPECT_EQ(GetShown(loader), "comet");
    // A failed load must end the waiting too, or the loader would look busy for good.
    EXPECT_FALSE(loader.IsBusy());
}

TEST_F(StageTest, HeFidgetsOnlyWhenIdleAndEveryClipThatEndsLeadsBack) {
    CharacterLoader& loader = MakeLoader();
    loader.LoadWrestler("CH_oma");
    for (const char* trigger : {"Wave", "Flex", "Proud", "Bow", "Cheer", "Enhance", "Punch", "Hit"}) {
        loader.SetTrigger(trigger);
        EXPECT_TRUE(loader.IsBusy()) << trigger;
        // Both conditions have to hold at once: no longer busy, and back in the idle state rather
        // than in some other one.
        EXPECT_TRUE(RunUntil([&] { return !loader.IsBusy() && GetState(loader) == "idle"; }, 4)) << trigger;
    }
    // Nothing is triggered here, so being busy again means that he started a fidget by himself.
    EXPECT_TRUE(RunUntil([&] { return loader.IsBusy(); }));

    loader.SetTrigger("Defeat");
    // Defeat is the exception that doesn't lead back. Twelve seconds leave time for a fidget,
    // which must not break in either.
    RunSeconds(12);
    EXPECT_EQ(GetState(loader), "defeat");
}

TEST_F(StageTest, TwoFiguresDoNotSeeEachOtherAndLeaveNothingBehind) {
    CharacterLoader& first = MakeLoader();
    CharacterLoader& second = MakeLoader();
    first.LoadWrestler("CH_oma");
    second.LoadWrestler("CH_owl");
    // The first figure is off while a third one is made. If the yeti got a layer that the first
    // figure takes up again on its return, a camera would draw two figures and the count below
    // would not be 1.
    first.GetObject().SetActive(false);
    MakeLoader().LoadWrestler("CH_yeti");
    first.GetObject().SetActive(true);
    for (const Ref<Camera> camera : FindAll<Camera>()) {
        const auto isSeen = [&](Ref<Figure> figure) { return camera->DrawsLayer(figure->GetObject().GetLayer()); };
        EXPECT_EQ(std::ranges::count_if(FindAll<Figure>(), isSeen), 1);
    }

    Destroy(screen);
    RunFrames(2);
    EXPECT_FALSE(FindFirst<Figure>() || FindFirst<Camera>());
}

TEST_F(StageTest, AFingerTurnsHimAndThePresentationTurnsHimBackTheShortWay) {
    const auto stage = Show(R"({"use": "wrestlers/stage"})")->GetComponent<FrontEndWrestlerController>();
    stage->SpawnWrestlerModel(std::make_shared<WrestlerItem>("CH_comet"));
    Play("expect exists platform \n drag turner by 280 0");
    // The drag turns him by 200 degrees, which is kept as 200 - 360 = -160. From there the short
    // way back to 0 is 160 degrees upwards.
    EXPECT_NEAR(stage->GetFigure().GetYaw(), 200 - 360, 1);

    stage->WrestlerRotationReset();
    RunFrames(3);
    // After three frames he must still be on his way, neither set to 0 at once nor turned across
    // to the positive side.
    EXPECT_LT(stage->GetFigure().GetYaw(), 0);
    // The turn has to end on exactly 0, not just close to it.
    EXPECT_TRUE(RunUntil([&] { return stage->GetFigure().GetYaw() == 0; }, 2));

    // The platform depends on the wrestler: the comet stands on one, and it has to go when the
    // yeti takes his place.
    stage->SpawnWrestlerModel(std::make_shared<WrestlerItem>("CH_yeti"));
    Play("expect gone platform");
}

TEST_F(StageTest, ASmallWrestlerWalksInOnTheFloorAndStopsOnHisPlatform) {
    const auto stage = Show(R"({"use": "wrestlers/stage"})")->GetComponent<FrontEndWrestlerController>();
    // He is hidden before he is spawned, so that neither he nor his platform is on show before the
    // walk.
    stage->SetWrestlerVisible(false);
    stage->SpawnWrestlerModel(std::make_shared<WrestlerItem>("CH_comet"));
    RunFrames(5);
    Play("expect gone platform");

    const auto getPlace = [&] { return stage->GetFigure().GetTransform().GetLocalPosition(); };
    const RoutineHandle walk = stage->StartRoutine(stage->WalkIn());
    RunSeconds(0.5);
    Play("expect gone platform");
    // During the walk he is still at negative x and at floor height. The platform comes at the end
    // and lifts him, so y is above 0 only after the routine is over.
    EXPECT_LT(getPlace().x, 0);
    EXPECT_EQ(getPlace().y, 0);
    EXPECT_TRUE(RunUntil([&] { return !walk.IsActive(); }, 2));
    Play("expect exists platform");
    EXPECT_EQ(getPlace().x, 0);
    EXPECT_GT(getPlace().y, 0);
}

TEST_F(StageTest, ThePreviewWaitsForTheRosterAndThenKeepsTheCurrentWrestlerInHisSkin) {
    account.SelectedWrestlerID = "CH_oma";
    const auto preview = Show(R"({"use": "wrestlers/preview"})")->GetComponent<CharacterPreviewPanel>();
    // The selected ID alone is not enough to show anyone: two seconds pass without a roster, and
    // the stage stays empty.
    RunSeconds(2);
    EXPECT_EQ(GetShown(preview->GetFigure()), "nobody");

    ReceiveRoster({"CH_comet", "CH_oma"});
    inventory.GetWrestler("CH_oma")->EquipSkin("Look_oma_Gala");
    // This is longer than the advertised wrestlers of the next test stay, so a panel that still
    // took turns would have moved on by now.
    RunSeconds(15);
    EXPECT_EQ(GetShown(preview->GetFigure()), "oma#Gala");
}

TEST_F(StageTest, APlayerWithoutWrestlersSeesTheAdvertisedOnesInTurn) {
    // The demo's rows go first, so that the two below make up the whole round.
    SSPreviewDataManager::Instance().Unload();
    SSPreviewDataManager::Instance().LoadText(
        R"([{"ID": "a", "WrestlerGroupID": "SS_diva"}, {"ID": "b", "WrestlerGroupID": "SS_owl"}])");
    const auto preview = Show(R"({"use": "wrestlers/preview"})")->GetComponent<CharacterPreviewPanel>();
    std::vector<std::string> seen;
    for (int turn = 0; turn < 3; ++turn) {
        // The looks fall at 1, 11.5 and 22 seconds, each in a different turn. With two rows the
        // third turn starts over with the first.
        RunSeconds(turn == 0 ? 1 : 10.5);
        seen.push_back(GetShown(preview->GetFigure()));
    }
    EXPECT_THAT(seen, ElementsAre("diva", "owl", "diva"));
}

TEST_F(StageTest, PropsAreFoundByMoveOrStrikeAndMirroredForTheOpponent) {
    CharacterPropDataManager& props = CharacterPropDataManager::Instance();
    props.Unload();
    props.LoadText(R"([
        {"ID": "Chair", "PropTargetType": "Strike", "Variation": 2, "Position": "1, -2.5,3", "Rotation": "1,2"},
        {"ID": "Pan", "PropTargetType": "Ability", "PropTargetName": "Flip", "NeedTrigger": "Y", "PreTurnedOn": "y"}])");
    // The second argument is compared with Variation. The chair has 2, so 0 finds nothing and 2
    // finds it.
    EXPECT_THAT(props.GetStrikeProps(0, 0), ElementsAre());
    const CharacterPropData& chair = *props.GetStrikeProps(0, 2).at(0);
    EXPECT_EQ(chair.Position, Vec3(1, -2.5f, 3));
    // "1,2" lacks a third number, so the whole rotation reads as zero rather than as (1, 2, 0).
    EXPECT_EQ(chair.Rotation, Vec3(0));
    const CharacterPropData& pan = *props.GetAbilityProps("Flip").at(0);
    // The case of the letter matters: "Y" switches a flag on, "y" does not.
    EXPECT_TRUE(pan.NeedTrigger && !pan.PreTurnedOn);

    const Ref<SceneObject> prop = Build(R"({"class": "PropOptionScript", "children": [{"name": "Seat", "scale": 2}],
        "flips": [{"objects": ["Seat"], "axis": [-1, 1, 1]}, {"objects": ["Seat"], "axis": 0}]})");
    // The first flip multiplies the scale of 2 by (-1, 1, 1), giving (-2, 2, 2). The second has an
    // axis of 0 and must be passed over, since multiplying by it would shrink the seat to nothing.
    prop->GetComponent<PropOptionScript>()->Flip();
    EXPECT_EQ(prop->FindByName("Seat")->GetTransform().GetLocalScale(), Vec3(-2, 2, 2));
}

}  // namespace
