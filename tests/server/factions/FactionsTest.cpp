#include "core/params/MiscParams.h"
#include "modes/pve/tables/QuestData.h"
#include "net/protocol/Channels.h"
#include "net/protocol/ChatRecords.h"
#include "net/protocol/MailRecords.h"
#include "net/protocol/RosterRecords.h"
#include "server/GameServer.h"
#include "server/factions/CastFactions.h"
#include "server/factions/Factions.h"
#include "server/factions/HealRequests.h"
#include "server/frame/ChannelLog.h"
#include "server/frame/ToldDeeds.h"
#include "server/profile/StoredPlayer.h"
#include "server/pve/PlayerCampaign.h"
#include "social/factions/protocol/FactionRecords.h"
#include "social/factions/protocol/HealRequestRecords.h"
#include "social/factions/protocol/MileStoneChatEntry.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/WrestlerData.h"
#include "support/LogCapture.h"
#include "tests/server/HandlerTest.h"

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Optional;
using testing::UnorderedElementsAre;

namespace {

/// Anna leads a faction; Ben and Carl belong to none.
class FactionsTest : public HandlerTest {
protected:
    FactionsTest() : anna(player), ben(LogIn("ben")), carl(LogIn("carl")) {
        for (const Player& each : {ben, carl, anna}) {
            player = each;
            Give("SoftCurrency", MiscParams::AllianceCreateCost());
        }
    }

    /// Returns the player's new standing.
    template <class Request>
    PlayerAllianceMessage As(const Player& who, const Request& request) {
        player = who;
        return Accept(Post(request)).template Read<PlayerAllianceMessage>();
    }
    template <class Request>
    std::vector<HealRequest> ListHealRequestsAfter(const Request& request) {
        return Accept(Post(request)).template Read<HealRequestsMessage>().requests.value();
    }
    template <class Request>
    int Refusal(const Player& who, const Request& request) {
        player = who;
        return Post(request).GetErrorCode();
    }
    std::string Found(const Player& who, std::string status = AllianceData::FACTION_TYPE_ID_OPEN,
                      std::string name = "Tea and Slams") {
        return As(who,
                  CreateAllianceRequest{
                      .name = std::move(name), .symbol = "!!FACTION_LOGO_DUCK", .status = std::move(status)})
            .record.faction.ID;
    }
    std::string RoleOf(const Player& who) {
        const PlayerAllianceMessage message = As(who, GetPlayerAllianceRequest());
        if (!message.record.faction.IsReal()) return "";
        return std::ranges::find(message.record.players, who.id, &AllianceUserData::Id)->Role;
    }
    /// What the cast does when that much time has passed.
    void Wait(std::chrono::seconds time) {
        now += time;
        server->Tick();
    }
    int CountHearts(const Player& who) {
        player = who;
        int hearts = 0;
        AsHandler([&](Call& call) { hearts = StoredPlayer::Of(call).GetCurrencyAmount("HealthPack"); });
        return hearts;
    }

