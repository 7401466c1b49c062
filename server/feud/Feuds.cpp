#include "server/feud/Feuds.h"

#include "core/time/LastTime.h"
#include "core/time/ServerClock.h"
#include "modes/lineup/rules/LineupSlots.h"
#include "modes/lineup/tables/FightCardSlotTemplateData.h"
#include "net/protocol/FightRecords.h"
#include "net/protocol/HealingRecords.h"
#include "server/factions/Factions.h"
#include "server/feud/CastFighters.h"
#include "server/feud/FeudCalendar.h"
#include "server/frame/Deeds.h"
#include "server/players/People.h"
#include "server/profile/StoredPlayer.h"
#include "server/realtime/Pushes.h"
#include "social/feud/tables/FactionFeudData.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

/// A claim is given up if the fight has not begun by then.
constexpr int64_t secondsToBeginAttack = 45;
/// Nobody beats anybody sooner. With the entrances and the pin, it takes 16 seconds even if one tap is enough.
constexpr int64_t secondsOfShortestVictory = 10;
/// Nobody can join a team whose brawl would be over so soon.
constexpr int64_t secondsOfShortestBrawl = 150;
constexpr int64_t secondsToPickLineups = 60;

/// Wounds the line-up as the player's game reports it, as far as that can be done in so many seconds.
FeudScore WoundFeudLineup(FeudLineupRecord& target, const EndMatchRequest& report, int64_t seconds) {
    if (seconds < secondsOfShortestVictory) return {};
    // Each match is a tap. Whoever skips all that can be skipped waits 1.6 seconds for the next one.
    const int mostMatches = static_cast<int>(seconds);
    FeudScore score{.fiveMatches = std::clamp(report.fiveMatches.value_or(0), 0, mostMatches)};
    score.fourMatches = std::clamp(report.fourMatches.value_or(0), 0, mostMatches - score.fiveMatches);
    const FactionFeudMember::Lineup opponents(target);
    const std::vector<std::string> ids = report.opponentWrestlerIds.value_or(std::vector<std::string>());
    for (size_t i = 0; i < std::min(ids.size(), report.opponentDamageList.size()); ++i) {
        for (const WrestlerPtr& opponent : opponents.GetUninjured()) {
            if (opponent->Form->ID == ids[i]) WoundFeudWrestler(*opponent, report.opponentDamageList[i], score);
        }
    }
    target = opponents.ToRecord();
    return score;
}

}  // namespace

Feuds& Feuds::Of(Call& call) {
    return call.Use<Feuds>();
}

Feuds::Feuds(Call& call) : call(call), factions(Factions::Of(call)), stored(call.State<StoredFeud>("")) {
    CatchUp();
}

StoredFeudTeam& Feuds::GetTeam(const std::string& factionId) {
    return call.State<StoredFeudTeam>(factionId);
}

const std::string& Feuds::RequireFactionId() {
    return factions.RequireOwn().data.ID;
}

StoredFeudTeam* Feuds::FindFightingTeam() {
    const StoredFaction* faction = factions.FindOf(call.playerId);
    StoredFeudTeam* team = faction ? &GetTeam(faction->data.ID) : nullptr;
    return team && team->IsFighting() && team->FindMember(call.playerId) ? team : nullptr;
}

bool Feuds::CanJoin(int64_t time) const {
    return stored.run.startTime <= time && time < stored.run.endTime - secondsOfShortestBrawl;
}

bool Feuds::CanPickAndJoin(int64_t time) const {
    return CanJoin(time + secondsToPickLineups);
}

