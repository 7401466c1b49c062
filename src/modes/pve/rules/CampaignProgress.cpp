#include "modes/pve/rules/CampaignProgress.h"

#include "core/params/MiscParams.h"
#include "core/time/ServerClock.h"
#include "modes/pve/rules/CampaignRoute.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"

namespace {

constexpr int hoursUntilRefresh = 24;

bool IsDifficulty(int difficulty) {
    return difficulty >= 0 && difficulty < LeagueDifficulties::count;
}

int64_t GetSecondsUntilRefresh(const QuestData& quest) {
    return int64_t{60} * 60 * (quest.LimitRefresh > 0 ? quest.LimitRefresh : hoursUntilRefresh);
}

template <class Value>
const Value* FindIn(const std::map<std::string, Value>& values, const std::string& id) {
    const auto found = values.find(id);
    return found == values.end() ? nullptr : &found->second;
}

}  // namespace

StarProgress& StarProgress::operator+=(const StarProgress& other) {
    CurrentStars += other.CurrentStars;
    TotalStars += other.TotalStars;
    return *this;
}

const LeagueStatus* CampaignProgress::FindLeague(int difficulty, const LeagueData* league) const {
    return league && IsDifficulty(difficulty) ? FindIn(leagues[difficulty], league->ID) : nullptr;
}

LeagueStatus* CampaignProgress::FindLeague(int difficulty, const LeagueData* league) {
    return const_cast<LeagueStatus*>(std::as_const(*this).FindLeague(difficulty, league));
}

const QuestStatus* CampaignProgress::FindQuest(int difficulty, const QuestData* quest) const {
    const LeagueStatus* league = quest ? FindLeague(difficulty, quest->League) : nullptr;
    return league ? FindIn(league->quests, quest->ID) : nullptr;
}

QuestStatus* CampaignProgress::FindQuest(int difficulty, const QuestData* quest) {
    return const_cast<QuestStatus*>(std::as_const(*this).FindQuest(difficulty, quest));
}

int CampaignProgress::GetQuestStarCount(int difficulty, const QuestData* quest) const {
    const QuestStatus* status = FindQuest(difficulty, quest);
    return status ? status->star : QuestStatus::neverPlayed;
}

StarProgress CampaignProgress::LeagueQuestCompRate(int difficulty, const LeagueData* league) const {
    StarProgress stars;
    if (!league) return stars;
    for (const QuestData* quest : league->GetQuests(difficulty))
        stars += {std::max(GetQuestStarCount(difficulty, quest), 0), MiscParams::QuestResultStarCount()};
    // The tutorial's opening fight stands on no map, so its stars are not among those to win.
    if (league->ID == LeagueData::tutorialLeagueId)
        stars.TotalStars = std::max(stars.TotalStars - MiscParams::QuestResultStarCount(), 0);
    return stars;
}

StarProgress CampaignProgress::LeagueQuestClearNodeRate(int difficulty, const LeagueData* league) const {
    StarProgress wins;
    if (!league) return wins;
    for (const QuestData* quest : league->GetQuests(difficulty)) wins += {GetQuestStarCount(difficulty, quest) > 0, 1};
    return wins;
}

int CampaignProgress::CountNeverPlayedQuestInLeague(int difficulty, const LeagueData* league) const {
    const LeagueStatus* status = FindLeague(difficulty, league);
    const auto isNew = [](const auto& quest) { return quest.second.star < 0; };
    return status ? static_cast<int>(std::ranges::count_if(status->quests, isNew)) : 0;
}

bool CampaignProgress::IsLeagueComplete(int difficulty, const LeagueData* league) const {
    const LeagueStatus* status = FindLeague(difficulty, league);
    return status && status->isComplete && league->QuestLine != QuestLineEnum::Main;
}

bool CampaignProgress::IsLeagueCompleteAllDifficulties(const LeagueData* league) const {
    for (int difficulty = 0; league && difficulty < LeagueDifficulties::count; ++difficulty) {
        if (!league->GetQuests(difficulty).empty() && !IsLeagueComplete(difficulty, league)) return false;
    }
    return league != nullptr;
}

std::optional<CampaignProgress::LimitedPlays> CampaignProgress::GetLimitedPlayInfo(int difficulty,
                                                                                   const QuestData* quest) const {
    const QuestStatus* status = FindQuest(difficulty, quest);
    if (!status || quest->ReplayLimit < 1) return std::nullopt;
    const bool hasRefreshed = status->refreshTime != 0 && status->refreshTime <= QZUtils::EpochTime();
    if (hasRefreshed) return LimitedPlays{quest->ReplayLimit};
    return LimitedPlays{std::max(quest->ReplayLimit - status->played, 0), status->refreshTime};
}

const LeagueData* CampaignProgress::FindFurthestLeague(int difficulty, std::string_view firstQuestId) const {
    const LeagueData* furthest = nullptr;
    for (const LeagueData* league : CampaignRoute::GetChainFrom(firstQuestId)) {
        if (!furthest || difficulty == 0 || IsLeagueUnlocked(difficulty, league)) furthest = league;
        if (difficulty == 0 && GetQuestStarCount(0, league->GetBossQuest(0)) < 1) break;
    }
    return furthest;
}

