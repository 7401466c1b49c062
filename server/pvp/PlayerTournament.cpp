#include "server/pvp/PlayerTournament.h"

#include <cmath>

#include "core/params/MiscParams.h"
#include "core/time/LastTime.h"
#include "core/util/QelRandom.h"
#include "modes/lineup/rules/LineupRules.h"
#include "modes/pve/tables/QuestData.h"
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
#include "server/pvp/TournamentTeam.h"
#include "server/realtime/Pushes.h"
#include "social/factions/rules/AllianceUserData.h"
#include "store/tables/ItemParams.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

/// The places around the player's own that his leaderboard shows.
constexpr int placesAround = 10;
constexpr int64_t secondsBetweenAttacks = 60 * 60;
/// The chance that somebody of the cast attacks a player in each such time of his absence, and how many do at most.
constexpr double attackChance = 0.15;
constexpr int mostAttacks = 3;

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
void RecordDefence(Call& call, TournamentTable& table, const LoggedMatch& match) {
    const TournamentPlace& defender = match.own;
    table.AddPoints(defender.id, match.pointChange);
    table.Shield(defender.id, GetShieldEnd(match.time));
    if (defender.castMember) return;
    StoredTournament& player = call.State<StoredTournament>(defender.id);
    ++player.battles;
    player.defenseWins += match.isWon;
    player.log.Add(match);
    TournamentPlace before = defender;
    before.points -= match.pointChange;
    if (before.GetLeagueId() == defender.GetLeagueId()) return;
    Notifications::Post(call, defender.id,
                        {.notifyType = NotifyType::LeagueChange,
                         .tournamentId = player.tournamentId,
                         .leagueId = defender.GetLeagueId(),
                         .prevLeagueId = before.GetLeagueId(),
                         .isPromoted = match.pointChange > 0});
}

bool IsCoolingDown(const StoredTournament& player) {
    return QZUtils::GetSecondsLeft(player.cooldownEnd, MiscParams::PVPRefreshTime()) > 0;
}

}  // namespace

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
    profile.PVPFame = stored.fame.points;
    profile.PVPNotoriety = place->points;
    profile.PVPHighestNotoriety = std::max(stored.highestPoints, place->points);
    profile.PVPLeagueID = place->GetLeagueId();
}

void PlayerTournament::SetDefence(Call& call, const std::vector<std::string>& wrestlerIds) {
    std::vector<std::string> groups;
    for (const std::string& id : wrestlerIds)
        groups.push_back(StoredPlayer::Of(call).RequireWrestler(id).Form->SSGroupID);
    const std::set<std::string> distinct(groups.begin(), groups.end());
    if (groups.empty() || groups.size() > TournamentTeam::mostFighters || distinct.size() != groups.size())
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
        stored.log.CloseAllRevenges();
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
    TournamentPlace own = *table.Find(call.playerId);
    const TournamentTeam defenders = table.GetDefenders(own);
    const TournamentTeam attackers = table.GetDefenders(attacker, OpponentOffers::GetAttackerTalent(call, own));
    // Twice the talent wins four matches of five.
    const double attack = std::pow(attackers.talent, 2);
    const double defence = std::pow(std::max(defenders.talent, 1), 2);
    const bool isWon = QelRandom::GetValue() < defence / (attack + defence);
    const auto [win, loss] = attacker.GetDeltas(own);
    const int attackerDelta = isWon ? loss : win;
    const int change = GetDefenceDelta(attackerDelta);
    own.points += change;
    table.AddPoints(attacker.id, attackerDelta);
    RecordDefence(call, table, {isWon, true, time, change, own, defenders, attacker, attackers});
}