// The line-ups may hold superstars who are hurt or booked now: that matters when he joins.
void Feuds::SaveRoster(const std::vector<std::vector<std::string>>& wrestlerIds) {
    if (!feud || !call.State<FeudBooking>().groupIds.empty()) Refuse(ErrorCode::NotNow);
    if (wrestlerIds.size() > feud->slots.size()) Refuse(ErrorCode::BadRequest);
    std::vector<std::vector<std::string>> roster;
    std::set<std::string> used;
    for (size_t slot = 0; slot < wrestlerIds.size(); ++slot) {
        if (std::ssize(wrestlerIds[slot]) > feud->slots[slot]->SlotCount) Refuse(ErrorCode::BadRequest);
        std::vector<std::string>& groups = roster.emplace_back();
        for (const std::string& id : wrestlerIds[slot]) {
            groups.push_back(id.empty() ? "" : StoredPlayer::Of(call).RequireWrestler(id).Form->SSGroupID);
            if (!id.empty() && !used.insert(groups.back()).second) Refuse(ErrorCode::BadRequest);
        }
    }
    call.State<StoredFeudRoster>().groupIds = std::move(roster);
}

// From now on the health of the superstars stands still, so what has come back until now is stored.
void Feuds::Join() {
    const std::string& factionId = RequireFactionId();
    const int64_t now = QZUtils::EpochTime();
    StoredFeudTeam& team = GetTeam(factionId);
    if (!CanJoin(now)) Refuse(ErrorCode::NotNow);
    if (team.FindMember(call.playerId)) return;
    if (team.team.searchStartTime != 0 || std::ssize(team.team.members) >= feud->maxMember)
        Refuse(ErrorCode::FeudTeamIsClosed);

    FeudMemberRecord member{.userId = call.playerId, .name = factions.GetMember(call.playerId).profile.Name};
    std::vector<WrestlerPtr> places;
    const std::vector<std::vector<std::string>>& roster = call.State<StoredFeudRoster>().groupIds;
    for (size_t slot = 0; slot < feud->slots.size(); ++slot) {
        FactionFeudMember::Lineup lineup;
        lineup.id = FeudLineupRecord::MakeId(call.playerId, slot);
        lineup.wrestlers.resize(static_cast<size_t>(feud->slots[slot]->SlotCount));
        // The line-ups may come from a feud with larger slots.
        const size_t filled = slot < roster.size() ? std::min(roster[slot].size(), lineup.wrestlers.size()) : 0;
        for (size_t place = 0; place < filled; ++place)
            lineup.wrestlers[place] = StoredPlayer::Of(call).FindWrestlerOfGroup(roster[slot][place]);
        places.insert(places.end(), lineup.wrestlers.begin(), lineup.wrestlers.end());
        member.lineups.push_back(lineup.ToRecord());
    }
    const LineupSlots::Fault fault = LineupSlots(feud->slots).Check(places, feud->MinSuperstarsRequired);
    if (fault == LineupSlots::Fault::Injured || fault == LineupSlots::Fault::Booked) Refuse(ErrorCode::NotNow);
    if (fault != LineupSlots::Fault::None) Refuse(ErrorCode::BadRequest);

    WrestlersHealedMessage booked;
    for (const WrestlerPtr& wrestler : places) {
        if (!wrestler) continue;
        wrestler->health.SetShown(wrestler->GetCurrentHP(), wrestler->GetHealthRules());
        wrestler->InFactionFeud = true;
        call.State<FeudBooking>().groupIds.push_back(wrestler->Form->SSGroupID);
        booked.wrestlers.push_back(wrestler->ToServerRecord());
    }
    call.Send(booked);
    AddMember(factionId, std::move(member), now);
}

void Feuds::AddMember(const std::string& factionId, FeudMemberRecord member, int64_t time) {
    StoredFeudTeam& team = GetTeam(factionId);
    if (stored.activeFactions.empty()) stored.playedUntil = time;
    if (std::ranges::count(stored.activeFactions, factionId) == 0) stored.activeFactions.push_back(factionId);
    if (team.team.members.empty()) team.firstJoinTime = time;
    team.team.members.push_back(std::move(member));
    team.lastJoinTime = time;
    MarkChanged(factionId);
}

