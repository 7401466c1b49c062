#include "core/json/FieldReaders.h"
#include "core/params/MiscParams.h"
#include "modes/pvp/tables/PVPConfigData.h"
#include "modes/pvp/tables/PVPLeaderboardData.h"
#include "net/protocol/FightRecords.h"
#include "net/protocol/MailRecords.h"
#include "net/protocol/NotificationRecords.h"
#include "net/protocol/PlayerNameRecords.h"
#include "net/protocol/TournamentRecords.h"
#include "server/HandlerTest.h"
#include "server/account/Bans.h"
#include "server/frame/ToldDeeds.h"
#include "server/profile/Holdings.h"
#include "server/profile/StoredPlayer.h"
#include "server/pvp/StoredTournament.h"
#include "social/factions/protocol/FactionRecords.h"
#include "superstars/rules/WrestlerItem.h"

using namespace std::chrono_literals;
using testing::IsEmpty;
using testing::Not;

namespace {

/// Two real players, who have entered the tournament with a team each.
class TournamentTest : public HandlerTest {
protected:
    TournamentTest() {
        Enter("Anna");
        player = LogIn("second-device");
        Enter("Bert");
        bert = std::exchange(player, anna);
    }

    void Enter(const std::string& name) {
        AsHandler([](Call& call) {
            StoredPlayer& owner = StoredPlayer::Of(call);
            for (const char* id : {"CH_comet", "CH_yeti", "CH_diva"}) {
                const auto isHis = [&](const WrestlerPtr& wrestler) { return wrestler->Form->ID == id; };
                if (std::ranges::none_of(owner.GetWrestlers(), isHis))
                    owner.AddWrestler(*WrestlerDataManager::Instance().GetData(id));
            }
        });
        Ask(SetPlayerNameRequest{name});
        EXPECT_EQ(Post(JoinTournamentRequest()).GetErrorCode(), ErrorCode::NoTournamentRecord);
        Ask(SetDefenceRequest{{{.ID = "CH_comet"}, {.ID = "CH_yeti"}}});
        Ask(JoinTournamentRequest());
    }

    GRTournamentPlayerData GetRecord() { return Ask(GetTournamentPlayerRequest()).player; }
    std::vector<GRBattleLogEntry> GetLog() {
        return FromWire<std::vector<GRBattleLogEntry>>(ToWire(Ask(GetBattleLogRequest()).entries));
    }

    GROpponentData FindOpponent(const std::string& id) {
        for (const GROpponentData& opponent : Ask(RequestOpponentsRequest()).opponents) {
            if (opponent.ID == id) return opponent;
        }
        ADD_FAILURE() << id << " is not among the opponents";
        return {};
    }

    void Begin(const std::string& opponentId, const std::string& revengeId = {}) {
        Ask(RequestOpponentsRequest());
        Ask(AnnounceMatchRequest{opponentId, revengeId});
        Ask(StartMatchRequest{.wrestlerIds = {{"CH_comet", {}}, {"CH_diva", {}}}, .matchType = "pvp"});
    }
    static EndMatchRequest MakeReport(int win) {
        return {.matchType = "pvp", .wrestlerIds = {"CH_comet", "CH_diva"}, .damageList = {5, 0}, .win = win};
    }
    GRBattleReward Finish(int win) { return FromWire<GRBattleReward>(Ask(MakeReport(win)).results.at(0)); }

