#include "battle/board/tables/LevelData.h"
#include "battle/level/controller/TempPlayer.h"
#include "core/json/TextValues.h"
#include "core/platform/Platform.h"
#include "devtools/menu/DebugMenu.h"
#include "devtools/menu/TesterMode.h"
#include "devtools/screens/TempPopup.h"
#include "engine/storage/Preferences.h"
#include "net/transport/PrivateServer.h"
#include "profile/account/GRPlayerData.h"
#include "profile/account/LoginIdentity.h"
#include "ui/framework/scenes/SceneFlowManager.h"

namespace {

/// All levels before the one that the developer types count as won. Past the last one, the champions' rounds begin.
void AskForNextLevel() {
    const auto skip = [](int answer) {
        const auto number = QZUtils::TryParseInvariant<int>(TempPopup::Instance()->GetInputString());
        if (answer == 0 && number && *number > 0)
            PrivateServer::Get().Give("Level", std::min(*number - 1, LevelDataManager::Instance().GetLevelCount()));
    };
    TempPopup::Instance()->ShowPopup(
        "Enter the player's next level:", {"OK", "Cancel"}, {DebugMenu::Instance().Get(), skip},
        DeveloperPrompt::Input{.defaultText = std::to_string(GRPlayerData::Current().currentLevel + 1),
                               .contentType = InputField::ContentType::IntegerNumber});
}

/// Forgets all that this device knows, so that the game starts again with a new player.
void ResetPlayer() {
    Preferences::DeleteAll();
    LoginIdentity::GenerateNewPlayerName();
    TempPlayer::Instance().Reset();
    SceneFlowManager::ReloadGame();
}

std::vector<DebugItem> ListPlayerTools() {
    const bool isTester = Platform::iapIgnoreMode;
    return {{isTester ? "Tester mode: on" : "Tester mode: off", [isTester] { TesterMode::Switch(!isTester); }},
            {"Next Level...", AskForNextLevel, "", true},
            {"Reset Power-ups", [] { TempPlayer::Instance().Reset(); }},
            {"Reset Player", ResetPlayer, SceneFlowManager::InFrontEnd() ? "" : "Only at home.", true}};
}
DEBUG_PAGE("Player", ListPlayerTools);

}  // namespace