void Feuds::Leave() {
    const std::string& factionId = RequireFactionId();
    StoredFeudTeam& team = GetTeam(factionId);
    if (!team.FindMember(call.playerId)) return;
    if (!team.IsWaiting()) Refuse(ErrorCode::FeudTeamIsClosed);
    std::erase_if(team.team.members, [&](const auto& member) { return member.userId == call.playerId; });
    call.State<FeudBooking>().groupIds.clear();
    MarkChanged(factionId);
}

void Feuds::Claim(const ClaimOpponentRequest& request) {
    const std::string& factionId = RequireFactionId();
    StoredFeudTeam* team = FindFightingTeam();
    if (!team || QZUtils::EpochTime() >= team->team.brawlEndTime) Refuse(ErrorCode::BrawlIsOver);
    if (team->FindOwner(request.ownLineupId) != team->FindMember(call.playerId)) Refuse(ErrorCode::UnknownId);
    StoredFeudTeam& rival = GetTeam(team->opponentId);
    const FeudLineupRecord* target = rival.FindLineup(request.opponentLineupId);
    if (!target || !rival.FindMember(request.opponentId)) Refuse(ErrorCode::UnknownId);
    const auto isOnIt = [&](const FeudAttack& attack) {
        return attack.targetId == request.opponentLineupId && attack.attackerId != call.playerId;
    };
    if (std::ranges::any_of(team->attacks, isOnIt) || target->IsDefeated()) Refuse(ErrorCode::LineupIsTaken);
    DropAttack([](const FeudAttack&) { return true; });
    team->attacks.push_back(
        {call.playerId, request.ownLineupId, request.opponentLineupId, QZUtils::EpochTime() + secondsToBeginAttack});
    MarkChanged(factionId);
    MarkChanged(team->opponentId);
}

void Feuds::Release(const std::string& opponentLineupId) {
    DropAttack([&](const FeudAttack& attack) { return attack.targetId == opponentLineupId; });
}

void Feuds::DropAttack(const std::function<bool(const FeudAttack&)>& isMeant) {
    StoredFeudTeam* team = FindFightingTeam();
    if (!team) return;
    const auto isIt = [&](const FeudAttack& attack) { return attack.attackerId == call.playerId && isMeant(attack); };
    if (std::erase_if(team->attacks, isIt) == 0) return;
    MarkChanged(RequireFactionId());
    MarkChanged(team->opponentId);
}

// A claim that has come since stays.
void Feuds::AbandonAttack() {
    DropAttack(&FeudAttack::HasPlayerBegun);
}

void Feuds::BeginAttack(std::span<const std::string> wrestlerIds) {
    StoredFeudTeam* team = FindFightingTeam();
    if (!team || QZUtils::EpochTime() >= team->team.brawlEndTime) Refuse(ErrorCode::BrawlIsOver);
    const auto attack = std::ranges::find(team->attacks, call.playerId, &FeudAttack::attackerId);
    if (attack == team->attacks.end()) Refuse(ErrorCode::NoClaim);
    if (wrestlerIds.empty()) Refuse(ErrorCode::NotNow);
    const FactionFeudMember::Lineup lineup(*team->FindLineup(attack->lineupId));
    for (const std::string& id : wrestlerIds) {
        const auto isHim = [&](const WrestlerPtr& place) { return place && place->Form->ID == id; };
        if (std::ranges::none_of(lineup.wrestlers, isHim)) Refuse(ErrorCode::BadRequest);
        if (StoredPlayer::Of(call).RequireWrestler(id).IsInjured()) Refuse(ErrorCode::NotNow);
    }
    attack->beginTime = QZUtils::EpochTime();
}

bool Feuds::IsFoughtByPlayer(const std::string& lineupId, const StoredFeudTeam& rivals) {
    return std::ranges::any_of(rivals.attacks, [&](const FeudAttack& attack) {
        return attack.targetId == lineupId && !Cast::Instance().ContainsKey(attack.attackerId);
    });
}

