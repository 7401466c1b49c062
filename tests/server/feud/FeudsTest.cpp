#include "core/params/MiscParams.h"
#include "core/tables/ContentFolder.h"
#include "net/protocol/FeudRecords.h"
#include "net/protocol/FightRecords.h"
#include "net/protocol/HealingRecords.h"
#include "net/protocol/MailRecords.h"
#include "net/protocol/ProfileRecords.h"
#include "server/GameServer.h"
#include "server/HandlerTest.h"
#include "server/factions/Factions.h"
#include "server/feud/FeudScore.h"
#include "server/feud/Feuds.h"
#include "server/frame/ToldDeeds.h"
#include "server/players/People.h"
#include "server/profile/StoredPlayer.h"
#include "server/realtime/Presence.h"
#include "social/feud/tables/FactionFeudData.h"
#include "superstars/rules/WrestlerItem.h"

using namespace std::chrono_literals;
using testing::Contains;
using testing::HasSubstr;

namespace {

/// The player is in a faction of the cast, and has three superstars in his line-ups. The clock stands where a feud is
/// announced.
class FeudsTest : public HandlerTest {
protected:
    FeudsTest() {
        Prepare();
        Ask(JoinAllianceRequest{"club_open"});
    }
    /// The next test has the feuds of the demo again.
    ~FeudsTest() override { FactionFeudDataManager::Instance().Unload(); }

    void Prepare() {
        SaveFeudRosterRequest roster;
        AsHandler([&](Call& call) {
            for (const char* id : {"CH_comet", "CH_diva", "CH_yeti"}) {
                StoredPlayer& owner = StoredPlayer::Of(call);
                const WrestlerData& form = *WrestlerDataManager::Instance().GetData(id);
                if (!owner.FindWrestlerOfGroup(form.SSGroupID)) owner.AddWrestler(form);
                roster.wrestlerIds.push_back({id});
            }
        });
        Ask(roster);
    }

    FeudStateMessage Wait(std::chrono::seconds time) {
        now += time;
        server->Tick();
        return Ask(GetFeudStateRequest());
    }

    FeudRunRecord GetRun() {
        FeudRunRecord run;
        AsHandler([&](Call& call) { run = call.State<StoredFeud>("").run; });
        return run;
    }

    std::string GetPhase(const FeudStateMessage& state) {
        const int64_t time = QZUtils::EpochTime(now);
        if (time < GetRun().startTime) return "Preparation";
        if (time >= GetRun().endTime) return "Over";
        if (*state.opponentTeam) return "Brawl";
        if (*state.currentTeam) return "Search";
        return *state.pendingTeam ? "Open" : "Closing";
    }

    /// The same before and after its end.
    static std::string GetBrawl(const std::optional<FeudTeamRecord>& team) {
        if (!team || team->brawlStartTime < 0) return "";
        return fmt::format("{}-{}-{}", team->feudId, team->opponentTeamId, team->searchStartTime);
    }

