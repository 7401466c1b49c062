#include <gmock/gmock.h>

#include "core/util/QelRandom.h"
#include "loot/tables/GachaWeightTable.h"
#include "modes/fightcards/tables/FightCardLootData.h"
#include "modes/pve/rules/CampaignRoute.h"
#include "modes/pve/rules/LeagueManager.h"
#include "modes/pve/rules/LeagueMap.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/MapNodeTemplateData.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pve/tables/QuestLoadoutData.h"
#include "superstars/rules/moves/AbilityItem.h"
#include "support/DemoTables.h"
#include "support/LogCapture.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

DateTime At(std::string_view text) {
    return QZUtils::TryParseDateTime(text).value();
}

class CampaignTablesTest : public testing::Test {
protected:
    static const QuestData& Quest(std::string_view id, int difficulty = 0) {
        return *QuestDataManager::Of(difficulty).GetData(id);
    }

    const DemoTables tables;
    QuestDataManager& quests = QuestDataManager::Instance();
    QuestLoadoutDataManager& loadouts = QuestLoadoutDataManager::Instance();
};

TEST_F(CampaignTablesTest, RowsThatContinueAQuestAreItsWavesAndNoQuestsOfTheLeague) {
    loadouts.LoadText(
        R"([{"LoadoutID": "A", "a0": "CH_oma", "b0": "0.5"}, {"LoadoutID": "B", "a0": "CH_yeti", "a1": "9"}])");
    quests.LoadText(R"([
        {"QuestID": "One", "a0": "League_Moon", "a2": "2", "b0": "A", "b1": "B", "b5": "30"},
        {"QuestID": "^", "b0": "B"},
        {"QuestID": "^", "l0": "!!STORY", "l1": "5"},
        {"QuestID": "Two", "a2": "TagTeam", "b5": "^", "c7": "^"}])");

    const BattleQuest battle = Quest("One").ToBattleQuest();
    EXPECT_EQ(battle.format.ToString(), "2v2v1");
    EXPECT_EQ(battle.AIStatsFactors[0], 0.5f);
    EXPECT_TRUE(battle.isLimitedTime);
    const auto waves = Quest("One").BuildWaves();
    EXPECT_EQ(waves.at(1).at(0)->Level(), 9);
    const int sum = waves[0][0]->Talent() + waves[0][1]->Talent();
    EXPECT_EQ(Quest("One").GetRecommendedTalentScore(), sum);
    EXPECT_EQ(Quest("One").GetRecommendedTalentScore(true), sum / 2);
    EXPECT_EQ(Quest("One").Tasks.at(1), &Quest("One_T2"));

    EXPECT_EQ(Quest("Two").XPReward, 30);
    EXPECT_EQ(Quest("Two").UnlockLeagueID, "");
    EXPECT_EQ(Quest("Two").PlayerTeamSize, 5);
    EXPECT_THAT(Quest("Two").League->GetQuests(0), ElementsAre(&Quest("One"), &Quest("Two")));
}

TEST_F(CampaignTablesTest, ALoadoutGathersItsRowsAndARefusedOneTakesItsOwnWithIt) {
    const LogCapture log;
    loadouts.LoadText(R"([
        {"LoadoutID": "A", "a0": "CH_oma", "a3": "Move_oma_1", "a4": "3", "c2": "2", "d0": "Skin_oma_Gala"},
        {"LoadoutID": "^", "a0": "CH_yeti", "a3": "Passive_oma", "c2": "3", "c1": "CH_chef:400"},
        {"LoadoutID": "^"},
        {"LoadoutID": "^", "a3": "Move_oma_2"},
        {"LoadoutID": "B", "a0": "CH_nobody"},
        {"LoadoutID": "^", "c2": "5"}])");

    EXPECT_EQ(loadouts.GetDataCount(), 1);
    const WrestlerPtr oma = loadouts.GetData("A")->BuildOpponentWrestler();
    EXPECT_THAT(oma->moves.Loadout(), ElementsAre("Move_oma_1", "", "", "", ""));
    EXPECT_EQ(oma->moves.AbilitySet[0]->storedLevel, 3);
    EXPECT_EQ(oma->moves.PassiveAbilitySet.size(), 1u);
    EXPECT_EQ(oma->GearLevel, 3);
    EXPECT_EQ(oma->GetTrainerAt(0)->talent(), 400);
    EXPECT_FALSE(oma->IsEquipedSkinVisualDefault());
}