    Player anna, ben, carl;
};

TEST_F(FactionsTest, APlayerShowsHimselfAsAWrestlerWhomHeHasOrAsOneForEverybody) {
    const auto picture = [](const char* id) { return SetPlayerProfilePictureRequest{id}; };
    EXPECT_EQ(Refusal(anna, picture("CH_phantom")), ErrorCode::NotOwned);
    EXPECT_EQ(Refusal(anna, picture(MiscParams::DefaultProfilePictures().back().c_str())), 0);
    AsHandler(
        [](Call& call) { StoredPlayer::Of(call).AddWrestler(*WrestlerDataManager::Instance().GetData("CH_phantom")); });
    EXPECT_EQ(Refusal(anna, picture("CH_phantom")), 0);
}

TEST_F(FactionsTest, APlayerFoundsOneFactionAndPaysForIt) {
    const PlayerAllianceMessage founded =
        As(anna, CreateAllianceRequest{.name = "Tea and Slams", .headline = "Hi!", .symbol = "!!FACTION_LOGO_DUCK"});
    ASSERT_TRUE(founded.record.faction.IsReal());
    EXPECT_EQ(founded.record.faction.Owner, anna.id);
    EXPECT_EQ(founded.record.faction.MemberCount, 1);
    EXPECT_EQ(RoleOf(anna), "Leader");
    EXPECT_EQ(Refusal(anna, CreateAllianceRequest{.name = "Another", .symbol = "!!FACTION_LOGO_DUCK"}),
              ErrorCode::IsInFaction);

    const struct {
        CreateAllianceRequest request;
        int refusal;
    } cases[] = {
        {{.name = "tea AND slams", .symbol = "!!FACTION_LOGO_DUCK"}, ErrorCode::FactionNameIsTaken},
        {{.name = "ＴＥＡ and Slams", .symbol = "!!FACTION_LOGO_DUCK"}, ErrorCode::FactionNameIsTaken},
        {{.name = "Te", .symbol = "!!FACTION_LOGO_DUCK"}, ErrorCode::TextIsRefused},
        {{.name = "Tea_Slams", .symbol = "!!FACTION_LOGO_DUCK"}, ErrorCode::TextIsRefused},
        {{.name = "Coffee", .symbol = "!!FACTION_LOGO_CACTUS"}, ErrorCode::NotOwned},
        {{.name = "Coffee", .symbol = "!!FACTION_LOGO_PINEAPPLE"}, ErrorCode::NotOwned},
        {{.name = "Coffee", .symbol = "none"}, ErrorCode::UnknownId},
        {{.name = "Coffee", .symbol = "!!FACTION_LOGO_DUCK", .status = "ajar"}, ErrorCode::BadRequest},
    };
    for (const auto& [request, refusal] : cases) EXPECT_EQ(Refusal(ben, request), refusal) << request.name;
    Give("Spend_SoftCurrency", MiscParams::StartingAmountSoftCurrency() + 1);
    EXPECT_EQ(Refusal(ben, CreateAllianceRequest{.name = "Coffee", .symbol = "!!FACTION_LOGO_DUCK"}),
              ErrorCode::TooLittleCurrency);
}

TEST_F(FactionsTest, EachDoorOpensInItsOwnWay) {
    const std::string id = Found(anna, "request_only");
    EXPECT_EQ(Refusal(ben, JoinAllianceRequest{id}), ErrorCode::FactionIsNotOpen);
    EXPECT_EQ(Refusal(ben, JoinAllianceRequest{"club_closed"}), ErrorCode::FactionIsNotOpen);
    EXPECT_EQ(Refusal(ben, JoinAllianceRequest{"club_full"}), ErrorCode::FactionIsFull);
    EXPECT_EQ(Refusal(ben, ApplyToAllianceRequest{"club_closed", "Please?"}), ErrorCode::FactionIsNotOpen);
    EXPECT_EQ(Refusal(ben, ApplyToAllianceRequest{id, "  "}), ErrorCode::TextIsRefused);
    EXPECT_EQ(As(ben, JoinAllianceRequest{"club_open"}).record.faction.Name, "Knee Pad Society");

    EXPECT_THAT(As(carl, ApplyToAllianceRequest{id, "Hello!"}).applications, Optional(ElementsAre(id)));
    now += 1s;
    As(carl, ApplyToAllianceRequest{id, "Please?"});
    const PlayerAllianceMessage seenByLeader = As(anna, GetPlayerAllianceRequest());
    EXPECT_THAT(seenByLeader.record.faction.PendingJoinUserIds, ElementsAre(carl.id));
    EXPECT_EQ(seenByLeader.record.faction.ApplicationTexts.at(carl.id), "Please?");
    // Only members know who waits, also when they look for factions.
    const auto seekApplicants = [&](const Player& seeker) {
        player = seeker;
        return Ask(GetAllAlliancesByNameRequest{"Tea and"}).records.at(0).faction.PendingJoinUserIds;
    };
    EXPECT_THAT(seekApplicants(anna), ElementsAre(carl.id));
    EXPECT_THAT(seekApplicants(ben), IsEmpty());
    EXPECT_EQ(As(anna, ApproveApplicationRequest{carl.id}).record.faction.MemberCount, 2);
    EXPECT_EQ(RoleOf(carl), "Recruit");
    EXPECT_THAT(As(carl, GetPlayerAllianceRequest()).applications, Optional(IsEmpty()));
}

// Whoever was let in elsewhere, or has changed his mind, is no applicant any more.
TEST_F(FactionsTest, AnApplicationEndsWithTheNeedForIt) {
    const std::string id = Found(anna, "request_only");
    As(ben, ApplyToAllianceRequest{id, "Hello!"});
    As(ben, JoinAllianceRequest{"club_open"});
    EXPECT_EQ(Refusal(anna, ApproveApplicationRequest{ben.id}), ErrorCode::PlayerIsGone);
    As(carl, ApplyToAllianceRequest{id, "Hello!"});
    EXPECT_THAT(As(carl, RevokeApplicationRequest{id}).applications, Optional(IsEmpty()));
    EXPECT_EQ(Refusal(anna, RejectApplicationRequest{carl.id}), ErrorCode::PlayerIsGone);

    now += 2s;
    As(carl, ApplyToAllianceRequest{id, "Hello!"});
    As(anna, LeaveAllianceRequest());
    EXPECT_THAT(As(carl, GetPlayerAllianceRequest()).applications, Optional(IsEmpty()));
}

TEST_F(FactionsTest, WhoeverHasNotAppliedHasNothingToWithdraw) {
    const std::string id = Found(anna);
    const auto countNews = [&] {
        size_t count = 0;
        AsHandler([&](Call& call) { count = ChannelLog::ReadAfter(call.db, Channels::OfPlayer(anna.id), 0).size(); });
        return count;
    };
    const size_t before = countNews();
    EXPECT_EQ(Refusal(ben, RevokeApplicationRequest{id}), 0);
    EXPECT_EQ(countNews(), before);
}

TEST_F(FactionsTest, NobodyCanPushTheCastsFactionsOffTheList) {
    AsHandler([](Call& call) {
        for (int i = 0; i < 120; ++i) Factions::Of(call).Found(std::to_string(i), {.Name = fmt::format("Club {}", i)});
    });
    std::vector<std::string> ids;
    for (const FactionRecord& record : Ask(GetOpenAlliancesRequest()).records) ids.push_back(record.faction.ID);
    EXPECT_LT(ids.size(), 120U);
    EXPECT_THAT(ids, testing::Contains("club_open"));
}

TEST_F(FactionsTest, AFactionOfTheCastThatCannotBeFoundedCostsOnlyItself) {
    CastFactions::Instance().LoadText(R"([{"ID": "club_open", "Name": "Ducks"}, {"ID": "club_closed", "Name": "ducks"},
                                          {"ID": "club_request", "Name": "Geese"}])");
    server->db.Run("DELETE FROM factions");
    const LogCapture log;
    Restart();
    std::vector<std::string> names;
    AsHandler([&](Call& call) {
        for (const StoredFaction* faction : Factions::Of(call).FindAll()) names.push_back(faction->data.Name);
    });
    CastFactions::Instance().Unload();
    EXPECT_THAT(names, ElementsAre("Ducks", "Geese"));
    EXPECT_THAT(log.errors, ElementsAre(testing::HasSubstr("club_closed")));
}

