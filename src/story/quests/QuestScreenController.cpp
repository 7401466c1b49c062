#include "engine/routines/Waits.h"
#include "engine/templates/Fields.h"
#include "frontend/navigation/TopMenuController.h"
#include "loot/rules/RewardRecords.h"
#include "modes/pve/QuestProgression.h"
#include "modes/pve/tables/QuestData.h"
#include "net/protocol/StoryRecords.h"
#include "net/transport/QZServerOp.h"
#include "profile/inventory/GRResourceData.h"
#include "resources/audio/SoundEffect.h"
#include "story/compendium/SampleCompendium.h"
#include "story/narrative/NarrativeQueue.h"
#include "story/quests/QuestController.h"
#include "story/quests/StoryProgress.h"
#include "ui/framework/menus/UITabScreen.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// The story's page in the book of friends. It shows the current quest, lets the player pay for its tasks, and hands
/// the quest in when all of them are done.
class QuestScreenController : public UITabScreen {
public:
    void Describe(Fields& f) override {
        UITabScreen::Describe(f);
        FIELDS(f, quest, endContent, handInButton, questsCompletedSound);
        ACTIONS(f, OnClickComplete, GoOn);
    }

    void Populate(const ScreenInfo&) override { GoOn(); }

private:
    void GoOn() {
        if (!playing.IsActive()) playing = StartRoutine(PlayStory());
    }

    /// Ends at a quest with an open task, or one that the server has not accepted. The latter is handed in again when
    /// the player asks for it or comes back.
    Routine PlayStory() {
        for (const QuestData* next = ShowNextQuest(); next; next = ShowNextQuest()) {
            if (StoryProgress::Begin(*next)) {
                co_await PlayScenes(&next->OnUnlockedID);
                quest->Show(*next);
            }
            if (!StoryProgress::Get().GetActiveTaskIDsForQuest(next->ID).empty()) co_return;
            co_await HandIn(next);
            if (!StoryProgress::Get().IsQuestComplete(next->ID)) co_return handInButton->SetActive(true);
        }
    }

    const QuestData* ShowNextQuest() {
        const QuestData* next = StoryProgress::Get().GetNextQuest();
        quest->GetObject().SetActive(next);
        endContent->SetActive(!next);
        handInButton->SetActive(false);
        if (next) quest->Show(*next);
        return next;
    }

    static Routine PlayScenes(const std::string* eventIds) {
        co_await Answer([&](Completion closed) { NarrativeQueue::Instance()->Play(*eventIds, closed); });
    }

    Routine OnClickComplete(Ref<TaskController> tile) {
        const TaskData* task = &tile->GetTask();
        if (playing.IsActive()) co_return;
        if (GRResourceData::Current().HardCurrency() < task->Cost) {
            UIManager::Instance()->QueuePush("simplePopup_hardCurrency", ScreenInfo().Add("cost", task->Cost));
            co_return;
        }
        const auto op = MakeOp(FinishStoryActionRequest{task->ID});
        co_await op->SendAndBlock();
        if (!op->succeeded) co_return;
        if (tile) co_await tile->Complete();
        co_await PlayScenes(&task->OnCompletedID);
        GoOn();
    }

    /// The counters tell of the prizes only when the player has seen them.
    Routine HandIn(const QuestData* finished) {
        const Ref<TopMenuController> topBar = TopMenuController::Instance();
        const Hold counters = topBar ? topBar->HoldCounters() : Hold();
        GRResourceData::Current().TrackCurrentShardAmounts();
        const auto op = MakeOp(FinishStoryActionRequest{finished->ID});
        co_await op->SendAndBlock();
        if (!op->succeeded) co_return;
        PlaySoundEffect(questsCompletedSound);
        co_await quest->FillProgress();
        co_await PlayScenes(&finished->OnCompletedID);
        const std::vector<RewardEntry> prizes = RewardRecords::ReadAll(op->reply.rewards);
        co_await Answer([&](Completion closed) {
            const ScreenInfo info = ScreenInfo().Add("Rewards", prizes).Add("quest", finished);
            UIManager::Instance()->QueuePush("story_quest_rewards", ScreenInfo(info).AddPopRoutineCallback(closed));
        });
    }

    Ref<QuestController> quest;
    Ref<SceneObject> endContent, handInButton;
    AudioClip questsCompletedSound;

    RoutineHandle playing;
};

}  // namespace

SCREEN("frontEnd_compendium_quests", QuestScreenController, MakeCompendiumSample);