TEST_F(CampaignTablesTest, EachRequirementNeedsAWrestlerOfItsOwn) {
    const std::tuple<const char*, std::vector<const char*>, bool> cases[] = {
        {"", {"CH_comet"}, true},
        {"Color_Red", {"CH_diva", "CH_lobster"}, true},
        {"Color_Red", {"CH_diva", "CH_comet"}, false},
        {"Color_Red,any", {"CH_comet", "CH_diva"}, true},
        {"Color_Red,any", {"CH_diva"}, false},
        {"SS_oma", {"CH_comet", "CH_oma_3"}, true},
        // The diva fits both places, and must be left for the second.
        {"Era_Neon,Color_Red", {"CH_diva", "CH_comet"}, true},
    };
    for (const auto& [requirements, ids, isAdmitted] : cases) {
        quests.LoadText(WriteJson(JsonArray{JsonObject{{"QuestID", "Q"}, {"a2", "2"}, {"c5", requirements}}}));
        std::vector<WrestlerPtr> team;
        for (const char* id : ids) team.push_back(std::make_shared<WrestlerItem>(id));
        EXPECT_EQ(Quest("Q").CanFightThisMatch(team), isAdmitted) << requirements << " " << ids[0];
    }
}

TEST_F(CampaignTablesTest, AFormatThatNoQuestHasGetsATestQuest) {
    EXPECT_EQ(quests.FindQuestNameForSpecialMatchType({1, {1}}, false), QuestData::FIRST_QUEST_ID);
    const XvYMatchType crowd{5, {4, 2}};
    EXPECT_EQ(quests.FindQuestNameForSpecialMatchType(crowd, false), "");
    EXPECT_EQ(Quest(quests.FindQuestNameForSpecialMatchType(crowd, true)).GetXvYMatchType(), crowd);
}

TEST_F(CampaignTablesTest, EveryDemoQuestCanBeReachedFromItsLeaguesFirst) {
    for (const LeagueData* league : LeagueDataManager::Instance().GetDatabase()) {
        for (int difficulty = 0; difficulty < LeagueDifficulties::count; ++difficulty) {
            if (!league->CanUnlock(difficulty)) continue;
            ASSERT_TRUE(LeagueManager::GetLeagueMapTemplateData(league->ID, difficulty)->HasLayout);
            std::vector reached{CampaignRoute::GetFirstQuest(*league, difficulty)};
            for (size_t index = 0; index < reached.size() && index < 30; ++index)
                std::ranges::copy(CampaignRoute::GetNextQuests(*reached[index]), std::back_inserter(reached));
            EXPECT_THAT(reached, testing::UnorderedElementsAreArray(league->GetQuests(difficulty))) << league->ID;
        }
    }
    EXPECT_EQ(CampaignRoute::FindLastQuest(1), &Quest("Q_Book_2_C_006", 1));
}

TEST_F(CampaignTablesTest, AWinOpensWhatFollowsOnAnyMapThatItsLeagueMayDraw) {
    const LogCapture log;
    LeagueDataManager::Instance().LoadText(
        R"([{"ID": "Fair", "QuestLine": "Main", "MapNodeTemplateID_0": "League_Book_1_A;3|League_Book_1_B;1"}])");
    quests.LoadText(R"([{"QuestID": "Q_Book_1_A_001", "a0": "Fair"}, {"QuestID": "Q_Book_1_A_002"},
        {"QuestID": "Q_Book_1_B_001"}, {"QuestID": "Q_Book_1_B_002"}])");
    for (const std::string map : {"A", "B"}) {
        const std::string id = fmt::format("Q_Book_1_{}_00", map);
        EXPECT_THAT(CampaignRoute::GetNextQuests(Quest(id + "1")), ElementsAre(&Quest(id + "2")));
    }
}

