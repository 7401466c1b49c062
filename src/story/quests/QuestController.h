#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "engine/templates/TemplateRef.h"

class Image;
class Label;
class PricePlate;
class QuestData;
class RewardList;
class TaskData;
class UITweenController;

/// A step of a quest with its price. A tap on the price calls the screen's `OnClickComplete`.
class TaskController : public Component {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;

    void Show(const TaskData& newTask, bool isDone);
    const TaskData& GetTask() const { return *task; }
    /// Stamps the task as done.
    Routine Complete();

private:
    void ShowPrice();

    Ref<Label> taskTitle;
    Ref<PricePlate> completeButton;
    Ref<SceneObject> completedTaskGraphic;
    Ref<UITweenController> rewardClaimedTween;

    const TaskData* task = nullptr;
};

/// A quest of the story: who asks for it, what is to do, what it gives, and how far its arc has come.
class QuestController : public Component {
public:
    /// The player has tapped the head of a side story.
    Event<> onClickFold;

    void Describe(Fields& f) override;

    void Show(const QuestData& quest);
    const QuestData& GetQuest() const { return *shown; }
    /// Lets the player hand the quest in, which calls the screen's `GoOn`.
    void OfferHandIn() { handInButton->SetActive(true); }
    /// Leaves only the head of a side story.
    void SetFolded(bool isFolded);
    /// Fills the arc's bar up to the quests that are done now.
    Routine FillProgress();

private:
    void OnClickFold() { onClickFold.Raise(); }
    void OnClickTasksExpand();
    void ShowProgress(float questsDone);

    Ref<Image> background, characterImage, progressBar;
    Ref<Label> arcTitle, questTitle, questDescription, questsCompletedText;
    Ref<SceneObject> taskList, newQuestBadge, arcPrize, handInButton, details, foldButton, foldArrow, tasksArrow;
    Ref<RewardList> questRewards, arcReward;
    Ref<UITweenController> questUnlockedTween;
    TemplateRef<TaskController> taskTemplate;

    const QuestData* shown = nullptr;
};
