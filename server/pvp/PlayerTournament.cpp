#include "server/pvp/PlayerTournament.h"

#include <cmath>
#include <numeric>

#include "core/params/MiscParams.h"
#include "core/time/ServerClock.h"
#include "core/util/QelRandom.h"
#include "modes/lineup/rules/LineupRules.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pvp/rules/StoredLineUp.h"
#include "modes/pvp/tables/PVPConfigData.h"
#include "modes/pvp/tables/PVPLeaderboardData.h"
#include "modes/pvp/tables/PVPRewardData.h"
#include "profile/tables/CurrencyData.h"
#include "server/factions/Factions.h"
#include "server/frame/Call.h"
#include "server/frame/Deeds.h"
#include "server/mail/Mailbox.h"
#include "server/mail/Notifications.h"
#include "server/players/People.h"
#include "server/profile/StoredPlayer.h"
#include "server/pvp/TournamentRivals.h"
#include "server/realtime/Pushes.h"
#include "social/factions/rules/AllianceUserData.h"
#include "store/tables/ItemParams.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

constexpr size_t largestLog = 30;
constexpr int mostRealOpponents = 3;
constexpr int fewestOpponents = 3;
/// The places around the player's own that his leaderboard shows.
constexpr int placesAround = 10;
constexpr int64_t secondsBetweenAttacks = 60 * 60;
/// The chance that somebody of the cast attacks a player in each such time of his absence, and how many do at most.
constexpr double attackChance = 0.15;
constexpr int mostAttacks = 3;

/// A team as others see it.
struct TeamOnPaper {
    std::vector<GROpponentWrestlerData> wrestlers;
    int talent = 0;

    void Add(const WrestlerItem& wrestler) {
        wrestlers.push_back(StoredLineUp::Write(wrestler));
        talent += wrestler.Talent();
    }
    std::vector<GROpponentWrestlerData> ForLog() const {
        std::vector<GROpponentWrestlerData> brief;
        for (const GROpponentWrestlerData& wrestler : wrestlers)
            brief.push_back({.ID = wrestler.ID, .level = wrestler.level, .cards = wrestler.cards});
        return brief;
    }
    std::vector<std::string> GetIds() const {
        std::vector<std::string> ids;
        for (const GROpponentWrestlerData& wrestler : wrestlers) ids.push_back(wrestler.ID);
        return ids;
    }
};

/// The team that defends for somebody. It is read from what he owns now, so that nobody can send a better one.
TeamOnPaper GetDefenders(Call& call, const PVPTournamentEntry& tournament, const TournamentPlace& place,
                         int mostTalent = StoredTournament::Offer::anyTalent) {
    TeamOnPaper team;
    if (place.castMember) {
        for (const WrestlerPtr& wrestler :
             TournamentRivals::BuildTeam(*place.castMember, tournament, place.points, mostTalent))
            team.Add(*wrestler);
        return team;
    }
    const StoredPlayer& player = StoredPlayer::Of(call.For(place.id));
    for (const std::string& groupId : call.State<StoredTournament>(place.id).defence) {
        if (const WrestlerPtr wrestler = player.FindWrestlerOfGroup(groupId)) team.Add(*wrestler);
    }
    return team;
}

const std::string& GetLeagueId(int points) {
    return PVPLeaderboardDataManager::Instance().GetLeagueFor(points).ID;
}

/// One match as one of its sides sees it.
struct LoggedMatch {
    bool isWon = false;
    bool isDefence = false;
    int64_t time = 0;
    int pointChange = 0;
    int pointsAfter = 0;
    const TeamOnPaper& team;
    const TournamentPlace& opponent;
    const TeamOnPaper& opponentTeam;
};

void AddToLog(StoredTournament& player, const LoggedMatch& match) {
    GRBattleLogEntry entry{.win = match.isWon,
                           .battleTime = QZUtils::ToIsoText(QZUtils::EpochToDateTime(match.time)),
                           .rankpointdelta = match.pointChange,
                           .defender = match.isDefence,
                           .elosnapshot = match.pointsAfter,
                           .currentLeagueName = GetLeagueId(match.pointsAfter),
                           .totalplayertalent = match.team.talent,
                           .wrestlers = match.team.GetIds()};
    if (match.isDefence) entry.revengeId = fmt::format("{}-{}", match.opponent.id, match.time);
    entry.opponent = {.ID = match.opponent.id,
                      .playerName = match.opponent.name,
                      .talent = match.opponentTeam.talent,
                      .elo = match.opponent.points,
                      .leagueID = GetLeagueId(match.opponent.points),
                      .wrestlerData = match.opponentTeam.ForLog()};
    player.log.insert(player.log.begin(), std::move(entry));
    if (player.log.size() > largestLog) player.log.resize(largestLog);
}

