// The tournaments: who is in them, whom one may attack, and the matches.

#include "modes/pvp/tables/PVPScheduleData.h"
#include "server/account/Bans.h"
#include "server/battle/MatchRules.h"
#include "server/frame/Handlers.h"
#include "server/pvp/PlayerTournament.h"
#include "server/pvp/TournamentTeam.h"

namespace {

void CheckBan(Call& call) {
    if (Bans::KeepOut(call, BanArea::Tournaments)) Refuse(ErrorCode::TournamentForbidden);
}

TournamentsMessage GetTournaments(Call&, const GetTournamentsRequest&) {
    const std::optional<PVPTournamentEntry> running = PlayerTournament::FindRunning();
    return running ? TournamentsMessage{{running->columns}} : TournamentsMessage();
}
HANDLER(GetTournaments);

SetDefenceRequest::Reply SetDefence(Call& call, const SetDefenceRequest& request) {
    std::vector<std::string> wrestlerIds;
    for (const GROpponentWrestlerData& wrestler : request.wrestlerData) wrestlerIds.push_back(wrestler.ID);
    PlayerTournament::SetDefence(call, wrestlerIds);
    return {};
}
HANDLER(SetDefence);

JoinTournamentRequest::Reply JoinTournament(Call& call, const JoinTournamentRequest&) {
    CheckBan(call);
    PlayerTournament::Of(call);
    return {};
}
HANDLER(JoinTournament);

TournamentPlayerMessage GetTournamentPlayer(Call& call, const GetTournamentPlayerRequest&) {
    return {PlayerTournament::Of(call).DescribePlayer(call.playerId)};
}
HANDLER(GetTournamentPlayer);

GetBattleLogRequest::Reply GetBattleLog(Call& call, const GetBattleLogRequest&) {
    return PlayerTournament::Of(call).DescribeLog(call.playerId);
}
HANDLER(GetBattleLog);

RequestOpponentsRequest::Reply RequestOpponents(Call& call, const RequestOpponentsRequest& request) {
    return {PlayerTournament::Of(call).ListOpponents(request.refresh)};
}
HANDLER(RequestOpponents);

RequestRevengeRequest::Reply RequestRevenge(Call& call, const RequestRevengeRequest& request) {
    return {PlayerTournament::Of(call).FindRevenge(request.revengeId)};
}
HANDLER(RequestRevenge);

AnnounceMatchRequest::Reply AnnounceMatch(Call& call, const AnnounceMatchRequest& request) {
    CheckBan(call);
    PlayerTournament::Of(call).Announce(request.opponentId, request.revengeId);
    return {};
}
HANDLER(AnnounceMatch);

ClearMatchCooldownRequest::Reply ClearMatchCooldown(Call& call, const ClearMatchCooldownRequest&) {
    PlayerTournament::Of(call).ClearCooldown();
    return {};
}
HANDLER(ClearMatchCooldown);

template <LeaderboardType type>
GetLeaderboardRequest<type>::Reply GetLeaderboard(Call& call, const GetLeaderboardRequest<type>&) {
    return {PlayerTournament::Of(call).GetLeaderboard(type)};
}
constexpr auto GetGlobalLeaderboard = &GetLeaderboard<LeaderboardType::Global>;
constexpr auto GetUserLeaderboard = &GetLeaderboard<LeaderboardType::User>;
constexpr auto GetFactionLeaderboard = &GetLeaderboard<LeaderboardType::Faction>;
HANDLER(GetGlobalLeaderboard);
HANDLER(GetUserLeaderboard);
HANDLER(GetFactionLeaderboard);

class TournamentRules : public MatchRules {
public:
    void Start(Call& call, const StartMatchRequest&, const std::vector<std::string>& wrestlerIds) const override {
        PlayerTournament::OfMatch(call).Begin(wrestlerIds);
    }
    std::vector<JsonValue> End(Call& call, const EndMatchRequest& report) const override {
        const int pins =
            report.win < 0 ? TournamentTeam::mostFighters : std::clamp(report.pinned, 0, TournamentTeam::mostFighters);
        return {ToWire(PlayerTournament::OfMatch(call).End(report.win == 1, pins))};
    }
    void Abandon(Call& call) const override { PlayerTournament::GiveUp(call); }
};
MATCH_RULES("pvp", TournamentRules);

}  // namespace
