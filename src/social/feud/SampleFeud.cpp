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

/// `turn` chooses the wrestlers, who fill the slots of the feud in their order.
FeudMemberRecord MakeFeudMember(const FactionFeudData& feud, std::string id, std::string name, size_t turn) {
    FeudMemberRecord member{
        .userId = std::move(id), .name = std::move(name), .warScore = static_cast<int>(1450 * turn), .lineups = {}};
    auto wrestler = lineups.at(turn % lineups.size()).begin();
    for (size_t slot = 0; slot < feud.slots.size(); ++slot) {
        FeudLineupRecord& lineup = member.lineups.emplace_back();
        lineup.id = FeudLineupRecord::MakeId(member.userId, slot);
        for (int place = 0; place < feud.slots[slot]->SlotCount; ++place)
            lineup.characters.emplace_back(SampleRoster::GetWrestler(*wrestler++)->ToServerRecord());
    }
    return member;
}

FeudTeamRecord MakeFeudTeam(const AllianceData& faction, std::vector<FeudMemberRecord> members, std::string brawlId) {
    const int64_t now = QZUtils::EpochTime();
    return {.factionId = faction.ID,
            .factionName = faction.Name,
            .factionLogo = faction.Symbol,
            .factionLevel = faction.Level,
            .factionCount = faction.MemberCount,
            .factionWarScore = 12450,
            .brawlId = std::move(brawlId),
            .searchStartTime = now - 75,
            .brawlStartTime = now - 40,
            .brawlEndTime = now + 140,
            .members = std::move(members)};
}

std::vector<FactionFeudLeaderboardEntryData> MakeStandings(const AllianceData& own, const AllianceData& rival) {
    std::vector<FactionFeudLeaderboardEntryData> standings;
    for (const AllianceData& faction :
         {rival, own, AllianceData{.ID = "3", .Name = "Naptime United", .Symbol = "!!FACTION_LOGO_DUCK"}})
        standings.push_back({.factionId = faction.ID,
                             .rank = static_cast<int>(standings.size()) + 1,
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

    FeudStateMessage message{
        .feud = FeudRunRecord{.id = "sample", .feudId = feud.ID, .priorTime = start - 300, .startTime = start}};
    message.feud->hasStarted = state != State::Upcoming;
    message.feud->endTime = state == State::Inactive ? now - 5 : now + 300;
    const FeudMemberRecord player = MakeFeudMember(feud, playerId, "Ringside Rita", 0);
    const FeudMemberRecord mate = MakeFeudMember(feud, "1", "Der Dampfhammer aus Wanne-Eickel", 1);
    for (const FeudLineupRecord& lineup : player.lineups) {
        std::vector<std::string>& groups = message.roster.emplace_back();
        for (const auto& record : lineup.characters) groups.push_back(WrestlerItem(*record, nullptr).Form->SSGroupID);
    }
    if (state == State::Upcoming) message.pendingTeam.emplace();
    if (state == State::Active) message.pendingTeam = {{mate}};

    const std::vector team{player, mate, MakeFeudMember(feud, "2", "slamwich", 2)};
    std::vector rivals{MakeFeudMember(feud, "cast_1", "Señor Nap", 1),
                       MakeFeudMember(feud, "cast_2", "Gran Tornado", 2),
                       MakeFeudMember(feud, "cast_3", "mattress_mia", 3)};
    message.previousTeam = MakeFeudTeam(*own, team, "last");
    message.previousOpponentTeam = MakeFeudTeam(rival, rivals, "last");
    if (state == State::Searching) message.currentTeam = MakeFeudTeam(*own, team, "");
    if (state == State::Brawling) {
        rivals[0].lineups[0].claim = {playerId, player.lineups[0].id};
        rivals[1].lineups[1].claim = {mate.userId, mate.lineups[0].id};
        message.currentTeam = MakeFeudTeam(*own, team, "sample");
        message.opponentTeam = MakeFeudTeam(rival, rivals, "sample");
    }
    message.factionStandings = MakeStandings(*own, rival);
    message.memberStandings = {{"1", 1, mate.name, 24, "Officer", 7100},
                               {playerId, 2, player.name, 12, "Leader", 5350}};
    FactionFeudManager::Instance()->SetState(message);
}