/// The points that a win and a defeat bring against that opponent. Nobody falls out of the lowest league.
std::pair<int, int> GetDeltas(int points, int opponentPoints) {
    const int most = PVPConfigDataManager::Get().mostPointsAMatch;
    const double winChance = 1 / (1 + std::pow(10, (opponentPoints - points) / 400.0));
    const int win = std::max(static_cast<int>(std::lround(most * (1 - winChance))), 1);
    const int loss = std::max(static_cast<int>(std::lround(most * winChance)), 1);
    const int lowest = PVPLeaderboardDataManager::Instance().GetData(0)->RankPointRangeStart;
    return {win, -std::min(loss, std::max(points - lowest, 0))};
}

/// What an attack changes for the one who was attacked. He had no hand in it, so it is half as much.
int GetDefenceDelta(int attackerDelta) {
    return -attackerDelta / 2;
}

PVPTournamentEntry RequireTournament(std::optional<PVPTournamentEntry> tournament) {
    if (!tournament) Refuse(ErrorCode::NoTournament);
    return *std::move(tournament);
}

/// The one that the asking player has entered last, which may be over.
std::optional<PVPTournamentEntry> FindLastTournament(Call& call) {
    const StoredTournament& stored = call.State<StoredTournament>();
    if (stored.tournamentId.empty()) return {};
    const DateTime lastSecond = QZUtils::EpochToDateTime(stored.tournamentEnd - 1);
    return PVPScheduleDataManager::Instance().FindTournamentAt(lastSecond);
}

int64_t GetShieldEnd(int64_t attackTime) {
    return attackTime + PVPConfigDataManager::Get().shield * 60;
}

/// Tells everything that a defence changes, whether the attacker is a real player or not.
void RecordDefence(Call& call, TournamentTable& table, const TournamentPlace& defender, const LoggedMatch& match) {
    table.AddPoints(defender.id, match.pointChange);
    table.Shield(defender.id, GetShieldEnd(match.time));
    if (defender.castMember) return;
    StoredTournament& player = call.State<StoredTournament>(defender.id);
    ++player.battles;
    player.defenseWins += match.isWon;
    AddToLog(player, match);
    const std::string& before = GetLeagueId(defender.points);
    const std::string& after = GetLeagueId(match.pointsAfter);
    if (before == after) return;
    Notifications::Post(call, defender.id,
                        {.notifyType = NotifyType::LeagueChange,
                         .tournamentId = player.tournamentId,
                         .leagueId = after,
                         .prevLeagueId = before,
                         .isPromoted = match.pointChange > 0});
}

}  // namespace

void StoredTournament::Describe(WireFields& f) {
    f("defence", defence);
    f("tournamentId", tournamentId);
    f("tournamentEnd", tournamentEnd);
    f("battles", battles);
    f("attackWins", attackWins);
    f("defenseWins", defenseWins);
    f("winStreak", winStreak);
    f("winStreakEnd", winStreakEnd);
    f("fame", fame);
    f("paidFame", paidFame);
    f("cooldownEnd", cooldownEnd);
    f("offers", offers);
    f("revenge", revenge);
    f("match", match);
    f("isFighting", isFighting);
    f("attackedUntil", attackedUntil);
    f("log", log);
    f("highestPoints", highestPoints);
}

PlayerTournament& PlayerTournament::Of(Call& call) {
    return call.Use<PlayerTournament>();
}

PlayerTournament::PlayerTournament(Call& call, PVPTournamentEntry entry)
    : call(call), tournament(std::move(entry)), table(call, tournament), stored(call.State<StoredTournament>()) {}

PlayerTournament::PlayerTournament(Call& call) : PlayerTournament(call, RequireTournament(FindRunning())) {
    Enter();
}