    JsonArray GetWrestlers() {
        JsonArray records;
        AsHandler([&](Call& call) { records = StoredPlayer::Of(call).GetWrestlerRecords(); });
        return records;
    }
};

// He joins every brawl that he can. Nothing happens between his requests, which come at different distances; so each
// has to catch up.
TEST_F(FeudsTest, FiftyFeudsEndAndLeaveNothingBehind) {
    const JsonArray wrestlers = GetWrestlers();
    std::set<std::string> brawls, feuds;
    std::string openBrawl;
    for (int step = 0; feuds.size() < 51; ++step) {
        now += std::chrono::seconds(5 + step % 25);
        const FeudStateMessage state = Ask(GetFeudStateRequest());
        ASSERT_TRUE(state.feud);
        const bool isNew = feuds.insert(GetRun().id).second;
        EXPECT_TRUE(!isNew || (GetPhase(state) == "Preparation" && !*state.previousTeam));
        const std::string brawl = GetBrawl(*state.currentTeam);
        if (brawl != openBrawl && !openBrawl.empty()) {
            EXPECT_EQ(GetBrawl(*state.previousTeam), openBrawl);
            EXPECT_TRUE(brawls.insert(openBrawl).second) << "It has ended twice";
        }
        openBrawl = brawl;
        if (GetPhase(state) == "Open" && (*state.pendingTeam)->empty()) Ask(JoinFeudTeamRequest());
        if (GetPhase(state) != "Over") continue;
        EXPECT_TRUE(GetRun().isOver);
        AsHandler([](Call& call) {
            EXPECT_TRUE(call.State<StoredFeud>("").activeFactions.empty());
            EXPECT_TRUE(call.State<FeudBooking>().groupIds.empty());
            for (const CastMember* member : Cast::Instance().GetDatabase())
                EXPECT_TRUE(call.State<StoredFeudTeam>(member->FactionID).attacks.empty());
        });
    }
    EXPECT_GT(brawls.size(), 75u);
    EXPECT_EQ(GetWrestlers(), wrestlers);
}

TEST_F(FeudsTest, TheNextFeudIsAnnouncedOnceTheOneBeforeIsOver) {
    std::string feuds = ContentFolder::Demo().ReadTable("db_FactionWars.json").value();
    feuds.replace(feuds.find("00:10:00"), 8, "00:08:00");
    FactionFeudDataManager::Instance().LoadText(feuds);
    Wait(28min + 30s);
    EXPECT_EQ(GetRun().feudId, "Feud_Pies");
    EXPECT_EQ(Wait(30s).feud->at("Name"), "!!FEUD_PILLOWS");
}

TEST_F(FeudsTest, AScheduledFeudTakesPlaceOnlyThenAndTheOthersMakeRoom) {
    const struct {
        std::chrono::seconds timeOnSaturday;
        std::string feudId;
        bool isOver;
    } cases[] = {{19h + 51min, "Feud_Pillows", false}, {20h + 1s, "Feud_Slippers", false},
                 {20h + 8min, "Feud_Slippers", false}, {20h + 9min + 30s, "Feud_Slippers", true},
                 {20h + 10min, "Feud_Pillows", false}, {24h + 20h, "Feud_Pies", false}};
    const DateTime saturday = std::chrono::sys_days(std::chrono::year(2030) / 1 / 12);
    for (const auto& [time, feudId, isOver] : cases) {
        SCOPED_TRACE(time);
        now = saturday + time;
        Ask(GetFeudStateRequest());
        EXPECT_EQ(GetRun().feudId, feudId);
        EXPECT_EQ(GetRun().isOver, isOver);
    }
}

TEST_F(FeudsTest, TheGameHearsWhenTheNextFeudStarts) {
    const auto getNextStart = [this](std::chrono::seconds timeOnSaturday) {
        now = std::chrono::sys_days(std::chrono::year(2030) / 1 / 12) + timeOnSaturday;
        return QZUtils::LoadString(*Ask(GetFeudStateRequest()).feud, FactionFeudData::nextStartColumn, "");
    };
    EXPECT_EQ(getNextStart(12h + 8min), "2030-01-12T12:10:30Z");
    EXPECT_EQ(getNextStart(12h + 18min), "2030-01-12T12:20:30Z") << "The round begins again.";
    EXPECT_EQ(getNextStart(19h + 58min), "2030-01-12T20:00:30Z") << "The scheduled one takes the place of a turn.";
    EXPECT_EQ(getNextStart(20h + 8min), "2030-01-12T20:10:30Z");
    FactionFeudDataManager::Instance().LoadText(R"([
        {"FactionWarID": "Once", "schedules": [["2030-01-19T10:00", "2030-01-19T12:00", false]]}])");
    EXPECT_EQ(getNextStart(7 * 24h + 11h), "");
}

