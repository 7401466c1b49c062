// What happens in a feud with the time: teams fill up, find an opponent and fight, and in the end there are prizes.

#include "server/feud/Feuds.h"
#include "core/time/ServerClock.h"
#include "core/util/QelRandom.h"
#include "net/protocol/Channels.h"
#include "server/factions/CastFactions.h"
#include "server/factions/Factions.h"
#include "server/feud/CastFighters.h"
#include "server/feud/FeudCalendar.h"
#include "server/mail/Mailbox.h"
#include "server/players/People.h"
#include "server/profile/Holdings.h"
#include "server/realtime/Presence.h"
#include "server/realtime/Pushes.h"
#include "social/chat/protocol/ChatEntryInfo.h"
#include "social/feud/tables/FactionFeudData.h"
#include "social/feud/tables/FactionFeudLeaderboardData.h"

namespace {

using EType = ChatEntryInfo::EType;

constexpr int64_t secondsPerMate = 2;
/// A team that is not full goes looking when nobody has joined for so long.
constexpr int64_t secondsOfPatience = 10;
/// It waits no longer than this in all, or somebody who keeps joining and leaving could keep the others from fighting.
constexpr int64_t mostSecondsOfPatience = 60;
constexpr int64_t secondsOfSearch = 5;
/// Slow enough that a player can fight twice before everybody is beaten.
constexpr int64_t secondsBetweenCastAttacks = 30;
constexpr int64_t secondsOfCastAttack = 8;
constexpr int64_t secondsForReports = graceOfFeudFights.count();
constexpr int64_t usualClockCorrection = 60;
/// Whoever leaves the game in a fight gives it up unless he is back by then.
constexpr int64_t secondsToComeBack = 45;

const CastMember* FindCastMember(const std::string& id) {
    return Cast::Instance().GetData(id, AllowNull);
}

template <class List>
const auto* PickAnyOf(const List& list) {
    return list.empty() ? nullptr : &list[QelRandom::GetRandomIndex(static_cast<int>(list.size()))];
}

bool IsBeaten(const FeudSide& team) {
    return std::ranges::all_of(team.members, [](const FeudMemberRecord& member) {
        return std::ranges::all_of(member.lineups, &FeudLineupRecord::IsDefeated);
    });
}

int SumScores(const FeudSide& side) {
    int sum = 0;
    for (const FeudMemberRecord& member : side.members) sum += member.warScore;
    return sum;
}

bool HasPlayers(const FeudSide& side) {
    return std::ranges::any_of(side.members, [](const auto& member) { return !FindCastMember(member.userId); });
}

/// It names that faction. What happened while the server was down is told late, with its own time.
ChatEntryInfo MakeNotice(EType type, std::string text, std::string factionName, int64_t time) {
    ChatEntryInfo notice;
    notice.Type = type;
    notice.Message = std::move(text);
    notice.TargetAlliance = std::move(factionName);
    notice.TimeOfSubmission = QZUtils::EpochToDateTime(time);
    return notice;
}

/// A brawl that is over is remembered without its line-ups.
FeudSide StripLineups(FeudSide team) {
    for (FeudMemberRecord& member : team.members) member.lineups.clear();
    return team;
}

}  // namespace

// Feuds that nobody was there for are left out, except for the end of the one that was running.
void Feuds::CatchUp() {
    const int64_t now = QZUtils::EpochTime();
    feud = FactionFeudDataManager::Instance().GetData(stored.run.feudId, AllowNull);
    // The tables may have lost it.
    if (!feud) stored.run = {};
    const FeudRunRecord run = FeudCalendar::FindRun(now);
    const bool isNew = !run.id.empty() && run.id != stored.run.id;
    if (feud && !stored.run.isOver) {
        PlayUntil(std::min(now, stored.run.endTime));
        if (isNew || now >= stored.run.endTime) EndFeud();
    }
    if (isNew) {
        if (stored.run.hasStarted) stored.previousRun = stored.run;
        stored.run = run;
        feud = FactionFeudDataManager::Instance().GetData(run.feudId, AllowNull);
        if (feud) PlayUntil(std::min(now, run.endTime));
        MarkAllChanged();
    }
    if (!feud) EndTeams();
}