TEST_F(FactionsTest, RolesGoDownNoFasterThanTheChatsPace) {
    const std::string id = Found(anna);
    As(ben, JoinAllianceRequest{id});
    for (int i = 0; i < 10; ++i) {
        EXPECT_EQ(Refusal(anna, PromoteMemberRequest{ben.id, "Enforcer"}), 0);
        EXPECT_EQ(Refusal(anna, DemoteMemberRequest{{ben.id, "Recruit"}}), 0);
    }
    EXPECT_EQ(Refusal(anna, PromoteMemberRequest{ben.id, "Enforcer"}), 0);
    EXPECT_EQ(Refusal(anna, DemoteMemberRequest{{ben.id, "Recruit"}}), ErrorCode::ChatTooFast);
}

TEST_F(FactionsTest, ApplicationsAndLettersToAllKeepTheChatsPace) {
    const std::string id = Found(anna, "request_only");
    const ApplyToAllianceRequest application{id, "Hello!"};
    EXPECT_EQ(Refusal(ben, application), 0);
    EXPECT_EQ(Refusal(ben, RevokeApplicationRequest{id}), 0);
    EXPECT_EQ(Refusal(ben, application), ErrorCode::ChatTooFast);
    now += 1s;
    EXPECT_EQ(Refusal(ben, application), 0);

    const SyndicateSendMessageRequest letter{"Soup", "At eight"};
    EXPECT_EQ(Refusal(anna, letter), 0);
    EXPECT_EQ(Refusal(anna, letter), ErrorCode::ChatTooFast);

    // Whoever joins is announced to all.
    for (int i = 0; i < 10; ++i) {
        As(carl, JoinAllianceRequest{"club_open"});
        As(carl, LeaveAllianceRequest());
    }
    EXPECT_EQ(Refusal(carl, JoinAllianceRequest{"club_open"}), ErrorCode::ChatTooFast);
}

