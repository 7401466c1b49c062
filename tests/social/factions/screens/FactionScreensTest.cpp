#include "app/session/SessionManager.h"
#include "core/language/Language.h"
#include "core/time/ServerClock.h"
#include "engine/canvas/Image.h"
#include "engine/input/Things.h"
#include "net/api/YKMultiplayer.h"
#include "net/transport/Session.h"
#include "services/analytics/GRAnalyticsManager.h"
#include "social/chat/ChatChannelManager.h"
#include "social/factions/AllianceManager.h"
#include "social/factions/FactionChatChannel.h"
#include "social/factions/SampleFaction.h"
#include "social/factions/tables/AllianceLogoData.h"
#include "support/ProfileTest.h"
#include "ui/framework/screens/UIManager.h"

namespace {

/// The screens of a faction that is full of roles: "2" is an officer, "3" an enforcer and "4" a recruit.
class FactionScreensTest : public ProfileTest {
protected:
    FactionScreensTest() {
        Language::SwitchLanguage(LanguageCode::EN);
        Build(R"({"use": "audio/Sound"})");
        Build(R"({"use": "ui/services"})");
        faction = MakeSampleFaction();
        factions = AllianceManager::Instance();
    }

    void Open(std::string_view shortName, ScreenInfo info) {
        UIManager::Instance()->QueuePopToClearStack();
        RunSeconds(0.6);
        UIManager::Instance()->QueuePush(shortName, std::move(info));
        RunSeconds(0.6);
    }

    /// The names of those plates that the player sees.
    static std::vector<std::string> FindPlates(std::vector<std::string> names) {
        std::erase_if(names, [](const std::string& name) { return FindThings(name).empty(); });
        return names;
    }

    /// The player's role, by which he also stands in the list.
    void SetRole(const char* role) {
        factions->GetPlayerData()->Role = role;
        factions->changed.Raise();
    }

    AlliancePtr faction;
    Ref<AllianceManager> factions;
};

TEST_F(FactionScreensTest, AProfileHasThePlatesThatThePlayersRoleAllows) {
    const struct {
        const char* role;
        const char* member;
        std::vector<std::string> plates;
    } cases[] = {
        {"Leader", "2", {"Promote", "Demote", "Kick"}},
        {"Leader", "4", {"Promote", "Kick"}},
        {"Officer", "3", {"Promote", "Demote", "Kick"}},
        {"Officer", "4", {"Promote", "Kick"}},
        {"Officer", "2", {}},
        {"Enforcer", "4", {}},
        {"Recruit", "3", {}},
    };
    for (const auto& [role, member, plates] : cases) {
        SCOPED_TRACE(fmt::format("{} looks at {}", role, member));
        SetRole(role);
        Open("frontEnd_player_profile", ScreenInfo().Add("user_id", member));
        EXPECT_EQ(FindPlates({"Promote", "Demote", "Kick", "Accept", "Reject"}), plates);
    }
}

TEST_F(FactionScreensTest, TheDetailsHaveThePlatesThatThePlayersRoleAllows) {
    const struct {
        const char* role;
        std::vector<std::string> plates;
    } cases[] = {{"Leader", {"EditMessage", "WriteToAll", "Edit", "Leave"}},
                 {"Officer", {"EditMessage", "WriteToAll", "Edit", "Leave"}},
                 {"Enforcer", {"Leave"}}};
    Open("frontEnd_allianceDetail", ScreenInfo().Add("faction", faction));
    for (const auto& [role, plates] : cases) {
        SCOPED_TRACE(role);
        SetRole(role);
        RunFrames(2);
        EXPECT_EQ(FindPlates({"EditMessage", "WriteToAll", "Edit", "Leave", "Join"}), plates);
    }
    // Whoever is kicked while he looks at his faction does not go on looking at it.
    factions->SetPlayerAlliance({});
    Play("wait gone frontEnd_allianceDetail");
}

TEST_F(FactionScreensTest, ANewcomerSeesWhetherHeCanJoin) {
    factions->SetPlayerAlliance({});
    const struct {
        const char* status;
        int members;
        int limit;
        const char* caption;
        bool canJoin;
    } cases[] = {{AllianceData::FACTION_TYPE_ID_OPEN, 6, 10, "Join", true},
                 {AllianceData::FACTION_TYPE_ID_OPEN, 6, 0, "Join", true},
                 {AllianceData::FACTION_TYPE_ID_OPEN, 10, 10, "No chair left", false},
                 {AllianceData::FACTION_TYPE_ID_REQUEST, 6, 10, "Ask to join", true},
                 {AllianceData::FACTION_TYPE_ID_CLOSED, 6, 10, "Closed", false}};
    for (const auto& [status, members, limit, caption, canJoin] : cases) {
        SCOPED_TRACE(caption);
        faction->RecruitmentStatus = status;
        faction->MemberCount = members;
        faction->MaxMemberCount = limit;
        Open("frontEnd_allianceDetail", ScreenInfo().Add("faction", factions->Remember({*faction})));
        Play(fmt::format(R"(expect text Join "{}"
                            expect value Join interactable {}
                            expect gone Leave)",
                         caption, canJoin));
    }
}

