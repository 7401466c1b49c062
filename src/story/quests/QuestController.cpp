#include "story/quests/QuestController.h"

#include "core/text/FillText.h"
#include "engine/canvas/Image.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "loot/tiles/RewardList.h"
#include "modes/pve/tables/QuestData.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "resources/loading/ShowPicture.h"
#include "story/quests/QuestProgression.h"
#include "story/quests/StoryProgress.h"
#include "superstars/tables/PosterData.h"
#include "ui/framework/tweens/Ramp.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/PricePlate.h"

COMPONENT(TaskController);
COMPONENT(QuestController);

namespace {

constexpr float progressSeconds = 0.5f;

int CountDone(std::string_view arcId) {
    return static_cast<int>(
        std::ranges::count_if(QuestDataManager::Instance().GetQuestsInArc(arcId),
                              [](const QuestData* quest) { return StoryProgress::Get().IsQuestComplete(quest->ID); }));
}

void ShowReward(RewardList& list, const std::optional<RewardEntry>& reward) {
    list.Clear();
    if (reward) list.Add(*reward);
}

}  // namespace

void TaskController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, taskTitle, completeButton, completedTaskGraphic, rewardClaimedTween);
}

// The player may buy diamonds meanwhile.
void TaskController::OnCreate() {
    GRResourceData::Current().onProcessInventoryUpdate.Connect(this, [this](bool) { ShowPrice(); });
}

void TaskController::ShowPrice() {
    completeButton->SetPrice(CurrencyIds::HardCurrency, task->Cost,
                             GRResourceData::Current().HardCurrency() >= task->Cost);
}

void TaskController::Show(const TaskData& newTask, bool isDone) {
    task = &newTask;
    taskTitle->SetTemplateText(task->Title);
    ShowPrice();
    completeButton->GetObject().SetActive(!isDone);
    completedTaskGraphic->SetActive(isDone);
}

Routine TaskController::Complete() {
    Show(*task, true);
    co_await rewardClaimedTween->PlayAndWait();
}

void QuestController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, background, characterImage, progressBar, arcTitle, questTitle, questDescription, questsCompletedText,
           taskList);
    FIELDS(f, newQuestBadge, arcPrize, handInButton, details, foldButton, foldArrow, tasksArrow);
    FIELDS(f, questRewards, arcReward, questUnlockedTween, taskTemplate);
    ACTIONS(f, OnClickFold, OnClickTasksExpand);
}

void QuestController::Show(const QuestData& quest) {
    const QuestProgression& story = StoryProgress::Get();
    const PosterData* poster = PosterDataManager::Instance().GetPosterBySSGroupId(quest.CharacterName);
    ShowPicture(quest.FrontEndBackground, background);
    ShowPicture(poster ? poster->PortraitTexture : "", characterImage);
    arcTitle->SetTemplateText(quest.ArcTitle);
    questTitle->SetTemplateText(quest.QuestTitle);
    questDescription->SetTemplateText(quest.QuestDescription);
    newQuestBadge->SetActive(!story.AnyProgress(quest.ID));
    handInButton->SetActive(false);
    ShowReward(*questRewards, quest.GuaranteedDrop);
    const std::optional<RewardEntry> arcDrop = QuestDataManager::Instance().GetArcReward(*quest.ArcID);
    ShowReward(*arcReward, arcDrop);
    arcPrize->SetActive(arcDrop.has_value());

    const QuestProgression::Ids open = story.GetActiveTaskIDsForQuest(quest.ID);
    taskList->DestroyChildren();
    for (const TaskData* task : quest.Tasks)
        taskTemplate.Instantiate(taskList)->Show(*task, std::ranges::find(open, task->ID) == open.end());

    const bool isNews = std::exchange(shown, &quest) != &quest;
    ShowProgress(static_cast<float>(CountDone(*quest.ArcID)));
    if (isNews) questUnlockedTween->Play();
}

void QuestController::SetFolded(bool isFolded) {
    foldButton->SetActive(true);
    foldArrow->GetTransform().SetLocalEulerAngles({0, 0, isFolded ? 0 : 180});
    details->SetActive(!isFolded);
}

void QuestController::OnClickTasksExpand() {
    const bool isOpen = !taskList->IsActiveSelf();
    taskList->SetActive(isOpen);
    tasksArrow->GetTransform().SetLocalEulerAngles({0, 0, isOpen ? 180 : 0});
}

void QuestController::ShowProgress(float questsDone) {
    const size_t total = QuestDataManager::Instance().GetQuestsInArc(*shown->ArcID).size();
    progressBar->SetFillAmount(questsDone / static_cast<float>(total));
    questsCompletedText->SetText(FillText("!!QUESTS_COMPLETED", {static_cast<int>(questsDone), total}));
}

Routine QuestController::FillProgress() {
    const auto done = static_cast<float>(CountDone(*shown->ArcID));
    co_await Ramp(std::max(done - 1, 0.0f), done, progressSeconds, {this, &QuestController::ShowProgress});
}