TEST_F(FeudsTest, FeudsWhoseTimesMeetTakePlaceOneAfterTheOther) {
    FactionFeudDataManager::Instance().LoadText(R"([
        {"FactionWarID": "Turn", "PrepTime": "2030-01-12T09:00", "StartTime": "2030-01-12T09:00", "EndTime": "2030-01-12T10:00"},
        {"FactionWarID": "Short", "schedules": [["2030-01-12T10:00", "2030-01-12T12:00", true]]},
        {"FactionWarID": "Long", "schedules": [["2030-01-12T10:00", "2030-01-12T14:00", true]]}])");
    // In the end, somebody sets the clock right.
    const std::pair<std::chrono::hours, std::string> cases[] = {
        {9h, "Turn"}, {10h, "Short"}, {12h, "Long"}, {7 * 24h + 11h, "Short"}, {11h, "Short"}, {9h, "Turn"}};
    for (const auto& [time, feudId] : cases) {
        SCOPED_TRACE(time);
        now = std::chrono::sys_days(std::chrono::year(2030) / 1 / 12) + time;
        Ask(GetFeudStateRequest());
        EXPECT_EQ(GetRun().feudId, feudId);
        EXPECT_GT(GetRun().endTime, QZUtils::EpochTime(now));
    }
}

TEST_F(FeudsTest, ATeamFromAClockThatWasAheadLetsItsSuperstarsGo) {
    now += 5min;
    Ask(JoinFeudTeamRequest());
    now -= 3min;
    EXPECT_EQ(GetPhase(Ask(GetFeudStateRequest())), "Open");
    AsHandler([](Call& call) { EXPECT_TRUE(call.State<FeudBooking>().groupIds.empty()); });
    Ask(JoinFeudTeamRequest());
    EXPECT_TRUE(*Wait(30s).opponentTeam);
}

TEST_F(FeudsTest, WhoeverKeepsComingAndGoingKeepsNobodyFromFighting) {
    const Player self = std::exchange(player, LogIn("ben"));
    const Player ben = player;
    Prepare();
    Ask(JoinAllianceRequest{"club_open"});
    player = self;
    while (GetPhase(Wait(1s)) != "Open") continue;
    Ask(JoinFeudTeamRequest());
    for (int second = 0; second < 70; ++second) {
        player = ben;
        Post(JoinFeudTeamRequest());
        Post(LeaveFeudTeamRequest());
        player = self;
        Wait(1s);
    }
    EXPECT_EQ(GetPhase(Ask(GetFeudStateRequest())), "Brawl");
}

TEST_F(FeudsTest, WhoeverHasNoLineupsIsInvitedOnlyWhileHeCanStillPickThem) {
    const Player self = std::exchange(player, LogIn("ben"));
    Ask(JoinAllianceRequest{"club_open"});
    EXPECT_EQ(GetPhase(Wait(1min)), "Open");
    Wait(std::chrono::seconds(GetRun().endTime - QZUtils::EpochTime(now)) - 3min);
    EXPECT_EQ(GetPhase(Ask(GetFeudStateRequest())), "Closing");
    Prepare();
    EXPECT_EQ(GetPhase(Ask(GetFeudStateRequest())), "Open") << "He has been quick";
    player = self;
    EXPECT_EQ(GetPhase(Ask(GetFeudStateRequest())), "Open");
}

TEST_F(FeudsTest, AFeudMayHaveFewerLineups) {
    FactionFeudDataManager::Instance().LoadText(
        ReplaceAll(ContentFolder::Demo().ReadTable("db_FactionWars.json").value(), "Slots_Feud_3", ""));
    now += 1min;
    EXPECT_EQ(Post(SaveFeudRosterRequest{.wrestlerIds = {{}, {}, {"CH_yeti"}}}).GetErrorCode(), ErrorCode::BadRequest);
    Ask(SaveFeudRosterRequest{.wrestlerIds = {{"CH_comet", "CH_diva"}, {"CH_yeti"}}});
    Ask(JoinFeudTeamRequest());
    const FeudStateMessage brawl = Wait(30s);
    ASSERT_TRUE(*brawl.opponentTeam);
    for (const auto& team : {brawl.currentTeam, brawl.opponentTeam}) {
        for (const auto& [member, lineups] : team->value().lineups) EXPECT_EQ(lineups.size(), 2u) << member;
    }
}