TEST_F(FactionScreensTest, ANewFactionBeginsWithACrestThatItMayWear) {
    AllianceLogoDataManager::Instance().LoadText(R"([
        {"Name": "Duck", "Filename": "icons/clock", "Requirement": "Level:3"},
        {"Name": "Goose", "Filename": "icons/trophy", "Cost": "SoftCurrency:2500"},
        {"Name": "Snail", "Filename": "icons/heart"}])");
    factions->SetPlayerAlliance({});
    Open("frontEnd_allianceCreate", {});
    const SpritePtr& logo = GetThing("logo").GetComponent<Image>()->GetSprite();
    ASSERT_TRUE(logo);
    EXPECT_EQ(logo->GetName(), "icons/heart");
}

TEST_F(FactionScreensTest, TheChatHasEachCallForHelpOfTheSameSecond) {
    const int64_t now = QZUtils::EpochTime();
    const auto ask = [now](const char* member) {
        return HealRequest{.userId = member, .wrestlerId = "CH_comet", .timeSubmission = now, .timeExpire = now + 60};
    };
    factions->SetHealRequests({ask("2"), ask("3"), ask("4")});
    const Ref<ChatChannelManager> chats = ChatChannelManager::Instance();
    chats->GetComponent<FactionChatChannel>()->ShowHealRequests();
    std::string askers;
    for (const auto& entry : chats->GetChannel(ChatChannelType::FACTION).GetEntries())
        if (entry->Type == ChatEntryInfo::EType::AllianceHelp) askers += entry->UDID;
    EXPECT_EQ(askers, "234");
    // The chat hides what blocked players say, so the badge does not count their calls.
    GRPlayerData::Current().Social.BlockedUsers["3"] = "slamwich";
    EXPECT_EQ(std::ranges::count_if(factions->GetHealRequests(), AllianceManager::CanHelp), 2);
}

TEST_F(FactionScreensTest, OtherServersTellOfACallForHelpAmongTheMessages) {
    factions->SetHealRequests({});
    const HealRequestedMessage call{{.userId = "2", .wrestlerId = "CH_oma", .timeExpire = now + 60}};
    const JsonValue messages = Envelope::WriteMessages(std::array{YKMessageResponse::Of(call)});
    for (const int64_t token : {1, 2})
        ChatChannelManager::Instance()->GetChannel(ChatChannelType::FACTION).Receive(messages, token);
    YKMultiplayer::Instance()->UpdateMessagesHandler(R"([266, 0, [{"wrestlerId": "CH_comet"}]])");
    std::vector<std::string> wrestlers;
    for (const HealRequest& request : factions->GetHealRequests()) wrestlers.push_back(request.wrestlerId);
    EXPECT_THAT(wrestlers, testing::ElementsAre("CH_oma", "CH_comet"));
}