TEST_F(FactionsTest, ARoleAllowsOnlyWhatItsRowSays) {
    const std::string id = Found(anna);
    As(ben, JoinAllianceRequest{id});
    As(carl, JoinAllianceRequest{id});

    EXPECT_EQ(Refusal(ben, KickMemberRequest{carl.id}), ErrorCode::RoleForbidsIt);
    EXPECT_EQ(Refusal(ben, SetAllianceHeadlineRequest{"Mine now"}), ErrorCode::RoleForbidsIt);
    EXPECT_EQ(Refusal(ben, SyndicateSendMessageRequest{"Hey", "All"}), ErrorCode::RoleForbidsIt);
    As(anna, PromoteMemberRequest{ben.id, "Enforcer"});
    EXPECT_EQ(Refusal(anna, PromoteMemberRequest{ben.id, "Enforcer"}), ErrorCode::NotNow);
    As(anna, PromoteMemberRequest{ben.id, "Officer"});
    EXPECT_EQ(Refusal(anna, PromoteMemberRequest{ben.id, "Leader"}), ErrorCode::RoleForbidsIt);
    EXPECT_EQ(Refusal(ben, KickMemberRequest{anna.id}), ErrorCode::RoleForbidsIt);
    EXPECT_EQ(Refusal(ben, SetAllianceStatusRequest{"closed"}), ErrorCode::RoleForbidsIt);
    EXPECT_EQ(Refusal(ben, TransferLeadershipRequest{carl.id}), ErrorCode::RoleForbidsIt);
    EXPECT_EQ(As(ben, SetAllianceHeadlineRequest{"Soup at eight"}).record.faction.Headline, "Soup at eight");

    EXPECT_EQ(As(ben, KickMemberRequest{carl.id}).record.faction.MemberCount, 2);
    EXPECT_FALSE(As(carl, GetPlayerAllianceRequest()).record.faction.IsReal());
    EXPECT_EQ(Refusal(carl, SetAllianceHeadlineRequest{"Revenge"}), ErrorCode::HasNoFaction);
}

TEST_F(FactionsTest, ALeaderHandsTheFactionOn) {
    const std::string id = Found(anna);
    As(ben, JoinAllianceRequest{id});
    As(carl, JoinAllianceRequest{id});
    As(anna, TransferLeadershipRequest{ben.id});
    EXPECT_EQ(RoleOf(anna), "Officer");
    EXPECT_EQ(RoleOf(ben), "Leader");

    As(ben, LeaveAllianceRequest());
    EXPECT_EQ(RoleOf(anna), "Leader");
    As(anna, LeaveAllianceRequest());
    EXPECT_EQ(RoleOf(carl), "Leader");
    As(carl, LeaveAllianceRequest());
    player = carl;
    EXPECT_FALSE(Ask(GetAllianceRequest{id}).record);
    EXPECT_FALSE(Ask(DoesAllianceExistRequest{id}).exists);
    Found(carl);
}

