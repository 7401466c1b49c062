#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "mail/notifications/ServerNotifications.h"
#include "modes/pvp/tables/PVPLeaderboardData.h"

// What a player who was away hears of tournaments.
namespace {

std::string FindLeagueName(std::string_view leagueId) {
    const PVPLeaderboardData* league = PVPLeaderboardDataManager::Instance().GetData(leagueId, AllowNull);
    return league ? QelLocalization::Get(league->LeagueName) : "";
}

std::string TellNewTournament(const GRNotification&) {
    return QelLocalization::Get("!!MAIL_NEW_TOURNAMENT_BODY");
}
NEWS(NewTournament, TellNewTournament);

std::string TellRank(const GRNotification& news) {
    return FillText("!!MAIL_REWARD_BODY_RANK_R6", {{"League", FindLeagueName(news.leagueId)}, {"Rank", news.myRank}});
}
NEWS(LeaderboardReward, TellRank);

std::string TellFame(const GRNotification& news) {
    return FillText("!!MAIL_REWARD_BODY_MILESTONE", {{"Fame", news.fameRequired}});
}
NEWS(MilestoneReward, TellFame);

std::string TellLeagueChange(const GRNotification& news) {
    return FillText(
        news.isPromoted ? "!!MAIL_REWARD_BODY_LEAGUECHANGE_PROMOTE" : "!!MAIL_REWARD_BODY_LEAGUECHANGE_DEMOTE",
        {{"League", FindLeagueName(news.leagueId)}, {"League_Pre", FindLeagueName(news.prevLeagueId)}});
}
NEWS(LeagueChange, TellLeagueChange);

}  // namespace