TEST_F(CampaignTablesTest, ABlankEndOfALeaguesTimeIsReportedAndClosesNothing) {
    const LogCapture log;
    LeagueDataManager& leagues = LeagueDataManager::Instance();
    leagues.LoadText(R"([{"ID": "Fair", "QuestLine": "Main", "StartTime1": 1, "EndTime1": 15},
                         {"ID": "Bazaar", "QuestLine": "Main", "StartTime1": 1, "EndTime1": ""}])");
    EXPECT_TRUE(leagues.GetData("Fair")->IsLimitedTime());
    EXPECT_TRUE(leagues.GetData("Bazaar")->IsLimitedTime() && leagues.GetData("Bazaar")->IsActive());
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("db_Leagues.json, row \"Bazaar\": StartTime1")));
}

TEST_F(CampaignTablesTest, ABoxWithoutATableLeavesTheOthersToTheirStars) {
    quests.LoadText(R"([{"QuestID": "One", "c1": "", "c2": "Kit_1", "c3": "Locker_1"}])");
    const auto* kit = GachaWeightDataManager::Instance().GetData("Kit_1");
    const auto* locker = GachaWeightDataManager::Instance().GetData("Locker_1");
    EXPECT_THAT(Quest("One").WeightsTables, ElementsAre(kit, kit, locker));

    const LogCapture log;
    FightCardLootDataManager& loot = FightCardLootDataManager::Instance();
    loot.LoadText(R"([{"TableID": "A", "BasicPull1": "", "BasicPull2": "Kit_1", "LootBox1": "", "LootBox2": "Kit_1",
                       "LootBox3": "Loker_1", "LootBox4": "Locker_1", "LootBox5": ""}])");
    EXPECT_THAT(loot.GetData("A")->Entries[0].BasicPull, ElementsAre("Kit_1"));
    EXPECT_THAT(loot.GetData("A")->Entries[0].LootBox, ElementsAre("Kit_1", "Kit_1", "Locker_1", "Locker_1"));
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("Loker_1")));
}

TEST_F(CampaignTablesTest, TheRoadGoesOnPastAQuestThatIsMissingOrInNoLeague) {
    const LogCapture log;
    quests.LoadText(R"([{"QuestID": "Q_Book_1_A_001", "a0": "League_Book_1_A"}, {"QuestID": "Q_Book_1_A_004"},
                        {"QuestID": "Q_Book_1_A_002", "a0": "League_Book_1_X"}])");
    EXPECT_THAT(CampaignRoute::GetNextQuests(Quest("Q_Book_1_A_001")), ElementsAre(&Quest("Q_Book_1_A_004")));
    const LeagueMap map(*MapNodeTemplateDataManager::Instance().GetData("League_Book_1_A"), 0);
    ASSERT_EQ(map.nodes.size(), 2u);
    EXPECT_EQ(map.nodes[0].roads.at(0).to, &map.nodes[1]);
}

TEST_F(CampaignTablesTest, ABadNodeCostsOnlyItselfAndACircleLeadsNowhere) {
    const LogCapture log;
    MapNodeTemplateData map;
    map.Populate({{"Q0", "Q_Book_1_A_001"}, {"Q1", "Q_Book_1_A_002"}, {"Q2", "Third"}});
    map.ReadLayout(ParseJsonOrThrow(R"([
        {"nid": "Bend", "nt": "Corner", "pt": "Main", "n2": "Q1"},
        {"nid": "Shed", "nt": "Shed", "pt": "Main"},
        {"nid": "Loop", "nt": "Corner", "pt": "Sub1", "n1": "Loop"},
        {"nid": "Q1", "nt": "Quest", "pt": "Main", "c": 9, "r": 400},
        {"nid": "Q0", "nt": "Quest", "pt": "Main", "c": 9, "r": 5, "n1": "Bend", "n2": "Loop"}])")
                       .as_array());
    EXPECT_EQ(map.Nodes.size(), 5u);
    EXPECT_EQ(map.FindNextQuestNode(map.Nodes[0], 0, 0), &map.Nodes[1]);
    EXPECT_EQ(map.FindNextQuestNode(map.Nodes[0], 1, 0), nullptr);
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("Shed"), HasSubstr("for Q1"), HasSubstr("for Q2")));
    EXPECT_EQ(LeagueMap(map, 0).nodes.size(), 2u) << "A quest outside the grid can still be fought.";
}

