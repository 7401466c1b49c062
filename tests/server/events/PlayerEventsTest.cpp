#include "core/json/FieldReaders.h"
#include "core/params/MiscParams.h"
#include "modes/events/tables/RBEEventData.h"
#include "net/protocol/EventRecords.h"
#include "net/protocol/InventoryRecords.h"
#include "net/protocol/LevelRecords.h"
#include "net/protocol/MailRecords.h"
#include "net/protocol/PlayerNameRecords.h"
#include "server/HandlerTest.h"
#include "server/events/RunningEvents.h"
#include "server/frame/Deeds.h"
#include "social/factions/protocol/FactionRecords.h"

using testing::ElementsAre;
using testing::Field;
using testing::IsEmpty;
using testing::Pair;

namespace {

/// It is Monday noon: the pancake event has just begun, and runs until Thursday noon.
class PlayerEventsTest : public HandlerTest {
protected:
    /// The progress that a reply tells, by event.
    static std::map<std::string, EventProgressRecord> ListChanges(const Envelope& reply) {
        std::map<std::string, EventProgressRecord> changes;
        for (const YKMessageResponse& message : reply.messages) {
            if (message.type != EventProgressChangedMessage::type) continue;
            for (const EventProgressRecord& record : message.Read<EventProgressChangedMessage>().progress)
                changes[record.eventID] = record;
        }
        return changes;
    }

    void CountWins(int wins) {
        AsHandler([wins](Call& call) { Deeds::Tell(call, {"win", {}, wins}); });
    }
    std::string FoundFaction() {
        Give("SoftCurrency", MiscParams::AllianceCreateCost());
        const CreateAllianceRequest found{.name = "Tea and Slams", .symbol = "!!FACTION_LOGO_DUCK"};
        return Accept(Post(found)).Read<PlayerAllianceMessage>().record.faction.ID;
    }
    EventProgressRecord GetProgress(const std::string& eventId) {
        return Ask(GetRulesBasedEventProgressRequest{eventId}).progress;
    }
    /// The letters that an event has sent to the player, after its end.
    std::vector<MailRecord> ListMail(const std::string& eventId) {
        Ask(GetRulesBasedEventsRequest{});
        std::vector<MailRecord> letters;
        for (const std::string& text : Ask(GetMailRequest{MailboxNames::Inbox}).mails) {
            const auto mail = FromWire<MailRecord>(ParseJson(text).value());
            if (mail.id.starts_with("event-" + eventId)) letters.push_back(mail);
        }
        return letters;
    }

