#pragma once

#include "ui/framework/menus/MenuType.h"
#include "ui/framework/screens/UIScreen.h"

class CharacterPreviewPanel;
class EventCarousel;
class HomeChests;
class Sidebar;
class StackBubbleSpawner;

/// The home screen, at the bottom of the front end's stack: the player's wrestler on his stage, the plates at its
/// sides, the chests, the carousel and the golden button. It never closes; the back key on it asks whether to quit.
class MainMenuStackRoot : public UIScreen {
public:
    Ref<HomeChests> chests;

    static bool IsTop();

    void Describe(Fields& f) override;
    void Setup() override;
    void OnFocus() override;
    void Back() override;
    void CloseScreen() override {}

    /// Shows the plates that the player has use for.
    void UpdateSidebarButtons();
    /// A feature calls this when its offers, events or adverts have changed.
    void LoadSidebarLinkButtons();
    void OnClickMail();

private:
    void OnScreenPopped(UIScreen& screen);
    void OnClickMenu(MenuType menu);
    void OnClickFreeBox();
    void OnClickChat();
    void OnClickSettings();
    void OnClickTournamentOfChampions();

    Ref<CharacterPreviewPanel> preview;
    Ref<EventCarousel> carousel;
    /// A newcomer does not need them yet.
    std::vector<Ref<SceneObject>> laterPlates;
    Ref<Sidebar> timedLinks;
    Ref<SceneObject> mailButton;
    Ref<SceneObject> chatButton;
    Ref<SceneObject> tosButton;
    Ref<StackBubbleSpawner> tosBadge;
};
