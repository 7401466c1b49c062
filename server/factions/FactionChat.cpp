#include "server/factions/FactionChat.h"

#include "core/util/QelRandom.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pve/tables/QuestLoadoutData.h"
#include "net/protocol/Channels.h"
#include "server/factions/FactionProfiles.h"
#include "server/factions/Factions.h"
#include "server/players/People.h"
#include "server/realtime/ChannelMembers.h"
#include "server/realtime/Pushes.h"
#include "social/factions/protocol/MileStoneChatEntry.h"

namespace {

bool IsOnFactionsChannel(Call& call, const std::string& playerId, std::string_view channel) {
    const std::string& factionId = call.State<StoredMember>(playerId).profile.AllianceID;
    if (factionId.empty()) return false;
    return channel == Channels::OfFaction(factionId) || channel == Channels::OfFeud(factionId);
}
CHANNEL_MEMBERS(IsOnFactionsChannel);

void PostSigned(Call& call, const StoredFaction& faction, ChatEntryInfo& entry, const AllianceUserData& author) {
    entry.UDID = author.Id;
    entry.UserName = author.Name;
    entry.AllianceId = faction.data.ID;
    entry.TargetAlliance = faction.data.Name;
    const std::string portrait = FactionProfiles::Describe(call, author).ProfilePicID;
    if (!portrait.empty()) entry.portrait = portrait;
    Pushes::Post(call, Channels::OfFaction(faction.data.ID), entry.ToJson());
}

}  // namespace

void FactionChat::Post(Call& call, const StoredFaction& faction, ChatEntryInfo::EType type, std::string text,
                       const AllianceUserData& author, JsonObject details) {
    ChatEntryInfo entry;
    entry.Type = type;
    entry.Message = std::move(text);
    entry.CustomData = std::move(details);
    PostSigned(call, faction, entry, author);
}

void FactionChat::PostRosterSize(Call& call, const StoredFaction& faction, const AllianceUserData& member) {
    MileStoneChatEntry entry;
    entry.Type = ChatEntryInfo::EType::MileStone_RosterSize;
    entry.Message = "!!FACTION_MILESTONE_ROSTER";
    entry.SSID = member.ProfilePicID;
    entry.TextureName = "icons/roster";
    entry.RosterSize = member.RosterCount;
    PostSigned(call, faction, entry, member);
}

void FactionChat::PostBossWin(Call& call, const StoredFaction& faction, const QuestData& quest,
                              const AllianceUserData& member) {
    MileStoneChatEntry entry;
    entry.EventName = quest.League->Name;
    if (quest.League->IsFightCard) {
        entry.Type = ChatEntryInfo::EType::MileStone_FC;
        entry.Message = "!!FACTION_MILESTONE_CARD";
        entry.SSID = member.ProfilePicID;
        entry.Score = static_cast<int>(quest.League->GetQuests(quest.Difficulty).size());
    } else {
        entry.Type = ChatEntryInfo::EType::MileStone_PVE;
        entry.Message = "!!FACTION_MILESTONE_BOSS";
        for (const QuestLoadoutData* opponent : quest.SetLoadouts) entry.SSIDs.push_back(opponent->WrestlerID);
        if (!entry.SSIDs.empty()) entry.SSID = entry.SSIDs.front();
        entry.LevelName = quest.LevelName;
    }
    PostSigned(call, faction, entry, member);
}

void FactionChat::PostNotice(Call& call, const StoredFaction& faction, std::string_view notice,
                             const AllianceUserData& member, JsonObject details, ChatEntryInfo::EType type) {
    Post(call, faction, type, fmt::format("!!FACTION_SYS_MES_{}", notice), member, std::move(details));
}

void FactionChat::SayLine(Call& call, const StoredFaction& faction, const CastMember& speaker,
                          std::string_view occasion, int lineCount) {
    std::string line =
        fmt::format("!!CAST_{}_{}_{}", occasion, ToUpper(speaker.Temper), 1 + QelRandom::GetRandomIndex(lineCount));
    Post(call, faction, ChatEntryInfo::EType::Chat, std::move(line), Factions::Of(call).GetMember(speaker.ID).profile);
}
