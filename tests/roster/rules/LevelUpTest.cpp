/*
 * Checks how experience items are picked for a wanted level and what gained levels do to a
 * wrestler's health and moves. The first test gives the calculation bare item lists; the others
 * take wrestlers from a test owner or from the small cast. A choice is kept in the used count of
 * each item, so repeated calls on one list build on each other.
 */
#include "roster/rules/LevelUp.h"

#include "core/tables/ContentFolder.h"
#include "roster/rules/MoveRules.h"
#include "superstars/rules/SmallCastTest.h"
#include "superstars/tables/LevelCurve.h"

namespace {

using LevelUp::XpItem;
using testing::ElementsAre;

std::vector<int> GetUsed(std::span<const XpItem> items) {
    std::vector<int> used;
    for (const XpItem& item : items) used.push_back(item.used);
    return used;
}

TEST(CalcChangeTest, CoversTheExperienceWithLittleSurplus) {
    // The counts belong to items worth 10, 50 and 250, in that order. A negative surplus is the
    // experience still lacking when everything owned is used.
    struct Case {
        int xp;
        std::vector<int> owned;
        std::vector<int> used;
        int surplus;
    };
    // For 300 with two small and two large items, 250 + 20 falls short, so both large ones go and
    // 200 is left over. In the last row the owned items are worth 10,000,000,000 together, more
    // than a 32-bit int can hold.
    const Case cases[] = {
        {60, {3, 3, 3}, {1, 1, 0}, 0},
        {45, {3, 3, 3}, {0, 1, 0}, 5},
        {45, {9, 3, 3}, {0, 1, 0}, 5},  // A tie takes the single item.
        {240, {0, 1, 1}, {0, 0, 1}, 10},
        {300, {9, 0, 2}, {5, 0, 1}, 0},
        {300, {2, 0, 2}, {0, 0, 2}, 200},
        {100, {2, 1, 0}, {2, 1, 0}, -30},
        {100, {0, 0, 0}, {0, 0, 0}, -100},
        {0, {3, 3, 3}, {0, 0, 0}, 0},
        {2'000'000'000, {1'000'000'000, 0, 0}, {200'000'000, 0, 0}, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(testing::PrintToString(std::pair(c.xp, c.owned)));
        // The extra 1 on the first item must not show in the result: the row that needs no
        // experience still expects three zeros.
        std::vector<XpItem> items{{nullptr, 10, c.owned[0], 1}, {nullptr, 50, c.owned[1]}, {nullptr, 250, c.owned[2]}};
        EXPECT_EQ(LevelUp::CalcChange(c.xp, items), c.surplus);
        EXPECT_EQ(GetUsed(items), c.used);
    }
}

/// The demo's items give 50, 250 and 1,000; its levels begin at 50, 110, 180, 260, 360, 470 and 600.
class LevelUpTest : public testing::Test {
protected:
    LevelUpTest() { Tables::LoadAll(ContentFolder::Demo()); }

    TextTables tables;
    TestOwner owner;
};

TEST_F(LevelUpTest, AStepDownIsNotUndoneByTheSurplus) {
    owner.amounts = {{"XP_Medium", 3}};
    const WrestlerItem& comet = owner.Recruit("CH_comet");
    std::vector<XpItem> items = LevelUp::ListItems(comet);
    // Level 5 begins at 260, so one item of 250 is not enough. Two give 500, which is already
    // level 7.
    LevelUp::ChooseForLevel(comet, 5, items);
    ASSERT_EQ(LevelUp::GetReachedLevel(comet, items), 7);

    // Level 6 begins at 360 and would again take two items and end at 7. On the way down one is
    // given up instead, and 250 lies in level 4.
    LevelUp::ChooseForLevel(comet, 6, items, true);
    EXPECT_EQ(LevelUp::GetReachedLevel(comet, items), 4);
    LevelUp::ChooseForLevel(comet, 3, items, true);
    EXPECT_THAT(GetUsed(items), ElementsAre(0, 1, 0)) << "The next level stays chosen.";
}

TEST_F(LevelUpTest, ItemsWorthNothingAreNotOfferedAndTheOthersAreSorted) {
    VornXPCurrencyValuesDataManager::Instance().Unload();
    VornXPCurrencyValuesDataManager::Instance().LoadText(R"([{"ID": "a", "cid": "XP_Large", "xp": "900"},
        {"ID": "b", "cid": "XP_Small", "xp": "0"}, {"ID": "c", "cid": "XP_Medium", "xp": "20"}])");
    // The owner was given no items here, so being listed does not depend on holding any.
    EXPECT_THAT(LevelUp::ListItems(owner.Recruit("CH_comet")),
                ElementsAre(testing::Field(&XpItem::xp, 20), testing::Field(&XpItem::xp, 900)));
}

TEST_F(LevelUpTest, AWrestlerWhoHasJustRecoveredIsHealthyAtHisNewLevel) {
    WrestlerItem& comet = owner.Recruit("CH_comet");
    // The points are full for the old level and stamped with the current time, so healing over
    // time cannot make up the difference to the new maximum.
    comet.health = {.CurrentHP = comet.HP(), .HPUpdatedTime = comet.GetHealthRules().now};
    LevelUp::AddXp(comet, 500);
    EXPECT_EQ(comet.GetCurrentHP(), comet.HP());
}

TEST_F(SmallCastTest, AMoveThatTheNewLevelUnlocksTakesAFreeSlot) {
    WrestlerItem& ann = player.Recruit("ann");
    const std::vector<std::string> loadout{"Slam_1", "Hold_1"};
    EXPECT_FALSE(MoveRules::IsLegalLoadout(ann, loadout));
    ann.moves.Equip(*ann.Form, std::vector<std::string>{"Slam_1"});

    // The cost is counted from the experience she has now, so this brings her to level 5. There
    // the second move becomes legal and goes into the first free slot, behind the one already
    // equipped.
    LevelUp::AddXp(ann, VornLevelDataManager::Instance().CalcLevelUpXPCost(ann.Xp, 5));
    EXPECT_THAT(ann.moves.Loadout(), ElementsAre("Slam_1", "Hold_1", "", "", ""));
    EXPECT_TRUE(MoveRules::IsLegalLoadout(ann, loadout));
}

}  // namespace