const QuestData* CampaignProgress::FindFurthestQuest(int difficulty, const LeagueData* league) const {
    if (!league) return nullptr;
    const QuestData* furthest = league->GetBossQuest(difficulty);
    for (const QuestData* quest : league->GetQuests(difficulty)) {
        const QuestStatus* status = FindQuest(difficulty, quest);
        if (status && status->star < 1 && CampaignRoute::IsOnMainPath(*quest)) furthest = quest;
    }
    return furthest;
}

bool CampaignProgress::AddUnlockedLeague(int difficulty, const LeagueData* league) {
    if (!league || !IsDifficulty(difficulty) || IsLeagueUnlocked(difficulty, league)) return false;
    leagues[difficulty][league->ID].changedAt = QZUtils::EpochTime();
    UpdateQuestStarCount(difficulty, CampaignRoute::GetFirstQuest(*league, difficulty), QuestStatus::neverPlayed);
    return true;
}

QuestStatus* CampaignProgress::UpdateQuestStarCount(int difficulty, const QuestData* quest, int star) {
    if (!quest || !quest->League || !IsDifficulty(difficulty)) return nullptr;
    LeagueStatus& league = leagues[difficulty][quest->League->ID];
    league.changedAt = QZUtils::EpochTime();
    QuestStatus& status = league.quests[quest->ID];
    status.star = std::max(status.star, star);
    return &status;
}

CampaignProgress::Unlocks CampaignProgress::RecordResult(int difficulty, const QuestData* quest, int star) {
    Unlocks unlocks;
    if (!UpdateQuestStarCount(difficulty, quest, star) || star < 0) return unlocks;
    const LeagueData* league = quest->League;
    if (LeagueQuestClearNodeRate(difficulty, league).IsFull() && league->CanUnlock(difficulty + 1))
        unlocks.nextDifficulty = AddUnlockedLeague(difficulty + 1, league);
    if (star == 0) return unlocks;

    for (const QuestData* next : CampaignRoute::GetNextQuests(*quest)) {
        if (!IsQuestUnlocked(difficulty, next)) unlocks.quests.push_back(next);
        UpdateQuestStarCount(difficulty, next, QuestStatus::neverPlayed);
    }
    const LeagueData* nextLeague = LeagueDataManager::Instance().GetData(quest->UnlockLeagueID, AllowNull);
    if (AddUnlockedLeague(difficulty, nextLeague)) unlocks.league = nextLeague;
    if (IsDoneWith(difficulty, *league)) {
        FindLeague(difficulty, league)->isComplete = true;
        unlocks.dailyLeagueCleared =
            league->QuestLine == QuestLineEnum::Daily && IsLeagueCompleteAllDifficulties(league);
    }
    return unlocks;
}

bool CampaignProgress::IsDoneWith(int difficulty, const LeagueData& league) const {
    switch (league.QuestLine) {
    case QuestLineEnum::Special:
    case QuestLineEnum::Event:
    case QuestLineEnum::Recurrent: return LeagueQuestCompRate(difficulty, &league).IsFull();
    case QuestLineEnum::Daily: return LeagueQuestClearNodeRate(difficulty, &league).IsFull();
    default: return false;
    }
}

void CampaignProgress::CountPlays(int difficulty, const QuestData* quest, int count) {
    const std::optional<LimitedPlays> plays = GetLimitedPlayInfo(difficulty, quest);
    if (!plays) return;
    QuestStatus& status = *FindQuest(difficulty, quest);
    status.played = quest->ReplayLimit - plays->remaining + count;
    if (plays->refreshTime == 0) status.refreshTime = QZUtils::EpochTime() + GetSecondsUntilRefresh(*quest);
}

void CampaignProgress::CorrectTimes() {
    const int64_t now = QZUtils::EpochTime();
    for (int difficulty = 0; difficulty < LeagueDifficulties::count; ++difficulty) {
        for (auto& [leagueId, league] : leagues[difficulty]) {
            league.changedAt = std::min(league.changedAt, now);
            for (auto& [questId, status] : league.quests) {
                const QuestData* quest = QuestDataManager::GetDataWithDifficulty(questId, difficulty);
                if (quest) status.refreshTime = std::min(status.refreshTime, now + GetSecondsUntilRefresh(*quest));
            }
        }
    }
}

void CampaignProgress::ClearLimitedTimeLeagueProgress() {
    const auto isStale = [](const auto& entry) {
        const LeagueData* league = LeagueDataManager::Instance().GetData(entry.first, AllowNull);
        const std::optional<DateTime> start =
            league ? league->Schedule.GetLastStartTime(QZUtils::ServerTimeUtc()) : std::nullopt;
        return start && entry.second.changedAt < QZUtils::EpochTime(*start);
    };
    for (auto& unlocked : leagues) std::erase_if(unlocked, isStale);
}