TEST(LeagueManagerTest, AListOfMapsIsDrawnByWeight) {
    QelRandom::SetSeed(1);
    std::map<std::string, int> drawn;
    for (int draw = 0; draw < 1000; ++draw) ++drawn[LeagueManager::DrawTemplateID("Town; 9|Cellar;0| Beach;1")];
    EXPECT_NEAR(drawn["Town"], 900, 40);
    EXPECT_EQ(drawn["Town"] + drawn["Beach"], 1000);
    EXPECT_EQ(LeagueManager::DrawTemplateID("Town;0|Beach;0"), "");
}

TEST(LeagueScheduleTest, AWindowIsTheSameOnEveryDayOfIt) {
    // The 7th of January 2030 is a Monday. An empty end stands for a league that is closed.
    const struct {
        const char *start, *end, *now, *endOfWindow, *nextStart;
    } cases[] = {
        {"Monday", "Friday", "2030-01-07 00:00", "2030-01-11", "2030-01-14"},
        {"Monday", "Friday", "2030-01-10 23:00", "2030-01-11", "2030-01-14"},
        {"Monday", "Friday", "2030-01-11 00:00", "", "2030-01-14"},
        {"friday,12:00", "Monday,06:30", "2030-01-13 09:00", "2030-01-14 06:30", "2030-01-18 12:00"},
        {"Friday,12:00", "Monday,06:30", "2030-01-11 11:59", "", "2030-01-11 12:00"},
        {"28", "3,12:00", "2030-01-02 00:00", "2030-01-03 12:00", "2030-01-28"},
        {"31", "2", "2030-02-28 01:00", "2030-03-02", "2030-03-31"},
        {"2030-01-05,8:00", "2030-01-09", "2030-01-01 00:00", "", "2030-01-05 08:00"},
        {"2030-01-05,8:00", "2030-01-09", "2030-01-08 00:00", "2030-01-09", ""},
        {"2030-01-05,8:00", "2030-01-09", "2031-01-08 00:00", "", ""},
        // Where one of both cannot be read, the other still counts.
        {"Friday,12:00", "Moonday", "2030-01-13 09:00", "2030-01-18 12:00", "2030-01-18 12:00"},
        {"15", "", "2030-01-13 09:00", "2030-01-15", "2030-01-15"},
        {"2030-01-05,8:00", "soon", "2030-01-04 00:00", "", "2030-01-05 08:00"},
        {"2030-01-05,8:00", "soon", "2030-02-01 00:00", "2031-01-05 08:00", ""},
        {"soon", "2030-01-09", "2030-01-08 00:00", "2030-01-09", ""},
        {"soon", "2030-01-09", "2030-01-10 00:00", "", ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(fmt::format("{} to {} at {}", c.start, c.end, c.now));
        LeagueSchedule schedule;
        schedule.AddWindow(c.start, c.end);
        const std::optional<StartEndTime> window = schedule.GetCurrent(At(c.now));
        EXPECT_EQ(window ? std::optional(window->EndTime) : std::nullopt, QZUtils::TryParseDateTime(c.endOfWindow));
        EXPECT_EQ(schedule.GetNextStartTime(At(c.now)), QZUtils::TryParseDateTime(c.nextStart));
    }
    LeagueSchedule unreadable;
    EXPECT_FALSE(unreadable.AddWindow("Fryday,12:00", "Monday"));
    EXPECT_EQ(unreadable.GetType(), QuestAvailabilityType::Always);
}

TEST(QuestBonusTest, ABonusRunsOnTheDaysBetweenItsEnds) {
    using namespace std::chrono;
    const QuestBonus weekend[] = {{QuestBonusType::BonusXp, Friday, hours(18), Sunday, hours(20)}};
    EXPECT_EQ(QuestBonus::GetBonusStatus(weekend, At("2030-01-13 18:01")).timeText, "1.5x Rank XP for 2:00");
    EXPECT_EQ(QuestBonus::GetBonusStatus(weekend, At("2030-01-11 17:00")).type, QuestBonusType::None);
}

}  // namespace