void Feuds::PlayUntil(int64_t time) {
    if (!stored.run.hasStarted && time >= stored.run.startTime) {
        stored.run.hasStarted = true;
        stored.factionScores.clear();
        stored.playerScores.clear();
        stored.busySeconds.clear();
    }
    if (stored.playedUntil > time + usualClockCorrection) {
        // The teams are from a clock that was ahead, and would keep their superstars until then.
        stored.playedUntil = time;
        EndTeams();
    }
    while (!stored.activeFactions.empty() && stored.playedUntil < time) {
        ++stored.playedUntil;
        // So that nobody meets a team that is gone.
        for (const std::string& factionId : std::vector(stored.activeFactions)) DropLeavers(factionId);
        for (const std::string& factionId : std::vector(stored.activeFactions)) {
            // The end of a brawl also ends the part of the other team.
            if (std::ranges::count(stored.activeFactions, factionId) == 0) continue;
            ++stored.busySeconds[factionId];
            PlaySecond(factionId, stored.playedUntil);
        }
    }
    const int closedDoors = !CanPickAndJoin(time) + !CanJoin(time);
    if (stored.run.hasStarted && std::exchange(stored.closedDoors, closedDoors) != closedDoors) MarkAllChanged();
}

void Feuds::PlaySecond(const std::string& factionId, int64_t time) {
    StoredFeudTeam& team = GetTeam(factionId);
    if (team.IsFighting()) return PlayBrawl(factionId, team, time);
    if (!CanJoin(time) && team.IsWaiting()) return Dissolve(factionId, team);
    if (team.IsWaiting()) return Gather(*factions.Find(factionId), team, time);
    FindOpponent(factionId, team, time);
}

/// Whoever has left the faction takes his line-ups with him, but none out of a fight that a player is in. A team
/// without players breaks up.
void Feuds::DropLeavers(const std::string& factionId) {
    StoredFeudTeam& team = GetTeam(factionId);
    const auto hasLeft = [&](const std::string& userId) {
        return factions.GetMember(userId).profile.AllianceID != factionId;
    };
    const auto isFought = [&](const FeudLineupRecord& lineup) {
        return team.IsFighting() && IsFoughtByPlayer(lineup.id, GetTeam(team.opponentId));
    };
    const auto isDropped = [&](const FeudMemberRecord& member) {
        return hasLeft(member.userId) && std::ranges::none_of(member.lineups, isFought);
    };
    for (const FeudMemberRecord& member : team.team.members) {
        if (!isDropped(member)) continue;
        call.State<FeudBooking>(member.userId).groupIds.clear();
        MarkChanged(factionId);
        if (!team.IsFighting()) continue;
        std::erase_if(GetTeam(team.opponentId).attacks,
                      [&](const FeudAttack& attack) { return team.FindOwner(attack.targetId) == &member; });
    }
    std::erase_if(team.attacks, [&](const FeudAttack& attack) { return hasLeft(attack.attackerId); });
    std::erase_if(team.team.members, isDropped);
    if (!team.IsFighting() && (!factions.Find(factionId) || !HasPlayers(team.team))) Dissolve(factionId, team);
}