TEST_F(FactionsTest, TheOthersHearOfEveryChangeAtOnce) {
    const std::string id = Found(anna, "request_only");
    // The newest push to that player of that kind.
    const auto hear = [&]<class Message>(const Player& who, Message) {
        std::optional<Message> newest;
        for (const ChannelLog::Entry& entry : ChannelLog::ReadAfter(server->db, Channels::OfPlayer(who.id), 0)) {
            const auto messages = Envelope::ReadMessages(ParseJsonOrThrow(entry.payload));
            for (const YKMessageResponse& message : *messages) {
                if (message.type == Message::type) newest = message.Read<Message>();
            }
        }
        return newest;
    };
    As(ben, ApplyToAllianceRequest{id, "Hello!"});
    const AllianceData asked = hear(anna, PlayerAllianceMessage())->record.faction;
    EXPECT_THAT(asked.PendingJoinUserIds, ElementsAre(ben.id));
    EXPECT_EQ(asked.ApplicationTexts.at(ben.id), "Hello!");
    As(anna, ApproveApplicationRequest{ben.id});
    EXPECT_EQ(hear(ben, PlayerAllianceMessage())->record.faction.ID, id);
    EXPECT_EQ(hear(ben, ApplicationApprovedMessage())->factionId, id);
    player = anna;
    Ask(SendHealRequestRequest{"CH_comet"});
    EXPECT_EQ(hear(ben, HealRequestsMessage())->requests->front().userId, anna.id);
    player = ben;
    Ask(SendHealRequestRequest{"CH_comet"});
    player = anna;
    EXPECT_THAT(ListHealRequestsAfter(KickMemberRequest{ben.id}),
                ElementsAre(testing::Field(&HealRequest::userId, anna.id)));
    EXPECT_FALSE(hear(ben, PlayerAllianceMessage())->record.faction.IsReal());
    EXPECT_TRUE(hear(ben, MemberRemovedMessage())->wasKicked);
    Wait(9h);
    EXPECT_THAT(*hear(anna, HealRequestsMessage())->requests, IsEmpty()) << "Nobody has come.";
}

TEST_F(FactionsTest, TheChatTellsWhatAMemberReachesForTheFirstTime) {
    const std::string id = Found(anna);
    constexpr char boss[] = "Q_Book_1_A_006";
    Give("Quest_" + std::string(boss), 1);
    for (int win = 0; win < 2; ++win)
        AsHandler([&](Call& call) { PlayerCampaign::Of(call).Win(*QuestDataManager::Of(0).GetData(boss), 1, 1); });
    Give("Quest_Q_Lunch_005", 1);
    AsHandler([](Call& call) { PlayerCampaign::Of(call).Win(*QuestDataManager::Of(0).GetData("Q_Lunch_005"), 1, 1); });
    Give("Poster_diva", 1);
    Ask(RecruitWrestlerRequest{"Poster_diva"});

    int rosterSize = 0;
    AsHandler([&](Call& call) { rosterSize = static_cast<int>(StoredPlayer::Of(call).GetWrestlers().size()); });
    std::vector<std::pair<ChatEntryInfo::EType, int>> told;
    for (const ChannelLog::Entry& post : ChannelLog::ReadAfter(server->db, Channels::OfFaction(id), 0)) {
        MileStoneChatEntry entry;
        entry.Deserialize(ParseJsonOrThrow(post.payload).as_object(), ben.id);
        if (entry.Type != ChatEntryInfo::EType::Management) told.emplace_back(entry.Type, entry.RosterSize);
    }
    EXPECT_THAT(told, ElementsAre(std::pair(ChatEntryInfo::EType::MileStone_PVE, 0),
                                  std::pair(ChatEntryInfo::EType::MileStone_FC, 0),
                                  std::pair(ChatEntryInfo::EType::MileStone_RosterSize, rosterSize)));
}

