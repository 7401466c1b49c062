#include "modes/lineup/rules/LineupAutoFill.h"

#include <gtest/gtest.h>

#include "modes/lineup/tables/FightCardSlotTemplateData.h"
#include "superstars/rules/WrestlerItem.h"
#include "support/DemoTables.h"

namespace {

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
    EXPECT_EQ(Describe(fill), "yeti - comet");
    EXPECT_TRUE(fill.hasInjuredWrestlers);
}

TEST_F(LineupAutoFillTest, WhoeverHasAPlaceKeepsIt) {
    const std::vector<WrestlerPtr> roster = MakeRoster({"comet", "yeti", "oma", "chef"});
    const FightCardSlotTemplateData bucket = MakeBucket("group:Stable_Homebodies{1}", 3);
    const LineupSlots slots(std::array{&bucket});
    EXPECT_EQ(Describe({slots, roster, {nullptr, roster[3], nullptr}}), "oma chef yeti");
}

TEST(FightCardSlotTemplateDataTest, ARequirementThatCannotBeReadIsRefused) {
    for (const char* text : {"group:Color_Red", "group:Color_Red{x}", "nobody", "team:Color_Red{1}"})
        EXPECT_THROW(FightCardSlotTemplateData().Populate({{"SlotID", "A"}, {"Req", text}}), FieldError) << text;
    EXPECT_THROW(FightCardSlotTemplateData().Populate({{"SlotID", "A"}, {"Slots", -1}}), FieldError);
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
