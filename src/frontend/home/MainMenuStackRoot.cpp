/*
 * Shows the home screen's plates and passes taps on to the bars and features that handle them.
 * `Setup` subscribes to the menu unlocks and badge counts, and these signals lead to
 * `UpdateSidebarButtons`, which works out every plate anew from the current state. It can
 * therefore be called at any time and as often as needed. `LoadSidebarLinkButtons` does the same
 * and also reloads the links and the carousel.
 */
#include "frontend/home/MainMenuStackRoot.h"

#include "battle/board/tables/LevelSequenceData.h"
#include "core/gates/FeatureSwitches.h"
#include "core/params/MiscParams.h"
#include "engine/base/WhenDone.h"
#include "engine/templates/Fields.h"
#include "frontend/carousel/EventCarousel.h"
#include "frontend/home/HomeChests.h"
#include "frontend/navigation/BottomMenuController.h"
#include "frontend/navigation/TopMenuController.h"
#include "frontend/sidebar/Sidebar.h"
#include "loot/gacha/GachaManager.h"
#include "mail/IMail.h"
#include "modes/events/ILiveEvents.h"
#include "profile/SamplePlayer.h"
#include "profile/StackCountManager.h"
#include "profile/account/GRPlayerData.h"
#include "services/platform/IAgeGate.h"
#include "social/factions/IFactions.h"
#include "social/names/PlayerName.h"
#include "superstars/stage/CharacterPreviewPanel.h"
#include "ui/framework/menus/StackBaseController.h"
#include "ui/framework/menus/StackBubble.h"
#include "ui/framework/popups/QuitQuestion.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Below this rank, home has only the plates of the mail, the free box and the settings, unless a contract is running.
constexpr int rankOfAllPlates = 3;

bool HasTournamentEvents() {
    const LevelProgress progress = GRPlayerData::Current().GetLevelProgress();
    const std::string& category = MiscParams::TournamentOfChampsLevelSequenceGroupID();
    // Two things are needed: the tournament is active for the player's progress, and its category
    // counts at least one event. A count of 0 turns into false.
    return LevelSequenceDataManager::Instance().IsTournamentOfChampionsActive(progress) &&
           Neighbour<ILiveEvents>().GetCurrentCategoryRBEStackCount(category);
}

ScreenInfo MakeMainMenuStackRootSample() {
    MakeSamplePlayer();
    return {};
}

}  // namespace

SCREEN("frontEnd_main_menu_root", MainMenuStackRoot, MakeMainMenuStackRootSample);

bool MainMenuStackRoot::IsTop() {
    // Goes by the type of the top screen, so a popup that lies over home makes this false.
    return static_cast<bool>(UIManager::Instance()->TopScreen().As<MainMenuStackRoot>());
}

void MainMenuStackRoot::Describe(Fields& f) {
    UIScreen::Describe(f);
    FIELDS(f, chests, preview, carousel, laterPlates, timedLinks, mailButton, chatButton, tosButton, tosBadge);
    ACTIONS(f, OnClickMail, OnClickMenu, OnClickFreeBox, OnClickChat, OnClickSettings, OnClickTournamentOfChampions);
}

void MainMenuStackRoot::Setup() {
    UIManager::Instance()->onScreenPopped.Connect(this, &MainMenuStackRoot::OnScreenPopped);
    BottomMenuController::Instance()->unlocksChanged.Connect(this, &MainMenuStackRoot::UpdateSidebarButtons);
    // The badges may be absent. The plates then still follow the menu unlocks, but not the counts.
    if (const Ref<StackCountManager> badges = StackCountManager::Instance()) {
        badges->SubscribeToChanged(StackCountType::Stack_TournamentOfChamps, {this, [this](int count) {
                                                                                  // The count goes to the badge, and the plates are
                                                                                  // worked out again because the tournament's plate
                                                                                  // may have to appear or vanish with it.
                                                                                  tosBadge->SetCount(count);
                                                                                  UpdateSidebarButtons();
                                                                              }});
        badges->SubscribeToChanged(StackCountType::Stack_MailMessages, {this, [this](int) { UpdateSidebarButtons(); }});
    }
}