    const Player anna = player;
    Player bert;
};

TEST_F(TournamentTest, AMatchChangesBothPlayersAndTheBeatenOneTakesRevenge) {
    const GROpponentData offered = FindOpponent(bert.id);
    EXPECT_EQ(offered.playerName, "Bert");
    EXPECT_EQ(offered.wrestlerData.size(), 2u);
    const int before = GetRecord().rankpoint;
    Begin(bert.id);
    const ToldDeeds told;
    const GRBattleReward won = Finish(1);
    EXPECT_EQ(told["fameUp"], MiscParams::PVPFameForVictory());
    EXPECT_EQ(won.rankpointdelta, offered.rankpointWinDelta);
    EXPECT_EQ(GetRecord().rankpoint, before + offered.rankpointWinDelta);
    EXPECT_EQ(GetRecord().fame, MiscParams::PVPFameForVictory());
    EXPECT_EQ(Ask(GetPlayerProfileByIdRequest{anna.id}).player.PVPNotoriety, GetRecord().rankpoint);
    EXPECT_GT(GetRecord().matchCooldown, 0);
    ASSERT_EQ(GetLog().size(), 1u);
    EXPECT_TRUE(GetLog()[0].win && !GetLog()[0].defender && GetLog()[0].revengeId.empty());

    player = bert;
    EXPECT_EQ(GetRecord().rankpoint, before + won.rankpointdeltaopponent);
    ASSERT_EQ(GetLog().size(), 1u);
    const GRBattleLogEntry attack = GetLog()[0];
    EXPECT_TRUE(!attack.win && attack.defender);
    EXPECT_EQ(attack.opponent.playerName, "Anna");
    const GROpponentData attacker = Ask(RequestRevengeRequest{attack.revengeId}).opponent;
    Begin(anna.id, attack.revengeId);
    EXPECT_EQ(Finish(1).rankpointdelta, attacker.rankpointWinDelta);
    EXPECT_EQ(Post(RequestRevengeRequest{attack.revengeId}).GetErrorCode(), ErrorCode::AlreadyAvenged);

    player = anna;
    ASSERT_EQ(GetLog().size(), 2u);
    EXPECT_TRUE(GetLog()[0].defender && !GetLog()[0].win);
    const Envelope refusal = Post(RequestRevengeRequest{GetLog()[0].revengeId});
    EXPECT_EQ(refusal.GetErrorCode(), ErrorCode::OpponentShielded)
        << "Two friends cannot win points from each other for ever";
    EXPECT_EQ(refusal.Find(OpponentShieldedMessage::type)->Read<OpponentShieldedMessage>().shieldEnd,
              QZUtils::EpochTime(now + 2h));
}

// Its row may have left the schedule.
TEST_F(TournamentTest, AMatchOfATournamentThatIsGoneKeepsNobodyFromFighting) {
    Begin(bert.id);
    AsHandler([](Call& call) {
        StoredTournament& stored = call.State<StoredTournament>();
        stored.tournamentId = "Gone";
        stored.tournamentEnd = 1;
    });
    Ask(StartMatchRequest{.wrestlerIds = {{"CH_diva", {}}}, .questId = "Q_Book_1_A_001"});
    Ask(JoinTournamentRequest());
}

// Its parts share one record, which is older than they are.
TEST_F(TournamentTest, TheStoredRecordKeepsItsForm) {
    const JsonValue stored = ParseJsonOrThrow(R"({
        "defence": ["SS_comet"], "tournamentId": "Spring", "tournamentEnd": 1900000000,
        "battles": 9, "attackWins": 4, "defenseWins": 2, "winStreak": 3, "winStreakEnd": 1890000000,
        "fame": 120, "paidFame": 100, "cooldownEnd": 1880000000,
        "offers": [{"opponentId": "cast_gus", "winDelta": 12, "loseDelta": -8, "revengeId": "", "mostTalent": 700}],
        "revenge": {"opponentId": "1002", "winDelta": 15, "loseDelta": -5, "revengeId": "1002-5"},
        "match": {"opponentId": "1002", "winDelta": 15, "loseDelta": -5, "revengeId": "1002-5"},
        "isFighting": true, "attackedUntil": 1870000000, "log": [], "highestPoints": 1234})");
    EXPECT_EQ(ToWire(FromWire<StoredTournament>(stored)), stored);
}

TEST_F(TournamentTest, AnOrdinaryMatchAgainstTheAttackerLeavesTheRevengeOpen) {
    Begin(bert.id);
    Finish(1);
    player = bert;
    const std::string revengeId = GetLog().at(0).revengeId;
    Ask(RequestRevengeRequest{revengeId});
    Begin(anna.id);
    Finish(1);
    EXPECT_EQ(GetLog().at(1).revengeId, revengeId);
}

