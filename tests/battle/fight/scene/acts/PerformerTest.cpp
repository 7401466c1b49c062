#include "battle/fight/scene/acts/PerformerFixture.h"
#include "support/LogCapture.h"

namespace {

class PerformerTest : public PerformerFixture {
protected:
    static bool LiesFlat(const Performer& performer) {
        return std::ranges::all_of(std::array{"head", "chest", "hips", "L_foot", "R_foot"},
                                   [&](const char* place) { return performer.GetPlace(place).y < 70; });
    }
};

TEST_F(PerformerTest, AHitIsToldInTheFrameThatShowsTheContact) {
    actor->speed = 7;
    Start("blow-1-1");
    ASSERT_TRUE(RunUntil([&] { return !hits.empty(); }));
    EXPECT_LT(glm::distance(hits[0].place, actor->GetPlace("L_hand")), 25);
    EXPECT_LT(glm::distance(hits[0].place, partner->GetPlace("head")), 55);

    actor->speed = 0;
    const Vec3 frozen = partner->GetPlace("hips");
    RunFrames(5);
    EXPECT_EQ(partner->GetPlace("hips"), frozen);
}

TEST_F(PerformerTest, TheRightSidePlaysTheMirrorImage) {
    std::vector<Vec3> places;
    for (const bool isLeft : {true, false}) {
        Enter("comet", "yeti", isLeft);
        Start("body-slam");
        RunSeconds(1);
        places.push_back(partner->GetPlace(isLeft ? "L_foot" : "R_foot"));
    }
    EXPECT_LT(glm::distance(places[0], Mirror(places[1])), 5);
}

TEST_F(PerformerTest, SkippingTellsTheHitsThatAreLeftOnce) {
    Start("flurry");
    ASSERT_TRUE(RunUntil([&] { return hits.size() == 2; }));
    partner->Skip();
    EXPECT_EQ(*outcome, Outcome::Done);
    RunSeconds(1);
    ASSERT_EQ(hits.size(), 5u);
    for (int index = 0; index < 5; ++index) {
        EXPECT_EQ(hits[index].hitIndex, index);
        EXPECT_EQ(hits[index].IsLastHit(), index == 4);
    }
    EXPECT_EQ(partner->GetActName(), "yeti/idle");
}

TEST_F(PerformerTest, WhoIsKnockedDownLiesFlatUntilHeIsToldToGetUp) {
    for (const char* act : {"blow-1-1", "blow-4-1", "suplex", "finisher", "headlock"}) {
        SCOPED_TRACE(act);
        Start(act, true);
        ASSERT_TRUE(RunUntilDone());
        EXPECT_TRUE(hits.back().IsLastHit());
        partner->SetRest(act[0] == 'b' ? "tired" : "idle");
        RunSeconds(1);
        EXPECT_TRUE(partner->IsDown());
        EXPECT_TRUE(LiesFlat(*partner));
        EXPECT_EQ(actor->GetActName(), "comet/idle");

        partner->Perform("get-up", {.done = Listen()});
        ASSERT_TRUE(RunUntilDone());
        EXPECT_FALSE(partner->IsDown());
        EXPECT_GT(partner->GetPlace("head").y, 200);
    }
}

TEST_F(PerformerTest, AHoldGoesOnUntilEitherOfTheTwoIsGivenAnEnding) {
    for (const std::string hold : {"headlock", "bear-hug", "leg-lock"}) {
        Start(hold);
        ASSERT_TRUE(RunUntilDone());
        partner->Perform("squeeze", {.done = Listen()});
        ASSERT_TRUE(RunUntilDone());
        EXPECT_EQ(hits.size(), 1u);
        RunSeconds(1);
        EXPECT_EQ(partner->GetActName(), hold + "/struggle");
        EXPECT_FALSE(actor->IsBusy());

        partner->Perform("tap-out", {.partner = actor, .done = Listen()});
        ASSERT_TRUE(RunUntilDone());
        EXPECT_TRUE(partner->IsDown());
        EXPECT_FALSE(actor->IsDown());
    }
}

TEST_F(PerformerTest, AManWhoIsDownIsCoveredWhereHeLies) {
    partner->Perform("knockout");
    partner->Skip();
    Start("cover");
    while (actor->IsBusy()) {
        ASSERT_LT(partner->GetPlace("head").y, 70);
        RunFrames();
    }
    EXPECT_EQ(actor->GetActName(), "cover/struggle");
}

TEST_F(PerformerTest, AManWhoIsDownIsStompedOnButGetsUpForAThrow) {
    for (const auto& [act, heightAtContact] : {std::pair{"blow-1-1", 0.0f}, {"headbutt", 200.0f}}) {
        partner->Perform("knockout");
        partner->Skip();
        Start(act, true);
        RunSeconds(0.15);
        EXPECT_LT(partner->GetPlace("hips").y, 70) << act;
        ASSERT_TRUE(RunUntil([&] { return !hits.empty(); }));
        EXPECT_NEAR(partner->GetPlace("head").y, heightAtContact, 100) << act;
        ASSERT_TRUE(RunUntilDone());
        EXPECT_TRUE(partner->IsDown());
    }
}

TEST_F(PerformerTest, NobodyIsLeftHangingWhenTheOtherGoes) {
    Start("press-slam");
    RunSeconds(1.1);
    Destroy(actor->GetObject());
    EXPECT_TRUE(RunUntil([&] { return partner->GetActName() == "yeti/idle"; }, 3));
    EXPECT_EQ(*outcome, Outcome::Dropped);

    actor = Instantiate<Performer>("battle/performer");
    Enter("oma", "yeti");
    Start("bear-hug");
    ASSERT_TRUE(RunUntilDone());
    partner->Perform("taunt");
    RunFrames(2);
    EXPECT_EQ(actor->GetActName(), "oma/idle");
}

TEST_F(PerformerTest, AListenerMayStartAnotherActInTheMiddleOfOne) {
    actor->momentReached.Connect(partner.Get(), [&](const ActMoment& moment) {
        if (moment.IsHit()) actor->Perform("taunt");
    });
    Start("flurry");
    RunSeconds(3);
    EXPECT_EQ(hits.size(), 1u);
    EXPECT_EQ(*outcome, Outcome::Dropped);
    EXPECT_FALSE(partner->IsBusy());
}

TEST_F(PerformerTest, AnActThatCannotBeShownStillHitsAndEnds) {
    const LogCapture log;
    Start("moonsault");
    EXPECT_EQ(*outcome, Outcome::Done);
    EXPECT_EQ(hits.size(), 1u);

    actor->Perform("suplex", {Instantiate<Performer>("battle/performer"), false, Listen()});
    EXPECT_EQ(*outcome, Outcome::Done);
    EXPECT_EQ(hits.size(), 1u);
}

TEST_F(PerformerTest, EveryGaitArrivesWithoutAJump) {
    for (const char* gait : {"walk", "run", "vault", "leave"}) {
        SCOPED_TRACE(gait);
        actor->Place(GetMark(true));
        const Mark goal{{-480, -20, -200}, true};
        actor->GoTo(goal, gait, Listen());
        for (int frame = 0; frame < 200 && !outcome->has_value(); ++frame) {
            const Vec3 before = actor->GetTransform().GetPosition();
            RunFrames();
            ASSERT_LT(glm::distance(actor->GetTransform().GetPosition(), before), 20);
        }
        EXPECT_EQ(*outcome, Outcome::Done);
        EXPECT_LT(glm::distance(actor->GetTransform().GetPosition(), goal.place), 15);
    }
}

TEST_F(PerformerTest, APropIsPutAwayWhenItsActIsCutShort) {
    Enter("chef", "yeti");
    Start("finisher");
    RunSeconds(0.5);
    EXPECT_EQ(actor->GetObject().GetComponentsInChildren<Figure>().size(), 2u);
    actor->Place(GetMark(true));
    EXPECT_EQ(actor->GetObject().GetComponentsInChildren<Figure>().size(), 1u);
}

}  // namespace