Feuds::AttackResult Feuds::FinishAttack(const EndMatchRequest& report) {
    StoredFeudTeam* team = FindFightingTeam();
    if (!team) return {};
    const auto attack = std::ranges::find(team->attacks, call.playerId, &FeudAttack::attackerId);
    if (attack == team->attacks.end() || !attack->HasPlayerBegun()) return {};
    FeudLineupRecord& target = *GetTeam(team->opponentId).FindLineup(attack->targetId);
    const FeudScore score = WoundFeudLineup(target, report, QZUtils::GetSecondsSince(attack->beginTime));

    // The others see how the player's own superstars have come out of it.
    FeudMemberRecord& player = *team->FindMember(call.playerId);
    FeudLineupRecord& own = *team->FindLineup(attack->lineupId);
    const FactionFeudMember::Lineup fighters(own);
    FeudScore ignored;
    for (const WrestlerPtr& copy : fighters.GetUninjured()) {
        const WrestlerPtr fighter = StoredPlayer::Of(call).FindWrestlerOfGroup(copy->Form->SSGroupID);
        if (fighter) WoundFeudWrestler(*copy, static_cast<double>(fighter->GetCurrentHP()) / fighter->HP(), ignored);
    }
    if (!IsFoughtByPlayer(attack->lineupId, GetTeam(team->opponentId))) own = fighters.ToRecord();

    const int points = AddScore(RequireFactionId(), player, score);
    DropAttack(&FeudAttack::HasPlayerBegun);
    Deeds::Tell(call, {"addWarscore", {}, points});
    return {points, score.GetBreakdown(*feud)};
}

int Feuds::AddScore(const std::string& factionId, FeudMemberRecord& member, const FeudScore& score) {
    const FactionFeudMember attacker{.lineups = {member.lineups.begin(), member.lineups.end()}};
    const int points = score.GetPoints(*feud, attacker.GetTotalTalent());
    member.warScore += points;
    stored.factionScores[factionId] += points;
    if (points > 0) stored.playerScores[factionId + member.userId] += points;
    MarkChanged(factionId);
    return points;
}

int Feuds::GetScore(const std::string& factionId) const {
    const auto found = stored.factionScores.find(factionId);
    const int score = found == stored.factionScores.end() ? 0 : found->second;
    return stored.run.IsRunning() ? score + GetScoreOfCast(factionId) : score;
}

/// What the cast has scored for that faction in brawls without players until now. It goes by the skill of its founders.
/// In a feud that lasts for days, they play no more than somebody who has an evening or two for it.
int Feuds::GetScoreOfCast(const std::string& factionId) const {
    constexpr double leastPointsPerSecond = 0.8;
    constexpr double pointsForSkill = 4;
    constexpr double mostSecondsOfPlay = 2 * 60 * 60;
    const auto founders = Cast::Instance().FindAll([&](const CastMember& each) { return each.FactionID == factionId; });
    if (founders.empty()) return 0;
    double skill = 0;
    for (const CastMember* founder : founders) skill += founder->Skill / static_cast<double>(founders.size());
    const auto busy = stored.busySeconds.find(factionId);
    const int64_t seconds = std::min(QZUtils::EpochTime(), stored.run.endTime) - stored.run.startTime -
                            (busy == stored.busySeconds.end() ? 0 : busy->second);
    const auto length = static_cast<double>(stored.run.endTime - stored.run.startTime);
    const double secondsOfPlay = static_cast<double>(seconds) * std::min(1.0, mostSecondsOfPlay / length);
    return static_cast<int>((leastPointsPerSecond + pointsForSkill * skill) * secondsOfPlay);
}

std::vector<FactionFeudLeaderboardEntryData> Feuds::RankFactions() {
    std::vector<FactionFeudLeaderboardEntryData> entries;
    for (const StoredFaction* faction : factions.FindAll()) {
        const AllianceData& data = faction->data;
        if (GetScore(data.ID) <= 0) continue;
        entries.push_back({.name = data.Name,
                           .logo = data.Symbol,
                           .level = data.Level,
                           .memberCount = static_cast<int>(data.MemberIds.size()),
                           .score = GetScore(data.ID)});
    }
    std::ranges::stable_sort(entries, std::greater(), &FactionFeudLeaderboardEntryData::score);
    for (size_t i = 0; i < entries.size(); ++i) entries[i].rank = static_cast<int>(i + 1);
    return entries;
}