/// The cast of the faction joins a player one by one.
void Feuds::Gather(const StoredFaction& faction, StoredFeudTeam& team, int64_t time) {
    const std::vector<FeudMemberRecord>& members = team.team.members;
    const bool isFull = std::ssize(members) >= feud->maxMember;
    const auto canJoin = [&](const std::string& id) {
        return FindCastMember(id) && std::ranges::count(members, id, &FeudMemberRecord::userId) == 0;
    };
    const auto mate = std::ranges::find_if(faction.data.MemberIds, canJoin);
    const bool isLate = time >= team.firstJoinTime + mostSecondsOfPatience;
    if (!isFull && !isLate && mate != faction.data.MemberIds.end()) {
        if (time >= team.lastJoinTime + secondsPerMate)
            AddMember(faction.data.ID, CastFighters::MakeMember(*FindCastMember(*mate), members.front()), time);
    } else if (isFull || isLate || time >= team.lastJoinTime + secondsOfPatience) {
        team.team.searchStartTime = time;
        MarkChanged(faction.data.ID);
    }
}

/// It prefers a team that is looking too. Otherwise one of the cast turns up.
void Feuds::FindOpponent(const std::string& factionId, StoredFeudTeam& team, int64_t time) {
    if (time < team.team.searchStartTime + secondsOfSearch) return;
    const auto searches = [&](const std::string& id) { return id != factionId && GetTeam(id).IsSearching(); };
    const auto searching = std::ranges::find_if(stored.activeFactions, searches);
    const std::string opponentId =
        searching == stored.activeFactions.end() ? DraftCastTeam(team.team.members, time) : *searching;
    if (!opponentId.empty()) StartBrawl(factionId, opponentId, time);
}

/// Makes a team of a cast faction that is free, if possible one without players, and returns the faction's id. Each
/// member is like one of `models`. If nobody is there, the id is empty.
std::string Feuds::DraftCastTeam(const std::vector<FeudMemberRecord>& models, int64_t time) {
    std::vector<const CastFactionData*> free = CastFactions::Instance().FindAll([&](const CastFactionData& each) {
        return factions.Find(each.ID) && std::ranges::count(stored.activeFactions, each.ID) == 0;
    });
    QelRandom::Shuffle(free);
    std::ranges::stable_partition(free, [&](const CastFactionData* each) {
        return std::ranges::all_of(factions.Find(each->ID)->data.MemberIds, FindCastMember);
    });
    for (const CastFactionData* faction : free) {
        std::vector<std::string> mates = factions.Find(faction->ID)->data.MemberIds;
        std::erase_if(mates, std::not_fn(FindCastMember));
        if (mates.empty()) continue;
        QelRandom::Shuffle(mates);
        for (size_t i = 0; i < std::min(mates.size(), models.size()); ++i)
            AddMember(faction->ID, CastFighters::MakeMember(*FindCastMember(mates[i]), models[i]), time);
        return faction->ID;
    }
    return {};
}

void Feuds::StartBrawl(const std::string& factionId, const std::string& opponentId, int64_t time) {
    const std::string brawlId = fmt::format("{}-{}-{}-{}", stored.run.id, factionId, opponentId, time);
    for (const auto& [id, other] : {std::pair(factionId, opponentId), std::pair(opponentId, factionId)}) {
        StoredFeudTeam& side = GetTeam(id);
        side.team = DescribeTeam(id);  // The faction may break up while its last line-up is still being fought.
        side.opponentId = other;
        side.attacks.clear();
        if (side.team.searchStartTime == 0) side.team.searchStartTime = time;
        side.team.brawlId = brawlId;
        side.team.brawlStartTime = time;
        side.team.brawlEndTime =
            std::min(time + int64_t{feud->warTimer} * 60, stored.run.endTime - secondsForReports - 1);
        MarkChanged(id);
        if (!HasPlayers(side.team)) continue;
        const std::string& opponent = factions.Find(other)->data.Name;
        for (ChatEntryInfo notice :
             {MakeNotice(EType::FactionFeud_Started, "!!FF_NOTICE_STARTED", opponent, time),
              MakeNotice(EType::FactionFeud_Ending, std::to_string(stored.run.endTime), opponent, time)}) {
            notice.TeamID = side.team.GetTeamId();
            Pushes::Post(call, Channels::OfFeud(id), notice.ToJson());
        }
    }
}

