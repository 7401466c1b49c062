#include "modes/pve/rules/CircuitTileCell.h"

#include "modes/pve/rules/LeagueManager.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"

namespace {

TalentRange GetTalentRange(std::span<const LeagueData* const> leagues, int difficulty) {
    std::vector<int> talents;
    for (const LeagueData* league : leagues) {
        for (const QuestData* quest : league->GetQuests(difficulty))
            talents.push_back(quest->GetRecommendedTalentScore());
    }
    return talents.empty() ? TalentRange() : TalentRange{std::ranges::min(talents), std::ranges::max(talents)};
}

bool IsOffered(const LeagueData& league, int difficulty) {
    const QuestLineEnum line = league.QuestLine;
    const bool hasOwnSwitches = line == QuestLineEnum::Main || line == QuestLineEnum::Daily;
    return LeagueManager::GetLeagueMapTemplateData(league.ID, difficulty) &&
           LeagueDifficulties::IsDifficultyOpen(difficulty, hasOwnSwitches ? line : QuestLineEnum::Event);
}

CircuitProgressInfo SumUp(std::span<const LeagueData* const> leagues, int difficulty, const CampaignProgress& progress,
                          const CampaignProgress& starSource) {
    CircuitProgressInfo info;
    for (const LeagueData* league : leagues) {
        if (!league->IsActive()) continue;
        const StarProgress stars = starSource.LeagueQuestCompRate(difficulty, league);
        info.Progress[league->ID] = stars;
        info.BookStars += stars;
        if (!info.League) info.League = league;
        info.Unlocked |= progress.IsLeagueUnlocked(difficulty, league);
        info.NewQuestStackCount += progress.CountNeverPlayedQuestInLeague(difficulty, league);
    }
    return info;
}

}  // namespace

TalentRange TalentRange::Of(const LeagueData& league, int difficulty) {
    return GetTalentRange(std::array{&league}, difficulty);
}

CircuitTileCell CircuitTileCell::GetStarProgress(const LeagueData& league, const CampaignProgress& progress,
                                                 const CampaignProgress* lifetime) {
    CircuitTileCell cell{
        .League = &league, .Unlocked = !league.IsBook(), .Complete = progress.IsLeagueCompleteAllDifficulties(&league)};
    const std::vector<const LeagueData*> leagues = cell.GetLeagues();
    for (int difficulty = 0; difficulty < LeagueDifficulties::count; ++difficulty) {
        if (!IsOffered(*leagues.front(), difficulty)) continue;
        const CircuitProgressInfo info = SumUp(leagues, difficulty, progress, lifetime ? *lifetime : progress);
        cell.Unlocked |= info.Unlocked;
        cell.TotalNewQuestStackCount += info.NewQuestStackCount;
        cell.Progress += info.BookStars;
        if (info.BookStars.TotalStars > 0) cell.ProgressInfo[difficulty] = info;
    }
    if (!cell.Unlocked)
        cell.LeagueNameForUnlock = QuestDataManager::Instance().GetLeagueNameDictForCircuitToUnlock(league.ID);
    return cell;
}

StarProgress CircuitTileCell::CountCampaignStars(const CampaignProgress& progress) {
    StarProgress total;
    const LeagueDataManager& leagues = LeagueDataManager::Instance();
    for (const LeagueData* league : leagues.GetLeagues(QuestLineEnum::Main)) {
        const bool opensBook = league->IsBook() && leagues.GetLeagueListByBookID(league->BookID).front() == league;
        if (opensBook && league->ID != LeagueData::tutorialLeagueId)
            total += GetStarProgress(*league, progress).Progress;
    }
    return total;
}

std::vector<const LeagueData*> CircuitTileCell::GetLeagues() const {
    return League->IsBook() ? LeagueDataManager::Instance().GetLeagueListByBookID(League->BookID) : std::vector{League};
}

TalentRange CircuitTileCell::GetRecommendedTalent(int difficulty) const {
    return GetTalentRange(GetLeagues(), difficulty);
}