GRTournamentPlayerData PlayerTournament::DescribePlayer(const std::string& playerId) const {
    const StoredTournament& player = call.State<StoredTournament>(playerId);
    const std::optional<TournamentPlace> place = table.Find(playerId);
    const bool hasStreak = player.fame.HasWinStreak();
    return {.playerName = place->name,
            .leagueID = place->GetLeagueId(),
            .battles = player.battles,
            .attackWins = player.attackWins,
            .defenseWins = player.defenseWins,
            .winStreak = hasStreak ? player.fame.winStreak : 0,
            .winStreakResetTime = hasStreak ? player.fame.winStreakEnd : 0,
            .fame = player.fame.points,
            .fameLastMilestone = player.fame.paidPoints,
            .rankpoint = place->points,
            .currentRank = table.GetRank(playerId),
            .matchCooldown = IsCoolingDown(player) ? player.cooldownEnd * 1000 : 0};
}

GetBattleLogRequest::Reply PlayerTournament::DescribeLog(const std::string& playerId) const {
    GetBattleLogRequest::Reply reply;
    for (const GRBattleLogEntry& entry : call.State<StoredTournament>(playerId).log.GetEntries())
        reply.entries.push_back(WriteJson(ToWire(entry)));
    return reply;
}

/// A player who is in the game sees his new points and the match at once.
void PlayerTournament::TellOfAttack(const std::string& defenderId) {
    Pushes::Tell(call, defenderId, TournamentPlayerMessage{DescribePlayer(defenderId)});
    Pushes::Tell(call, defenderId, DescribeLog(defenderId));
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
            GRLeaderboardEntry{place.name, rank, place.points, place.GetLeagueId(), place.id});
        if (!faction) continue;
        entry.allianceId = faction->data.ID;
        entry.alliancename = faction->data.Name;
    }
    return board;
}

TournamentPlace PlayerTournament::RequireOpponent(const std::string& opponentId) const {
    std::optional<TournamentPlace> place = table.Find(opponentId);
    if (!place) Refuse(ErrorCode::OpponentGone);
    if (place->IsShielded()) Refuse(ErrorCode::OpponentShielded, OpponentShieldedMessage{place->shieldEnd});
    return *std::move(place);
}

std::optional<GROpponentData> PlayerTournament::DescribeOpponent(const OpponentOffers::Offer& offer) const {
    const std::optional<TournamentPlace> place = table.Find(offer.opponentId);
    const TournamentTeam team = place ? table.GetDefenders(*place, offer.talent) : TournamentTeam();
    if (team.wrestlers.empty()) return {};
    return GROpponentData{.ID = place->id,
                          .playerName = place->name,
                          .talent = team.talent,
                          .elo = place->points,
                          .leagueID = place->GetLeagueId(),
                          .rankpointWinDelta = offer.winDelta,
                          .rankpointLoseDelta = offer.loseDelta,
                          .wrestlerData = team.wrestlers};
}

std::vector<GROpponentData> PlayerTournament::ListOpponents(bool refresh) {
    if (refresh) {
        StoredPlayer& player = StoredPlayer::Of(call);
        player.BeginTransaction("buy", "PvP Opponent Refresh");
        player.Charge(CurrencyIds::SoftCurrency, MiscParams::PVPCostToFindNewMatch());
    }
    std::vector<GROpponentData> opponents;
    for (const OpponentOffers::Offer& offer : stored.offers.List(call, table, refresh)) {
        if (std::optional<GROpponentData> opponent = DescribeOpponent(offer)) opponents.push_back(*std::move(opponent));
    }
    return opponents;
}

GROpponentData PlayerTournament::FindRevenge(const std::string& revengeId) {
    const GRBattleLogEntry* attack = stored.log.FindRevenge(revengeId);
    if (!attack) Refuse(ErrorCode::AlreadyAvenged);
    const TournamentPlace attacker = RequireOpponent(attack->opponent.ID);
    std::optional<GROpponentData> opponent =
        DescribeOpponent(stored.offers.OfferRevenge(call, table, attacker, revengeId));
    if (!opponent) Refuse(ErrorCode::OpponentGone);
    return *std::move(opponent);
}

