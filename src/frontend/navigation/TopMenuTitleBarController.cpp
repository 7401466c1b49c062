/*
 * Compares the uppermost non-popup screen with the one it last followed, and rebuilds the strap
 * only when the screen or its title differs. Follow then works out the title, slides the strap in
 * or out, and picks the home or the back button. Button presses go to the screen remembered there.
 */
#include "frontend/navigation/TopMenuTitleBarController.h"

#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "frontend/navigation/TopMenuController.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(TopMenuTitleBarController);

namespace {

/// A title that the screen has given itself wins over the one that is registered for its name.
std::string GetTitleOf(const UIScreen& screen) {
    const std::string& name = screen.GetTemplateShortName();
    // The live title is measured against the one in the screen's template. If they are equal, the
    // screen has not set its own, and the registered title is used.
    const bool hasChanged = screen.screenTitle != UITemplates::RequireTemplateComponent<UIScreen>(name).screenTitle;
    return hasChanged ? screen.screenTitle : UITemplates::GetTitle(name);
}

}  // namespace

void TopMenuTitleBarController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, title, homeButton, backButton, ShowTween, HideTween, ShowTitleTween);
    ACTIONS(f, OnClickHome, OnClickBack, OnClickSettings);
}

// The screens that only pass by in a run of pops are skipped.
void TopMenuTitleBarController::OnLateFrame() {
    const Ref<UIManager> screens = UIManager::Instance();
    if (screens->GetQueueCount() > 0) return;
    const Ref<UIScreen> ground = screens->GetNonOverlayPopupTopScreen();
    if (ground && ground->IsClosing()) return;
    // The raw title is compared, not the result of GetTitleOf, so the template lookup is not
    // repeated in every frame.
    if (ground != screen || (ground && ground->screenTitle != seenTitle)) Follow(ground);
}

void TopMenuTitleBarController::Follow(Ref<UIScreen> newScreen) {
    screen = newScreen;
    seenTitle = screen ? screen->screenTitle : "";
    const std::string key = screen ? GetTitleOf(*screen) : "";
    SetShown(!key.empty());
    // The old text and buttons stay as they are, so that the strap does not go blank while it
    // slides out.
    if (key.empty()) return;

    const Ref<UIScreen> below = UIManager::Instance()->UnderTargetScreen(screen->GetTemplateShortName());
    const bool leadsHome = !below || below->GetTemplateShortName() == UIManager::mainMenuRootName;
    homeButton->SetActive(leadsHome);
    backButton->SetActive(!leadsHome);
    title->SetTemplateText(key);
    ShowTitleTween->Play();
}

void TopMenuTitleBarController::SetShown(bool show) {
    // A tween plays only on a real change. The strap starts hidden, so an untitled first screen
    // plays nothing.
    if (std::exchange(isShown, show) != show) (show ? ShowTween : HideTween)->Play();
}

void TopMenuTitleBarController::OnClickHome() {
    // A strap that is sliding out no longer takes taps.
    if (screen && isShown) screen->Home();
}

void TopMenuTitleBarController::OnClickBack() {
    if (screen && isShown) screen->Back();
}

void TopMenuTitleBarController::OnClickSettings() {
    TopMenuController::Instance()->OnClickSettings();
}