TEST_F(FactionsTest, ACrestIsPaidOnceForAll) {
    Found(anna);
    EXPECT_EQ(Refusal(anna, SetAllianceSymbolRequest{"!!FACTION_LOGO_CACTUS"}), ErrorCode::NotOwned);
    EXPECT_EQ(Refusal(anna, SyndicatePurchaseLogoRequest{"Logo_cactus"}), ErrorCode::TooLittleCurrency);
    Give("AllianceCurrency", 100);
    EXPECT_THAT(As(anna, SyndicatePurchaseLogoRequest{"Logo_cactus"}).record.faction.logos,
                ElementsAre("UI/FactionLogos/cactus"));
    EXPECT_EQ(Refusal(anna, SyndicatePurchaseLogoRequest{"Logo_cactus"}), ErrorCode::LimitReached);
    EXPECT_EQ(Refusal(anna, SyndicatePurchaseLogoRequest{"Logo_octopus"}), ErrorCode::NotNow);
    EXPECT_EQ(As(anna, SetAllianceSymbolRequest{"!!FACTION_LOGO_CACTUS"}).record.faction.Symbol,
              "!!FACTION_LOGO_CACTUS");
}

TEST_F(FactionsTest, ALetterGoesToAllOthers) {
    const std::string id = Found(anna);
    As(ben, JoinAllianceRequest{id});
    player = anna;
    Post(SyndicateSendMessageRequest{"Soup", "It is ready."});
    const auto read = [&](const Player& who) {
        player = who;
        std::vector<std::string> bodies;
        for (const std::string& mail : Ask(GetMailRequest{MailboxNames::Inbox}).mails)
            bodies.push_back(FromWire<MailRecord>(ParseJsonOrThrow(mail)).body);
        return bodies;
    };
    EXPECT_THAT(read(ben), testing::Contains("It is ready."));
    EXPECT_THAT(read(anna), testing::Not(testing::Contains("It is ready.")));
}

TEST_F(FactionsTest, AHeartGoesFromOneMemberToAnotherOnce) {
    const std::string id = Found(anna);
    As(ben, JoinAllianceRequest{id});
    player = anna;
    Give("Spend_HealthPack", 3);
    Give("Damage_CH_comet", 1'000'000);
    const std::vector<HealRequest> requests = ListHealRequestsAfter(SendHealRequestRequest{"CH_comet"});
    ASSERT_EQ(requests.size(), 1u);
    EXPECT_EQ(requests[0].progressMax, 1);
    EXPECT_EQ(Refusal(anna, SendHealRequestRequest{"CH_comet"}), ErrorCode::NotNow);
    EXPECT_EQ(Refusal(anna, AcceptHealRequestRequest{anna.id, "CH_comet"}), ErrorCode::HelpIsOver);

    const int hearts = CountHearts(anna);
    const int bensHearts = CountHearts(ben);
    player = ben;
    EXPECT_TRUE(ListHealRequestsAfter(AcceptHealRequestRequest{anna.id, "CH_comet"})[0].IsComplete());
    EXPECT_EQ(Refusal(ben, AcceptHealRequestRequest{anna.id, "CH_comet"}), ErrorCode::HelpIsOver);
    EXPECT_EQ(CountHearts(anna), hearts + 1);
    EXPECT_EQ(CountHearts(ben), bensHearts - 1);
    player = anna;
    AsHandler([](Call& call) { EXPECT_FALSE(StoredPlayer::Of(call).RequireWrestler("CH_comet").IsInjured()); });
    EXPECT_EQ(As(anna, GetPlayerAllianceRequest()).record.faction.HelpWeeklyAvg, 1);
}