void PlayerTournament::Announce(const std::string& opponentId, const std::string& revengeId) {
    if (IsCoolingDown(stored)) Refuse(ErrorCode::NotNow);
    const OpponentOffers::Offer* offer = stored.offers.Find(opponentId, revengeId);
    if (!offer) Refuse(ErrorCode::OpponentGone);
    RequireOpponent(opponentId);
    stored.match = *offer;
}

void PlayerTournament::ClearCooldown() {
    if (!IsCoolingDown(stored)) return;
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
    const LineupRules::Fault fault =
        LineupRules{.mode = MatchMode::PVP, .teamSize = TournamentTeam::mostFighters}.Check(team);
    if (fault == LineupRules::Fault::Injured) Refuse(ErrorCode::NotNow);
    if (fault != LineupRules::Fault::None) Refuse(ErrorCode::BadRequest);
    // The shield begins with the match, so that nobody is attacked by two at once.
    table.Shield(RequireOpponent(stored.match->opponentId).id, GetShieldEnd(QZUtils::EpochTime()));
    stored.isFighting = true;
    stored.fighters.clear();
    for (const WrestlerPtr& fighter : team) stored.fighters.push_back(fighter->Form->SSGroupID);
    stored.offers = {};
    // Revenge is taken once, however the match ends.
    stored.log.CloseRevenge(stored.match->revengeId);
}

GRBattleReward PlayerTournament::End(bool win, int pins) {
    if (!stored.match || !stored.isFighting) Refuse(ErrorCode::NotNow);
    const OpponentOffers::Offer offer = *std::exchange(stored.match, std::nullopt);
    stored.isFighting = false;
    const int64_t now = QZUtils::EpochTime();
    const int change = win ? offer.winDelta : offer.loseDelta;
    TournamentPlace own = *table.Find(call.playerId);
    own.points += change;
    table.AddPoints(call.playerId, change);
    stored.highestPoints = std::max(stored.highestPoints, own.points);

    ++stored.battles;
    stored.attackWins += win;
    stored.cooldownEnd = now + MiscParams::PVPRefreshTime();
    const int fameChange = stored.fame.CountMatch(win, pins);
    stored.fame.PayMilestones(call, tournament);

    TournamentTeam team;
    team.Add(StoredPlayer::Of(call), stored.fighters);
    int opponentChange = 0;
    TournamentPlace opponent;
    if (const std::optional<TournamentPlace> place = table.Find(offer.opponentId)) {
        opponent = *place;
        opponentChange = GetDefenceDelta(change);
        const TournamentTeam defenders = table.GetDefenders(opponent, offer.talent);
        stored.log.Add({win, false, now, change, own, team, opponent, defenders});
        opponent.points += opponentChange;
        RecordDefence(call, table, {!win, true, now, opponentChange, opponent, defenders, own, team});
        if (!opponent.castMember) TellOfAttack(opponent.id);
    }

    Deeds::Tell(call, {"fameUp", {}, fameChange});
    const int xp = win && tournament.Quest ? tournament.Quest->XPReward : 0;
    if (win) Deeds::Tell(call, {"win", {"pvp"}});
    if (xp > 0) StoredPlayer::Of(call).Grant(CurrencyIds::PlayerRankXP, xp);
    return {.winstreak = stored.fame.winStreak,
            .winstreakresettime = static_cast<int>(stored.fame.winStreakEnd),
            .famepointdelta = fameChange,
            .famepoint = stored.fame.points,
            .rankpointdelta = change,
            .rankpoint = own.points,
            .rankpointdeltaopponent = opponentChange,
            .rankpointopponent = opponent.points,
            .xp = xp};
}

void PlayerTournament::GiveUp(Call& call) {
    StoredTournament& stored = call.State<StoredTournament>();
    if (!stored.isFighting) return;
    if (FindLastTournament(call)) {
        OfMatch(call).End(false, TournamentTeam::mostFighters);
    } else {
        stored.match.reset();
        stored.isFighting = false;
    }
}