PlayerTournament PlayerTournament::OfMatch(Call& call) {
    if (!call.State<StoredTournament>().match) Refuse(ErrorCode::NotNow);
    return PlayerTournament(call, RequireTournament(FindLastTournament(call)));
}

std::optional<PVPTournamentEntry> PlayerTournament::FindRunning() {
    return PVPScheduleDataManager::Instance().FindTournamentAt(QZUtils::ServerTimeUtc());
}

std::optional<GRNotification> PlayerTournament::FindNews(Call& call) {
    const StoredTournament& stored = call.State<StoredTournament>();
    const std::optional<PVPTournamentEntry> running = FindRunning();
    if (stored.tournamentId.empty() || (running && stored.tournamentId == running->TournamentID)) return {};
    PayLastTournament(call);
    if (!running) return {};
    return GRNotification{.notifyType = NotifyType::NewTournament,
                          .ts = QZUtils::UTCToEpochTimeMillis(running->TournamentStartTime),
                          .tournamentId = running->TournamentID,
                          .seasonId = running->SeasonID,
                          .questId = running->Quest ? running->Quest->ID : "",
                          .start = running->TournamentStartTime,
                          .end = running->TournamentEndTime};
}

void PlayerTournament::DescribeStanding(Call& call, AllianceUserData& profile) {
    const std::optional<PVPTournamentEntry> running = FindRunning();
    const auto place = running ? TournamentTable(call, *running).Find(profile.Id) : std::nullopt;
    if (!place) return;
    const StoredTournament& stored = call.State<StoredTournament>(profile.Id);
    profile.PVPFame = stored.fame;
    profile.PVPNotoriety = place->points;
    profile.PVPHighestNotoriety = std::max(stored.highestPoints, place->points);
    profile.PVPLeagueID = GetLeagueId(place->points);
}

void PlayerTournament::SetDefence(Call& call, const std::vector<std::string>& wrestlerIds) {
    std::vector<std::string> groups;
    for (const std::string& id : wrestlerIds)
        groups.push_back(StoredPlayer::Of(call).RequireWrestler(id).Form->SSGroupID);
    const std::set<std::string> distinct(groups.begin(), groups.end());
    if (groups.empty() || groups.size() > mostFighters || distinct.size() != groups.size())
        Refuse(ErrorCode::BadRequest);
    call.State<StoredTournament>().defence = std::move(groups);
}

void PlayerTournament::Enter() {
    if (stored.defence.empty()) Refuse(ErrorCode::NoTournamentRecord);
    GiveUp(call);
    if (stored.tournamentId != tournament.TournamentID) {
        table.Enter(call.playerId, PayLastTournament(call));
        stored = {.defence = stored.defence,
                  .tournamentId = tournament.TournamentID,
                  .tournamentEnd = QZUtils::EpochTime(tournament.TournamentEndTime),
                  .attackedUntil = QZUtils::EpochTime(),
                  .log = std::move(stored.log),
                  .highestPoints = stored.highestPoints};
        for (GRBattleLogEntry& entry : stored.log) entry.revengeId.clear();
    }
    SufferAttacks();
}

// It returns the points with which the player begins the next one: half of what he has won stays with him.
int PlayerTournament::PayLastTournament(Call& call) {
    const int startPoints = PVPConfigDataManager::Get().startPoints;
    const std::optional<PVPTournamentEntry> last = FindLastTournament(call);
    if (!last) return startPoints;
    const TournamentTable lastTable(call, *last);
    const std::optional<TournamentPlace> place = lastTable.Find(call.playerId);
    if (!place) return startPoints;
    const PVPLeaderboardData& league = PVPLeaderboardDataManager::Instance().GetLeagueFor(place->points);
    const PVPLeaderboardEntry* prize =
        last->LeaderboardReward ? last->LeaderboardReward->FindEntry(league.ID) : nullptr;
    if (prize && call.State<StoredTournament>().battles > 0) {
        const int rank = lastTable.GetRank(call.playerId);
        Mailbox::Post(
            call, call.playerId,
            {.id = last->TournamentID + "-league",
             .mailbox = MailboxNames::Tournaments,
             .subject = "!!MAIL_PVP_LEAGUE",
             .body = "!!MAIL_PVP_LEAGUE_BODY",
             .values = {{"season", last->SeasonName}, {"league", league.LeagueName}, {"rank", std::to_string(rank)}},
             .rewards = prize->RewardEntries,
             .reason = {.notifyType = NotifyType::LeaderboardReward,
                        .tournamentId = last->TournamentID,
                        .leagueId = league.ID,
                        .myRank = rank}});
    }
    return startPoints + std::max((place->points - startPoints) / 2, 0);
}