std::vector<FactionFeudLeaderboardMemberEntryData> Feuds::RankMembers(const StoredFaction& faction) {
    std::vector<FactionFeudLeaderboardMemberEntryData> entries;
    for (const std::string& id : faction.data.MemberIds) {
        const auto score = stored.playerScores.find(faction.data.ID + id);
        if (score == stored.playerScores.end()) continue;
        const AllianceUserData& profile = factions.GetMember(id).profile;
        entries.push_back(
            {.name = profile.Name, .level = profile.PlayerLevel, .role = profile.Role, .score = score->second});
    }
    std::ranges::stable_sort(entries, std::greater(), &FactionFeudLeaderboardMemberEntryData::score);
    for (size_t i = 0; i < entries.size(); ++i) entries[i].rank = static_cast<int>(i + 1);
    return entries;
}

FeudSide Feuds::DescribeTeam(const std::string& factionId) {
    FeudSide side = GetTeam(factionId).team;
    side.factionId = factionId;
    side.factionWarScore = GetScore(factionId);
    if (const StoredFaction* faction = factions.Find(factionId)) {
        side.factionName = faction->data.Name;
        side.factionLogo = faction->data.Symbol;
        side.factionLevel = faction->data.Level;
        side.factionCount = static_cast<int>(faction->data.MemberIds.size());
    }
    return side;
}

FeudTeamRecord Feuds::ToTeamRecord(const FeudSide& side, const std::string& opponentTeamId) const {
    FeudTeamRecord record{.teamId = side.GetTeamId(),
                          .feudId = stored.run.id,
                          .factionId = side.factionId,
                          .factionName = side.factionName,
                          .factionLogo = side.factionLogo,
                          .factionLevel = side.factionLevel,
                          .factionCount = side.factionCount,
                          .opponentTeamId = opponentTeamId,
                          .factionWarScore = side.factionWarScore,
                          .searchStartTime = side.searchStartTime};
    // A client works out the end from the start, but the last brawls of a feud are shorter than others.
    if (!opponentTeamId.empty()) record.brawlStartTime = side.brawlEndTime - int64_t{feud->warTimer} * 60;
    for (const FeudMemberRecord& member : side.members) {
        record.memberIds.push_back(member.userId);
        record.memberNames.push_back(member.name);
        record.memberScores.push_back(member.warScore);
        record.lineups[member.userId] = member.lineups;
    }
    return record;
}

void Feuds::DescribeBrawl(StoredFeudTeam& team, FeudStateMessage& state) {
    StoredFeudTeam& rival = GetTeam(team.opponentId);
    state.opponentTeam = ToTeamRecord(DescribeTeam(team.opponentId), (*state.currentTeam)->teamId);
    (*state.currentTeam)->isActive = (*state.opponentTeam)->isActive = true;
    std::map<std::string, std::map<std::string, FeudClaim>> claims;
    for (const auto& [side, other] : {std::pair(&team, &rival), std::pair(&rival, &team)}) {
        for (const FeudAttack& attack : side->attacks) {
            if (const FeudMemberRecord* owner = other->FindOwner(attack.targetId))
                claims[owner->userId][attack.targetId] = {true, attack.attackerId, attack.lineupId};
        }
    }
    state.progress = JsonObject{{FeudStateMessage::claimsKey, ToWire(claims)}};
}

FeudRosterRecord Feuds::DescribeRoster() {
    FeudRosterRecord roster;
    for (const std::vector<std::string>& groupIds : call.State<StoredFeudRoster>().groupIds) {
        std::vector<std::string>& wrestlerIds = roster.wrestlerIds.emplace_back();
        for (const std::string& groupId : groupIds) {
            const WrestlerPtr wrestler = StoredPlayer::Of(call).FindWrestlerOfGroup(groupId);
            wrestlerIds.push_back(wrestler ? wrestler->Form->ID : "");
            roster.totalTalent += wrestler ? wrestler->Talent() : 0;
        }
    }
    return roster;
}