void Feuds::PlayBrawl(const std::string& factionId, StoredFeudTeam& team, int64_t time) {
    StoredFeudTeam& rival = GetTeam(team.opponentId);
    const auto isDue = [&](const FeudAttack& attack) {
        if (!attack.HasPlayerBegun()) return time >= attack.endTime;
        // Whoever was away already when his fight began plays without the live channel.
        const int64_t lastOnline = Presence::GetLastOnline(call.db, attack.attackerId);
        return lastOnline >= attack.beginTime && time >= lastOnline + secondsToComeBack;
    };
    for (const FeudAttack& attack : std::vector(team.attacks)) {
        if (!isDue(attack)) continue;
        if (FindCastMember(attack.attackerId)) DecideCastAttack(factionId, team, attack);
        MarkChanged(factionId);
        MarkChanged(team.opponentId);
    }
    std::erase_if(team.attacks, isDue);

    const int64_t end = team.team.brawlEndTime;
    const auto isAPlayers = [](const FeudAttack& attack) { return !FindCastMember(attack.attackerId); };
    const bool isPlayerFighting =
        std::ranges::any_of(team.attacks, isAPlayers) || std::ranges::any_of(rival.attacks, isAPlayers);
    // A fight that a player has begun still counts when all others are beaten.
    if (isPlayerFighting ? time >= end + secondsForReports : time >= end || IsBeaten(team.team) || IsBeaten(rival.team))
        return EndBrawl(factionId, team);
    if (time < end && (time - team.team.brawlStartTime) % secondsBetweenCastAttacks == 1) {
        StartCastAttack(team, rival, time);
        MarkChanged(factionId);
        MarkChanged(team.opponentId);
    }
}

void Feuds::DecideCastAttack(const std::string& factionId, StoredFeudTeam& team, const FeudAttack& attack) {
    StoredFeudTeam& rival = GetTeam(team.opponentId);
    FeudMemberRecord& attacker = *team.FindMember(attack.attackerId);
    FeudLineupRecord& own = *team.FindLineup(attack.lineupId);
    FeudLineupRecord& target = *rival.FindLineup(attack.targetId);
    FactionFeudMember::Lineup ownLineup(own), targetLineup(target);
    const FeudScore score = CastFighters::Fight(*FindCastMember(attack.attackerId), ownLineup,
                                                FindCastMember(rival.FindOwner(attack.targetId)->userId), targetLineup);
    if (!IsFoughtByPlayer(attack.lineupId, rival)) own = ownLineup.ToRecord();
    target = targetLineup.ToRecord();
    AddScore(factionId, attacker, score);
}

// The cast leaves the last line-up to the players.
void Feuds::StartCastAttack(StoredFeudTeam& team, const StoredFeudTeam& rival, int64_t time) const {
    std::vector<FeudAttack> attackers;
    std::vector<std::string> targets;
    for (const FeudMemberRecord& member : team.team.members) {
        if (!FindCastMember(member.userId) || std::ranges::count(team.attacks, member.userId, &FeudAttack::attackerId))
            continue;
        for (const FeudLineupRecord& lineup : member.lineups) {
            if (!lineup.IsDefeated()) attackers.push_back({.attackerId = member.userId, .lineupId = lineup.id});
        }
    }
    for (const FeudMemberRecord& member : rival.team.members) {
        for (const FeudLineupRecord& lineup : member.lineups) {
            if (!lineup.IsDefeated() && std::ranges::count(team.attacks, lineup.id, &FeudAttack::targetId) == 0)
                targets.push_back(lineup.id);
        }
    }
    if (attackers.empty() || targets.size() < 2) return;
    FeudAttack attack = *PickAnyOf(attackers);
    attack.targetId = *PickAnyOf(targets);
    attack.endTime = time + secondsOfCastAttack;
    team.attacks.push_back(std::move(attack));
}

