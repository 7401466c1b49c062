#include "core/gates/FeatureGateManager.h"
#include "core/tables/ContentFolder.h"
#include "engine/files/AtomicFile.h"
#include "engine/files/ReadFile.h"
#include "engine/storage/UserFolder.h"
#include "services/segmentation/GameSegmentationManager.h"
#include "services/segmentation/QelRemoteVarsManager.h"
#include "services/segmentation/QelSegmentationManager.h"
#include "services/segmentation/tables/GameSegmentationData.h"
#include "support/LogCapture.h"
#include "support/SceneTest.h"
#include "support/TextTables.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// A service that answers only when the test says so.
struct SlowProvider : QelRemoteVarsManager {
    void ForceContentUpdate(Completion fetched) override { asked.push_back(fetched); }
    void Answer() {
        for (const Completion& fetched : std::exchange(asked, {})) QelRemoteVarsManager::ForceContentUpdate(fetched);
    }

    std::vector<Completion> asked;
};

class SegmentationTest : public SceneTest, public Object {
protected:
    SegmentationTest() {
        Tables::Load(GameSegmentationDataManager::Instance(), ContentFolder::Demo());
        segment.Initialize();
    }

    static void Serve(std::string_view json) {
        ASSERT_TRUE(WriteFileAtomically(UserFolder::Locate("segmentation.json"), json));
    }
    void Update(std::string_view json) {
        Serve(json);
        service.ForceContentUpdate();
    }
    SlowProvider& UseSlowProvider() {
        auto provider = std::make_unique<SlowProvider>();
        SlowProvider& slow = *provider;
        service.SetProvider(std::move(provider));
        return slow;
    }

    TextTables tables;
    QelSegmentationManager& service = QelSegmentationManager::Instance();
    GameSegmentationManager& segment = GameSegmentationManager::Instance();
};

TEST_F(SegmentationTest, TheDemosDefaultsAreReadyInTheFrameOfTheLogIn) {
    EXPECT_FALSE(segment.IsReady());
    service.SetProfileUserId("1");
    EXPECT_TRUE(segment.IsReady());
    EXPECT_TRUE(service.IsContentDownloaded());
    EXPECT_EQ(segment.AgeGate, 13);
    EXPECT_TRUE(segment.AdsConsentRequired);
    EXPECT_THAT(segment.BlueprintVariants, IsEmpty());
    EXPECT_THAT(segment.TermsOfService(), testing::StartsWith("https://"));
}

TEST_F(SegmentationTest, GatesAndVariantsHoldForASessionButOffersFollowEveryUpdate) {
    service.AddVariable("blueprintID_extra", "Off");
    Serve(R"({"vars": {"FeatureGate": "gate_mail", "BlueprintID": "b", "blueprintID_extra": "A", "AgeGate": "  "}})");
    service.SetProfileUserId("1");
    EXPECT_TRUE(FeatureGateManager::IsFeatureActive("gate_mail"));
    EXPECT_THAT(segment.BlueprintVariants, ElementsAre("A", "b"));
    EXPECT_EQ(segment.AgeGate, 13);

    Update(R"({"vars": {"OfferVarsFieldList_live": "New, None, New ", "New": "X, Y", "AgeGate": 16}})");
    EXPECT_TRUE(FeatureGateManager::IsFeatureActive("gate_mail"));
    EXPECT_THAT(segment.BlueprintVariants, ElementsAre("A", "b"));
    EXPECT_THAT(segment.allOfferIds, ElementsAre("X", "Y"));
    EXPECT_EQ(segment.AgeGate, 16);

    segment.Reload();
    EXPECT_FALSE(FeatureGateManager::IsFeatureActive("gate_mail"));
    EXPECT_THAT(segment.BlueprintVariants, IsEmpty());
}

