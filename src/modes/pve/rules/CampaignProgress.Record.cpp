#include "modes/pve/rules/CampaignProgress.h"
#include "core/time/ServerClock.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "net/protocol/CampaignRecords.h"

namespace {

LeagueProgressRecord WriteLeague(const LeagueStatus& league) {
    LeagueProgressRecord record{.characterIds = league.characterIds, .totalTalent = league.totalTalent};
    for (const auto& [id, status] : league.quests) {
        if (status.star < 0) record.newQuestIds.push_back(id);
        QuestProgressRecord& quest = record.quests[id];
        quest = {
            .stars = std::max(status.star, 0), .opponentDamage = status.opponentDamage, .winnerIds = status.winnerIds};
        if (status.refreshTime <= QZUtils::EpochTime()) continue;
        quest.played = status.played;
        quest.refreshTime = QZUtils::ToIsoText(QZUtils::EpochToDateTime(status.refreshTime));
    }
    return record;
}

LeagueStatus ReadLeague(const LeagueProgressRecord& record) {
    LeagueStatus league{
        .changedAt = QZUtils::EpochTime(), .characterIds = record.characterIds, .totalTalent = record.totalTalent};
    for (const auto& [id, quest] : record.quests) {
        const int64_t refreshTime = QZUtils::EpochTime(QZUtils::ParseDateTime(quest.refreshTime, DateTime()));
        league.quests[id] = {quest.stars, quest.played, refreshTime, quest.opponentDamage, quest.winnerIds};
    }
    for (const std::string& id : record.newQuestIds) league.quests[id].star = QuestStatus::neverPlayed;
    return league;
}

}  // namespace

BooksRecord CampaignProgress::ToRecord() const {
    BooksRecord record;
    for (int difficulty = 0; difficulty < LeagueDifficulties::count; ++difficulty) {
        for (const auto& [id, status] : leagues[difficulty]) {
            const LeagueData* league = LeagueDataManager::Instance().GetData(id, AllowNull);
            if (!league) continue;
            BooksRecord::Book& book = record.books[league->IsBook() ? league->BookID : "Default"];
            book.difficulties[std::string(LeagueDifficulties::names[difficulty])].leagues[id] = WriteLeague(status);
        }
    }
    return record;
}

void CampaignProgress::ReadRecord(const BooksRecord& record) {
    leagues = {};
    for (const auto& [bookId, book] : record.books) {
        for (const auto& [name, unlocked] : book.difficulties) {
            const std::optional<int> difficulty = LeagueDifficulties::FindByName(name);
            if (!difficulty) continue;
            for (const auto& [id, league] : unlocked.leagues) {
                const LeagueData* row = LeagueDataManager::Instance().GetData(id, AllowNull);
                if (league.quests.empty() && league.newQuestIds.empty() && league.characterIds.empty()) {
                    // Of a fight card that the player is not in, the server tells only the free plays. Any other league
                    // has just opened.
                    if (row && !row->IsFightCard) AddUnlockedLeague(*difficulty, row);
                    continue;
                }
                LeagueStatus& status = leagues[*difficulty][id] = ReadLeague(league);
                status.isComplete = LeagueQuestClearNodeRate(*difficulty, row).IsFull();
            }
        }
    }
}

void CampaignProgress::Describe(WireFields& f) {
    for (int difficulty = 0; difficulty < LeagueDifficulties::count; ++difficulty)
        f(LeagueDifficulties::names[difficulty], leagues[difficulty]);
}

void LeagueStatus::Describe(WireFields& f) {
    f("quests", quests);
    f("changedAt", changedAt);
    f.Optional("isComplete", isComplete);
    f.InPlace().Optional("characterIds", characterIds);
    f.Optional("totalTalent", totalTalent);
}

void QuestStatus::Describe(WireFields& f) {
    f("star", star);
    f.Optional("played", played);
    f.Optional("refreshTime", refreshTime);
    f.InPlace().Optional("opponentDamage", opponentDamage);
    f.Optional("winnerIds", winnerIds);
}