TEST_F(FactionScreensTest, ACallForHelpIsNotBuriedUnderTheChat) {
    factions->SetHealRequests({{.userId = "2", .timeSubmission = now - 100'000, .timeExpire = now + 60}});
    const Ref<ChatChannelManager> chats = ChatChannelManager::Instance();
    chats->GetComponent<FactionChatChannel>()->ShowHealRequests();
    ChatEntryInfo chatter;
    chatter.UserName = "slamwich";
    chatter.Message = "Soup?";
    for (int i = 0; i < 12; ++i)
        chats->GetChannel(ChatChannelType::FACTION).Receive(chatter.ToJson(), std::numeric_limits<int64_t>::max() - i);
    Open("frontEnd_allianceMain", {});
    Play(R"(expect gone Help
            tap HelpWanted
            wait exists Help)");
    ++now;
    Play("wait gone HelpWanted");
}

TEST_F(FactionScreensTest, AMessageOfAnyKindCanBeShown) {
    int64_t token = std::numeric_limits<int64_t>::max();
    for (const char* type : {"AllianceHelp", "1", "9", "18"}) {
        ChatChannelManager::Instance()
            ->GetChannel(ChatChannelType::FACTION)
            .Receive(JsonObject{{"Type", type}, {"UserName", "slamwich"}, {"Message", "Soup?"}}, --token);
    }
    Open("frontEnd_allianceMain", {});
}

TEST_F(FactionScreensTest, WhoeverJoinsSeesTheCallsForHelpButNotWhatWasSaidBefore) {
    const int64_t now = QZUtils::EpochTime();
    factions->SetHealRequests({{.userId = "2", .timeSubmission = now - 1000, .timeExpire = now + 60}});
    const Ref<ChatChannelManager> chats = ChatChannelManager::Instance();
    chats->GetComponent<FactionChatChannel>()->ShowHealRequests();
    ChatChannel& chat = chats->GetChannel(ChatChannelType::FACTION);
    ChatEntryInfo joined;
    joined.UDID = Session::Instance()->player.playerId;
    joined.Message = "!!FACTION_SYS_MES_JOINED";
    joined.Type = ChatEntryInfo::EType::Management;
    chat.Receive(joined.ToJson(), std::numeric_limits<int64_t>::max());
    std::vector<ChatEntryInfo::EType> types;
    for (const auto& entry : chat.GetEntries()) types.push_back(entry->Type);
    EXPECT_THAT(types, testing::ElementsAre(ChatEntryInfo::EType::AllianceHelp, ChatEntryInfo::EType::Management));
}

TEST_F(FactionScreensTest, MembersAreKnownWithoutAListOfTheirIds) {
    const AlliancePtr other =
        factions->Remember({.faction = {.ID = "socks", .PendingJoinUserIds = {"8"}}, .players = {{"7"}, {"8"}}});
    EXPECT_EQ(other->MemberIds, std::vector<std::string>{"7"});
    EXPECT_EQ(factions->GetAllianceUserData("7")->AllianceID, "socks");
}

TEST_F(FactionScreensTest, NobodyWhoAsksToBeLetInIsForgotten) {
    Open("frontEnd_allianceMain", {});
    EXPECT_EQ(FindPlates({"requestsTab"}).size(), 1u);
    faction->RecruitmentStatus = AllianceData::FACTION_TYPE_ID_OPEN;
    factions->changed.Raise();
    EXPECT_EQ(FindPlates({"requestsTab"}).size(), 1u) << "They still wait.";
    faction->PendingJoinUserIds.clear();
    factions->changed.Raise();
    EXPECT_EQ(FindPlates({"requestsTab"}).size(), 0u);
}

TEST_F(FactionScreensTest, TheAnalyticsHearWhatHappensToAMember) {
    const auto receive = [&](int level, const char* role) {
        FactionRecord record{.faction = *faction, .players = {*factions->GetAllianceUserData(account.ID)}};
        record.faction.Level = level;
        record.players[0].Role = role;
        factions->SetPlayerAlliance({.record = std::move(record)});
    };
    receive(4, "Officer");
    factions->SetPlayerAlliance({});
    account.Social.JoinRequestedFactions[faction->ID] = 1;
    for (int i = 0; i < 2; ++i) receive(4, "Recruit");

    std::string types;
    GRAnalyticsManager& analytics = *GRAnalyticsManager::Instance();
    const auto note = [&](const std::string&, const JsonObject& event) {
        (types += event.at("type").as_string()) += " ";
    };
    analytics.hub.SubscribeEvent("alliance", {factions.Get(), note});
    SceneObject::Create("Session")->AddComponent<SessionManager>()->state = SessionManager::States::READY;
    SessionManager::Instance()->session = Session::Instance();
    Session::Instance()->sessionToken = "token";
    RunFrames(2);
    EXPECT_EQ(types, "level_up Assign Rank Join ");
    EXPECT_EQ(analytics.GetProperty("role"), "Recruit");
}

}  // namespace