void MainMenuStackRoot::OnFocus() {
    UIScreen::OnFocus();
    // Keeps the bar's idea of the active menu right when home is uncovered without a tap on the
    // bar.
    BottomMenuController::Instance()->ActivatedMenu = MenuType::Main;
    preview->Refresh();
    const Ref<StackCountManager> badges = StackCountManager::Instance();
    // What follows needs the badges. A step that does not need them belongs above this line.
    if (!badges) return;
    // Time alone brings the next free box.
    badges->UpdateStackBubble(StackCountType::Stack_DailyGacha);
    // An empty name means that the player is in no alliance, so there are no requests to count.
    if (!Neighbour<IFactions>().GetPlayerAllianceName().empty())
        badges->UpdateStackBubble(StackCountType::Stack_AllianceRequest);
}

void MainMenuStackRoot::OnScreenPopped(UIScreen& screen) {
    const Ref<BottomMenuController> bar = BottomMenuController::Instance();
    // Only the base screen of a menu's stack puts the bar back to the main tab. Closing a screen
    // of another kind leaves the player in his menu, and the bar with him.
    if (bar && Ref(screen).As<StackBaseController>()) bar->RevertCurrentFocusedToMain();
}

void MainMenuStackRoot::Back() {
    // A press during a transition is dropped, not kept for later.
    if (UIManager::Instance()->IsScreenTransitionIdle()) AskToQuit();
}

void MainMenuStackRoot::UpdateSidebarButtons() {
    mailButton->SetActive(Neighbour<IMail>().GetAllMailCount() > 0);
    chatButton->SetActive(!Neighbour<IAgeGate>().IsSocialNetworkLocked());
    // With the switch off, the events are not even looked at.
    const bool isInTournament = FeatureSwitches::TournamentOfChampions() && HasTournamentEvents();
    tosButton->SetActive(isInTournament);
    // The tournament's plate and the timed links exclude each other: one of them is always shown,
    // never both.
    timedLinks->GetObject().SetActive(!isInTournament);
    const GRPlayerData& player = GRPlayerData::Current();
    // One of them hands out the bags of a contract, which a newcomer can buy too.
    const bool hasAllPlates = player.GetPlayerRank() >= rankOfAllPlates || player.CashContract;
    // At rank 3 the plates show in any case, at rank 2 only with a contract. They are set both
    // ways, so they vanish again if neither holds any more.
    for (const Ref<SceneObject>& plates : laterPlates) plates->SetActive(hasAllPlates);
}

void MainMenuStackRoot::LoadSidebarLinkButtons() {
    UpdateSidebarButtons();
    // Covers each sidebar found below this screen, not just `timedLinks`, so a new one needs no
    // field here.
    for (const Ref<Sidebar> links : GetObject().GetComponentsInChildren<Sidebar>()) links->LoadSidebarLinkButtons();
    carousel->PopulateEventAdvertisement();
}

void MainMenuStackRoot::OnClickMail() {
    // A running tutorial swallows the tap. `OnClickMenu` has no such check and passes its menu
    // straight to the bar.
    if (!Neighbour<ITutorial>().IsAnyTutorialActive())
        BottomMenuController::Instance()->OnClickButton(MenuType::Mailbox);
}

void MainMenuStackRoot::OnClickMenu(MenuType menu) {
    BottomMenuController::Instance()->OnClickButton(menu);
}

void MainMenuStackRoot::OnClickFreeBox() {
    GachaManager::Instance()->OpenFreeBox();
}

void MainMenuStackRoot::OnClickChat() {
    BottomMenuController::Instance()->OnClickChat();
}

void MainMenuStackRoot::OnClickSettings() {
    TopMenuController::Instance()->OnClickSettings();
}

void MainMenuStackRoot::OnClickTournamentOfChampions() {
    // The events open from the callback, once the matter of the name is settled, and not at the
    // tap itself.
    PlayerName::Require(WhenDone(this, [] {
        Neighbour<ILiveEvents>().OpenCategoryEvents(MiscParams::TournamentOfChampsLevelSequenceGroupID());
    }));
}
