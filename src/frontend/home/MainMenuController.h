#pragma once

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "ui/framework/menus/MenuType.h"
#include "ui/framework/screens/ScreenNeighbours.h"

class MainMenuStackRoot;

/// Opens the front end and decides what happens whenever the player comes home: the jump back to where a battle began,
/// the requests that refresh the home screen, and its notices in their order. What is seen of home is the screen
/// `MainMenuStackRoot`, which it pushes. See docs/home.md.
class MainMenuController : public Singleton<MainMenuController>, public IHomeScreen {
public:
    /// Raised each time that home becomes the top screen.
    Event<> OnFocusChangeToMainMenu;

    void Describe(Fields& f) override;
    void OnFirstFrame() override;
    void OnFrame() override;

    bool IsPopulated() const override { return isPopulated; }
    /// Returns whether home is on top, and has no gains or notices of its own left to show.
    bool IsAtRest() const;
    /// A player whose account was made in this session gets no daily reward yet.
    static bool OKToShowDailyRewards();

    /// The offers have changed: the sidebar and the store's badge are brought up to date.
    void UpdateOffers();
    /// Saves, fades to black and goes to the pending battle.
    void LoadBattleScene();

    // MainMenuController.Jumps.cpp
    /// Goes to the league of that quest behind the loading tips. An empty id stands for the last quest played. The
    /// lesson, if any, begins on the way.
    Routine GoToMapDirectlyAfterBattle(std::string quickNav, bool openPrepScreen, std::string lesson = {});
    void StartUnlockSequenceFromMap(MenuType menu);

private:
    Routine Launch();
    void Populate();
    Routine AnnounceFullWeaponCache();
    void CheckOnFocus();
    void OnGainedFocus(MainMenuStackRoot& home);

    // MainMenuController.Notices.cpp
    Routine ProcessNoticesQueue();
    void SetupMainMenuGNMs();
    void AnnounceRank();

    void ProcessMenuJump();
    bool IsJumping() const;
    Routine WhenMenusStandStill(Callback<> action);

    bool isPopulated = false;
    bool isFocused = false;
    /// The ranks up to this one need no rank-up popup.
    int announcedRank = 0;
    RoutineHandle notices;
    RoutineHandle mapJump;
};