TEST_F(TournamentTest, AMatchPaysOnceAlsoWhenItsReplyWasLost) {
    Begin(bert.id);
    const IncomingRequest report = Build(MakeReport(1));
    Handle(report);
    const int points = GetRecord().rankpoint;
    Accept(Open(Handle(report)));
    EXPECT_EQ(Post(MakeReport(1)).GetErrorCode(), ErrorCode::NotNow);
    EXPECT_EQ(GetRecord().rankpoint, points);
    EXPECT_EQ(GetRecord().battles, 1);
    EXPECT_EQ(Post(AnnounceMatchRequest{bert.id}).GetErrorCode(), ErrorCode::NotNow) << "There is a cooldown";
    EXPECT_EQ(Post(ClearMatchCooldownRequest()).GetErrorCode(), ErrorCode::TooLittleCurrency);
    now += 1h;
    Ask(ClearMatchCooldownRequest());
    now -= 2h;
    EXPECT_EQ(GetRecord().matchCooldown, 0) << "The clock was ahead.";
}

TEST_F(TournamentTest, AMatchThatWasNeverReportedIsLost) {
    const GROpponentData offered = FindOpponent(bert.id);
    const int before = GetRecord().rankpoint;
    Begin(bert.id);
    EXPECT_EQ(GetRecord().rankpoint, before + offered.rankpointLoseDelta);
    EXPECT_EQ(Post(MakeReport(1)).GetErrorCode(), ErrorCode::NotNow);
    Ask(StartMatchRequest{.wrestlerIds = {{"CH_diva", {}}}, .questId = "Q_Book_1_A_001"});
    player = bert;
    EXPECT_EQ(GetLog().at(0).opponent.wrestlerData.size(), 2u) << "He still sees who has attacked him";
}

TEST_F(TournamentTest, NobodyIsAttackedByTwoAtOnce) {
    player = LogIn("third-device");
    Enter("Carl");
    const Player carl = std::exchange(player, anna);
    const int before = FindOpponent(bert.id).elo;
    const StartMatchRequest start{.wrestlerIds = {{"CH_comet", {}}}, .matchType = "pvp"};
    for (const Player& each : {anna, carl}) {
        player = each;
        Ask(RequestOpponentsRequest());
        Ask(AnnounceMatchRequest{bert.id});
    }
    player = anna;
    Ask(start);
    player = carl;
    EXPECT_EQ(Post(start).GetErrorCode(), ErrorCode::OpponentShielded) << "Anna was faster";
    EXPECT_EQ(Post(AnnounceMatchRequest{bert.id}).GetErrorCode(), ErrorCode::OpponentShielded);
    for (const GROpponentData& opponent : Ask(RequestOpponentsRequest()).opponents) EXPECT_NE(opponent.ID, bert.id);

    player = anna;
    const EndMatchRequest report{.matchType = "pvp", .wrestlerIds = {"CH_comet"}, .damageList = {0}, .win = 1};
    const int change = FromWire<GRBattleReward>(Ask(report).results.at(0)).rankpointdeltaopponent;
    EXPECT_LT(change, 0);
    player = bert;
    EXPECT_EQ(GetRecord().rankpoint, before + change);
}

TEST_F(TournamentTest, AnAttackerWhoNeverComesBackShieldsNobodyForEver) {
    Begin(bert.id);
    player = LogIn("third-device");
    Enter("Carl");
    now += 1min * PVPConfigDataManager::Get().shield;
    Begin(bert.id);
}

