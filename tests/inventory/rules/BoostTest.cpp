/*
 * Checks which boost rows apply to a wrestler at a given moment and in a given mode, how a row
 * turns into a buff, and how one-time boosts are kept and dropped. The fixture loads the demo
 * content first, then most tests hand their own JSON rows to Load and compare the ids that come
 * back. The device clock is tied to the fixture's now, so adding to that field moves the time for
 * the code under test, and the order of those steps inside a test matters.
 */
#include <gmock/gmock.h>

#include "battle/fight/rules/buffs/BuffData.h"
#include "core/tables/ContentFolder.h"
#include "core/time/ServerClock.h"
#include "inventory/rules/BoostItem.h"
#include "inventory/rules/BuffSources.h"
#include "superstars/tables/EraAndStableData.h"
#include "superstars/tables/WrestlerData.h"
#include "superstars/tables/lineups/WrestlerLinksData.h"
#include "tests/support/TextTables.h"

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::Optional;

namespace {

class BoostTest : public testing::Test {
protected:
    BoostTest() { Tables::LoadAll(ContentFolder::Demo()); }

    /// Each row runs from the test's start for a day, unless it names other times.
    void Load(std::string_view rows) {
        JsonValue json = *ParseJson(rows);
        for (JsonValue& row : json.as_array()) {
            // emplace leaves an existing key alone, so a row that brings its own time keeps it,
            // even a null one like that of the Endless row below.
            row.as_object().emplace("StartTime", QZUtils::ToIsoText(now));
            row.as_object().emplace("EndTime", QZUtils::ToIsoText(now + 24h));
        }
        table.LoadText(WriteJson(json));
    }

    // Joins the ids in the order in which the manager returns them, each followed by a space, so
    // one string comparison checks both content and order. The wrestler must be in the demo
    // tables, as the result of the lookup is dereferenced at once.
    std::string GetActive(std::string_view wrestlerID, MatchMode mode = MatchMode::PVE) const {
        std::string ids;
        for (const BoostData* row : table.GetActiveBoosts(*WrestlerDataManager::Instance().GetData(wrestlerID), mode)) {
            ids += row->ID + " ";
        }
        return ids;
    }

    TextTables tables;
    DateTime now = *QZUtils::TryParseDateTime("2019-07-04T18:30:00Z");
    // The lambda reads now through this, so now has to be declared above: it is then ready before
    // the hold begins and still there when the hold ends.
    Hold clock = QZUtils::HoldDeviceClock([this] { return now; });
    BoostDataManager& table = BoostDataManager::Instance();
};

// An EventAffected that names no mode makes a row count in PVE, FC and PVP but not in FF. FC takes
// the PVE rows, and asking for ALL returns the whole set.
TEST_F(BoostTest, EachModeHasItsOwnBoosts) {
    Load(R"([{"ID": "Both", "EventAffected": "nonsense"}, {"ID": "PVE", "EventAffected": "PVE"},
             {"ID": "PVP", "EventAffected": "PVP"}, {"ID": "FF", "EventAffected": "FF"}, {"ID": "All", "EventAffected": "All"}])");
    EXPECT_EQ(GetActive("CH_comet", MatchMode::PVE), "Both PVE All ");
    EXPECT_EQ(GetActive("CH_comet", MatchMode::FC), "Both PVE All ");
    EXPECT_EQ(GetActive("CH_comet", MatchMode::PVP), "Both PVP All ");
    EXPECT_EQ(GetActive("CH_comet", MatchMode::FF), "FF All ");
    EXPECT_EQ(GetActive("CH_comet", MatchMode::ALL), "Both PVE PVP FF All ");
}

// SS_oma is linked to both groups, but only Era_Old has the link category Era, so the NoEra row
// stays out. The trophy names SS_comet and still reaches CH_oma; in return it does not count as an
// individual boost when it stands alone.
TEST_F(BoostTest, ABoostIsForOneWrestlerAnEraOrEverybody) {
    EraAndStableDataManager::Instance().LoadText(R"([{"ID": "Era_Old", "LinkCategory": "Era"}, {"ID": "Era_NoEra"}])");
    WrestlerLinksDataManager::Instance().LoadText(
        R"([{"SS1": "SS_oma", "Link": "Era_Old"}, {"SS1": "SS_oma", "Link": "Era_NoEra"}])");
    Load(R"([{"ID": "One", "WrestlerGroupID": "SS_comet"}, {"ID": "Era", "WrestlerGroupID": "Era_Old"},
             {"ID": "NoEra", "WrestlerGroupID": "Era_NoEra"}, {"ID": "Zombies", "WrestlerGroupID": "All_Gorran"},
             {"ID": "Trophy", "Type": "Trophy", "WrestlerGroupID": "SS_comet"}])");
    EXPECT_EQ(GetActive("CH_comet"), "One Trophy ");
    EXPECT_EQ(GetActive("CH_oma"), "Era Trophy ");
    EXPECT_TRUE(BoostDataManager::IsIndividualBoostActive({table.GetData("Trophy"), table.GetData("Era")}));
    EXPECT_FALSE(BoostDataManager::IsIndividualBoostActive({table.GetData("Trophy")}));
}

