#include "social/feud/SampleFeud.h"

#include "core/time/ServerClock.h"
#include "modes/lineup/tables/FightCardSlotTemplateData.h"
#include "profile/account/GRPlayerData.h"
#include "roster/SampleRoster.h"
#include "social/factions/SampleFaction.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

using State = FactionFeudManager::State;

constexpr std::array<std::array<const char*, 5>, 3> lineups{
    {{"SS_mothwing", "SS_oma", "SS_lobster", "SS_phantom", "SS_boogie"},
     {"SS_diva", "SS_chef", "SS_comet", "SS_oma", "SS_lobster"},
     {"SS_comet", "SS_phantom", "SS_mothwing", "SS_chef", "SS_diva"}}};

struct SampleMember {
    std::string id;
    std::string name;
    int score;
    std::vector<FeudLineupRecord> lineups;
};

/// `turn` chooses the wrestlers, who fill the slots of the feud in their order.
SampleMember MakeFeudMember(const FactionFeudData& feud, std::string id, std::string name, size_t turn) {
    SampleMember member{std::move(id), std::move(name), static_cast<int>(1450 * turn), {}};
    const auto& wrestlers = lineups.at(turn % lineups.size());
    size_t next = 0;
    for (size_t slot = 0; slot < feud.slots.size(); ++slot) {
        FeudLineupRecord& lineup = member.lineups.emplace_back();
        lineup.id = FeudLineupRecord::MakeId(member.id, slot);
        for (int place = 0; place < feud.slots[slot]->SlotCount; ++place)
            lineup.characters.emplace_back(
                SampleRoster::GetWrestler(wrestlers[next++ % wrestlers.size()])->ToServerRecord());
    }
    return member;
}

FeudTeamRecord MakeFeudTeam(const AllianceData& faction, const std::vector<SampleMember>& members) {
    const int64_t now = QZUtils::EpochTime();
    FeudTeamRecord team{.teamId = faction.ID,
                        .feudId = "sample",
                        .factionId = faction.ID,
                        .factionName = faction.Name,
                        .factionLogo = faction.Symbol,
                        .factionLevel = faction.Level,
                        .factionCount = faction.MemberCount,
                        .isActive = true,
                        .factionWarScore = 12450,
                        .searchStartTime = now - 75,
                        .brawlStartTime = now - 40};
    for (const SampleMember& member : members) {
        team.memberIds.push_back(member.id);
        team.memberNames.push_back(member.name);
        team.memberScores.push_back(member.score);
        team.lineups[member.id] = member.lineups;
    }
    return team;
}

std::vector<FactionFeudLeaderboardEntryData> MakeStandings(const AllianceData& own, const AllianceData& rival) {
    std::vector<FactionFeudLeaderboardEntryData> standings;
    for (const AllianceData& faction :
         {rival, own, AllianceData{.ID = "3", .Name = "Naptime United", .Symbol = "!!FACTION_LOGO_DUCK"}})
        standings.push_back({.rank = static_cast<int>(standings.size()) + 1,
                             .name = faction.Name,
                             .logo = faction.Symbol,
                             .level = 4,
                             .memberCount = 8,
                             .score = 15300 - 2850 * static_cast<int>(standings.size())});
    return standings;
}

}  // namespace

void MakeSampleFeud(State state) {
    SampleRoster::Ensure();
    const AlliancePtr own = MakeSampleFaction();
    const AllianceData rival{.ID = "rivals",
                             .Name = "Grandmothers of Thunder",
                             .Symbol = "!!FACTION_LOGO_PRETZEL",
                             .MemberCount = 9,
                             .Level = 5};
    const FactionFeudData& feud = *FactionFeudDataManager::Instance().GetData(0);
    const std::string& playerId = GRPlayerData::Current().ID;
    GRPlayerData::Current().MultiplayerPlayerName = "Ringside Rita";
    const int64_t now = QZUtils::EpochTime();
    const int64_t start = state == State::Upcoming ? now + 90 : now - 200;

    FeudStateMessage message;
    message.feud = feud.MakeRow("sample", start - 300, start, state == State::Inactive ? now - 5 : now + 300);
    const SampleMember player = MakeFeudMember(feud, playerId, "Ringside Rita", 0);
    const SampleMember mate = MakeFeudMember(feud, "1", "Der Dampfhammer aus Wanne-Eickel", 1);
    message.roster.emplace();
    for (const FeudLineupRecord& lineup : player.lineups) {
        std::vector<std::string>& ids = message.roster->wrestlerIds.emplace_back();
        for (const auto& record : lineup.characters) ids.push_back(QZUtils::LoadString(*record, "ID"));
    }
    message.pendingTeam.emplace();
    if (state == State::Upcoming) message.pendingTeam->emplace();
    if (state == State::Active) message.pendingTeam = JsonObject{{mate.id, ToWire(mate.lineups)}};

    const std::vector team{player, mate, MakeFeudMember(feud, "2", "slamwich", 2)};
    const std::vector rivals{MakeFeudMember(feud, "cast_1", "Señor Nap", 1),
                             MakeFeudMember(feud, "cast_2", "Gran Tornado", 2),
                             MakeFeudMember(feud, "cast_3", "mattress_mia", 3)};
    message.previousTeam = MakeFeudTeam(*own, team);
    message.previousOpponentTeam = MakeFeudTeam(rival, rivals);
    message.currentTeam.emplace();
    message.opponentTeam.emplace();
    if (state == State::Searching || state == State::Brawling) message.currentTeam = MakeFeudTeam(*own, team);
    if (state == State::Searching) (*message.currentTeam)->brawlStartTime = -1;
    if (state == State::Brawling) {
        message.opponentTeam = MakeFeudTeam(rival, rivals);
        std::map<std::string, std::map<std::string, FeudClaim>> claims;
        claims[rivals[0].id][rivals[0].lineups[0].id] = {true, playerId, player.lineups[0].id};
        claims[rivals[1].id][rivals[1].lineups.back().id] = {true, mate.id, mate.lineups[0].id};
        message.progress = JsonObject{{FeudStateMessage::claimsKey, ToWire(claims)}};
    }
    message.factionStandings = message.previousFactionStandings = MakeStandings(*own, rival);
    message.memberStandings =
        message.previousMemberStandings = {{1, mate.name, 24, "Officer", 7100}, {2, player.name, 12, "Leader", 5350}};
    message.factionWarScore = 12450;
    message.playerWarScore = 5350;
    FactionFeudManager::Instance()->SetState(message);
}
