#include "story/compendium/SampleCompendium.h"

#include "core/time/ServerClock.h"
#include "modes/pve/tables/QuestData.h"
#include "profile/SamplePlayer.h"
#include "profile/inventory/GRResourceData.h"
#include "services/analytics/rules/GRAnalyticsTransaction.h"
#include "story/compendium/GRCompendiumData.h"
#include "story/quests/QuestProgression.h"
#include "story/quests/StoryProgress.h"

ScreenInfo MakeCompendiumSample() {
    GRResourceData& player = MakeSamplePlayer();
    for (const char* shard : {"Shard_phantom", "Shard_robot"})
        player.SetCurrencyToInventoryLocal(shard, 0, GRAnalyticsTransaction::IGNORE);
    const std::vector<const QuestData*> quests = QuestDataManager::Instance().GetQuestsInArc("Story_1");
    for (const TaskData* task : quests.at(0)->Tasks) StoryProgress::Finish(*task);
    StoryProgress::Finish(*quests[0]);
    StoryProgress::Finish(*quests.at(1)->Tasks[0]);
    GRCompendiumData::Current().EventFeedList.push_back(
        {.type = "task", .id = "Task", .time = PostInfo::WriteTime(QZUtils::ServerTimeUtc())});
    return {};
}