TEST_F(FeudsTest, EachStarOfABeatenWrestlerCounts) {
    const FactionFeudData& feud = *FactionFeudDataManager::Instance().GetData(0);
    const auto getPoints = [&](int stars) { return FeudScore{.defeatedRarities = {stars}}.GetPoints(feud, 0); };
    for (int stars = 1; stars <= 5; ++stars) EXPECT_GT(getPoints(stars), getPoints(stars - 1)) << stars;
    EXPECT_EQ(getPoints(6), getPoints(5)) << "No rule names so many stars";
}

class BrawlTest : public FeudsTest {
protected:
    BrawlTest() {
        std::swap(player, ben);
        Prepare();
        Ask(JoinAllianceRequest{"club_open"});
        now += 1min;
        Ask(JoinFeudTeamRequest());
        std::swap(player, ben);
        Ask(JoinFeudTeamRequest());
        brawl = Wait(8s);
    }

    const FeudTeamRecord& GetRivals() const { return brawl.opponentTeam->value(); }
    /// Of the other team's first member.
    static const FeudLineupRecord& GetTarget(const FeudStateMessage& state, size_t slot) {
        const FeudTeamRecord& rivals = state.opponentTeam->value();
        return rivals.lineups.at(rivals.memberIds.at(0)).at(slot);
    }
    static FeudClaim GetClaim(const FeudStateMessage& state, size_t slot) {
        const std::string& owner = state.opponentTeam->value().memberIds.at(0);
        const auto claims = FromWire<std::map<std::string, std::map<std::string, FeudClaim>>>(
            state.progress->at(FeudStateMessage::claimsKey));
        if (!claims.contains(owner)) return {};
        const auto claim = claims.at(owner).find(GetTarget(state, slot).id);
        return claim == claims.at(owner).end() ? FeudClaim() : claim->second;
    }
    int64_t GetBrawlEnd() {
        int64_t end = 0;
        AsHandler([&](Call& call) { end = call.State<StoredFeudTeam>("club_open").team.brawlEndTime; });
        return end;
    }
    std::string GetOwnLineupId(size_t slot) const { return FeudLineupRecord::MakeId(player.id, slot); }
    /// On a line-up of the other team's first member, with the player's first one.
    ClaimOpponentRequest MakeClaim(size_t slot) const {
        return {GetRivals().memberIds.at(0), GetTarget(brawl, slot).id, GetOwnLineupId(0)};
    }
    /// The fights of the player's team, without anything else happening meanwhile.
    void BeginEarlier(int seconds) {
        AsHandler([&](Call& call) {
            for (FeudAttack& attack : call.State<StoredFeudTeam>("club_open").attacks) attack.beginTime -= seconds;
        });
    }
    static int GetHealth(const FeudLineupRecord& lineup) {
        return QZUtils::LoadInt(*lineup.characters.at(0), "CurrentHP");
    }
    /// The player's team is about to find its next opponent. Ben has founded a faction, whose id is returned, and
    /// leaves it while its team is looking for one, too. A mate may stay behind, who is not in that team.
    std::string LeaveInTheLastSecond(bool hasMate) {
        Wait(std::chrono::seconds(GetBrawlEnd() - QZUtils::EpochTime(now)) + 1s);
        Ask(JoinFeudTeamRequest());
        Wait(9s);
        const Player self = std::exchange(player, ben);
        Ask(LeaveAllianceRequest());
        Give("SoftCurrency", MiscParams::AllianceCreateCost());
        const CreateAllianceRequest request{.name = "One", .symbol = "!!FACTION_LOGO_DUCK"};
        std::string id = Ask(request).record.faction.ID;
        Ask(JoinFeudTeamRequest());
        AsHandler([&](Call& call) { call.State<StoredFeudTeam>(id).team.searchStartTime = QZUtils::EpochTime(now); });
        if (hasMate) {
            player = LogIn("mate");
            Ask(JoinAllianceRequest{id});
            player = ben;
        }
        Ask(LeaveAllianceRequest());
        player = self;
        return id;
    }

    /// Another member of the player's faction.
    Player ben = LogIn("ben");
    FeudStateMessage brawl;
};

