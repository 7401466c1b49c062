#include "battle/board/view/demo/DemoPopups.h"

#include "battle/board/view/demo/DemoBoards.h"
#include "battle/board/view/hud/GoalCard.h"
#include "engine/layout/Layout.h"
#include "engine/ornaments/Stars.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Plate.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Slider.h"
#include "resources/audio/QelMusicController.h"
#include "resources/audio/QelSoundPlayer.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

ScreenInfo MakeSampleLoss() {
    const std::vector<DemoLostPopup::Goal> goals{{Sprite::Load("gems/red"), 0}, {Sprite::Load("gems/blue"), 7}};
    return ScreenInfo().Add("Goals", goals);
}

}  // namespace

SCREEN("board_pause", DemoPausePopup);
SCREEN("board_lost", DemoLostPopup, MakeSampleLoss);
SCREEN("board_choice", DemoBoardsPopup);

void DemoPopup::OpenBoard(size_t index) {
    if (IsClosing()) return;
    CloseScreen();
    GetInfoParam().TryGet<Callback<size_t>>("OpenBoard")(index);
}

void DemoPopup::OnClickChoose() {
    const Callback<size_t> openBoard(this, &DemoPopup::OpenBoard);
    UIManager::Instance()->QueuePush("board_choice",
                                     ScreenInfo().Add("Board", GetBoardIndex()).Add("OpenBoard", openBoard));
}

void DemoPausePopup::Describe(Fields& f) {
    DemoPopup::Describe(f);
    FIELDS(f, music, sounds);
    ACTIONS(f, OnClickRetry, OnClickChoose, OnMusicVolume, OnSoundVolume);
}

void DemoPausePopup::Setup() {
    music->SetValueWithoutNotify(QelMusicController::GetVolumeInSetting());
    sounds->SetValueWithoutNotify(QelSoundPlayer::GetVolumeInSetting());
}

void DemoPausePopup::OnMusicVolume(float volume) {
    QelMusicController::SetMusicVolume(volume);
}

void DemoPausePopup::OnSoundVolume(float volume) {
    QelSoundPlayer::SetVolumeInSetting(volume);
}

void DemoLostPopup::Describe(Fields& f) {
    DemoPopup::Describe(f);
    FIELDS(f, cardList, cardTemplate);
    ACTIONS(f, OnClickRetry, OnClickChoose);
}

Routine DemoLostPopup::PushRoutine(ScreenInfo info) {
    if (info.KeyExists("Title")) SetTitle(info.Get<std::string>("Title"));
    for (const Goal& goal : info.TryGet<std::vector<Goal>>("Goals")) {
        const Ref<GoalCard> card = cardTemplate.Instantiate(cardList);
        card->SetPicture(goal.picture);
        card->SetRemaining(goal.remaining);
    }
    co_await DemoPopup::PushRoutine(info);
}

void DemoBoardsPopup::Describe(Fields& f) {
    DemoPopup::Describe(f);
    FIELDS(f, list, rows, rowTemplate);
}

Routine DemoBoardsPopup::PushRoutine(ScreenInfo info) {
    const std::vector<DemoBoards::Board>& boards = WorldService<DemoBoards>().GetAll();
    for (size_t index = 0; index < boards.size(); ++index) {
        const Ref<SceneObject> row = rowTemplate.Instantiate(rows);
        row->SetName(boards[index].name);
        row->FindByName("Number")->GetComponent<Label>()->SetText(std::to_string(index + 1));
        row->FindByName("Title")->GetComponent<Label>()->SetTemplateText(boards[index].GetTitle());
        row->GetComponentInChildren<Stars>()->SetStars(boards[index].GetBestStars(), DemoBoards::mostStars);
        if (index == info.TryGet<size_t>("Board")) row->GetComponentInChildren<Plate>()->SetStyle("gold");
        row->GetComponent<Button>()->onClick.Connect(this, [this, index] { OpenBoard(index); });
    }
    co_await DemoPopup::PushRoutine(info);
}

void DemoBoardsPopup::PostPush() {
    DemoPopup::PostPush();
    Layout::RebuildNow(*rows);
    const size_t lastRow = std::max<size_t>(rows->GetChildren().size(), 2) - 1;
    list->SetNormalizedPosition({0, 1 - static_cast<float>(GetBoardIndex()) / static_cast<float>(lastRow)});
}