// An injury ends long before a call for hearts does, so two friends can ask each other again and again.
TEST_F(FactionsTest, HelpForTheInjuredEarnsNoMoreThanHeartsWould) {
    const std::string id = Found(anna);
    As(ben, JoinAllianceRequest{id});
    const auto help = [&] {
        player = anna;
        Give("Damage_CH_comet", 1'000'000);
        Ask(SendHealRequestRequest{"CH_comet"});
        player = ben;
        Give("HealthPack", 1);
        const ToldDeeds told;
        Ask(AcceptHealRequestRequest{anna.id, "CH_comet"});
        now += 1h;
        return told["factionXP"];
    };
    const int calls = MiscParams::HealRequestSlotCount();
    for (int i = 0; i < calls; ++i) EXPECT_EQ(help(), 10);
    EXPECT_EQ(help(), 0);
    AsHandler(
        [calls](Call& call) { EXPECT_EQ(StoredPlayer::Of(call).GetCurrencyAmount("AllianceCurrency"), 10 * calls); });
    now += 8h;
    EXPECT_EQ(help(), 10);
}

// A faction event counts what comes to the player, and so asks for his faction.
TEST_F(FactionsTest, WhoeverIsHelpedDuringAnEventIsNotShownAsOnline) {
    const std::string id = Found(anna);
    As(ben, JoinAllianceRequest{id});
    now += 4 * 24h;
    player = anna;
    Ask(SendHealRequestRequest{"CH_comet"});
    now += 3h;
    player = ben;
    Ask(AcceptHealRequestRequest{anna.id, "CH_comet"});
    EXPECT_FALSE(Ask(GetPlayerProfileByIdRequest{anna.id}).player.IsOnline());
}

TEST_F(FactionsTest, AClockThatWasAheadKeepsNobodyFromAskingForHearts) {
    Found(anna);
    now += 365 * 24h;
    player = anna;
    Ask(SendHealRequestRequest{"CH_comet"});
    now -= 364 * 24h;
    Ask(SendHealRequestRequest{"CH_comet"});
}

TEST_F(FactionsTest, WhoLeavesAndComesBackCannotAskForTheSameHeartsAgain) {
    const std::string first = Found(anna);
    const std::string second = Found(carl, AllianceData::FACTION_TYPE_ID_OPEN, "Mild Mannered");
    player = ben;
    Ask(JoinAllianceRequest{first});
    Ask(SendHealRequestRequest{"CH_comet"});
    for (const std::string& id : {first, second}) {
        Ask(LeaveAllianceRequest());
        Ask(JoinAllianceRequest{id});
        EXPECT_EQ(Post(SendHealRequestRequest{"CH_comet"}).GetErrorCode(), ErrorCode::NotNow);
    }
    now += 9h;
    Ask(SendHealRequestRequest{"CH_comet"});
}

TEST_F(FactionsTest, TheCastAnswersHelpsAndComesByItself) {
    As(anna, ApplyToAllianceRequest{"club_request", "Good evening."});
    Wait(2s);
    EXPECT_FALSE(As(anna, GetPlayerAllianceRequest()).record.faction.IsReal());
    Wait(5s);
    ASSERT_TRUE(As(anna, GetPlayerAllianceRequest()).record.faction.IsReal());
    // The cast has hearts without end, so it brings them only to who calls for hearts.
    const std::pair<std::optional<int64_t>, int> cases[] = {{std::nullopt, 0}, {0, 3}};
    for (const auto& [injuryEnd, hearts] : cases) {
        const int before = CountHearts(anna);
        Give("Damage_CH_comet", 1'000'000);
        Ask(SendHealRequestRequest{.wrestlerId = "CH_comet", .timeExpire = injuryEnd});
        for (const int helpers : {1, 2, 3, 3}) {
            Wait(15s);
            const std::vector<HealRequest> requests = Ask(GetHealRequestDataRequest()).requests.value();
            EXPECT_EQ(std::ssize(std::ranges::find(requests, anna.id, &HealRequest::userId)->helperIds), helpers);
        }
        AsHandler([](Call& call) { EXPECT_FALSE(StoredPlayer::Of(call).RequireWrestler("CH_comet").IsInjured()); });
        EXPECT_EQ(CountHearts(anna), before + hearts);
        Wait(10min);
    }

    Found(ben);
    for (int minute = 0; minute < 40; ++minute) {
        As(ben, GetPlayerAllianceRequest());
        Wait(61s);
    }
    EXPECT_GT(As(ben, GetPlayerAllianceRequest()).record.faction.MemberCount, 1);
}

}  // namespace
