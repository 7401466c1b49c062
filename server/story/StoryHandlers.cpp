// The tasks and quests of the story, which are paid for and rewarded once, and the likes of its feed.

#include "loot/rules/RewardRecords.h"
#include "modes/pve/tables/QuestData.h"
#include "net/protocol/StoryRecords.h"
#include "profile/tables/CurrencyData.h"
#include "server/frame/Handlers.h"
#include "server/profile/StoredPlayer.h"
#include "story/compendium/tables/FeedData.h"

namespace {

struct StoredStory {
    static constexpr std::string_view stateKey = "story";
    std::vector<std::string> taskIds;
    /// What each finished quest has given.
    std::map<std::string, JsonArray> rewardsByQuest;
    std::vector<std::string> likedPostIds;

    void Describe(WireFields& f) {
        f("taskIds", taskIds);
        f("rewardsByQuest", rewardsByQuest);
        f("likedPostIds", likedPostIds);
    }

    bool IsDone(const TaskData* task) const { return std::ranges::find(taskIds, task->ID) != taskIds.end(); }
};

void FinishTask(Call& call, StoredStory& story, const TaskData& task) {
    if (story.IsDone(&task)) return;
    StoredPlayer& player = StoredPlayer::Of(call);
    player.BeginTransaction("buy", "Quest");
    player.Charge(CurrencyIds::HardCurrency, task.Cost);
    story.taskIds.push_back(task.ID);
}

/// The last quest of an arc to be finished also gives the arc's reward.
JsonArray FinishQuest(Call& call, StoredStory& story, const QuestData& quest) {
    if (const auto finished = story.rewardsByQuest.find(quest.ID); finished != story.rewardsByQuest.end())
        return finished->second;
    if (!std::ranges::all_of(quest.Tasks, [&](const TaskData* task) { return story.IsDone(task); }))
        Refuse(ErrorCode::NotNow);

    StoredPlayer& player = StoredPlayer::Of(call);
    player.BeginTransaction("rewards", "Quest");
    std::vector<RewardEntry> granted;
    if (quest.GuaranteedDrop) granted.push_back(player.Grant(*quest.GuaranteedDrop));
    const QuestDataManager& quests = QuestDataManager::Instance();
    const bool isArcComplete = std::ranges::all_of(quests.GetQuestsInArc(*quest.ArcID), [&](const QuestData* each) {
        return each == &quest || story.rewardsByQuest.contains(each->ID);
    });
    if (const auto arcReward = quests.GetArcReward(*quest.ArcID); arcReward && isArcComplete)
        granted.push_back(player.Grant(*arcReward));
    return story.rewardsByQuest[quest.ID] = RewardRecords::WriteAll(granted);
}

FinishStoryActionRequest::Reply FinishStoryAction(Call& call, const FinishStoryActionRequest& request) {
    const QuestData* row = QuestDataManager::Instance().GetData(request.questId, AllowNull);
    const auto* task = dynamic_cast<const TaskData*>(row);
    const QuestData* quest = task ? task->ParentQuest : row;
    // The campaign's fights have a league, and are won in the ring.
    if (!quest || quest->League || !quest->ArcID) Refuse(ErrorCode::UnknownId);

    StoredStory& story = call.State<StoredStory>();
    FinishStoryActionRequest::Reply reply;
    if (task)
        FinishTask(call, story, *task);
    else
        std::ranges::copy(FinishQuest(call, story, *quest), std::back_inserter(reply.rewards));
    return reply;
}
HANDLER(FinishStoryAction);

GetFinishedStoryTasksRequest::Reply GetFinishedStoryTasks(Call& call, const GetFinishedStoryTasksRequest&) {
    return {call.State<StoredStory>().taskIds};
}
HANDLER(GetFinishedStoryTasks);

LikeSocialPostRequest::Reply LikeSocialPost(Call& call, const LikeSocialPostRequest& request) {
    const auto isLikeable = [&](const FeedData& post) { return post.PostID == request.postId && post.Likeable; };
    if (!FeedDataManager::Instance().Find(isLikeable)) Refuse(ErrorCode::UnknownId);
    std::vector<std::string>& liked = call.State<StoredStory>().likedPostIds;
    if (std::ranges::find(liked, request.postId) != liked.end()) Refuse(ErrorCode::AlreadyLiked);
    liked.push_back(request.postId);
    StoredPlayer::Of(call).BeginTransaction("rewards", "Health");
    StoredPlayer::Of(call).Grant(CurrencyIds::HealthPack, 1);
    return {};
}
HANDLER(LikeSocialPost);

}  // namespace