TEST_F(TournamentTest, OnlyThoseOnOfferCanBeAttackedAndNewOnesCostTheirPrice) {
    EXPECT_EQ(Post(AnnounceMatchRequest{anna.id}).GetErrorCode(), ErrorCode::OpponentGone);
    EXPECT_EQ(Post(StartMatchRequest{.wrestlerIds = {{"CH_comet", {}}}, .matchType = "pvp"}).GetErrorCode(),
              ErrorCode::NotNow);
    const auto getCast = [](const RequestOpponentsRequest::Reply& reply) {
        std::set<std::string> ids;
        for (const GROpponentData& opponent : reply.opponents) {
            EXPECT_THAT(opponent.wrestlerData, Not(IsEmpty()));
            if (opponent.ID.starts_with("cast_")) ids.insert(opponent.ID);
        }
        return ids;
    };
    const std::set<std::string> first = getCast(Ask(RequestOpponentsRequest()));
    EXPECT_EQ(first.size(), 4u);
    EXPECT_EQ(getCast(Ask(RequestOpponentsRequest())), first);
    Give("Spend_SoftCurrency", 1'000'000);
    EXPECT_EQ(Post(RequestOpponentsRequest{true}).GetErrorCode(), ErrorCode::TooLittleCurrency);
    Give("SoftCurrency", MiscParams::PVPCostToFindNewMatch());
    for (const std::string& id : getCast(Ask(RequestOpponentsRequest{true}))) EXPECT_FALSE(first.contains(id));
    EXPECT_EQ(Post(RequestOpponentsRequest{true}).GetErrorCode(), ErrorCode::TooLittleCurrency);
}

TEST_F(TournamentTest, AGrownTeamMeetsTheBestOfItsLeagueUnlessItFightsElsewhere) {
    const auto getLeastTalent = [&](bool areBooked) {
        AsHandler([&](Call& call) {
            for (const char* id : {"CH_oma_5", "CH_owl_5", "CH_phantom_5"}) {
                const WrestlerData& form = *WrestlerDataManager::Instance().GetData(id);
                StoredPlayer& owner = StoredPlayer::Of(call);
                if (!owner.FindWrestlerOfGroup(form.SSGroupID)) owner.AddWrestler(form);
                owner.FindWrestlerOfGroup(form.SSGroupID)->SetLevel(60);
                owner.FindWrestlerOfGroup(form.SSGroupID)->InFightCard = areBooked;
            }
        });
        Give("SoftCurrency", MiscParams::PVPCostToFindNewMatch());
        std::vector<GROpponentData> opponents = Ask(RequestOpponentsRequest{true}).opponents;
        std::erase_if(opponents, [&](const GROpponentData& opponent) { return opponent.ID == bert.id; });
        return std::ranges::min(opponents, {}, &GROpponentData::talent).talent;
    };
    const PVPLeaderboardDataManager& leagues = PVPLeaderboardDataManager::Instance();
    const int most = leagues.GetData(0)->BotMaxTalent;
    EXPECT_GT(getLeastTalent(false), most * 0.8);
    EXPECT_LT(getLeastTalent(true), most * 0.5);

    // Further up, even the weakest is a match for him.
    int own = 0;
    AsHandler([&](Call& call) {
        const int points = leagues.GetData(1)->RankPointRangeEnd;
        call.db.Run("UPDATE tournament_places SET points = ? WHERE player = ?", {points, anna.id});
        for (const WrestlerPtr& wrestler : StoredPlayer::Of(call).GetWrestlers()) own += wrestler->Talent();
    });
    EXPECT_GT(getLeastTalent(false), own);
}

TEST_F(TournamentTest, ANewcomerIsNotCrushedAfterHisFirstPromotion) {
    int own = 0;
    AsHandler([&](Call& call) {
        for (const WrestlerPtr& wrestler : StoredPlayer::Of(call).GetWrestlers()) own += wrestler->Talent();
        const int promoted = PVPLeaderboardDataManager::Instance().GetData(1)->RankPointRangeStart + 10;
        call.db.Run("UPDATE tournament_places SET points = ? WHERE player = ?", {promoted, anna.id});
    });
    for (const GROpponentData& opponent : Ask(RequestOpponentsRequest()).opponents)
        EXPECT_LT(opponent.talent, own * 1.5) << opponent.ID;
}