void PlayerTournament::SufferAttacks() {
    const int64_t now = QZUtils::EpochTime();
    int count = 0;
    while (stored.attackedUntil + secondsBetweenAttacks <= now) {
        stored.attackedUntil += secondsBetweenAttacks;
        if (count >= mostAttacks || QelRandom::GetValue() >= attackChance) continue;
        const std::optional<TournamentPlace> own = table.Find(call.playerId);
        if (own->shieldEnd > stored.attackedUntil) continue;
        // The shy leave others alone.
        std::vector<TournamentPlace> attackers = table.List();
        std::erase_if(attackers, [](const TournamentPlace& place) {
            return !place.castMember || place.castMember->Temper == "Shy";
        });
        std::ranges::sort(attackers, {}, [&](const auto& place) { return std::abs(place.points - own->points); });
        SufferAttack(attackers.at(QelRandom::GetRandomIndex(std::min<int>(attackers.size(), 8))), stored.attackedUntil);
        ++count;
    }
}

void PlayerTournament::SufferAttack(const TournamentPlace& attacker, int64_t time) {
    const TournamentPlace own = *table.Find(call.playerId);
    const TeamOnPaper defenders = GetDefenders(call, tournament, own);
    const TeamOnPaper attackers = GetDefenders(call, tournament, attacker);
    // Twice the talent wins four matches of five.
    const double attack = std::pow(attackers.talent, 2);
    const double defence = std::pow(std::max(defenders.talent, 1), 2);
    const bool isWon = QelRandom::GetValue() < defence / (attack + defence);
    const auto [win, loss] = GetDeltas(attacker.points, own.points);
    const int attackerDelta = isWon ? loss : win;
    const int change = GetDefenceDelta(attackerDelta);
    table.AddPoints(attacker.id, attackerDelta);
    RecordDefence(call, table, own, {isWon, true, time, change, own.points + change, defenders, attacker, attackers});
}

GRTournamentPlayerData PlayerTournament::DescribePlayer(const std::string& playerId) const {
    const StoredTournament& player = call.State<StoredTournament>(playerId);
    const std::optional<TournamentPlace> place = table.Find(playerId);
    const int64_t now = QZUtils::EpochTime();
    const bool hasStreak = player.winStreakEnd > now;
    return {.playerName = place->name,
            .leagueID = GetLeagueId(place->points),
            .battles = player.battles,
            .attackWins = player.attackWins,
            .defenseWins = player.defenseWins,
            .winStreak = hasStreak ? player.winStreak : 0,
            .winStreakResetTime = hasStreak ? player.winStreakEnd : 0,
            .fame = player.fame,
            .fameLastMilestone = player.paidFame,
            .rankpoint = place->points,
            .currentRank = table.GetRank(playerId),
            .matchCooldown = player.cooldownEnd > now ? player.cooldownEnd * 1000 : 0};
}

/// A player who is in the game sees his new points and the match at once.
void PlayerTournament::TellOfAttack(const std::string& defenderId) {
    Pushes::Tell(call, defenderId, TournamentPlayerMessage{DescribePlayer(defenderId)});
    Pushes::Tell(call, defenderId, GetBattleLogRequest::Reply{call.State<StoredTournament>(defenderId).log});
}

GRLeaderboard PlayerTournament::GetLeaderboard(LeaderboardType type) const {
    Factions& factions = Factions::Of(call);
    const StoredFaction* own = factions.FindOf(call.playerId);
    GRLeaderboard board{.myrank = table.GetRank(call.playerId)};
    int rank = 0;
    for (const TournamentPlace& place : table.List()) {
        ++rank;
        if (type == LeaderboardType::User && std::abs(rank - board.myrank) > placesAround) continue;
        const StoredFaction* faction = factions.FindOf(place.id);
        if (type == LeaderboardType::Faction && (!faction || faction != own)) continue;
        GRLeaderboardEntry& entry = board.leaderboard.emplace_back(
            GRLeaderboardEntry{place.name, rank, place.points, GetLeagueId(place.points), place.id});
        if (!faction) continue;
        entry.allianceId = faction->data.ID;
        entry.alliancename = faction->data.Name;
    }
    return board;
}

