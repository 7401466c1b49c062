#include <gtest/gtest.h>

#include "modes/fightcards/rules/TalentCurve.h"
#include "modes/fightcards/tables/FightCardData.h"
#include "modes/fightcards/tables/FightCardRewardsData.h"
#include "modes/lineup/rules/LineupAutoFill.h"
#include "modes/lineup/tables/FightCardSlotTemplateData.h"
#include "superstars/rules/WrestlerItem.h"
#include "support/DemoTables.h"

namespace {

TEST(TalentCurveTest, OpponentsRiseWithTheLineup) {
    const struct {
        std::vector<int> lineup;
        int opponents;
        std::vector<int> talents;
    } cases[] = {
        {{1500, 800, 1600, 900}, 12, {640, 752, 864, 976, 1088, 1200, 1280, 1360, 1440, 1520, 1600, 1680}},
        {{1000}, 3, {800, 880, 960}},
        {{700, 700}, 3, {560, 640, 720}},
        {{100, 200}, 2, {400, 480}},
        {{1500, 800}, 1, {1840}},
        {{500, 2300, 2300, 2300, 2300, 2300, 2300, 2300, 2300, 2300}, 3, {400, 480, 560}},
        {{1000, 1000}, 0, {}},
    };
    for (const auto& [lineup, opponents, talents] : cases)
        EXPECT_EQ(TalentCurve().GetTalents(lineup, opponents), talents) << lineup.front();
}

TEST(FightCardDataTest, ATalentOutsideAllRangesEarnsTheFirstTier) {
    FightCardRewardsData low, high;
    std::tie(low.MinTalent, low.MaxTalent, high.MinTalent, high.MaxTalent) = std::tuple(100, 199, 200, 299);
    FightCardData card;
    EXPECT_EQ(card.FindTier(150), nullptr);
    card.Rewards = {&low, &high};
    for (const int talent : {0, 199, 300}) EXPECT_EQ(card.FindTier(talent), &low) << talent;
    EXPECT_EQ(card.FindTier(200), &high);
}

/// A bucket whose places ask for something, and wrestlers of the demo who come with rising talent.
class LineupAutoFillTest : public testing::Test {
protected:
    static FightCardSlotTemplateData MakeBucket(std::string requirements, int places) {
        FightCardSlotTemplateData bucket;
        bucket.Populate({{"SlotID", "Bucket"}, {"Slots", places}, {"Req", requirements}});
        return bucket;
    }

    static std::vector<WrestlerPtr> MakeRoster(std::initializer_list<std::string_view> keys) {
        std::vector<WrestlerPtr> roster;
        for (const std::string_view key : keys) {
            roster.push_back(std::make_shared<WrestlerItem>(fmt::format("CH_{}", key)));
            roster.back()->SetLevel(static_cast<int>(roster.size()));
            roster.back()->RestoreFullHealth();
        }
        return roster;
    }

    static LineupAutoFill Fill(const FightCardSlotTemplateData& bucket, const std::vector<WrestlerPtr>& roster) {
        return {LineupSlots(std::array{&bucket}), roster};
    }

    static std::string Describe(const LineupAutoFill& fill) {
        std::string text;
        for (const WrestlerPtr& wrestler : fill.lineup)
            text += (text.empty() ? "" : " ") + (wrestler ? wrestler->Form->ID.substr(3) : "-");
        return text;
    }

    const DemoTables tables;
};

TEST_F(LineupAutoFillTest, EachPlaceGetsTheBestWhoIsLeftForIt) {
    const struct {
        const char* requirements;
        int places;
        std::initializer_list<std::string_view> roster;
        const char* lineup;
    } cases[] = {
        {"", 3, {"comet", "diva", "yeti"}, "yeti diva comet"},
        {"", 3, {"comet"}, "comet - -"},
        {"group:Stable_Homebodies{2}", 3, {"yeti", "oma", "chef", "comet"}, "chef oma comet"},
        // Oma is the only one for the second place, so the first has to do without her.
        {"group:Stable_Homebodies{1};group:Color_Purple{1}", 2, {"yeti", "oma"}, "yeti oma"},
        {"group:Stable_Homebodies{1};superstar:CH_oma", 2, {"comet", "oma"}, "- oma"},
        {"superstar:CH_oma;superstar:CH_oma", 2, {"comet", "oma"}, "oma -"},
        {"group:Stable_Homebodies{1},group:Color_Black{1}", 1, {"yeti", "oma"}, "yeti"},
    };
    for (const auto& [requirements, places, roster, lineup] : cases)
        EXPECT_EQ(Describe(Fill(MakeBucket(requirements, places), MakeRoster(roster))), lineup) << requirements;
}

TEST_F(LineupAutoFillTest, WhoeverIsHurtOrBookedIsPassedOver) {
    const std::vector<WrestlerPtr> roster = MakeRoster({"comet", "yeti", "oma", "chef"});
    roster[2]->health.SetShown(100, roster[2]->GetHealthRules());
    roster[3]->InFightCard = true;
    const LineupAutoFill fill = Fill(MakeBucket("group:Stable_Homebodies{2}", 3), roster);
    EXPECT_EQ(Describe(fill), "yeti - oma") << "a place that asks for nothing also takes the hurt, who can be healed";
    EXPECT_TRUE(fill.hasInjuredWrestlers);
}

TEST(FightCardTablesTest, ARequirementThatCannotBeReadIsRefused) {
    for (const char* text : {"group:Color_Red", "group:Color_Red{x}", "nobody", "team:Color_Red{1}"})
        EXPECT_THROW(FightCardSlotTemplateData().Populate({{"SlotID", "A"}, {"Req", text}}), FieldError) << text;
    FightCardSlotTemplateData bucket;
    bucket.Populate({{"SlotID", "A"}, {"Req", "group:Color_Red{12}"}});
    EXPECT_EQ(bucket.SlotReqs.size(), 12u);
}

TEST_F(LineupAutoFillTest, BucketsAreNumberedAcrossAnEmptyOne) {
    const FightCardSlotTemplateData* third = FightCardSlotTemplateDataManager::Instance().GetData("Slots_Lunch_3");
    const FightCardSlotTemplateData* first = FightCardSlotTemplateDataManager::Instance().GetData("Slots_Lunch_1");
    const LineupSlots slots(std::array{third, first});
    EXPECT_EQ(slots.GetCount(), first->SlotCount + third->SlotCount);
    EXPECT_EQ(slots.GetBuckets()[1].count, 0);
    EXPECT_EQ(slots.GetBuckets()[2].first, first->SlotCount);
}

}  // namespace