TEST_F(BrawlTest, OneFightsWhatOneHasClaimed) {
    ASSERT_TRUE(*brawl.opponentTeam);
    EXPECT_EQ(brawl.currentTeam->value().memberIds.size(), 3u);
    const FeudLineupRecord target = GetTarget(brawl, 0);
    const StartMatchRequest start{.wrestlerIds = {{"CH_comet", {}}}, .matchType = "ff"};
    EXPECT_EQ(Post(start).GetErrorCode(), ErrorCode::NoClaim);
    Ask(MakeClaim(0));
    const FeudClaim claim = GetClaim(Ask(GetFeudStateRequest()), 0);
    EXPECT_EQ(claim.memberId, player.id);
    EXPECT_EQ(claim.lineupId, GetOwnLineupId(0));
    std::swap(player, ben);
    EXPECT_EQ(Post(MakeClaim(0)).GetErrorCode(), ErrorCode::LineupIsTaken);
    std::swap(player, ben);

    EXPECT_EQ(Post(StartMatchRequest{.wrestlerIds = {{"CH_diva", {}}}, .matchType = "ff"}).GetErrorCode(),
              ErrorCode::BadRequest);
    const auto started = Ask(start);
    const int health = QZUtils::LoadInt(started.wrestlers.at(0).as_object(), "CurrentHP");
    const std::string opponentId = QZUtils::LoadString(*target.characters.at(0), "ID");
    BeginEarlier(10);
    const auto ended = Ask(EndMatchRequest{.matchType = "ff",
                                           .wrestlerIds = {"CH_comet"},
                                           .damageList = {health / 2},
                                           .win = 0,
                                           .opponentDamageList = {0.5f},
                                           .opponentWrestlerIds = {{opponentId}},
                                           .fourMatches = 1,
                                           .fiveMatches = 2});
    EXPECT_EQ(ended.results.at(2).at("FW_GemMatchBonus"), 7) << "A match of five counts three times";
    const FeudStateMessage after = Ask(GetFeudStateRequest());
    EXPECT_FALSE(GetClaim(after, 0).isClaimed);
    EXPECT_NEAR(GetHealth(GetTarget(after, 0)), GetHealth(target) / 2, 2);
    const FeudTeamRecord& team = after.currentTeam->value();
    EXPECT_NEAR(GetHealth(team.lineups.at(player.id).at(0)), health - health / 2, 2);
    const int score = team.memberScores.at(std::ranges::find(team.memberIds, player.id) - team.memberIds.begin());
    EXPECT_GE(score, 10);
    EXPECT_EQ(ended.results.at(1), score);
    EXPECT_EQ(after.playerWarScore, score);
    EXPECT_EQ(after.memberStandings->at(0).score, score);
}

TEST_F(BrawlTest, NobodyMatchesFasterThanTheBoardAllows) {
    const auto score = [&](std::chrono::seconds duration, int fours, int fives) {
        Ask(MakeClaim(0));
        Ask(StartMatchRequest{.wrestlerIds = {{"CH_comet", {}}}, .matchType = "ff"});
        now += duration;
        const EndMatchRequest report{.matchType = "ff", .fourMatches = fours, .fiveMatches = fives};
        return Ask(report).results.at(1).as_int64();
    };
    EXPECT_EQ(score(0s, 200, 200), 0);
    EXPECT_EQ(score(20s, 200, 200), score(20s, 0, 20));
}

TEST_F(BrawlTest, NobodyBeatsALineupInNoTime) {
    const FeudLineupRecord target = GetTarget(brawl, 0);
    const auto fight = [&](int seconds) {
        Ask(MakeClaim(0));
        Ask(StartMatchRequest{.wrestlerIds = {{"CH_comet", {}}}, .matchType = "ff"});
        BeginEarlier(seconds);
        Ask(EndMatchRequest{.matchType = "ff",
                            .wrestlerIds = {"CH_comet"},
                            .damageList = {50},
                            .opponentDamageList = {0},
                            .opponentWrestlerIds = {{QZUtils::LoadString(*target.characters.at(0), "ID")}}});
        return Ask(GetFeudStateRequest());
    };
    const auto getOwn = [&](const FeudStateMessage& state) {
        return GetHealth(state.currentTeam->value().lineups.at(player.id).at(0));
    };
    const FeudStateMessage early = fight(5);
    EXPECT_EQ(GetHealth(GetTarget(early, 0)), GetHealth(target));
    EXPECT_LT(getOwn(early), getOwn(brawl)) << "Whoever gives up at once is hurt all the same";
    EXPECT_EQ(GetHealth(GetTarget(fight(10), 0)), 0);
}

