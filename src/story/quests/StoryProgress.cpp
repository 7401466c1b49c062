#include "story/quests/StoryProgress.h"

#include "core/events/GlobalEvent.h"
#include "core/time/ServerClock.h"
#include "engine/base/WhenDone.h"
#include "loot/rules/RewardRecords.h"
#include "modes/pve/tables/QuestData.h"
#include "net/features/GameFeature.h"
#include "profile/save/Saved.h"
#include "profile/tables/Cells.h"
#include "story/compendium/GRCompendiumData.h"
#include "story/compendium/tables/FeedData.h"
#include "story/compendium/tables/PhotoData.h"
#include "story/quests/QuestProgression.h"

namespace {

void PublishPosts(const std::string& eventId) {
    GRCompendiumData& book = GRCompendiumData::Current();
    if (book.FindEvent(eventId)) return;
    PostInfo event{.id = eventId, .time = PostInfo::WriteTime(QZUtils::ServerTimeUtc())};
    for (const FeedData* post : FeedDataManager::Instance().GetEvent(eventId)) {
        if (post->Likeable) event.likeables.push_back(post->PostID);
    }
    book.EventFeedList.push_back(std::move(event));
    book.NewFeedIdList.push_back(eventId);
}

void GivePhoto(const std::string& photoId) {
    GRCompendiumData& book = GRCompendiumData::Current();
    if (GRCompendiumData::AddTo(book.Unlocked, photoId)) GRCompendiumData::AddTo(book.Badged, photoId);
}

void OnFinishedTasks(const std::vector<std::string>& taskIds) {
    for (const std::string& id : taskIds) {
        if (const QuestData* task = QuestDataManager::Instance().GetData(id, AllowNull)) StoryProgress::Finish(*task);
    }
}

/// Asks at the start for the tasks that the player has paid for, because a reply may have been lost with the last run
/// of the game.
class StoryFeature : public GameFeature, public IStory {
public:
    std::string_view GetFeatureId() const override { return "story"; }

    std::vector<LoadStep> GetServerLoadSteps() override {
        return {[](Completion done) { GameFeatureManager::Find<StoryFeature>()->StartRoutine(LoadTasks(done)); }};
    }

    int CountCompletedQuests() const override {
        const auto isComplete = [](const QuestData* quest) { return StoryProgress::Get().IsQuestComplete(quest->ID); };
        return static_cast<int>(std::ranges::count_if(QuestDataManager::Instance().GetDatabase(), isComplete));
    }
    RemainingQuests CountRemainingQuests() const override { return StoryProgress::Get().GetRemainingQuestsData(); }

private:
    static Routine LoadTasks(Completion done) {
        const auto op = MakeOp(GetFinishedStoryTasksRequest());
        op->isOptional = true;
        co_await op->Send();
        if (op->succeeded) OnFinishedTasks(op->reply.taskIds);
        op->succeeded ? done.Done() : done.Fail();
    }
};

}  // namespace

GAME_FEATURE(StoryFeature);

QuestProgression& StoryProgress::Get() {
    return Saved<QuestProgression>();
}

void StoryProgress::ApplyEvents(std::string_view eventIds) {
    for (const std::string& id : Cells::SplitList(eventIds, ',')) {
        if (!FeedDataManager::Instance().GetEvent(id).empty()) {
            PublishPosts(id);
        } else if (const QuestData* quest = QuestDataManager::Instance().GetData(id, AllowNull)) {
            Begin(*quest);
        } else if (PhotoDataManager::Instance().ContainsKey(id)) {
            GivePhoto(id);
        }
    }
    GlobalEvent::Invoke("CHECK_BADGES");
}

bool StoryProgress::Begin(const QuestData& quest) {
    if (!Get().TryStartNewQuest(quest.ID)) return false;
    GlobalEvent::Invoke("QUEST_BEGIN", quest.ID);
    ApplyEvents(quest.OnUnlockedID);
    PlayerInfoScript::SaveGR();
    return true;
}

OpOf<FinishStoryActionRequest> StoryProgress::MakeFinishOp(const QuestData& taskOrQuest) {
    return MakeOp(FinishStoryActionRequest{taskOrQuest.ID}, WhenDone([&taskOrQuest] { Finish(taskOrQuest); }));
}

void StoryProgress::Finish(const QuestData& taskOrQuest) {
    const auto* task = dynamic_cast<const TaskData*>(&taskOrQuest);
    if (task) Begin(*task->ParentQuest);
    if (task ? !Get().TryCompleteTask(*task) : !Get().TryCompleteQuest(taskOrQuest)) return;
    ApplyEvents(taskOrQuest.OnCompletedID);
    PlayerInfoScript::SaveGR();
}

std::vector<RewardEntry> StoryProgress::ReadPrizes(const QuestData& quest, std::span<const JsonValue> rewards) {
    std::vector<RewardEntry> prizes;
    for (const JsonValue& told : rewards) {
        // Some servers write a prize as a text, such as "SoftCurrency:250".
        std::optional<RewardEntry> prize =
            told.is_string() ? RewardEntry::TryMake(std::string_view(told.get_string())) : RewardRecords::Read(told);
        if (prize) prizes.push_back(std::move(*prize));
    }
    if (!prizes.empty() || !quest.GuaranteedDrop) return prizes;
    prizes.push_back(*quest.GuaranteedDrop);
    const std::string arcId = quest.ArcID.value_or("");
    const std::optional<RewardEntry> arcReward = QuestDataManager::Instance().GetArcReward(arcId);
    if (arcReward && Get().CanCompleteArc(arcId)) prizes.push_back(*arcReward);
    return prizes;
}
