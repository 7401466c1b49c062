#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "mail/notifications/ServerNotifications.h"
#include "modes/pvp/tables/PVPLeaderboardData.h"
#include "modes/pvp/tables/PVPScheduleData.h"

// What a player who was away hears of tournaments.
namespace {

std::string FindLeagueName(std::string_view leagueId) {
    const PVPLeaderboardData* league = PVPLeaderboardDataManager::Instance().GetData(leagueId, AllowNull);
    return league ? QelLocalization::Get(league->LeagueName) : "";
}

/// The server adds the day on which it begins to the id that a tournament has in the schedule.
std::string FindName(const GRNotification& news, std::string PVPTournamentEntry::*name) {
    for (const PVPScheduleData* season : PVPScheduleDataManager::Instance().GetDatabase()) {
        for (const PVPTournamentEntry& entry : season->Tournaments) {
            if ((news.tournamentId + "-").starts_with(entry.TournamentID + "-") && !(entry.*name).empty())
                return QelLocalization::Get(entry.*name);
        }
    }
    return QelLocalization::Get("!!PVP_TITLE");
}

/// Fills in the names of the tournament and its season, and up to two further values.
std::string Tell(const char* text, const GRNotification& news, TextValue first = "", TextValue second = "") {
    return FillText(text, {{"Tournament", FindName(news, &PVPTournamentEntry::TournamentName)},
                           {"Season", FindName(news, &PVPTournamentEntry::SeasonName)},
                           std::move(first),
                           std::move(second)});
}

std::string TellNewTournament(const GRNotification& news) {
    return Tell("!!MAIL_NEW_TOURNAMENT_BODY", news);
}
NEWS(NewTournament, TellNewTournament);

/// The server may not tell the place, and may name a league that the player's tables do not have yet.
std::string TellRank(const GRNotification& news) {
    const std::string league = FindLeagueName(news.leagueId);
    if (league.empty() || news.myRank < 1)
        return FillText("!!MAIL_RBE_REWARD_BODY", {{"Event", FindName(news, &PVPTournamentEntry::TournamentName)}});
    return Tell("!!MAIL_REWARD_BODY_RANK_R6", news, {"League", league}, {"Rank", news.myRank});
}
NEWS(LeaderboardReward, TellRank);

std::string TellFame(const GRNotification& news) {
    return Tell("!!MAIL_REWARD_BODY_MILESTONE", news, {"Fame", news.fameRequired});
}
NEWS(MilestoneReward, TellFame);

std::string TellLeagueChange(const GRNotification& news) {
    const std::string league = FindLeagueName(news.leagueId), previous = FindLeagueName(news.prevLeagueId);
    if (league.empty() || previous.empty()) return "";
    return Tell(news.isPromoted ? "!!MAIL_REWARD_BODY_LEAGUECHANGE_PROMOTE" : "!!MAIL_REWARD_BODY_LEAGUECHANGE_DEMOTE",
                news, {"League", league}, {"League_Pre", previous});
}
NEWS(LeagueChange, TellLeagueChange);

}  // namespace