    EndLevelRequest PlayLevel(const std::string& levelId, bool won, JsonObject pieces, JsonObject matches = {}) {
        return {.attemptId = Ask(StartLevelRequest{.levelId = levelId}).attemptId,
                .levelId = levelId,
                .stars = won ? 3 : 0,
                .win = won,
                .playDetails = {{"blast_block_info", std::move(pieces)}, {"blast_combo_info", std::move(matches)}}};
    }
};

TEST_F(PlayerEventsTest, AWonLevelCountsOnce) {
    const EndLevelRequest lost = PlayLevel("Level1", false, {{"Red", "90"}});
    EXPECT_TRUE(ListChanges(Post(lost)).empty());

    const EndLevelRequest won = PlayLevel("Level1", true, {{"Red", "50"}}, {{"3", "20"}, {"5", "2"}, {"7", "1"}});
    const EventProgressRecord progress = ListChanges(Post(won))["Event_Pancakes"];
    EXPECT_EQ(progress.score, 20 + 3 * 5 + 3 * 4) << "The win, its stars, and the matches of five or more.";
    EXPECT_THAT(progress.bonusPoints, ElementsAre(Pair("BonusRed", 50)));
    EXPECT_TRUE(ListChanges(Post(won)).empty()) << "The same report came again.";

    const EndLevelRequest next = PlayLevel("Level2", true, {{"Red", "30"}});
    const EventProgressRecord later = ListChanges(Post(next))["Event_Pancakes"];
    EXPECT_EQ(later.score, progress.score + 20 + 3 * 5 + 15) << "The bonus objective is complete.";
    EXPECT_THAT(later.bonusPoints, ElementsAre(Pair("BonusBelts", 0)));
    EXPECT_THAT(later.claimableMilestones, ElementsAre(1001));
}

TEST_F(PlayerEventsTest, AnEventCanAskForThePowerOfOneWrestler) {
    Post(PlayLevel("Level1", true, {{"Red", "80"}}));
    Post(PlayLevel("Level2", true, {{"Power_ClearLine", "10"}}));
    Post(PlayLevel("Level3", true, {{"Blue", "80"}}));
    EndLevelRequest report = PlayLevel("Level4", true, {{"power_used", "1"}});
    report.wrestlerId = "CH_diva";
    EXPECT_THAT(ListChanges(Post(report))["Event_Pancakes"].bonusPoints, ElementsAre(Pair("BonusComet", 0)));
    report = PlayLevel("Level5", true, {{"power_used", "2"}});
    report.wrestlerId = "CH_comet_2";
    EXPECT_THAT(ListChanges(Post(report))["Event_Pancakes"].bonusPoints, ElementsAre(Pair("BonusComet", 2)));
}

TEST_F(PlayerEventsTest, AReportThatClaimsTheImpossibleIsCutShort) {
    const EndLevelRequest won = PlayLevel("Level1", true, {{"Red", "999999999"}}, {{"5", "999999999"}});
    EXPECT_LT(ListChanges(Post(won))["Event_Pancakes"].score, 10'000);
}

TEST_F(PlayerEventsTest, AMilestoneIsPaidOnceAndFeedsNoEvent) {
    Post(PlayLevel("Level1", true, {}, {{"5", "10"}}));
    const int coins = Ask(GetAllCurrencyRequest{}).amounts["SoftCurrency"];
    const ClaimRulesBasedEventMilestoneRewardRequest claim{"Event_Pancakes"};
    const Envelope reply = Post(claim);
    EXPECT_EQ(Ask(GetAllCurrencyRequest{}).amounts["SoftCurrency"], coins + 300);
    EXPECT_THAT(ListChanges(reply), ElementsAre(Pair("Event_Pancakes", testing::_)));
    EXPECT_THAT(ListChanges(reply)["Event_Pancakes"].claimableMilestones, IsEmpty());
    EXPECT_EQ(Post(claim).GetErrorCode(), ErrorCode::NotNow);
}

TEST_F(PlayerEventsTest, APosterCountsWhenItIsWonAndNotWhenALetterBringsIt) {
    Give("Mail_Poster_lobster");
    const auto letter = FromWire<MailRecord>(ParseJson(Ask(GetMailRequest{MailboxNames::Inbox}).mails[0]).value());
    EXPECT_THAT(ListChanges(Post(ClaimMailRewardsRequest{{letter.id}})), IsEmpty());
    EXPECT_THAT(GetProgress("Achievement_Posters").eventPoints, IsEmpty());
    Give("Poster_lobster");
    EXPECT_EQ(GetProgress("Achievement_Posters").eventPoints.size(), 1u);
}

TEST_F(PlayerEventsTest, TheMissionsChangeEveryDayAndTheLastOneCountsTheOthers) {
    const auto listMissions = [this] {
        std::set<std::string> missions;
        for (const JsonObject& row : Ask(GetRulesBasedEventsRequest{}).events) {
            if (QZUtils::LoadString(row, "EventType") == "Mission")
                missions.insert(QZUtils::LoadString(row, "EventID"));
        }
        return missions;
    };
    const std::set<std::string> today = listMissions();
    EXPECT_EQ(today.size(), 6u);
    // All of this finishes each mission that can be of the day.
    AsHandler([](Call& call) {
        for (const char* condition : {"win", "collectStars", "usePower", "levelSS", "winFirstAttempt", "gacha",
                                      "usePowerCombo", "winMaxStars", "item", "Talent", "battle"})
            Deeds::Tell(call, {condition, {}, 30});
        for (const char* piece : {"Red", "Blue"}) Deeds::Tell(call, {"block", {piece}, 100});
        Deeds::Tell(call, {.condition = "block", .count = 2, .comboLength = 5});
    });
    const auto progress = Ask(GetRulesBasedEventProgressRequest{"Mission_All"}).progress;
    EXPECT_EQ(progress.score, 5);
    EXPECT_EQ(progress.claimableMilestones.size(), 1u);

    now += std::chrono::hours(24);
    EXPECT_NE(listMissions(), today);
    EXPECT_EQ(Ask(GetRulesBasedEventProgressRequest{"Mission_All"}).progress.score, 0);
}

TEST_F(PlayerEventsTest, AMissionIsOfTheDayOnlyWhileItIsActiveAndWithinItsDates) {
    const Hold demoRows([] { RBEEventDataManager::Instance().Unload(); });
    RBEEventDataManager::Instance().LoadText(R"([
        {"EventID": "usual", "EventType": "Mission", "PointMethodGroup": "Mission_Win"},
        {"EventID": "off", "EventType": "Mission", "PointMethodGroup": "Mission_Win", "active": "false"},
        {"EventID": "later", "EventType": "Mission", "PointMethodGroup": "Mission_Win",
         "StartTime": "2030-01-08T00:00:00Z", "EndTime": "2030-01-09T00:00:00Z"},
        {"EventID": "weekly", "EventType": "Mission", "PointMethodGroup": "Mission_Win", "RepeatsWeekly": true,
         "StartTime": "2024-01-01T00:00:00Z", "EndTime": "2024-01-01T18:00:00Z"}])");
    const auto listMissions = [] {
        std::set<std::string> missions;
        for (const RunningEvent& running : ListRunningEvents()) missions.insert(running.event->ID);
        return missions;
    };
    EXPECT_THAT(listMissions(), ElementsAre("usual", "weekly"));
    now += std::chrono::hours(10);
    EXPECT_THAT(listMissions(), ElementsAre("usual", "weekly")) << "The missions of a day stay until it is over.";
    now += std::chrono::hours(14);
    EXPECT_THAT(listMissions(), ElementsAre("later", "usual"));
}

TEST_F(PlayerEventsTest, AnEventThatIsOverPaysByMailOnceAndMakesWayForTheNext) {
    CountWins(100);
    now += std::chrono::hours(72);
    Ask(GetRulesBasedEventsRequest{});
    EXPECT_THAT(ListMail("Event_Pancakes"), IsEmpty()) << "The last second belongs to the event.";

    now += std::chrono::seconds(1);
    const auto events = Ask(GetRulesBasedEventsRequest{}).events;
    EXPECT_EQ(QZUtils::LoadString(events.front(), "EventID"), "Event_Spotlight");
    Ask(GetRulesBasedEventsRequest{});
    EXPECT_THAT(ListMail("Event_Pancakes"),
                testing::UnorderedElementsAre(Field(&MailRecord::subject, "!!MAIL_EVENT_MILESTONES"),
                                              Field(&MailRecord::subject, "!!MAIL_EVENT_RANK")));
}

TEST_F(PlayerEventsTest, TheOthersScoreWhileTheEventLasts) {
    const auto addUp = [this] {
        int sum = 0;
        for (const EventStanding& standing :
             Ask(GetRulesBasedEventLeaderboardRequest{"Event_Pancakes"}).board.standings)
            sum += standing.score;
        return sum;
    };
    const int atNoon = addUp();
    now += std::chrono::hours(20);
    const int nextMorning = addUp();
    EXPECT_GT(nextMorning, atNoon);
    EXPECT_EQ(addUp(), nextMorning) << "Looking changes nothing.";
    now += std::chrono::hours(30);
    EXPECT_GT(addUp(), nextMorning);
}

TEST_F(PlayerEventsTest, ThePlayerStandsOnTheLeaderboardByName) {
    Ask(SetPlayerNameRequest{"Tess Tackle"});
    const auto standings = Ask(GetRulesBasedEventLeaderboardRequest{"Event_Pancakes"}).board.standings;
    const auto own = std::ranges::find(standings, player.id, &EventStanding::userId);
    ASSERT_NE(own, standings.end());
    EXPECT_EQ(own->name, "Tess Tackle");
}

TEST_F(PlayerEventsTest, AFactionScoresTogetherAndPaysEachMemberOnce) {
    const auto getProgress = [this] { return GetProgress("Event_Potluck"); };
    const ClaimRulesBasedEventMilestoneRewardRequest claim{"Event_Potluck"};
    now += std::chrono::hours(4 * 24);
    CountWins(10);
    EXPECT_EQ(getProgress().score, 0) << "He was in no faction.";

    const Player founder = player;
    const std::string factionId = FoundFaction();
    CountWins(6);
    player = LogIn("guest");
    EXPECT_EQ(ListChanges(Post(JoinAllianceRequest{factionId}))["Event_Potluck"].score, 6 * 20);
    CountWins(5);
    for (const Player& each : {founder, Player(player)}) {
        player = each;
        EXPECT_EQ(getProgress().score, 11 * 20);
        EXPECT_EQ(Post(claim).GetErrorCode(), 0);
        EXPECT_EQ(Post(claim).GetErrorCode(), ErrorCode::NotNow);
    }

    Accept(Post(LeaveAllianceRequest{}));
    EXPECT_EQ(getProgress().score, 0);
    player = founder;
    EXPECT_EQ(getProgress().score, 11 * 20) << "What he has scored stays.";

    CountWins(15);
    now += std::chrono::hours(24);
    Ask(GetRulesBasedEventsRequest{});
    EXPECT_THAT(ListMail("Event_Potluck"), testing::Contains(Field(&MailRecord::subject, "!!MAIL_EVENT_MILESTONES")))
        << "The faction has reached one more.";
}

TEST_F(PlayerEventsTest, WhatAFactionReachesIsForThoseWhoHaveScoredForIt) {
    now += std::chrono::hours(4 * 24);
    const Player founder = player;
    const std::string factionId = FoundFaction();
    CountWins(15);
    const Player idler = player = LogIn("idler");
    Accept(Post(JoinAllianceRequest{factionId}));
    EXPECT_EQ(GetProgress("Event_Potluck").score, 15 * 20);
    EXPECT_THAT(GetProgress("Event_Potluck").claimableMilestones, IsEmpty());

    // The founder goes over to a faction that will reach the second milestone, and wins once for it.
    player = founder;
    Accept(Post(LeaveAllianceRequest{}));
    Accept(Post(JoinAllianceRequest{"club_open"}));
    CountWins(1);
    now += std::chrono::hours(19);
    EXPECT_GT(GetProgress("Event_Potluck").score, 500);
    EXPECT_THAT(GetProgress("Event_Potluck").claimableMilestones, ElementsAre(1301));

    now += std::chrono::hours(2);
    const std::vector<MailRecord> letters = ListMail("Event_Potluck");
    ASSERT_EQ(letters.size(), 1u);
    EXPECT_EQ(WriteJson(letters[0].customData->at("rewards")), R"(["SoftCurrency:500"])");
    player = idler;
    EXPECT_THAT(ListMail("Event_Potluck"), IsEmpty());
}

}  // namespace
