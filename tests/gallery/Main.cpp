/*
 * Starts the gallery shell with its menu or with the page named on the command line, unless a
 * screen preview was asked for.
 */
#include "engine/app/Application.h"
#include "engine/files/Assets.h"
#include "engine/templates/Templates.h"
#include "gallery/Gallery.h"
#include "ui/preview/ScreenPreview.h"

int main(int argc, char** argv) {
    // Declared before the application, so these assets are released only after it is gone.
    const Hold ownAssets = Assets::AddRoot(Assets::GetProjectFolder() / "tests/gallery/assets");
    Application application({.title = "Slambuckle gallery", .sidePicture = "art/side-curtain.svg"});
    std::string page;
    application.GetCommandLine().Add("--page", "NAME", "open this page in place of the menu", page);
    ScreenPreview::AddOption(application.GetCommandLine());
    return application.Run(argc, argv, [&] {
        if (ScreenPreview::RunIfAsked()) return;
        const Ref<Gallery> gallery = Instantiate<Gallery>("gallery/shell");
        if (!page.empty()) gallery->OpenPage(page);
    });
}