TEST_F(BrawlTest, AFightThatIsNotForWhatOneHasClaimedNowBringsNothing) {
    Ask(MakeClaim(0));
    Ask(StartMatchRequest{.wrestlerIds = {{"CH_comet", {}}}, .matchType = "ff"});
    Ask(MakeClaim(1));
    Ask(ReleaseOpponentRequest{MakeClaim(0).opponentId, MakeClaim(0).opponentLineupId});
    EXPECT_TRUE(GetClaim(Ask(GetFeudStateRequest()), 1).isClaimed) << "A late release ends a newer claim";
    EXPECT_EQ(Ask(EndMatchRequest{.matchType = "ff", .win = 1, .fourMatches = 10}).results.at(1), 0);
    Ask(ReleaseOpponentRequest{MakeClaim(1).opponentId, MakeClaim(1).opponentLineupId});
    EXPECT_FALSE(GetClaim(Ask(GetFeudStateRequest()), 1).isClaimed);
}

TEST_F(BrawlTest, NobodyElseWoundsWhomAPlayerFights) {
    const ClaimOpponentRequest claim = MakeClaim(0);
    Ask(claim);
    AsHandler([&](Call& call) {
        StoredFeudTeam& rivals = call.State<StoredFeudTeam>(GetRivals().factionId);
        rivals.attacks = {{claim.opponentId, claim.opponentLineupId, GetOwnLineupId(1), QZUtils::EpochTime(now)}};
    });
    const FeudStateMessage after = Wait(1s);
    EXPECT_EQ(GetHealth(GetTarget(after, 0)), GetHealth(GetTarget(brawl, 0)));
    EXPECT_GT(after.opponentTeam->value().memberScores.at(0), 0);

    // The player's own line-up is in a fight with a player of the other team.
    AsHandler([&](Call& call) {
        StoredFeudTeam& rivals = call.State<StoredFeudTeam>(GetRivals().factionId);
        rivals.attacks = {{.attackerId = "a player", .targetId = claim.ownLineupId, .beginTime = 1}};
    });
    const auto getOwn = [&](const FeudStateMessage& state) {
        return GetHealth(state.currentTeam->value().lineups.at(player.id).at(0));
    };
    Ask(StartMatchRequest{.wrestlerIds = {{"CH_comet", {}}}, .matchType = "ff"});
    Ask(EndMatchRequest{.matchType = "ff", .wrestlerIds = {"CH_comet"}, .damageList = {1'000'000}});
    EXPECT_EQ(getOwn(Ask(GetFeudStateRequest())), getOwn(after));
}

TEST_F(BrawlTest, AFightThatHasBegunCountsWhenTheBrawlIsOver) {
    Ask(MakeClaim(0));
    Ask(StartMatchRequest{.wrestlerIds = {{"CH_comet", {}}}, .matchType = "ff"});
    AsHandler([&](Call& call) {
        StoredFeudTeam& rivals = call.State<StoredFeudTeam>(GetRivals().factionId);
        for (FeudMemberRecord& rival : rivals.team.members) {
            for (FeudLineupRecord& lineup : rival.lineups) lineup.characters.clear();
        }
    });
    EXPECT_TRUE(*Wait(1s).opponentTeam) << "All others are beaten";
    Wait(std::chrono::seconds(GetBrawlEnd() - QZUtils::EpochTime(now)) + 50s);
    const ToldDeeds told;
    EXPECT_GE(Ask(EndMatchRequest{.matchType = "ff", .win = 1, .fourMatches = 10}).results.at(1).as_int64(), 10);
    EXPECT_GE(told["addWarscore"], 10);
    EXPECT_EQ(told["win"], 1);
    EXPECT_FALSE(*Wait(1s).opponentTeam);
}

