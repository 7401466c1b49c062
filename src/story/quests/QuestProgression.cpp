#include "story/quests/QuestProgression.h"

#include "modes/pve/tables/QuestData.h"
#include "profile/inventory/GRResourceData.h"
#include "services/analytics/GRAnalyticsManager.h"

namespace {

constexpr std::pair<std::string_view, QuestProgression::Ids QuestProgression::*> savedLists[] = {
    {"CompletedQuestIDs", &QuestProgression::CompletedQuestIDs},
    {"CompletedTaskIDCache", &QuestProgression::CompletedTaskIDCache},
    {"CompletedTaskIDs", &QuestProgression::CompletedTaskIDs},
    {"ActiveQuestIDs", &QuestProgression::ActiveQuestIDs},
};

bool Holds(const QuestProgression::Ids& ids, std::string_view id) {
    return std::ranges::find(ids, id) != ids.end();
}

const QuestData* FindQuest(std::string_view id) {
    return QuestDataManager::Instance().GetData(id, AllowNull);
}

}  // namespace

JsonObject QuestProgression::ToDict() const {
    JsonObject section;
    for (const auto& [key, list] : savedLists) {
        if (!(this->*list).empty()) section[key] = boost::json::value_from(this->*list);
    }
    return section;
}

void QuestProgression::LoadFromDict(const JsonObject& section) {
    for (const auto& [key, list] : savedLists)
        this->*list = QZUtils::TryLoadList<std::string>(section, key).value_or(Ids());
}

bool QuestProgression::IsQuestComplete(std::string_view questId) const {
    const QuestData* quest = FindQuest(questId);
    const auto isCompleted = [&](const TaskData* task) { return Holds(CompletedTaskIDs, task->ID); };
    return Holds(CompletedQuestIDs, questId) || (quest && std::ranges::any_of(quest->Tasks, isCompleted));
}

bool QuestProgression::HasSeenQuestBefore(std::string_view questId) const {
    return Holds(ActiveQuestIDs, questId) || IsQuestComplete(questId);
}

bool QuestProgression::AnyProgress(std::string_view questId) const {
    const QuestData* quest = FindQuest(questId);
    return quest && Holds(ActiveQuestIDs, questId) && GetActiveTaskIDsForQuest(questId).size() != quest->Tasks.size();
}

bool QuestProgression::CanCompleteArc(std::string_view arcId) const {
    const std::vector<const QuestData*> quests = QuestDataManager::Instance().GetQuestsInArc(arcId);
    const auto isComplete = [this](const QuestData* quest) { return IsQuestComplete(quest->ID); };
    return !arcId.empty() && !quests.empty() && std::ranges::all_of(quests, isComplete);
}

QuestProgression::Ids QuestProgression::GetActiveQuestIDs(bool sideQuests) const {
    Ids ids;
    for (const std::string& id : ActiveQuestIDs) {
        if (const QuestData* quest = FindQuest(id); quest && quest->IsSideQuest == sideQuests) ids.push_back(id);
    }
    return ids;
}

QuestProgression::Ids QuestProgression::GetActiveTaskIDsForQuest(std::string_view questId) const {
    const QuestData* quest = FindQuest(questId);
    if (!quest || !Holds(ActiveQuestIDs, questId)) return {};
    Ids open;
    for (const TaskData* task : quest->Tasks) {
        if (!Holds(CompletedTaskIDCache, task->ID)) open.push_back(task->ID);
    }
    return open;
}

const QuestData* QuestProgression::GetNextQuest() const {
    for (const std::string& id : ActiveQuestIDs) {
        if (const QuestData* quest = FindQuest(id); quest && quest->IsQuest()) return quest;
    }
    return QuestDataManager::Instance().Find(
        [this](const QuestData& quest) { return quest.IsQuest() && !IsQuestComplete(quest.ID); });
}

IStory::RemainingQuests QuestProgression::GetRemainingQuestsData() const {
    IStory::RemainingQuests left;
    for (const QuestData* quest : QuestDataManager::Instance().GetDatabase()) {
        const bool isSideQuest = quest->IsSideQuest && !quest->IsTask;
        if ((isSideQuest || quest->IsQuest()) && !IsQuestComplete(quest->ID)) ++(isSideQuest ? left.side : left.main);
    }
    return left;
}

bool QuestProgression::IsMainQuestComplete() const {
    return GetActiveMainQuestIDs().empty() && GetRemainingQuestsData().main == 0;
}

bool QuestProgression::IsSideQuestComplete() const {
    return GetActiveSideQuestIDs().empty() && GetRemainingQuestsData().side == 0;
}

std::string QuestProgression::PrintActiveQuests() const {
    std::string text;
    for (const std::string& id : ActiveQuestIDs) text += (text.empty() ? "" : ", ") + id;
    return "Active Quests:  " + text;
}

bool QuestProgression::TryStartNewQuest(std::string_view questId) {
    if (HasSeenQuestBefore(questId)) return false;
    ActiveQuestIDs.emplace_back(questId);
    if (const QuestData* quest = FindQuest(questId)) {
        for (const TaskData* task : quest->Tasks) {
            if (!Holds(CompletedTaskIDCache, task->ID)) TrackQuestProgress(*task, QuestAction::Activate);
        }
        TrackQuestProgress(*quest, QuestAction::Activate);
    }
    return true;
}

bool QuestProgression::TryCompleteTask(const TaskData& task) {
    if (!Holds(GetActiveTaskIDsForQuest(task.ParentQuest->ID), task.ID)) return false;
    CompletedTaskIDCache.push_back(task.ID);
    TrackQuestProgress(task, QuestAction::Complete);
    TrackQuestProgress(*task.ParentQuest, QuestAction::Progress);
    return true;
}

bool QuestProgression::TryCompleteQuest(const QuestData& quest) {
    const bool isReady = Holds(ActiveQuestIDs, quest.ID) && GetActiveTaskIDsForQuest(quest.ID).empty();
    if (!isReady || IsQuestComplete(quest.ID)) return false;
    for (const TaskData* task : quest.Tasks) {
        std::erase(CompletedTaskIDCache, task->ID);
        CompletedTaskIDs.push_back(task->ID);
    }
    std::erase(ActiveQuestIDs, quest.ID);
    CompletedQuestIDs.push_back(quest.ID);
    TrackQuestProgress(quest, QuestAction::Complete);
    return true;
}

void QuestProgression::TrackQuestProgress(const QuestData& quest, QuestAction action) const {
    constexpr std::string_view actionNames[] = {"Activate", "Progress", "Complete"};
    const size_t done = quest.IsTask ? action != QuestAction::Activate : CompletedTaskIDCache.size();
    JsonObject event{{"action", actionNames[static_cast<int>(action)]},
                     {"type", quest.IsSideQuest ? "Side" : "Main"},
                     {"mission_id", quest.ID},
                     {"condition_progress", done},
                     {"condition_quantity", quest.IsTask ? 1 : done + GetActiveTaskIDsForQuest(quest.ID).size()}};
    const std::string& transactionId = GRResourceData::Current().OnGoingTransactionID;
    if (action != QuestAction::Activate && !transactionId.empty()) event["transaction_id"] = transactionId;
    GRAnalyticsManager::Instance()->TrackEvent("mission", std::move(event));
}
