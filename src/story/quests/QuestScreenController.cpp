// The story's page in the book of friends. One tab has the current chapter of the main story, the other its side
// stories.

#include "core/events/GlobalEvent.h"
#include "engine/routines/PlayersAnswer.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "frontend/navigation/TopMenuController.h"
#include "loot/RewardPresentation.h"
#include "modes/pve/tables/QuestData.h"
#include "net/protocol/StoryRecords.h"
#include "net/transport/QZServerOp.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/Cells.h"
#include "resources/audio/SoundEffect.h"
#include "story/compendium/CompendiumBadges.h"
#include "story/compendium/SampleCompendium.h"
#include "story/compendium/tables/FeedData.h"
#include "story/narrative/NarrativeQueue.h"
#include "story/quests/QuestController.h"
#include "story/quests/QuestProgression.h"
#include "story/quests/StoryProgress.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/menus/UITabManager.h"
#include "ui/framework/overlays/ToastController.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Leads to the main story and to the side stories, whose tab tells how many are new. The tabs come with the first side
/// story that begins.
class QuestScreenController : public UITabScreen {
public:
    void Describe(Fields& f) override {
        UITabScreen::Describe(f);
        FIELDS(f, tabManager, tabBar);
    }

    void Setup() override {
        ShowSideStories();
        GlobalEvent::AddListener("CHECK_BADGES", this, [this](const EventInfo&) { ShowSideStories(); });
    }

private:
    // The bar then stays, because it leads back from the last side story that the player finishes.
    void ShowSideStories() {
        constexpr int sideStories = 1;
        if (!StoryProgress::Get().GetActiveSideQuestIDs().empty()) tabBar->SetActive(true);
        tabManager->SetStackCount(sideStories, CompendiumBadges::CountNewSideQuests());
    }

    Ref<UITabManager> tabManager;
    Ref<SceneObject> tabBar;
};

/// Shows the posts among these events for a moment. From now on they stand in the feed.
void ShowNewPosts(std::string_view eventIds) {
    const Ref<ToastController> toasts = ToastController::Instance();
    for (const std::string& id : Cells::SplitList(eventIds, ',')) {
        const std::vector<const FeedData*> posts = FeedDataManager::Instance().GetEvent(id);
        if (toasts && !posts.empty())
            toasts->Show({.configName = "NewPost", .text = posts.front()->Text, .portrait = posts.front()->AuthorIcon});
    }
}

/// The base of both tabs. The player pays for tasks, and a quest whose tasks are all done is handed in.
class QuestPage : public UITabScreen {
public:
    void Describe(Fields& f) override {
        UITabScreen::Describe(f);
        FIELDS(f, questsCompletedSound);
        ACTIONS(f, OnClickComplete, GoOn);
    }

    void Populate(const ScreenInfo&) override { GoOn(); }

    /// The posts of its tasks would cover the golden plate at home.
    void OnRemove() override {
        if (const Ref<ToastController> toasts = ToastController::Instance()) toasts->Stop("NewPost");
    }

protected:
    /// Shows the quests, and hands in those that are finished.
    virtual Routine PlayStory() = 0;

    static bool IsFinished(const QuestData& quest) {
        return StoryProgress::Get().GetActiveTaskIDsForQuest(quest.ID).empty();
    }

    static Routine PlayScenes(std::string eventIds) {
        co_await PlayersAnswer([&](Completion closed) { NarrativeQueue::Instance()->Play(eventIds, closed); });
        GlobalEvent::Invoke("QUEST_NARRATIVE_COMPLETE");
    }

    /// The counters tell of the prizes only when the player has seen them. If the server refuses, the quest stays as it
    /// is; it is handed in again when the player asks for that or comes back.
    Routine HandIn(Ref<QuestController> panel) {
        const QuestData* finished = &panel->GetQuest();
        const Ref<TopMenuController> topBar = TopMenuController::Instance();
        const Hold counters = topBar ? topBar->HoldCounters() : Hold();
        GRResourceData::Current().TrackCurrentShardAmounts();
        const auto op = StoryProgress::MakeFinishOp(*finished);
        co_await op->SendAndBlock();
        if (!op->succeeded) co_return panel->OfferHandIn();
        PlaySoundEffect(questsCompletedSound);
        {
            const InputLock::Hold lock;  // Whoever left the page now would not see his prizes.
            co_await panel->FillProgress();
        }
        co_await PlayScenes(finished->OnCompletedID);
        const std::vector<RewardEntry> prizes = StoryProgress::ReadPrizes(*finished, op->reply.rewards);
        const RoutineHandle presentation = RewardPresentation::StartWithPopup(
            "story_quest_rewards", ScreenInfo().Add("Rewards", prizes).Add("quest", finished));
        co_await EndOf(presentation);
    }

private:
    void GoOn() {
        if (!playing.IsActive()) playing = StartRoutine(PlayStory());
    }