// In the lowest league the cast sends nobody whom a newcomer could not beat.
StoredTournament::Offer PlayerTournament::MakeOffer(const TournamentPlace& opponent) const {
    const int own = table.Find(call.playerId)->points;
    const auto [win, loss] = GetDeltas(own, opponent.points);
    StoredTournament::Offer offer{.opponentId = opponent.id, .winDelta = win, .loseDelta = loss};
    const PVPLeaderboardDataManager& leagues = PVPLeaderboardDataManager::Instance();
    if (&leagues.GetLeagueFor(own) == leagues.GetData(0)) offer.mostTalent = GetBestTalent();
    return offer;
}

/// That of the best team which the player could send.
int PlayerTournament::GetBestTalent() const {
    std::vector<int> talents;
    for (const WrestlerPtr& wrestler : StoredPlayer::Of(call).GetWrestlers()) talents.push_back(wrestler->Talent());
    std::ranges::sort(talents, std::greater());
    talents.resize(std::min<size_t>(talents.size(), mostFighters));
    return std::accumulate(talents.begin(), talents.end(), 0);
}

TournamentPlace PlayerTournament::RequireOpponent(const std::string& opponentId) const {
    std::optional<TournamentPlace> place = table.Find(opponentId);
    if (!place) Refuse(ErrorCode::OpponentGone);
    if (place->shieldEnd > QZUtils::EpochTime()) Refuse(ErrorCode::OpponentShielded);
    return *std::move(place);
}

// Real players come first. Of the cast, some of those nearest in points are chosen, and if possible none twice.
void PlayerTournament::ChooseOffers() {
    const int own = table.Find(call.playerId)->points;
    std::vector<TournamentPlace> places = table.List();
    const auto wasOffered = [&](const TournamentPlace& place) {
        return std::ranges::count(stored.offers, place.id, &StoredTournament::Offer::opponentId) > 0;
    };
    std::erase_if(places, [&](const TournamentPlace& place) {
        return place.id == call.playerId || place.shieldEnd > QZUtils::EpochTime();
    });
    std::ranges::sort(places, {}, [&](const TournamentPlace& place) { return std::abs(place.points - own); });
    std::vector<TournamentPlace> chosen;
    for (const TournamentPlace& place : places) {
        if (chosen.size() < mostRealOpponents && !place.castMember) chosen.push_back(place);
    }
    const size_t count = PVPConfigDataManager::Get().opponentCount;
    std::erase_if(places, [&](const TournamentPlace& place) { return !place.castMember || wasOffered(place); });
    places.resize(std::min(places.size(), 2 * count));
    while (chosen.size() < count && !places.empty()) {
        const auto next = places.begin() + QelRandom::GetRandomIndex(static_cast<int>(places.size()));
        chosen.push_back(*next);
        places.erase(next);
    }
    stored.offers.clear();
    for (const TournamentPlace& place : chosen) stored.offers.push_back(MakeOffer(place));
}

std::optional<GROpponentData> PlayerTournament::DescribeOpponent(const StoredTournament::Offer& offer) const {
    const std::optional<TournamentPlace> place = table.Find(offer.opponentId);
    const TeamOnPaper team = place ? GetDefenders(call, tournament, *place, offer.mostTalent) : TeamOnPaper();
    if (team.wrestlers.empty()) return {};
    return GROpponentData{.ID = place->id,
                          .playerName = place->name,
                          .talent = team.talent,
                          .elo = place->points,
                          .leagueID = GetLeagueId(place->points),
                          .rankpointWinDelta = offer.winDelta,
                          .rankpointLoseDelta = offer.loseDelta,
                          .wrestlerData = team.wrestlers};
}