std::optional<JsonObject> Feuds::DescribeRun(const FeudRunRecord& run) {
    const FactionFeudData* row = FactionFeudDataManager::Instance().GetData(run.feudId, AllowNull);
    if (!row) return {};
    JsonObject described = row->MakeRow(run.id, run.priorTime, run.startTime, run.endTime);
    if (const std::optional<int64_t> next = FeudCalendar::FindNextStart(run.endTime - 1))
        described[FactionFeudData::nextStartColumn] = QZUtils::ToIsoText(QZUtils::EpochToDateTime(*next));
    return described;
}

FeudStateMessage Feuds::DescribeFor(const std::string& playerId) {
    FeudStateMessage state;
    for (auto* part : {&state.currentTeam, &state.opponentTeam, &state.previousTeam, &state.previousOpponentTeam})
        part->emplace();
    state.pendingTeam.emplace();
    if (!feud) return state;
    state.feud = DescribeRun(stored.run);
    // Until the start, the standings are still those of the last one.
    if (!stored.run.hasStarted) state.previousFeud = DescribeRun(stored.previousRun);
    const StoredFaction* faction = factions.FindOf(playerId);
    if (!faction) return state;
    const std::string& factionId = faction->data.ID;
    StoredFeudTeam& team = GetTeam(factionId);
    const int64_t now = QZUtils::EpochTime();
    const bool hasLineups = !call.State<StoredFeudRoster>(playerId).groupIds.empty();
    if (team.team.searchStartTime != 0) {
        const std::string opponentTeamId = team.opponentId.empty() ? "" : DescribeTeam(team.opponentId).GetTeamId();
        state.currentTeam = ToTeamRecord(DescribeTeam(factionId), opponentTeamId);
        if (team.IsFighting()) DescribeBrawl(team, state);
    } else if (now < stored.run.startTime || (hasLineups ? CanJoin(now) : CanPickAndJoin(now))) {
        JsonObject& waiting = state.pendingTeam->emplace();
        for (const FeudMemberRecord& member : team.team.members) waiting[member.userId] = ToWire(member.lineups);
    }
    // Nobody wants to see the end of a brawl from an earlier feud.
    if (team.previousTeam && team.previousTeam->brawlStartTime >= stored.run.startTime) {
        state.previousTeam = ToTeamRecord(*team.previousTeam, team.previousOpponentTeam->GetTeamId());
        state.previousOpponentTeam = ToTeamRecord(*team.previousOpponentTeam, team.previousTeam->GetTeamId());
    }
    (stored.run.IsRunning() ? state.factionStandings : state.previousFactionStandings) = RankFactions();
    (stored.run.IsRunning() ? state.memberStandings : state.previousMemberStandings) = RankMembers(*faction);
    state.factionWarScore = GetScore(factionId);
    const auto playerScore = stored.playerScores.find(factionId + playerId);
    state.playerWarScore = playerScore == stored.playerScores.end() ? 0 : playerScore->second;
    return state;
}

FeudStateMessage Feuds::Answer() {
    hasAnswered = true;
    FeudStateMessage state = DescribeFor(call.playerId);
    state.roster = DescribeRoster();
    return state;
}

void Feuds::MarkAllChanged() {
    for (const StoredFaction* faction : factions.FindAll()) MarkChanged(faction->data.ID);
}

void Feuds::Finish() {
    std::set<std::string> players;
    for (const std::string& factionId : changedFactions) {
        if (const StoredFaction* faction = factions.Find(factionId))
            players.insert(faction->data.MemberIds.begin(), faction->data.MemberIds.end());
    }
    for (const std::string& playerId : players) {
        if (Cast::Instance().ContainsKey(playerId) || (playerId == call.playerId && hasAnswered)) continue;
        Pushes::Tell(call, playerId, DescribeFor(playerId));
    }
}