void Feuds::Dissolve(const std::string& factionId, StoredFeudTeam& team) {
    for (const FeudMemberRecord& member : team.team.members) call.State<FeudBooking>(member.userId).groupIds.clear();
    team.team = {};
    team.attacks.clear();
    team.opponentId.clear();
    std::erase(stored.activeFactions, factionId);
    MarkChanged(factionId);
}

void Feuds::EndBrawl(const std::string& factionId, StoredFeudTeam& team) {
    const std::string opponentId = team.opponentId;
    const FeudSide own = StripLineups(DescribeTeam(factionId));
    const FeudSide other = StripLineups(DescribeTeam(opponentId));
    StoredFeudTeam& rival = GetTeam(opponentId);
    Dissolve(factionId, team);
    Dissolve(opponentId, rival);
    team.previousTeam = rival.previousOpponentTeam = own;
    team.previousOpponentTeam = rival.previousTeam = other;
    for (const auto& [side, enemy] : {std::pair(&own, &other), std::pair(&other, &own)}) {
        if (!HasPlayers(*side)) continue;
        const int score = SumScores(*side), opponentScore = SumScores(*enemy);
        ChatEntryInfo notice = MakeNotice(EType::FactionFeud_BrawlSummary,
                                          score > opponentScore ? "!!FF_NOTICE_BRAWL_WON" : "!!FF_NOTICE_BRAWL_LOST",
                                          enemy->factionName, stored.playedUntil);
        notice.CustomData = {{"score", score}, {"opponent_score", opponentScore}};
        Pushes::Post(call, Channels::OfFaction(side->factionId), notice.ToJson());
    }
}

void Feuds::EndTeams() {
    for (const std::string& factionId : std::vector(stored.activeFactions)) {
        StoredFeudTeam& team = GetTeam(factionId);
        team.IsFighting() ? EndBrawl(factionId, team) : Dissolve(factionId, team);
    }
}

void Feuds::EndFeud() {
    EndTeams();
    GivePrizes();
    stored.run.isOver = true;
}

void Feuds::GivePrizes() {
    const std::vector<FactionFeudLeaderboardEntryData> standings = RankFactions();
    for (StoredFaction* faction : factions.FindAll()) {
        const std::string& factionId = faction->data.ID;
        const auto entry = std::ranges::find(standings, faction->data.Name, &FactionFeudLeaderboardEntryData::name);
        const int rank = entry == standings.end() ? 0 : entry->rank;
        const FactionFeudLeaderboardTierData* tier = feud->leaderboard ? feud->leaderboard->FindTier(rank) : nullptr;
        const std::string trophy = tier ? tier->trophyReward : "";
        if (std::exchange(faction->data.FactionFeudTrophy, trophy) != trophy) factions.MarkChanged(*faction);
        stored.factionScores[factionId] = entry == standings.end() ? 0 : entry->score;
        MarkChanged(factionId);
        const auto hasScored = [&](const std::string& id) {
            return !FindCastMember(id) && stored.playerScores.contains(factionId + id);
        };
        if (rank > 0 && std::ranges::any_of(faction->data.MemberIds, hasScored)) {
            ChatEntryInfo notice =
                MakeNotice(EType::FactionFeud_Ended, "!!FF_NOTICE_ENDED", faction->data.Name, stored.run.endTime);
            notice.CustomData = {{"rank", rank}};
            Pushes::Post(call, Channels::OfFaction(factionId), notice.ToJson());
        }
        for (const std::string& playerId : faction->data.MemberIds) {
            if (!tier || !hasScored(playerId)) continue;
            Mailbox::Post(call, playerId,
                          {.id = "feud-" + stored.run.id,
                           .mailbox = MailboxNames::Feuds,
                           .subject = "!!MAIL_FEUD_PRIZE",
                           .body = "!!MAIL_FEUD_PRIZE_BODY",
                           .values = {{"faction", faction->data.Name}, {"rank", std::to_string(rank)}},
                           .rewards = tier->seasonEndRewards,
                           .reason = {.notifyType = NotifyType::FactionFeudReward}});
        }
    }
}