TEST_F(SegmentationTest, OnlyOffersThatGoAreAChangeAndAnOverrideStays) {
    Serve(R"({"vars": {"Offers_Everyone": "X"}})");
    service.SetProfileUserId("1");
    int changes = 0;
    segment.OnUpdateOffers.Connect(this, [&] { ++changes; });

    Update(R"({"vars": {"Offers_Everyone": "X,Y"}})");
    EXPECT_TRUE(segment.IsOfferActive("Y"));
    EXPECT_EQ(changes, 0);
    Update(R"({"vars": {"Offers_Everyone": "Y"}})");
    EXPECT_EQ(changes, 1);

    segment.SetOffers({{"Mine", {"Z"}}}, true);
    service.ForceContentUpdate();
    EXPECT_THAT(segment.allOfferIds, ElementsAre("Z"));
}

TEST_F(SegmentationTest, AfterAReloadOnlyTheNewPlayersSegmentMakesItReady) {
    Serve(R"({"rules": [{"attribute": "user_id", "equals": "1", "vars": {"FeatureGate": "gate_mail"}},
                        {"attribute": "level", "atLeast": 5, "vars": {"CSLabels": "veteran"}}]})");
    service.SetUserAttribute("level", 5);
    service.SetProfileUserId("1");
    EXPECT_THAT(segment.FeatureGates, ElementsAre("gate_mail"));
    EXPECT_THAT(segment.CSLabels, ElementsAre("veteran"));

    segment.ResetIsReady();
    segment.Initialize();
    service.ForceContentUpdate();
    RunSeconds(10);
    EXPECT_FALSE(segment.IsReady());

    service.SetProfileUserId("2");
    EXPECT_TRUE(segment.IsReady());
    EXPECT_THAT(segment.FeatureGates, IsEmpty());
    EXPECT_THAT(segment.CSLabels, ElementsAre("demo"));
}

TEST_F(SegmentationTest, WhatIsKnownOfAPlayerCountsFromTheNextLogInOn) {
    Serve(R"({"rules": [{"attribute": "level", "atLeast": 5, "vars": {"FeatureGate": "gate_mail"}}]})");
    service.SetProfileUserId("1");
    service.SetUserAttribute("level", 5);
    EXPECT_THAT(segment.FeatureGates, IsEmpty());

    for (const char* player : {"2", "1"}) {
        segment.ResetIsReady();
        service.SetProvider(std::make_unique<QelRemoteVarsManager>());
        service.SetProfileUserId(player);
        EXPECT_EQ(segment.IsFeatureActive("gate_mail"), player == std::string("1"));
    }
}

TEST_F(SegmentationTest, ASilentServiceOrABrokenFileEndsInTheDefaults) {
    const LogCapture log;
    Serve("{oops");
    service.SetProfileUserId("1");
    EXPECT_TRUE(segment.IsReady());

    segment.ResetIsReady();
    UseSlowProvider();
    service.SetProfileUserId("1");
    RunSeconds(4);
    EXPECT_FALSE(segment.IsReady());
    RunSeconds(1);
    EXPECT_TRUE(segment.IsReady());
    EXPECT_EQ(segment.AgeGate, 13);
    EXPECT_EQ(log.warnings.size(), 2u);
}

TEST_F(SegmentationTest, EveryForcedUpdateIsAnswered) {
    std::vector<Outcome> answers;
    const auto ask = [&] { service.ForceContentUpdate(Completion([&](Outcome how) { answers.push_back(how); })); };
    SlowProvider& provider = UseSlowProvider();
    ask();
    service.SetProfileUserId("1");
    provider.Answer();
    RunFrames();
    ask();
    ask();
    provider.Answer();
    RunFrames();
    EXPECT_THAT(answers, ElementsAre(Outcome::Failed, Outcome::Done, Outcome::Done));
}

TEST_F(SegmentationTest, EventsFromBeforeTheLogInAreSentAfterIt) {
    const auto sent = [] { return ReadWholeFile(UserFolder::Locate("analytics/segmentation.jsonl")).value_or(""); };
    service.TrackCustomEvent({.name = "early"});
    service.TrackPayment(499, "gems");
    EXPECT_EQ(sent(), "");
    service.SetProfileUserId("1");
    EXPECT_THAT(sent(), testing::MatchesRegex(".*early.*Purchase.*4\\.99.*gems.*"));
}

}  // namespace