    Routine OnClickComplete(Ref<TaskController> tile) {
        const TaskData* task = &tile->GetTask();
        if (playing.IsActive()) co_return;
        if (GRResourceData::Current().HardCurrency() < task->Cost) {
            UIManager::Instance()->QueuePush("simplePopup_hardCurrency", ScreenInfo().Add("cost", task->Cost));
            co_return;
        }
        const auto op = StoryProgress::MakeFinishOp(*task);
        co_await op->SendAndBlock();
        if (!op->succeeded) co_return;
        if (tile) {
            const InputLock::Hold lock;  // The scene that follows is played only now.
            co_await tile->Complete();
        }
        ShowNewPosts(task->OnCompletedID);
        co_await PlayScenes(task->OnCompletedID);
        GoOn();
    }

    AudioClip questsCompletedSound;

    RoutineHandle playing;
};

/// What a finished chapter was about.
class CompletedQuestController : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, questTitle, questDescription);
    }

    void Show(const QuestData& quest) {
        questTitle->SetTemplateText(quest.QuestTitle);
        questDescription->SetTemplateText(quest.QuestDescription);
    }

private:
    Ref<Label> questTitle, questDescription;
};
COMPONENT(CompletedQuestController);

/// The current chapter, and below it those that the player has finished.
class MainQuestPage : public QuestPage {
public:
    void Describe(Fields& f) override {
        QuestPage::Describe(f);
        FIELDS(f, quest, endContent, moreSideStories, storySoFar, completedQuests, completedQuestTemplate);
    }

private:
    Routine PlayStory() override {
        while (const QuestData* next = StoryProgress::Get().GetNextQuest()) {
            const bool isNew = StoryProgress::Begin(*next);
            ShowStory(next);
            if (isNew) co_await PlayScenes(next->OnUnlockedID);
            if (!IsFinished(*next)) co_return;
            co_await HandIn(quest);
            if (!StoryProgress::Get().IsQuestComplete(next->ID)) co_return;
        }
        ShowStory(nullptr);
    }

    void ShowStory(const QuestData* current) {
        const QuestProgression& story = StoryProgress::Get();
        quest->GetObject().SetActive(current);
        if (current) quest->Show(*current);
        endContent->SetActive(!current);
        moreSideStories->SetActive(!story.IsSideQuestComplete());

        const std::vector<const QuestData*> completed = QuestDataManager::Instance().FindAll(
            [&](const QuestData& each) { return each.IsQuest() && story.IsQuestComplete(each.ID); });
        storySoFar->SetActive(!completed.empty());
        completedQuests->DestroyChildren();
        for (const QuestData* each : completed) completedQuestTemplate.Instantiate(completedQuests)->Show(*each);
    }

    Ref<QuestController> quest;
    Ref<SceneObject> endContent, moreSideStories, storySoFar, completedQuests;
    TemplateRef<CompletedQuestController> completedQuestTemplate;
};

/// The side stories that have begun. One of them is open at a time.
class SideQuestPage : public QuestPage {
public:
    void Describe(Fields& f) override {
        QuestPage::Describe(f);
        FIELDS(f, quests, noQuests, questTemplate);
    }

    void Setup() override { CompendiumBadges::MarkQuestsSeen(); }

private:
    Routine PlayStory() override {
        for (const Ref<QuestController> panel : ShowQuests()) {
            if (!IsFinished(panel->GetQuest())) continue;
            co_await HandIn(panel);
            if (StoryProgress::Get().IsQuestComplete(panel->GetQuest().ID)) Destroy(panel->GetObject());
        }
        noQuests->SetActive(StoryProgress::Get().GetActiveSideQuestIDs().empty());
    }

    std::vector<Ref<QuestController>> ShowQuests() {
        std::vector<Ref<QuestController>> panels;
        quests->DestroyChildren();
        for (const std::string& id : StoryProgress::Get().GetActiveSideQuestIDs()) {
            const Ref<QuestController> panel = questTemplate.Instantiate(quests);
            panel->Show(*QuestDataManager::Instance().GetData(id));
            panel->SetFolded(id != openQuestId);
            panel->onClickFold.Connect(this, [this, id] { OpenOrFold(id); });
            panels.push_back(panel);
        }
        return panels;
    }

    void OpenOrFold(const std::string& id) {
        openQuestId = openQuestId == id ? "" : id;
        for (const Ref<QuestController> panel : quests->GetComponentsInChildren<QuestController>())
            panel->SetFolded(panel->GetQuest().ID != openQuestId);
    }

    Ref<SceneObject> quests, noQuests;
    TemplateRef<QuestController> questTemplate;

    /// It stays open until the game ends.
    static inline std::string openQuestId;
};

ScreenInfo MakeSideQuestSample() {
    MakeCompendiumSample();
    for (const char* id : {"SQ_Biscuit", "SQ_Lamp"}) StoryProgress::Begin(*QuestDataManager::Instance().GetData(id));
    return {};
}

}  // namespace

SCREEN("frontEnd_compendium_quests", QuestScreenController, MakeCompendiumSample);
SCREEN("frontEnd_compendium_main_quest", MainQuestPage, MakeCompendiumSample);
SCREEN("frontEnd_compendium_side_quests", SideQuestPage, MakeSideQuestSample);
