#include <gmock/gmock.h>

#include "net/protocol/ChatRecords.h"
#include "net/protocol/Envelope.h"
#include "net/protocol/EventRecords.h"
#include "net/protocol/InventoryRecords.h"
#include "net/protocol/LevelRecords.h"
#include "net/protocol/MailRecords.h"
#include "net/protocol/PlayerNameRecords.h"
#include "net/protocol/ProfileRecords.h"
#include "net/protocol/RequestForm.h"
#include "net/protocol/StoreRecords.h"
#include "net/protocol/StoryRecords.h"
#include "net/protocol/TournamentRecords.h"
#include "social/factions/protocol/FactionRecords.h"
#include "social/factions/protocol/HealRequestRecords.h"
#include "support/DemoTables.h"

namespace {

template <class Reply>
Reply Read(std::string_view message) {
    return Envelope::Parse(fmt::format(R"({{"success": true, "data": [{}]}})", message)).value().Read<Reply>();
}

// Other servers leave out what the game can do without, put all entries into one list, and add what only others read.
TEST(ForeignRepliesTest, TheGameUnderstandsThem) {
    const DemoTables tables;
    EXPECT_FALSE(Read<PlayerAllianceMessage>("[201, 0, {}]").record.faction.IsReal());
    const FactionRecord record = Read<PlayerAllianceMessage>(R"([201, 0, {
        "syndicate_id": "f", "syndicate_name": "Socks", "syndicate_level": 1.9,
        "user_data": [{"id": "1", "rank": 1.0}, {"id": "2", "rank": "Officer"}]}])")
                                     .record;
    EXPECT_EQ(record.faction.Name, "Socks");
    EXPECT_EQ(record.faction.Level, 1);
    EXPECT_EQ(record.players.at(0).Role, "Leader");
    EXPECT_EQ(record.players.at(1).Role, "Officer");
    const auto odd = Read<PlayerAllianceMessage>(R"([201, 0, {"syndicate_id": "f", "syndicate_level": "high"}])");
    EXPECT_EQ(odd.record.faction.ID, "f");
    EXPECT_EQ(Read<AllianceEditedMessage>(R"([230, 0, "f", "influence", 7.5])").parameter, "influence");
    EXPECT_EQ(Read<HealRequestsMessage>(R"([266, 0, [{"wrestlerId": "CH_oma"}]])").own->at(0).wrestlerId, "CH_oma");
    EXPECT_FALSE(Read<HealRequestsMessage>(R"([266, 0, "odd", []])").own) << "It must not cost the others' requests.";
    const HealRequest help = Read<AcceptHealRequestRequest::Reply>(R"([4004, 0, {
        "UserId": "1", "progressCurrent": 2, "progressMax": 3, "helperPlayerId": "9"}])")
                                 .request;
    EXPECT_TRUE(help.WasHelpedBy("9") && !help.IsComplete());

    EXPECT_EQ(Read<PlayerProfileMessage>(R"([48, 0, [{"role": "Recruit"}]])").parts.size(), 1u);
    EXPECT_EQ(Read<NewMailMessage>(R"([300, 0, "Inbox", "m1", true, "Hello!", 5, {}])").date, 5);
    EXPECT_FALSE(FromWire<MailRecord>(ParseJsonOrThrow(R"({"mail_id": "m1", "location": "none"})")).location);
    EXPECT_EQ(Read<RegenerationTimersMessage>(R"([3083, 0, {"HealthPack": 5}])").times.at("HealthPack"), 5u);
    EXPECT_EQ(Read<RegenerationTimersMessage>(R"([3083, 0, ["HealthPack", 5, "SoftCurrency", 7]])").amounts.size(), 2u);
    EXPECT_EQ(Read<ContractClaimedMessage>(R"([3302, 0, 0, {"contract": "Week"}])").contract.contractId, "Week");
    for (const char* reply : {R"([14000, 0, ["SoftCurrency:5"]])", R"([14000, 0, "SoftCurrency:5"])"})
        EXPECT_EQ(Read<FinishStoryActionRequest::Reply>(reply).rewards.size(), 1u) << reply;
    EXPECT_EQ(Read<RoomHistoryRequest<ChatRoom::Faction>::Reply>(R"([15003, 0, {"key": "r", "history": ["{}"]}])")
                  .entries.size(),
              1u);

    EXPECT_EQ(Read<TournamentsMessage>(R"([2001, 0, [{"ID": "1"}, {"ID": "2"}]])").tournaments.size(), 2u);
    EXPECT_EQ(Read<TournamentPlayerMessage>(R"([2050, 0, {"elo": 7, "win_streak": "odd"}])").player.rankpoint, 7);
    EXPECT_EQ(Read<MailMessage>(R"([301, 0, "PVP", "{}"])").mails.size(), 1u) << "It does not say if that is all.";
    const auto opponents =
        Read<RequestOpponentsRequest::Reply>(R"([2005, 0, {"opponents": [{"loadout": "?"}, {"loadout": ""}]}])")
            .opponents;
    ASSERT_EQ(opponents.size(), 1u) << "The other cannot be read.";
    EXPECT_TRUE(opponents.at(0).wrestlerData.empty());
    using Board = GetLeaderboardRequest<LeaderboardType::Global>::Reply;
    const auto rows = Read<Board>(R"([2031, 0, {"lb": [{"name": "A", "rank": "first"}, {"name": "B"}]}])");
    EXPECT_EQ(rows.leaderboard.leaderboard.size(), 1u);
    const auto log =
        Read<GetBattleLogRequest::Reply>(R"([2080, 0, ["{\"win\": true, \"revenge_id\": \"r\"}"]])").entries;
    EXPECT_TRUE(FromWire<GRBattleLogEntry>(ParseJsonOrThrow(log.at(0))).defender);
    EXPECT_EQ(
        Read<RulesBasedEventsProgressMessage>(R"([3401, 0, [{"eventID": "a"}, {"eventID": "b"}]])").progress.size(),
        2u);

    const auto points = Read<EventProgressChangedMessage>(
        R"([3412, 0, {"eventID": "a", "event_points": {"win": "?", "pin": 2}, "bonus_points": [],
                      "claimable_milestones": ["x", 1]}])");
    EXPECT_EQ(points.progress.at(0).eventPoints.size(), 1u);
    EXPECT_EQ(points.progress.at(0).claimableMilestones, std::vector{1});

    const RequestForm start{{{"poster_id", ""}, {"level_id", "Level5"}}};
    EXPECT_EQ(start.Read<StartLevelRequest>().levelId, "Level5");
    EXPECT_EQ(Read<StartLevelRequest::Reply>(R"([8000, 0, {"current_streak": "2"}])").streak.size(), 1u);
    const LevelEndedMessage end = Read<LevelEndedMessage>(R"([8001, 0, true, [null, "{}"], [], 1, {}])");
    EXPECT_TRUE(end.won && !end.returnsHeart);
    EXPECT_EQ(end.rewards.size(), 1u);

    // What the server has done stays done, even if it says odd things about it.
    EXPECT_TRUE(Read<LevelEndedMessage>(R"([8001, 0, true, 5])").won);
    EXPECT_EQ(Read<SetPlayerNameRequest::Reply>("[17, 0, 7]").suggestion, "");
    EXPECT_EQ(Read<TournamentPlayerMessage>(R"([2050, 0, {"league_id": 5, "elo": 7}])").player.rankpoint, 7);
    EXPECT_TRUE(Read<ClaimRulesBasedEventMilestoneRewardRequest::Reply>("[3403, 0, []]").transaction.empty());
}

}  // namespace
