/*
 * Shows the superstar preview for an event, lets simulated seconds pass and then reads its labels,
 * the act on stage and whether it is visible. Each test works on one preview object held by the
 * fixture, and Watch turns the name label's text over time into a list of changes. Two tests force
 * the low-end setting, which is static and would outlive them, so the destructor switches it off
 * again.
 */
#include "loot/preview/SSPreviewController.h"

#include "battle/fight/scene/acts/Performer.h"
#include "battle/rules/tables/AbilityData.h"
#include "core/text/QelLocalization.h"
#include "engine/scene/LiveComponents.h"
#include "engine/text/Label.h"
#include "loot/tables/GachaEventData.h"
#include "resources/quality/QelLODManager.h"
#include "support/Eventually.h"
#include "support/ProfileTest.h"

namespace {

class SSPreviewControllerTest : public ProfileTest {
protected:
    // The initializer of preview runs before this body, so the preview is already shown when the
    // services are built.
    SSPreviewControllerTest() { Build(R"({"use": "ui/services"})"); }
    ~SSPreviewControllerTest() override { QelLODManager::SetLowEndForced(false); }

    bool ShowFeatured(std::string_view eventId) {
        return preview.ShowFeatured(*GachaEventDataManager::Instance().GetData(eventId));
    }
    /// The titles of those who are shown in so many seconds, one after another.
    std::vector<std::string> Watch(int seconds) {
        std::vector<std::string> seen;
        // The label is read before each second passes, so Watch(35) samples seconds 0 to 34.
        // Repeats in a row count once, but a name that returns later is listed again.
        for (int second = 0; second < seconds; ++second) {
            const std::string name = preview.GetObject().FindByName("superstarName")->GetComponent<Label>()->GetText();
            if (seen.empty() || seen.back() != name) seen.push_back(name);
            RunSeconds(1);
        }
        return seen;
    }

    SSPreviewController& preview = *Show(R"({"use": "loot/superstar-preview"})")->GetComponent<SSPreviewController>();
};

TEST_F(SSPreviewControllerTest, FeaturedSuperstarsTakeTurnsAlsoOnAWeakDevice) {
    QelLODManager::SetLowEndForced(true);
    ASSERT_TRUE(ShowFeatured("MidnightMatinee"));
    const std::vector<std::string> seen = Watch(35);
    // Four names with the last equal to the first mean that three superstars took a turn each and
    // the round began again.
    ASSERT_EQ(seen.size(), 4);
    EXPECT_EQ(seen[3], seen[0]);
    EXPECT_NE(seen[1], seen[2]);

    // Whoever comes back to the screen sees the same superstar for the whole time.
    preview.GetObject().SetActive(false);
    EXPECT_EQ(Watch(20).size(), 1);
    preview.GetObject().SetActive(true);
    // Nine samples of one name and a change within the next three show that a turn starts afresh
    // on return, instead of resuming the one that was interrupted.
    EXPECT_EQ(Watch(9).size(), 1);
    EXPECT_EQ(Watch(3).size(), 2);
}

TEST_F(SSPreviewControllerTest, WhatTheMachinePointsOutStandsBesideHim) {
    QelLODManager::SetLowEndForced(true);
    const auto read = [&](std::string_view label) {
        return preview.GetObject().FindByName(label)->GetComponent<Label>()->GetText();
    };
    ASSERT_TRUE(ShowFeatured("PremiumGacha"));
    RunSeconds(1);
    const std::string name = QelLocalization::Get(AbilityDataManager::Instance().GetData("Move_owl_4")->Name);
    EXPECT_THAT(read("firstMove"), testing::HasSubstr(name));
    EXPECT_EQ(read("facts"), "");

    GachaEventData event;
    // The features follow the poster's id after commas. HP, GEM:Blue and ERA must appear in the
    // facts in that order, and a move number as high as 99 must still fill the move label.
    event.FeaturedItemIDs = {"Poster_owl,HP,GEM:Blue,ERA,MOVE:99"};
    ASSERT_TRUE(preview.ShowFeatured(event));
    RunSeconds(1);
    EXPECT_THAT(read("facts"), testing::MatchesRegex(".*icons/heart.*[0-9]+.*gems/blue.*[0-9]+.*crests/moon.*"));
    EXPECT_NE(read("firstMove"), "");
}

TEST_F(SSPreviewControllerTest, HeMakesHisEntranceAndThenTheGestureOfHisLook) {
    const std::tuple<const char*, const char*, const char*> cases[] = {{"Poster_owl", "owl/entrance", "taunt"},
                                                                       {"Poster_comet", "comet/entrance", "cheer"}};
    for (const auto& [poster, entrance, gesture] : cases) {
        GachaEventData event;
        event.FeaturedItemIDs = {poster};
        ASSERT_TRUE(preview.ShowFeatured(event));
        // The performer is looked up on every check, because there may be none yet; that counts as
        // not performing.
        const auto performs = [](std::string_view act) {
            const Ref<Performer> performer = FindFirst<Performer>();
            return performer && performer->GetActName() == act;
        };
        EXPECT_TRUE(Eventually([&] {
            RunFrames();
            return performs(entrance);
        })) << entrance;
        EXPECT_TRUE(RunUntil([&] { return performs(gesture); }, 6)) << gesture;
    }
}

TEST_F(SSPreviewControllerTest, AMachineWithoutFeaturedSuperstarsHidesIt) {
    EXPECT_FALSE(ShowFeatured("DailyGacha"));
    EXPECT_FALSE(preview.GetObject().IsActiveSelf());
    // The preview is inactive by now, so showing an event with featured superstars must also
    // switch it on again.
    EXPECT_TRUE(ShowFeatured("PremiumGacha"));
    EXPECT_TRUE(preview.GetObject().IsActiveSelf());
}

}  // namespace