TEST_F(BrawlTest, AFightCountsWhenItsOpponentHasLeftHisFaction) {
    const std::string rival = GetRivals().memberIds.at(0);
    const auto isThere = [&](const FeudStateMessage& state) {
        return std::ranges::count(state.opponentTeam->value().memberIds, rival) > 0;
    };
    Ask(MakeClaim(0));
    Ask(StartMatchRequest{.wrestlerIds = {{"CH_comet", {}}}, .matchType = "ff"});
    AsHandler([&](Call& call) { call.State<StoredMember>(rival).profile.AllianceID.clear(); });
    EXPECT_TRUE(isThere(Wait(10s)));
    EXPECT_GE(Ask(EndMatchRequest{.matchType = "ff", .win = 1, .fourMatches = 10}).results.at(1).as_int64(), 10);
    EXPECT_FALSE(isThere(Wait(2s)));
}

TEST_F(BrawlTest, WhoeverLeavesTheGameInAFightGivesItUp) {
    const auto fight = [&] {
        Ask(MakeClaim(0));
        Ask(StartMatchRequest{.wrestlerIds = {{"CH_comet", {}}}, .matchType = "ff"});
    };
    const auto holdsClaim = [&](const FeudStateMessage& state) { return GetClaim(state, 0).memberId == player.id; };
    fight();
    EXPECT_TRUE(holdsClaim(Wait(1s)));
    Ask(GetClientDataRequest());
    EXPECT_FALSE(holdsClaim(Wait(1s))) << "The game has started anew";

    fight();
    AsHandler([&](Call& call) { Presence::Note(call.db, player.id, false); });
    EXPECT_TRUE(holdsClaim(Wait(40s)));
    EXPECT_FALSE(holdsClaim(Wait(10s)));

    // Some networks let no live channel through.
    fight();
    EXPECT_TRUE(holdsClaim(Wait(50s)));
}

TEST_F(BrawlTest, WhoeverIsInATeamFightsNowhereElseUntilTheBrawlIsOver) {
    EXPECT_EQ(Post(LeaveFeudTeamRequest()).GetErrorCode(), ErrorCode::FeudTeamIsClosed);
    EXPECT_EQ(Post(SaveFeudRosterRequest()).GetErrorCode(), ErrorCode::NotNow);
    const StartMatchRequest campaign{.wrestlerIds = {{"CH_comet", {}}}, .questId = "Q_Book_1_A_001"};
    EXPECT_LT(Post(campaign).GetErrorCode(), 0);
    EXPECT_EQ(Post(HealWrestlerMaxRequest{"CH_comet"}).GetErrorCode(), ErrorCode::NotNow);

    // A fight that a crash has cut short does not stand in the way of the next one.
    for (const size_t slot : {1, 0}) {
        Ask(MakeClaim(slot));
        Ask(StartMatchRequest{.wrestlerIds = {{"CH_comet", {}}}, .matchType = "ff"});
    }
    // A fight that is still running when time is up may be reported a little later.
    now = QZUtils::EpochToDateTime(GetBrawlEnd());
    EXPECT_TRUE(*Wait(5s).opponentTeam);
    EXPECT_EQ(Post(MakeClaim(1)).GetErrorCode(), ErrorCode::BrawlIsOver);
    const FeudStateMessage after = Wait(60s);
    EXPECT_FALSE(*after.opponentTeam);
    EXPECT_EQ(GetBrawl(*after.previousTeam), GetBrawl(*brawl.currentTeam));
    EXPECT_EQ(Ask(EndMatchRequest{.matchType = "ff", .win = 1}).results.at(1), 0);
    EXPECT_GE(Post(campaign).GetErrorCode(), 0);
}

