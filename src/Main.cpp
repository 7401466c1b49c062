#include "battle/board/view/demo/DemoGame.h"
#include "core/tables/ContentFolder.h"
#include "core/util/QelRandom.h"
#include "engine/app/Application.h"
#include "engine/templates/Templates.h"
#include "frontend/StartUp.h"
#include "resources/quality/QelLODConfigManager.h"
#include "ui/preview/ScreenPreview.h"

int main(int argc, char** argv) {
    Application application({.title = "Slambuckle", .sidePicture = "art/side-curtain.svg"});
    int seed = 0;
    application.GetCommandLine().Add("--board", "LEVEL", "open this board of content/levels/, by name or number",
                                     [](std::string_view name) { DemoGame::firstBoard = DemoBoards::FindName(name); });
    application.GetCommandLine().Add("--seed", "N", "deal the same pieces at every start", seed);
    ScreenPreview::AddOption(application.GetCommandLine());
    return application.Run(argc, argv, [&] {
        QelLODConfigManager::Instance();  // the tier is chosen before anything is loaded for it
        if (seed != 0) QelRandom::SetSeed(seed);
        if (ScreenPreview::RunIfAsked()) return;
        Instantiate<StartUp>("frontend/start-up")->Begin(std::make_shared<ContentFolder>(ContentFolder::Demo()), [&] {
            Instantiate("board/demo-game");
        });
    });
}
