/*
 * Feeds hand-written rows to the tables of a small cast and checks how they are read, how forms,
 * groups, posters and looks are linked, and how experience turns into levels and prices.
 * ReloadWith replaces one file, and the tests then ask the shared table instances, so a reload
 * also changes what other objects compute from them. A LogCapture has to exist before the load
 * whose errors it is meant to collect.
 */
#include "profile/tables/CurrencyData.h"
#include "superstars/rules/SmallCastTest.h"
#include "superstars/tables/LevelCurve.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/XPTableData.h"
#include "superstars/tables/looks/SkinData.h"
#include "superstars/tables/looks/SkinVisualData.h"
#include "support/LogCapture.h"

using testing::ElementsAre;
using testing::Field;

namespace {

using WrestlerTablesTest = SmallCastTest;

constexpr int highestInt = std::numeric_limits<int>::max();

TEST_F(WrestlerTablesTest, AFormTellsAnAbsentColumnFromAnUnreadableOneAndABadRowCostsOnlyItself) {
    LogCapture log;
    ReloadWith("db_Wrestler.json", R"([
        {"ID": "bare", "f3": "2500", "a9": "Tape:1:2", "c0": "Kick_1"},
        {"ID": "bad", "a9": "Tape:many"},
        {"ID": "full", "a0": "", "a2": "Color_Red", "c0": "Kick_1", "f7": " Tape:30 , 1000", "a9": "Tape:5"}])");
    // "Tape:many" is the one error, and it costs its own row alone. "Tape:1:2" in the bare row is
    // not reported and reads as a cost of 0.
    EXPECT_THAT(log.errors, ElementsAre(testing::HasSubstr("many")));

    const WrestlerData& bare = *WrestlerDataManager::Instance().GetData("bare");
    const WrestlerData& full = *WrestlerDataManager::Instance().GetData("full");
    EXPECT_EQ(std::tuple(bare.Rarity, full.Rarity), std::tuple(1, 0));
    EXPECT_EQ(std::tuple(bare.ContractBreakCost, full.ContractBreakCost), std::tuple(0, 5));
    // Blue is what a row without a2 gets.
    EXPECT_EQ(bare.GetCharacterClass(), GemType::Blue);
    EXPECT_EQ(full.GetCharacterClass(), GemType::Red);
    EXPECT_EQ(WrestlerItem(bare).PortraitTexture(), "") << "A form without a group can still be used.";

    // An amount without a name, such as the 2500 in f3, is in SoftCurrency, and 2499 is one short
    // of it. The 30 Tape are exactly what f7 asks for, whose spaces don't matter.
    player.amounts = {{"SoftCurrency", 2499}, {"Tape", 30}};
    EXPECT_FALSE(bare.hasEnoughCurrencyForUnlock(player));
    EXPECT_TRUE(full.hasEnoughCurrencyForPromote(player));
}

TEST_F(WrestlerTablesTest, AGroupsFormsAndShardsAreFound) {
    const WrestlerDataManager& forms = WrestlerDataManager::Instance();
    EXPECT_EQ(forms.GetLowestForm("SS_ann")->ID, "ann");
    EXPECT_EQ(forms.GetHighestForm("SS_ann")->ID, "ann2");
    // A group without forms gives null, so the result has to be tested before it is used.
    EXPECT_EQ(forms.GetLowestForm("SS_cat"), nullptr);
    EXPECT_EQ(CurrencyDataManager::Instance().GetData("Shard_ann")->CharacterShardGroupId, "SS_ann");

    // Ten shards are needed: nine are one too few, and exactly ten are enough.
    player.amounts["Shard_ann"] = 9;
    EXPECT_FALSE(forms.CanActivateNow("SS_ann", player));
    player.amounts["Shard_ann"] = 10;
    EXPECT_TRUE(forms.CanActivateNow("SS_ann", player));
}

TEST_F(WrestlerTablesTest, AMistypedScaleIsReportedRatherThanHidingTheModel) {
    LogCapture log;
    ReloadWith("db_SSGroup.json",
               R"([{"ID": "SS_ann", "b4": "1.25"}, {"ID": "SS_bob"}, {"ID": "SS_cat", "b4": "tall"}])");
    EXPECT_THAT(log.errors, ElementsAre(testing::HasSubstr("tall")));
    EXPECT_EQ(SSGroupDataManager::Instance().GetData("SS_ann")->SizeScale, 1.25f);
    // An absent b4 is no error and leaves the scale at 1.
    EXPECT_EQ(SSGroupDataManager::Instance().GetData("SS_bob")->SizeScale, 1);
}

