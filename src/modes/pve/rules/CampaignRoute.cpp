#include "modes/pve/rules/CampaignRoute.h"

#include "modes/pve/rules/LeagueManager.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/MapNodeTemplateData.h"
#include "modes/pve/tables/QuestData.h"

namespace {

/// A league may name several maps, of which each player's game draws one. A win opens what follows on any of them.
std::vector<const MapNodeTemplateData*> FindLayouts(const LeagueData* league) {
    std::vector<const MapNodeTemplateData*> layouts;
    if (!league) return layouts;
    for (const std::string& id : LeagueManager::ListTemplateIDs(league->MapNodeTemplateIDs[0])) {
        const MapNodeTemplateData* map = MapNodeTemplateDataManager::Instance().GetData(id, AllowNull);
        if (map && map->HasLayout) layouts.push_back(map);
    }
    return layouts;
}

const QuestData* FindQuestOn(const MapNodeClass* node, int difficulty) {
    return node ? node->FindQuest(difficulty) : nullptr;
}

}  // namespace

const QuestData* CampaignRoute::GetFirstQuest(const LeagueData& league, int difficulty) {
    const LeagueData::QuestList& quests = league.GetQuests(difficulty);
    for (const QuestData* quest : quests) {
        if (quest->ID.ends_with("01")) return quest;
    }
    const MapNodeTemplateData* map = league.MapTemplateData;
    if (const QuestData* quest = FindQuestOn(map ? map->FindNode("Q1") : nullptr, difficulty)) return quest;
    return quests.empty() ? nullptr : quests.front();
}

std::vector<const QuestData*> CampaignRoute::GetNextQuests(const QuestData& quest) {
    std::vector<const QuestData*> next;
    const std::vector<const MapNodeTemplateData*> maps = FindLayouts(quest.League);
    for (const MapNodeTemplateData* map : maps) {
        const MapNodeClass* node = map->FindNodeOfQuest(quest.ID);
        for (int path = 0; node && path < 2; ++path) {
            const QuestData* found =
                FindQuestOn(map->FindNextQuestNode(*node, path, quest.Difficulty), quest.Difficulty);
            if (found && std::ranges::count(next, found) == 0) next.push_back(found);
        }
    }
    if (maps.empty() && quest.League) {
        const LeagueData::QuestList& quests = quest.League->GetQuests(quest.Difficulty);
        const auto found = std::ranges::find(quests, &quest);
        if (quests.end() - found > 1) next.push_back(found[1]);
    }
    return next;
}

bool CampaignRoute::IsOnMainPath(const QuestData& quest) {
    const std::vector<const MapNodeTemplateData*> maps = FindLayouts(quest.League);
    return maps.empty() || std::ranges::any_of(maps, [&](const MapNodeTemplateData* map) {
               const MapNodeClass* node = map->FindNodeOfQuest(quest.ID);
               return node && node->PathType == MapPathType::Main;
           });
}

bool CampaignRoute::IsForBeginners(const QuestData& quest) {
    const QuestData* first = QuestDataManager::GetDataWithDifficulty(QuestData::FIRST_QUEST_ID, 0);
    return first && quest.Difficulty == first->Difficulty && quest.League == first->League;
}

std::vector<const LeagueData*> CampaignRoute::GetChainFrom(std::string_view firstQuestId) {
    const QuestData* first = QuestDataManager::GetDataWithDifficulty(firstQuestId, 0);
    std::vector<const LeagueData*> chain;
    for (const LeagueData* league = first ? first->League : nullptr;
         league && std::ranges::count(chain, league) == 0;) {
        chain.push_back(league);
        const QuestData* boss = league->GetBossQuest(0);
        league = boss ? LeagueDataManager::Instance().GetData(boss->UnlockLeagueID, AllowNull) : nullptr;
    }
    return chain;
}

const QuestData* CampaignRoute::FindLastQuest(int difficulty) {
    const std::vector<const LeagueData*> chain = GetChainFrom(QuestData::FIRST_QUEST_ID);
    for (auto league = chain.rbegin(); league != chain.rend(); ++league) {
        if (const QuestData* boss = (*league)->GetBossQuest(difficulty)) return boss;
    }
    return QuestDataManager::GetDataWithDifficulty(QuestData::FIRST_QUEST_ID, difficulty);
}

const QuestData* CampaignRoute::FindFinale() {
    int hardest = LeagueDifficulties::count - 1;
    while (hardest > 0 && !LeagueDifficulties::IsDifficultyOpen(hardest, QuestLineEnum::Main)) --hardest;
    return FindLastQuest(hardest);
}
