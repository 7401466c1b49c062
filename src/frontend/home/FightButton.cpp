#include "frontend/home/FightButton.h"

#include "battle/board/tables/LevelSequenceData.h"
#include "core/text/FillText.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "frontend/navigation/BottomMenuController.h"
#include "profile/account/GRPlayerData.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(FightButton);

void FightButton::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, startButtonLabel, hardMark, FightButtonTween);
    ACTIONS(f, OnClickPlayButton);
}

void FightButton::OnLateFrame() {
    const int level = GRPlayerData::Current().LastLevel();
    const std::optional<int> before = std::exchange(shownLevel, level);
    if (before == level) return;
    Show(level);
    if (before) FightButtonTween->Play();
}

void FightButton::Show(int levelIndex) {
    LevelProgress progress = GRPlayerData::Current().GetLevelProgress();
    progress.currentLevel = levelIndex;
    const LevelDataManager& levels = LevelDataManager::Instance();
    const LevelData* level = levels.GetLevelDataWithToC(progress);
    if (level && LevelSequenceDataManager::Instance().IsTournamentOfChampionsActive(progress)) {
        startButtonLabel->SetText(FillText("!!HOME_TOURNAMENT_ROUND", {level->LevelName}));
    } else if (levels.AtEndOfContent(progress)) {
        startButtonLabel->SetTemplateText("!!HOME_ALL_LEVELS_WON");
    } else {
        startButtonLabel->SetText(FillText("!!HOME_LEVEL", {std::max(levelIndex + 1, 1)}));
    }
    hardMark->SetActive(LevelData::IsShownAsHard(level));
}

void FightButton::OnClickPlayButton() {
    BottomMenuController::Instance()->OnClickPlayButton();
}