// At the exact start the rows are active, while the family check already knows the type but lists
// no group. One second later SS_comet appears once for A and B together, C adds no group, and the
// shared description is not repeated. The last step lands exactly 24 hours after the start, where
// all three are over. Endless, with its null end, is listed at neither moment.
TEST_F(BoostTest, AWindowIncludesItsStartExceptForFamiliesAndNeverItsEnd) {
    Load(R"([{"ID": "A", "BoostType": "Gala", "WrestlerGroupID": "SS_comet", "Description": "Shiny"},
             {"ID": "B", "BoostType": "Gala", "WrestlerGroupID": "SS_comet", "Description": "Shiny"},
             {"ID": "C", "BoostType": "Gala", "Description": "Loud"}, {"ID": "Endless", "EndTime": null}])");
    EXPECT_EQ(GetActive("CH_comet"), "A B C ");
    EXPECT_THAT(table.CheckActiveLTBoost("Gala"), Optional(ElementsAre()));
    now += 1s;
    EXPECT_THAT(table.CheckActiveLTBoost("Gala"), Optional(ElementsAre("SS_comet")));
    EXPECT_EQ(table.GetActiveBoostDescription("Gala"), "Shiny\nLoud");
    EXPECT_EQ(table.CheckActiveLTBoost("Other"), std::nullopt);
    now += 24h - 1s;
    EXPECT_EQ(GetActive("CH_comet"), "");
}

// Percentages become fractions, 25 to 0.25, and a cost reduction of 2 becomes -2. The colour in
// the second value is read in either case. For Regain the second value is a chance instead.
TEST_F(BoostTest, ARowBecomesABuffWithItsText) {
    Load(R"([{"ID": "Gems", "BuffType": "Gem_Dmg_Perc", "BoostResultValue1": "25", "BoostResultValue2": "RED"},
             {"ID": "Cost", "BuffType": "Move_Cost_Red_Abs", "BoostResultValue1": "2", "BoostResultValue2": "Blue"},
             {"ID": "Regain", "BuffType": "Health_Regen_Perc", "BoostResultValue1": "10", "BoostResultValue2": "30"}])");
    const auto buff = [&](std::string_view id) { return BuffData(BoostItem(*table.GetData(id))); };
    EXPECT_FLOAT_EQ(buff("Gems").Value, 0.25f);
    EXPECT_EQ(buff("Gems").Desc, "+25% damage from Fist pieces");
    EXPECT_EQ(buff("Cost").Value, -2);
    EXPECT_EQ(buff("Cost").Desc, "Moves cost 2 less (Boot)");

    const BuffData regain = buff("Regain");
    EXPECT_EQ(regain.Desc, "30% chance to regain 10% health after a fight");
    int hits = 0;
    for (int roll = 0; roll < 10000; ++roll) hits += regain.IsActive({});
    // A 30% chance over 10000 rolls gives 3000 hits with a standard deviation of about 46, so a
    // margin of 400 practically never fails by bad luck.
    EXPECT_NEAR(hits, 3000, 400);
}

// The two health items fold into one entry at the place of the first, with the value doubled, and
// moves keeps its own entry after it.
TEST_F(BoostTest, ARepeatedBoostIsListedOnceWithItsValuesAddedUp) {
    const BoostItem health(*table.GetData("Boost_Gear_Health_1"));
    const BoostItem moves(*table.GetData("Boost_Gear_Moves_1"));
    const std::vector<BuffData> buffs = GetBuffList(std::array{&health, &moves, &health});
    ASSERT_EQ(buffs.size(), 2u);
    EXPECT_FLOAT_EQ(buffs[0].Value, 2 * BuffData(health).Value);
    EXPECT_FLOAT_EQ(buffs[1].Value, BuffData(moves).Value);
}

TEST_F(BoostTest, AOneTimeBoostSurvivesTheSaveUntilItRunsOut) {
    Load(R"([{"ID": "Once", "Type": "OneTime", "Duration": 12}, {"ID": "Always", "Type": "Persistent"},
             {"ID": "Card", "Type": "FightCard"}, {"ID": "Today", "Type": "TimeLimited"}])");
    std::vector<BoostItem> held;
    // Every row is offered, but only the one of type OneTime is taken into held.
    for (const BoostData* row : table.GetDatabase()) AddOneTimeBoost(held, *row);
    ASSERT_EQ(held.size(), 1);
    JsonObject record;
    held[0].SaveToDict(record);
    // Duration counts hours: 18:30 plus 12 gives 06:30 on the next day.
    EXPECT_EQ(WriteJson(record), R"({"ID":"Once","Start":"07/04/2019 18:30:00 PM","End":"07/05/2019 06:30:00 AM"})");

    // A record may carry the day-half mark of another language and must still load with the same
    // times.
    record["End"] = "07/05/2019 06:30:00 午前";
    held = {BoostItem::Deserialize(record)};
    EXPECT_EQ(held[0].start, now);
    now += 12h;
    const auto named = [](const char* id) { return testing::Field(&BoostItem::ID, id); };
    // Exactly 12 hours after its start the one-time boost still counts, unlike a table row at its
    // end; one second more and saving removes it from held. The persistent and time-limited rows
    // come from the table, not from held, and the fight card is left out.
    EXPECT_THAT(GetLegalBoosts(held), ElementsAre(named("Once"), named("Always"), named("Today")));
    now += 1s;
    SaveOneTimeBoosts(held);
    EXPECT_TRUE(held.empty());
}

}  // namespace