TEST_F(WrestlerTablesTest, GroupsAndPostersKnowTheLooksOfTheirSkins) {
    // The order is checked as well, with the plain look first. The last line of the test relies on
    // it when it takes the skin at index 1.
    const auto plainAndGala = ElementsAre(Field(&SkinVisualData::ID, "Plain"), Field(&SkinVisualData::ID, "Gala"));
    const PosterData& poster = *PosterDataManager::Instance().GetPosterBySSGroupId("SS_ann");
    const SSGroupData* group = poster.WrestlerToRecruit->SSGroup;
    EXPECT_THAT(group->SkinVisuals, plainAndGala);
    EXPECT_THAT(poster.SkinVisuals, plainAndGala);
    EXPECT_EQ(poster.PortraitTexture, "UI/Portraits/p");
    // The link back has to lead to the very same group object, not to an equal one.
    for (const SkinVisualData* look : group->SkinVisuals) EXPECT_EQ(look->GetSSGroupData(), group);
    EXPECT_EQ(group->SkinVisuals[1]->GetSkinData()->Cost, 1);
}

TEST_F(WrestlerTablesTest, AnExperienceTableIsAColumnOfItsFile) {
    ReloadWith("db_XPTables.json", R"([{"Level": "1", "Rank": "0", "gate": "", "Late": "10"},
        {"Level": "2", "Rank": "100", "Late": ""}, {"Level": "3", "Rank": "300"}])");
    const XPTableData& rank = *XPTableDataManager::Instance().GetData("Rank");
    // The two tables are Rank and Late; the columns Level and gate don't count as tables.
    EXPECT_EQ(XPTableDataManager::Instance().GetDataCount(), 2);
    // Level 1 of Late begins at 10 points, so 5 points are level 0.
    EXPECT_EQ(XPTableDataManager::Instance().GetData("Late")->GetCurrentLevel(5), 0);
    // The levels of Rank begin at 0, 100 and 300 points. A negative amount still gives level 1,
    // and anything beyond 300 stays at level 3.
    for (const auto& [xp, level] : {std::pair{-5, 1}, {99, 1}, {100, 2}, {5000, 3}})
        EXPECT_EQ(rank.GetCurrentLevel(xp), level) << xp;
    // 50 + 249 = 299 is one point short of level 3, although the last argument would allow that
    // level.
    EXPECT_EQ(rank.GetMaxLevelWithCurrentInventory(50, 249, 3), 2);

    // Level 2 runs from 100 to 300, so 150 points are 50 of 200, or a quarter.
    const XPLevelData halfway = rank.GetLevelData(150);
    EXPECT_EQ(halfway.GetXpCountString(), "50/200");
    EXPECT_EQ(halfway.GetXpPercentString(), "25%");
    // The cap of 2 holds back 400 points that would be level 3. As there is no next level to
    // reach, the points still needed are the highest int, not 0.
    const XPLevelData capped = rank.GetLevelData(400, 2);
    EXPECT_EQ(std::tuple(capped.mCurrentLevel, capped.mRemainingXPToLevelUp, capped.mTotalXPInCurrentLevel),
              std::tuple(2, highestInt, 100));
    EXPECT_EQ(VornLevelDataManager::Instance().GetLevelCap(0, 11), 3) << "The first table caps wrestlers too.";

    const LogCapture log;
    XPTableDataManager::Instance().LoadText(
        R"([{"Rank": "0"}, {"Rank": "soon"}, {"Rank": "300"}, null, {"Rank": "900"}])");
    // A row's position is its level, so a bad row can't be dropped without shifting those behind
    // it. It repeats the value before it instead: "soon" becomes 0 and null becomes 300, with one
    // error each.
    EXPECT_THAT(XPTableDataManager::Instance().GetData("Rank")->XPToReachLevel, ElementsAre(0, 0, 300, 300, 900));
    EXPECT_EQ(log.errors.size(), 2u);
}

TEST_F(WrestlerTablesTest, ALevelCurvePricesEachLevelAndNeverOverflows) {
    const LevelCurve& curve = VornLevelDataManager::Instance();
    // Level 2 begins at 100 points and level 3 at 200. The way from 50 to 200 is therefore priced
    // in two parts: 100 for the first 50 points and 300 for the other 100.
    EXPECT_EQ(curve.CalcSCCostForXP(50, 150), 100 + 300);
    // 50 plus the highest int doesn't fit into an int, so the result has to stop at the limit
    // instead of wrapping round.
    EXPECT_EQ(curve.CalcSCCostForXP(50, highestInt), highestInt) << "The third level has no price.";
    EXPECT_EQ(curve.CalcLevelUpXPCost(50, 3), 150);
    // 125 points are 25 of the 100 between levels 2 and 3. Past the last level the bar stays full.
    EXPECT_FLOAT_EQ(curve.GetFillRatio(125), 0.25f);
    EXPECT_FLOAT_EQ(curve.GetFillRatio(5000), 1);

    ReloadWith("db_VornLevels.json", R"([{"xp": 100}, {}, {"xp": 100}])");
    // The middle row gives no xp, so level 3 can't be reached. Level 4 must stay at the highest
    // int too, as adding its 100 would overflow, and even two billion points end at level 2.
    EXPECT_EQ(curve.GetXPToReachLevel(4), highestInt);
    EXPECT_EQ(curve.GetLevel(10, 2'000'000'000), 2);
    ReloadWith("db_VornLevels.json", "[]");
    // With no rows at all a wrestler still has level 1.
    EXPECT_EQ(WrestlerItem("ann").Level(), 1);
}

}  // namespace
