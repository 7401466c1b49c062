#include "social/factions/SampleFaction.h"

#include "core/time/ServerClock.h"
#include "engine/scene/SceneObject.h"
#include "modes/pvp/tables/PVPLeaderboardData.h"
#include "profile/SamplePlayer.h"
#include "profile/account/GRPlayerData.h"
#include "social/chat/ChatChannelManager.h"
#include "social/factions/AllianceManager.h"
#include "social/factions/FactionChatChannel.h"
#include "social/factions/protocol/MileStoneChatEntry.h"
#include "social/factions/protocol/TrainerBuildsChatEntry.h"

namespace {

constexpr const char* sampleId = "club";

AllianceUserData MakeMember(std::string id, std::string name, const char* role, int minutesAway) {
    static constexpr std::array wrestlers{"CH_comet", "CH_diva", "CH_chef", "CH_oma", "CH_owl", "CH_robot", "CH_yeti"};
    const size_t turn = name.size();
    AllianceUserData member{.Id = std::move(id), .Name = std::move(name), .Role = role};
    if (minutesAway > 0) member.LastOnline = (QZUtils::EpochTime() - 60 * minutesAway) * 1000;
    member.AllianceID = sampleId;
    member.PlayerLevel = static_cast<int>(7 + turn);
    member.PlayerPower = static_cast<int>(1200 * turn);
    member.RosterCount = 11;
    member.TotalHealCount = static_cast<uint32_t>(14 * turn);
    member.ProfilePicID = wrestlers[turn % wrestlers.size()];
    for (const char* wrestler : {"CH_comet", "CH_oma", "CH_robot"}) member.FavoriteSSList.push_back({wrestler, 48, 3});
    member.PVE_HighestIDS["normal"] = "Q_Book_1_A_004";
    member.PVPNotoriety = 1240;
    member.PVPLeagueID = PVPLeaderboardDataManager::Instance().GetLeagueFor(member.PVPNotoriety).ID;
    member.PVPHighestNotoriety = 1315;
    return member;
}

void Say(ChatEntryInfo& entry, const char* name, const char* portrait, int minutesAgo, std::string text) {
    entry.UDID = entry.UserName = name;
    entry.portrait = portrait;
    entry.Message = std::move(text);
    entry.TimeOfSubmission -= std::chrono::minutes(minutesAgo);
    ChatChannelManager::Instance()
        ->GetChannel(ChatChannelType::FACTION)
        .Receive(entry.ToJson(), QZUtils::UTCToEpochTimeMillis(entry.TimeOfSubmission));
}

/// Something of everything that the chat of a faction can hold.
void MakeSampleChat() {
    // Its messages keep the language in which they were read.
    if (const Ref<ChatChannelManager> earlier = ChatChannelManager::Instance()) Destroy(earlier->GetObject());
    SceneObject::Create("SampleChat")->AddComponent<ChatChannelManager>();
    using enum ChatEntryInfo::EType;
    ChatEntryInfo notice, question, answer;
    notice.Type = Management;
    notice.TargetAlliance = "The Flying Slipper";
    Say(notice, "slamwich", "CH_chef", 180, "!!FACTION_SYS_MES_JOINED");
    TrainerBuildsChatEntry build;
    build.SSID = "CH_comet";
    Say(build, "ひざ小僧", "CH_owl", 120, "CH_oma:480,CH_diva:310,");
    MileStoneChatEntry milestone;
    milestone.Type = MileStone_RosterSize;
    milestone.SSID = "CH_robot";
    milestone.TextureName = "icons/roster";
    milestone.RosterSize = 20;
    Say(milestone, "mr_tuesday", "CH_robot", 60, "!!FACTION_MILESTONE_ROSTER");
    Say(question, "slamwich", "CH_chef", 20, "Whose cape is in the soup?");
    Say(answer, "", "", 18, "Not mine. Mine is in the oven.");

    const int64_t now = QZUtils::EpochTime();
    AllianceManager::Instance()->SetHealRequests({{.userId = "2",
                                                   .wrestlerId = "CH_yeti",
                                                   .timeSubmission = now - 300,
                                                   .playerName = "slamwich",
                                                   .helperIds = {"3"},
                                                   .progressMax = 3,
                                                   .timeExpire = now + 1500},
                                                  {.userId = GRPlayerData::Current().ID,
                                                   .wrestlerId = "CH_comet",
                                                   .timeSubmission = now - 60,
                                                   .playerName = "Ringside Rita",
                                                   .helperIds = {"2", "3"},
                                                   .progressMax = 3,
                                                   .timeExpire = now + 25000}});
    ChatChannelManager::Instance()->GetComponent<FactionChatChannel>()->ShowHealRequests();
}

}  // namespace

AlliancePtr MakeSampleFaction() {
    MakeSamplePlayer();
    GameFeatureManager::Instance()->Initialize();
    FactionRecord record{.players = {MakeMember(GRPlayerData::Current().ID, "Ringside Rita", "Leader", 0),
                                     MakeMember("1", "Der Dampfhammer aus Wanne-Eickel", "Officer", 0),
                                     MakeMember("2", "slamwich", "Officer", 4),
                                     MakeMember("3", "ひざ小僧", "Enforcer", 90),
                                     MakeMember("4", "mr_tuesday", "Recruit", 60 * 26),
                                     MakeMember("5", "BreadAndButter", "Recruit", 60 * 24 * 12)}};
    AllianceData& faction = record.faction;
    faction = {.ID = sampleId,
               .Name = "The Flying Slipper",
               .Description = "We wrestle after dinner, we help everybody, and nobody laughs at your cape.",
               .Headline = "Saturday is team day. Bring a towel, a trick and something to eat.",
               .Symbol = "!!FACTION_LOGO_SLIPPER",
               .RecruitmentStatus = AllianceData::FACTION_TYPE_ID_REQUEST,
               .Owner = GRPlayerData::Current().ID,
               .HelpWeeklyAvg = 1234,
               .MaxMemberCount = 10,
               .XP = 140,
               .Level = 3};
    for (const AllianceUserData& member : record.players) faction.MemberIds.push_back(member.Id);
    faction.MemberCount = static_cast<int>(faction.MemberIds.size());
    for (const char* name : {"PogoPaul", "nachobelly", "Lady Lumbago"}) {
        faction.PendingJoinUserIds.push_back(name);
        record.players.push_back(MakeMember(name, name, "Recruit", 3));
    }
    faction.ApplicationTexts = {{"PogoPaul", "I jump. I also cook. Mostly not at the same time."},
                                {"nachobelly", "hi"}};
    const Ref<AllianceManager> factions = AllianceManager::Instance();
    factions->SetPlayerAlliance({.record = std::move(record)});
    MakeSampleChat();
    return factions->GetPlayerAlliance();
}

ScreenInfo MakeFactionSample() {
    return ScreenInfo().Add("faction", MakeSampleFaction());
}