std::vector<GROpponentData> PlayerTournament::ListOpponents(bool refresh) {
    const auto isShielded = [&](const StoredTournament::Offer& offer) {
        const std::optional<TournamentPlace> place = table.Find(offer.opponentId);
        return !place || place->shieldEnd > QZUtils::EpochTime();
    };
    if (refresh) {
        StoredPlayer& player = StoredPlayer::Of(call);
        player.BeginTransaction("buy", "PvP Opponent Refresh");
        player.Charge(CurrencyIds::SoftCurrency, MiscParams::PVPCostToFindNewMatch());
    }
    if (refresh || std::ranges::count_if(stored.offers, std::not_fn(isShielded)) < fewestOpponents) ChooseOffers();
    std::erase_if(stored.offers, isShielded);
    std::vector<GROpponentData> opponents;
    for (const StoredTournament::Offer& offer : stored.offers) {
        if (std::optional<GROpponentData> opponent = DescribeOpponent(offer)) opponents.push_back(*std::move(opponent));
    }
    return opponents;
}

GROpponentData PlayerTournament::FindRevenge(const std::string& revengeId) {
    const auto entry = std::ranges::find(stored.log, revengeId, &GRBattleLogEntry::revengeId);
    if (revengeId.empty() || entry == stored.log.end()) Refuse(ErrorCode::AlreadyAvenged);
    stored.revenge = MakeOffer(RequireOpponent(entry->opponent.ID));
    stored.revenge.revengeId = revengeId;
    const std::optional<GROpponentData> opponent = DescribeOpponent(stored.revenge);
    if (!opponent) Refuse(ErrorCode::OpponentGone);
    return *opponent;
}

void PlayerTournament::Announce(const std::string& opponentId, const std::string& revengeId) {
    if (stored.cooldownEnd > QZUtils::EpochTime()) Refuse(ErrorCode::NotNow);
    const auto offer = std::ranges::find(stored.offers, opponentId, &StoredTournament::Offer::opponentId);
    const bool isRevenge = !revengeId.empty();
    const bool isOnOffer = isRevenge ? stored.revenge.opponentId == opponentId && stored.revenge.revengeId == revengeId
                                     : offer != stored.offers.end();
    if (!isOnOffer) Refuse(ErrorCode::OpponentGone);
    RequireOpponent(opponentId);
    stored.match = isRevenge ? stored.revenge : *offer;
}

void PlayerTournament::ClearCooldown() {
    if (stored.cooldownEnd <= QZUtils::EpochTime()) return;
    StoredPlayer& player = StoredPlayer::Of(call);
    player.BeginTransaction("buy", "PvP");
    const ItemDataStrings price = ItemParams::PVP_ReplayCost();
    player.Charge(price.CurrencyID, price.CurrencyAmount);
    stored.cooldownEnd = 0;
}

void PlayerTournament::Begin(const std::vector<std::string>& wrestlerIds) {
    if (!stored.match || stored.isFighting) Refuse(ErrorCode::NotNow);
    const StoredPlayer& player = StoredPlayer::Of(call);
    std::vector<WrestlerPtr> team;
    for (const std::string& id : wrestlerIds)
        team.push_back(player.FindWrestlerOfGroup(player.RequireWrestler(id).Form->SSGroupID));
    const LineupRules::Fault fault = LineupRules{.mode = MatchMode::PVP, .teamSize = mostFighters}.Check(team);
    if (fault == LineupRules::Fault::Injured) Refuse(ErrorCode::NotNow);
    if (fault != LineupRules::Fault::None) Refuse(ErrorCode::BadRequest);
    // The shield begins with the match, so that nobody is attacked by two at once.
    table.Shield(RequireOpponent(stored.match->opponentId).id, GetShieldEnd(QZUtils::EpochTime()));
    stored.isFighting = true;
    stored.offers.clear();
    stored.revenge = {};
    // Revenge is taken once, however the match ends.
    for (GRBattleLogEntry& entry : stored.log) {
        if (entry.revengeId == stored.match->revengeId) entry.revengeId.clear();
    }
}

