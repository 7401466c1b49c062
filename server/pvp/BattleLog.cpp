#include "server/pvp/BattleLog.h"

#include "core/time/DateTime.h"
#include "server/pvp/TournamentTeam.h"

namespace {

constexpr size_t largestLog = 30;

std::vector<GROpponentWrestlerData> ShortenForLog(const TournamentTeam& team) {
    std::vector<GROpponentWrestlerData> brief;
    for (const GROpponentWrestlerData& wrestler : team.wrestlers)
        brief.push_back({.ID = wrestler.ID, .level = wrestler.level, .cards = wrestler.cards});
    return brief;
}

}  // namespace

void BattleLog::Add(const LoggedMatch& match) {
    GRBattleLogEntry entry{.win = match.isWon,
                           .battleTime = QZUtils::ToIsoText(QZUtils::EpochToDateTime(match.time)),
                           .rankpointdelta = match.pointChange,
                           .defender = match.isDefence,
                           .elosnapshot = match.own.points,
                           .currentLeagueName = match.own.GetLeagueId(),
                           .totalplayertalent = match.team.talent};
    for (const GROpponentWrestlerData& wrestler : match.team.wrestlers) entry.wrestlers.push_back(wrestler.ID);
    if (match.isDefence) entry.revengeId = fmt::format("{}-{}", match.opponent.id, match.time);
    entry.opponent = {.ID = match.opponent.id,
                      .playerName = match.opponent.name,
                      .talent = match.opponentTeam.talent,
                      .elo = match.opponent.points,
                      .leagueID = match.opponent.GetLeagueId(),
                      .wrestlerData = ShortenForLog(match.opponentTeam)};
    entries.insert(entries.begin(), std::move(entry));
    if (entries.size() > largestLog) entries.resize(largestLog);
}

const GRBattleLogEntry* BattleLog::FindRevenge(const std::string& revengeId) const {
    const auto entry = std::ranges::find(entries, revengeId, &GRBattleLogEntry::revengeId);
    return revengeId.empty() || entry == entries.end() ? nullptr : &*entry;
}

void BattleLog::CloseRevenge(const std::string& revengeId) {
    for (GRBattleLogEntry& entry : entries) {
        if (entry.revengeId == revengeId) entry.revengeId.clear();
    }
}

void BattleLog::CloseAllRevenges() {
    for (GRBattleLogEntry& entry : entries) entry.revengeId.clear();
}
