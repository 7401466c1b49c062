#include "server/pvp/TournamentRivals.h"

#include <random>

#include "modes/pvp/tables/PVPConfigData.h"
#include "modes/pvp/tables/PVPLeaderboardData.h"
#include "modes/pvp/tables/PVPScheduleData.h"
#include "server/players/People.h"
#include "server/pvp/TournamentTable.h"
#include "superstars/rules/Opponents.h"
#include "superstars/tables/lineups/BotConstructionData.h"

namespace {

constexpr int largestTeam = 5;
/// A wrestler without this much talent stays at home.
constexpr int leastTalent = 190;
constexpr int secondsAnHour = 60 * 60;
/// The points between the best and the worst of them at the beginning, and what the best wins until the end.
constexpr double firstGap = 200;
constexpr double bestGain = 600;
/// The points that a good or bad hour moves.
constexpr double moodSwing = 12;
/// The talent of a wrestler lies between this and 2 minus this, as a share of the team's average.
constexpr double weakestShare = 0.8;

/// Dice that fall the same way for the same rival, tournament and purpose.
std::minstd_rand MakeRivalDice(const CastMember& rival, const PVPTournamentEntry& tournament, int64_t purpose) {
    return rival.MakeDice(QZUtils::EpochTime(tournament.TournamentStartTime) / secondsAnHour, purpose);
}

double RollRivalDice(std::minstd_rand& dice) {
    return std::generate_canonical<double, 24>(dice);
}

int GetTeamTalent(int points) {
    const PVPLeaderboardData& league = PVPLeaderboardDataManager::Instance().GetLeagueFor(points);
    constexpr int rangeOfTheHighest = 300;
    const int end =
        league.RankPointRangeEnd > 0 ? league.RankPointRangeEnd : league.RankPointRangeStart + rangeOfTheHighest;
    const double share = static_cast<double>(points - league.RankPointRangeStart) / (end - league.RankPointRangeStart);
    return static_cast<int>(std::lerp(league.BotMinTalent, league.BotMaxTalent, std::clamp(share, 0.0, 1.0)));
}

/// Null if the group has no form that may appear with that talent.
WrestlerPtr BuildRivalWrestler(const PVPBotConfigData& group, int talent) {
    const BotConstructionData* row = BotConstructionDataManager::Instance().FindRowFor("Bots_Default", talent);
    const WrestlerData* form = WrestlerDataManager::Instance().GetForm(group.ID, row->Rarity);
    if (!form || !PVPBotConfigDataManager::Instance().IsValidForPVP(group.ID, row->Rarity)) return nullptr;
    WrestlerPtr wrestler = Opponents::BuildBaseSuperStar(form->ID, row);
    Opponents::SetBotWrestler(*wrestler, talent, row->GearPercentMod);
    if (wrestler->Level() > group.MaxLevel) wrestler->SetLevel(group.MaxLevel);
    return wrestler;
}

}  // namespace

int TournamentRivals::GetPoints(const CastMember& rival, const PVPTournamentEntry& tournament, int64_t time) {
    const int64_t start = QZUtils::EpochTime(tournament.TournamentStartTime);
    const int64_t end = QZUtils::EpochTime(tournament.TournamentEndTime);
    const int64_t now = std::clamp(time, start, end);
    const double progress = static_cast<double>(now - start) / std::max<int64_t>(end - start, 1);
    std::minstd_rand mood = MakeRivalDice(rival, tournament, 1 + (now - start) / secondsAnHour);
    const double points = PVPConfigDataManager::Get().startPoints + (rival.Skill - 0.5) * firstGap +
                          progress * rival.Skill * bestGain + (RollRivalDice(mood) - 0.5) * 2 * moodSwing;
    return static_cast<int>(points);
}

std::vector<WrestlerPtr> TournamentRivals::BuildTeam(const CastMember& rival, const PVPTournamentEntry& tournament,
                                                     int points, TalentLimits limits) {
    std::minstd_rand dice = MakeRivalDice(rival, tournament, 0);
    std::vector<const PVPBotConfigData*> groups = PVPBotConfigDataManager::Instance().GetDatabase();
    // std::shuffle may differ between libraries.
    for (size_t left = groups.size(); left > 1; --left)
        std::swap(groups[left - 1], groups[static_cast<size_t>(RollRivalDice(dice) * static_cast<double>(left))]);
    const int talent = std::clamp(GetTeamTalent(points), limits.least, limits.most);
    const int teamSize = std::clamp(talent / leastTalent, 1, largestTeam);
    const double average = static_cast<double>(talent) / teamSize;
    std::vector<WrestlerPtr> team;
    for (const PVPBotConfigData* group : groups) {
        const double share = std::lerp(weakestShare, 2 - weakestShare, RollRivalDice(dice));
        const WrestlerPtr wrestler = BuildRivalWrestler(*group, static_cast<int>(average * share));
        if (wrestler) team.push_back(wrestler);
        if (std::ssize(team) == teamSize) break;
    }
    return team;
}
