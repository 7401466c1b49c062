/*
 * Registers the command-line options and hands Application::Run a start-up function, which brings
 * the game's parts up in a fixed order and then loads the first scene. Options must be added
 * before Run, which receives the arguments, and what they set, such as `seed`, is read only inside
 * that function. The function holds main's locals by reference, which works because they live
 * until Run returns.
 */
#include "battle/fight/controller/QuestShortcut.h"
#include "battle/level/PracticeBoard.h"
#include "core/language/Language.h"
#include "core/util/QelRandom.h"
#include "devtools/editor/PZLevelEditor.h"
#include "devtools/menu/DebugMenu.h"
#include "devtools/menu/TesterMode.h"
#include "engine/app/Application.h"
#include "frontend/links/DeepLinkManager.h"
#include "net/transport/ServerLink.h"
#include "resources/quality/QelLODConfigManager.h"
#include "services/platform/CrashReporter.h"
#include "ui/framework/scenes/QelSceneManager.h"
#include "ui/preview/ScreenPreview.h"

int main(int argc, char** argv) {
    Application application({.title = "Slambuckle", .sidePicture = "art/side-curtain.svg"});
    ServerLink server(application);
    int seed = 0;
    PracticeBoard::AddOption(application.GetCommandLine());
    QuestShortcut::AddOption(application.GetCommandLine());
    PZLevelEditor::AddOption(application.GetCommandLine());
    application.GetCommandLine().Add("--seed", "N", "deal the same pieces at every start", seed);
    application.AddLinkOption("go to a place of the game, such as grindle://dat.action.store",
                              [](const std::string& link) { DeepLinkManager::HandleOnDeepLinkRequested(link, true); });
    ScreenPreview::AddOption(application.GetCommandLine());
    DebugMenu::AddOption(application);
    return application.Run(argc, argv, [&] {
        CrashReporter::Instance().Install();
        QelLODConfigManager::Instance();  // the tier is chosen before anything is loaded for it
        // Zero stands for no seed, so `--seed 0` is the same as leaving the option out.
        if (seed != 0) QelRandom::SetSeed(seed);
        // A preview takes the place of the game: no server is connected and StartScene is not
        // loaded.
        if (ScreenPreview::RunIfAsked()) return;
        server.Connect(DebugMenu::IsAskedFor());
        Language::ReloadLanguage();
        TesterMode::Instance();  // the device may have been left in it
        if (DebugMenu::IsAskedFor()) DebugMenu::Instance();
        QelSceneManager::Instance()->LoadLevel("StartScene");
    });
}
