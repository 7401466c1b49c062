#pragma once

#include <string>
#include <vector>

#include "core/json/Json.h"
#include "story/IStory.h"

class QuestData;
class TaskData;

/// How far the player has got in the story, whose quests are completed task by task. It holds ids only, and asks the
/// normal quest table which tasks belong to a quest. Each step is reported to analytics. It is part of the save.
class QuestProgression {
public:
    using Ids = std::vector<std::string>;

    /// It shares the campaign's section.
    static constexpr std::string_view saveKey = "PVEProgressionData";

    // Each list is in the order in which its ids came.
    Ids ActiveQuestIDs;
    Ids CompletedQuestIDs;
    /// The tasks that are done, of quests that are not complete yet.
    Ids CompletedTaskIDCache;
    /// The tasks of the completed quests.
    Ids CompletedTaskIDs;

    /// An empty list is left out.
    JsonObject ToDict() const;
    void LoadFromDict(const JsonObject& section);

    bool IsQuestComplete(std::string_view questId) const;
    bool HasSeenQuestBefore(std::string_view questId) const;
    /// Whether the quest is active and some of its tasks are done.
    bool AnyProgress(std::string_view questId) const;
    /// Whether the arc has quests and all of them are complete.
    bool CanCompleteArc(std::string_view arcId) const;
    Ids GetActiveMainQuestIDs() const { return GetActiveQuestIDs(false); }
    Ids GetActiveSideQuestIDs() const { return GetActiveQuestIDs(true); }
    /// The tasks that are still open; there are none unless the quest is active.
    Ids GetActiveTaskIDsForQuest(std::string_view questId) const;
    /// The first active quest of the main line, or else the first in the table that is not complete, or null.
    const QuestData* GetNextQuest() const;
    IStory::RemainingQuests GetRemainingQuestsData() const;
    bool IsMainQuestComplete() const;
    bool IsSideQuestComplete() const;
    std::string PrintActiveQuests() const;

    /// Makes the quest active, and tells whether it is new to the player.
    bool TryStartNewQuest(std::string_view questId);
    /// Fails unless the task is open.
    bool TryCompleteTask(const TaskData& task);
    /// Fails unless the quest is active and has no open task.
    bool TryCompleteQuest(const QuestData& quest);

private:
    enum class QuestAction { Activate, Progress, Complete };

    Ids GetActiveQuestIDs(bool sideQuests) const;
    void TrackQuestProgress(const QuestData& quest, QuestAction action) const;
};