TEST_F(BrawlTest, NobodyStaysInATeamWhenTheTablesLoseAllFeuds) {
    FactionFeudDataManager::Instance().LoadText("[]");
    EXPECT_FALSE(*Wait(1s).currentTeam);
    const StartMatchRequest campaign{.wrestlerIds = {{"CH_comet", {}}}, .questId = "Q_Book_1_A_001"};
    EXPECT_GE(Post(campaign).GetErrorCode(), 0);
}

TEST_F(BrawlTest, AFactionThatIsGoneIsNoOpponent) {
    const std::string gone = LeaveInTheLastSecond(false);
    const FeudStateMessage next = Wait(1s);
    ASSERT_TRUE(*next.opponentTeam);
    EXPECT_NE((*next.opponentTeam)->factionId, gone);
}

TEST_F(BrawlTest, ATeamThatEverybodyHasLeftIsNoOpponent) {
    const std::string empty = LeaveInTheLastSecond(true);
    const FeudStateMessage next = Wait(1s);
    ASSERT_TRUE(*next.opponentTeam);
    EXPECT_NE((*next.opponentTeam)->factionId, empty);
}

TEST_F(FeudsTest, LineupsFromAFeudWithLargerSlotsAreCutShort) {
    AsHandler([&](Call& call) { call.State<StoredFeudRoster>().groupIds[0].resize(9); });
    now += 1min;
    Ask(JoinFeudTeamRequest());
    const FeudStateMessage state = Ask(GetFeudStateRequest());
    const JsonValue& lineups = state.pendingTeam->value().at(player.id);
    EXPECT_EQ(FromWire<std::vector<FeudLineupRecord>>(lineups).at(0).characters.size(), 2u);
}

TEST_F(FeudsTest, TheBestFactionsWinTrophiesAndThoseWhoHaveScoredALetter) {
    Player idle = LogIn("idle");
    std::swap(player, idle);
    Ask(JoinAllianceRequest{"club_open"});
    std::swap(player, idle);
    now += 1min;
    Ask(JoinFeudTeamRequest());
    AsHandler([&](Call& call) { call.State<StoredFeud>("").playerScores["club_open" + player.id] = 1000; });
    AsHandler([&](Call& call) { call.State<StoredFeud>("").factionScores["club_open"] = 5000; });
    const FeudStateMessage end = Wait(8min);
    EXPECT_EQ(end.previousFactionStandings->at(0).score, end.factionWarScore);
    const auto faction = Ask(GetPlayerAllianceRequest()).record.faction;
    EXPECT_EQ(faction.FactionFeudTrophy, "Trophy_Gold");
    EXPECT_THAT(Ask(GetMailRequest{MailboxNames::Feuds}).mails, Contains(HasSubstr("!!MAIL_FEUD_PRIZE")));

    // While the next feud is prepared, players can still learn how this one has ended.
    const FeudStateMessage next = Wait(65s);
    EXPECT_NE(next.feud, end.feud);
    EXPECT_EQ(next.previousFeud, end.feud);
    EXPECT_EQ(next.previousFactionStandings->size(), end.previousFactionStandings->size());
    player = idle;
    EXPECT_TRUE(Ask(GetMailRequest{MailboxNames::Feuds}).mails.empty());
}

TEST_F(FeudsTest, AnHourOfPlayCanWinALongFeud) {
    FactionFeudDataManager::Instance().LoadText(
        R"([{"FactionWarID": "Weekend", "schedules": [["2030-01-12T10:00", "2030-01-13T18:00", true]]}])");
    now = std::chrono::sys_days(std::chrono::year(2030) / 1 / 12) + 20h;
    Ask(GetFeudStateRequest());
    constexpr int scoreOfAnHour = 10'000;
    AsHandler([](Call& call) { call.State<StoredFeud>("").factionScores["club_open"] = scoreOfAnHour; });
    const FeudStateMessage end = Wait(22h);
    EXPECT_EQ(end.previousFactionStandings->at(0).score, end.factionWarScore);
    EXPECT_GT(end.previousFactionStandings->at(1).score, scoreOfAnHour) << "The others have played too";
}

}  // namespace