GRBattleReward PlayerTournament::End(bool win, int pins, const std::vector<std::string>& wrestlerIds) {
    if (!stored.match || !stored.isFighting) Refuse(ErrorCode::NotNow);
    const StoredTournament::Offer offer = *std::exchange(stored.match, std::nullopt);
    stored.isFighting = false;
    const int64_t now = QZUtils::EpochTime();
    const int change = win ? offer.winDelta : offer.loseDelta;
    TournamentPlace own = *table.Find(call.playerId);
    own.points += change;
    table.AddPoints(call.playerId, change);
    stored.highestPoints = std::max(stored.highestPoints, own.points);

    ++stored.battles;
    stored.attackWins += win;
    stored.winStreak = !win ? 0 : stored.winStreakEnd > now ? stored.winStreak + 1 : 1;
    stored.winStreakEnd = win ? now + PVPConfigDataManager::Get().winStreakLasts * 60 : 0;
    stored.cooldownEnd = now + MiscParams::PVPRefreshTime();
    const int fameChange = ChangeFame(win, pins);

    TeamOnPaper team;
    for (const std::string& id : wrestlerIds) team.Add(StoredPlayer::Of(call).RequireWrestler(id));
    int opponentChange = 0;
    TournamentPlace opponent;
    if (const std::optional<TournamentPlace> place = table.Find(offer.opponentId)) {
        opponent = *place;
        opponentChange = GetDefenceDelta(change);
        const TeamOnPaper defenders = GetDefenders(call, tournament, opponent, offer.mostTalent);
        AddToLog(stored, {win, false, now, change, own.points, team, opponent, defenders});
        const int opponentPoints = opponent.points + opponentChange;
        RecordDefence(call, table, opponent, {!win, true, now, opponentChange, opponentPoints, defenders, own, team});
        opponent.points = opponentPoints;
        if (!opponent.castMember) TellOfAttack(opponent.id);
    }

    Deeds::Tell(call, {"battle", {"pvp"}});
    const int xp = win && tournament.Quest ? tournament.Quest->XPReward : 0;
    if (win) Deeds::Tell(call, {"win", {"pvp"}});
    if (xp > 0) StoredPlayer::Of(call).Grant(CurrencyIds::PlayerRankXP, xp);
    return {.winstreak = stored.winStreak,
            .winstreakresettime = static_cast<int>(stored.winStreakEnd),
            .famepointdelta = fameChange,
            .famepoint = stored.fame,
            .rankpointdelta = change,
            .rankpoint = own.points,
            .rankpointdeltaopponent = opponentChange,
            .rankpointopponent = opponent.points,
            .xp = xp};
}

int PlayerTournament::ChangeFame(bool win, int pins) {
    const int streak = std::min(stored.winStreak, PVPConfigDataManager::Get().maxWinStreak);
    const int before = stored.fame;
    stored.fame += win ? MiscParams::PVPFameForVictory() + MiscParams::PVPFameBonusWinStreak() * (streak - 1)
                       : -MiscParams::PVPFameForLostPerPin() * std::clamp(pins, 0, mostFighters);
    stored.fame = std::max(stored.fame, 0);
    PayMilestones();
    return stored.fame - before;
}

// A milestone that is reached again after a defeat pays nothing.
void PlayerTournament::PayMilestones() {
    if (!tournament.MilestoneReward) return;
    for (const PVPMilestoneEntry& milestone : tournament.MilestoneReward->MilestoneEntries) {
        if (milestone.FamePointRequired <= stored.paidFame || milestone.FamePointRequired > stored.fame) continue;
        stored.paidFame = milestone.FamePointRequired;
        Mailbox::Post(
            call, call.playerId,
            {.id = fmt::format("{}-fame-{}", tournament.TournamentID, milestone.FamePointRequired),
             .mailbox = MailboxNames::Tournaments,
             .subject = "!!MAIL_PVP_MILESTONE",
             .body = "!!MAIL_PVP_MILESTONE_BODY",
             .values = {{"season", tournament.SeasonName}, {"fame", std::to_string(milestone.FamePointRequired)}},
             .rewards = milestone.RewardEntries,
             .reason = {.notifyType = NotifyType::MilestoneReward,
                        .tournamentId = tournament.TournamentID,
                        .fameRequired = milestone.FamePointRequired}});
    }
}

void PlayerTournament::GiveUp(Call& call) {
    StoredTournament& stored = call.State<StoredTournament>();
    if (!stored.isFighting) return;
    if (FindLastTournament(call)) {
        OfMatch(call).End(false, mostFighters, {});
    } else {
        stored.match.reset();
        stored.isFighting = false;
    }
}