TEST_F(TournamentTest, TheCastAttacksAPlayerWhoIsAwayAndGetsBetter) {
    const auto getBest = [&] {
        return Ask(GetLeaderboardRequest<LeaderboardType::Global>()).leaderboard.leaderboard[0];
    };
    const int best = getBest().rankpoint;
    now += 72h;
    const std::vector<GRBattleLogEntry> log = GetLog();
    ASSERT_EQ(log.size(), 3u);
    EXPECT_TRUE(log[0].defender);
    EXPECT_THAT(log[0].revengeId, Not(IsEmpty()));
    EXPECT_EQ(log[0].elosnapshot, GetRecord().rankpoint);
    EXPECT_EQ(log[0].opponent.talent, Ask(RequestRevengeRequest{log[0].revengeId}).opponent.talent);
    EXPECT_GT(getBest().rankpoint, best + 100);
}

TEST_F(TournamentTest, FameAndTheLeagueArePaidByMail) {
    const auto getLetters = [&] { return Ask(GetMailRequest{MailboxNames::Tournaments}).mails; };
    Begin(bert.id);
    Finish(1);
    EXPECT_EQ(getLetters().size(), 1u);
    const std::string tournament = QZUtils::LoadString(Ask(GetTournamentsRequest()).tournaments[0], "TournamentID");

    EXPECT_THAT(Ask(GetNotificationsRequest()).broadcasts, IsEmpty());
    now += 24h * 7;
    EXPECT_EQ(Ask(GetNotificationsRequest()).broadcasts.size(), 1u) << "There is a new one";
    EXPECT_EQ(getLetters().size(), 2u) << "He need not enter it to be paid for the last one";
    EXPECT_NE(QZUtils::LoadString(Ask(GetTournamentsRequest()).tournaments[0], "TournamentID"), tournament);
    EXPECT_EQ(GetRecord().fame, 0);
    EXPECT_THAT(Ask(GetNotificationsRequest()).broadcasts, IsEmpty());
    EXPECT_EQ(getLetters().size(), 2u);
    GetRecord();
    EXPECT_EQ(getLetters().size(), 2u);
}

TEST_F(TournamentTest, AMatchThatOutlastsItsTournamentStillCountsThere) {
    Begin(bert.id);
    now += 24h * 7;
    EXPECT_EQ(Finish(1).famepoint, MiscParams::PVPFameForVictory());
    EXPECT_EQ(GetRecord().fame, 0);
    EXPECT_EQ(Ask(GetMailRequest{MailboxNames::Tournaments}).mails.size(), 2u) << "for the fame and for the league";
}

TEST_F(TournamentTest, NoTwoPlayersHaveTheSameName) {
    const Envelope reply = Post(SetPlayerNameRequest{"BERT"});
    EXPECT_EQ(reply.GetErrorCode(), ErrorCode::NameTaken);
    EXPECT_EQ(reply.messages.at(0).Read<SetPlayerNameRequest::Reply>().suggestion, "BERT2");
    EXPECT_EQ(Post(SetPlayerNameRequest{"Ｂert"}).GetErrorCode(), ErrorCode::NameTaken);
    EXPECT_EQ(Post(SetPlayerNameRequest{"uncle bert"}).GetErrorCode(), ErrorCode::NameTaken) << "He is of the cast";
    EXPECT_EQ(Post(SetPlayerNameRequest{"system"}).GetErrorCode(), ErrorCode::NameTaken) << "The game writes as System";
    EXPECT_EQ(Post(SetPlayerNameRequest{"idiot"}).GetErrorCode(), ErrorCode::NameIsRude);
    EXPECT_EQ(Post(SetPlayerNameRequest{" "}).GetErrorCode(), ErrorCode::NameIsInvalid);
    Ask(SetPlayerNameRequest{"Anne"});
    player = bert;
    Ask(SetPlayerNameRequest{"Anna"});
}

TEST_F(TournamentTest, WhoIsBannedCannotEnterOrFight) {
    AsHandler([](Call& call) {
        call.State<PlayerStanding>().isBanned = true;
        call.State<PlayerStanding>().banType = static_cast<int>(BanArea::Tournaments);
    });
    EXPECT_EQ(Post(JoinTournamentRequest()).GetErrorCode(), ErrorCode::TournamentForbidden);
    EXPECT_EQ(Post(AnnounceMatchRequest{bert.id}).GetErrorCode(), ErrorCode::TournamentForbidden);
}

}  // namespace
