#include "battle/level/PreBattle.h"

#include "battle/level/controller/GRGame.h"
#include "ui/framework/notices/GameNoticeManager.h"
#include "ui/framework/screens/UIManager.h"

void OpenPreBattle(PuzzleMode mode, const std::string& levelId, bool isTryingAgain) {
    const Ref<GRGame> battle = GRGame::Instance();
    if (battle && battle->IsInBattle() && battle->GetCurrentGameState() != GameState::GameOver) return;
    GameNoticeManager::Instance()->ClearAllNoticesWithContext(GameNoticeTriggerContext::Immediately);
    UIManager::Instance()->QueuePush(
        "battle_prebattle_popup",
        ScreenInfo().Add("infoMode", mode).Add("infoLevelID", levelId).Add("isTryingAgainID", isTryingAgain));
}
