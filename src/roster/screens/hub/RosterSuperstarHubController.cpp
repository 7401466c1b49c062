/*
 * Runs the screen of a single wrestler: his figure on the stage, the tabs in the tray and the
 * arrows to the player's other wrestlers. Show is the one place where the wrestler changes; it
 * passes him to the sidebar, the header, the stage and the active tab. Updates of him or the
 * inventory go through RefreshStats, which leaves the active tab alone. Leaving through the
 * arrows, the tab bar or Home first passes MayLeaveTab, which may put a question in between.
 * PresentWhatWaits reads the stored wrestler, so it has to follow Show.
 */
#include <ranges>

#include "engine/base/WhenDone.h"
#include "engine/effects/Effect.h"
#include "engine/routines/Waits.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"
#include "engine/sound/AudioMixer.h"
#include "engine/templates/Fields.h"
#include "frontend/sidebar/Sidebar.h"
#include "loot/evolution/EvoSequenceController.h"
#include "loot/flights/ItemTravelManager.h"
#include "profile/EconomyEvents.h"
#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"
#include "roster/IRosterHub.h"
#include "roster/RosterContext.h"
#include "roster/SampleRoster.h"
#include "roster/screens/hub/HubHeader.h"
#include "roster/screens/hub/HubTray.h"
#include "roster/screens/hub/RaiseLevelTutorial.h"
#include "roster/screens/hub/RosterSuperstarDetailsController.h"
#include "roster/tiles/WrestlerScreenFadeController.h"
#include "superstars/rules/WrestlerGear.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/stage/CharacterLoader.h"
#include "superstars/stage/FrontEndWrestlerController.h"
#include "ui/framework/menus/UITabManager.h"
#include "ui/framework/overlays/BannerController.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIScreen.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/Visibility.h"

namespace {

/// The tabs, in the template's order.
enum Tab { Details, Gear, Moves, Trainers, Weapon };

constexpr float bannerSeconds = 0.7f;
constexpr float usedItemInterval = 0.2f;
// This is no measured height but a number meant to exceed what the tray can use.
constexpr float wholeScreen = 1e4f;

/// The nearest wrestler of the list, in one direction and round its ends, whom the player owns.
WrestlerPtr FindNeighbour(std::span<const WrestlerPtr> list, const WrestlerItem& current, int direction) {
    const int count = static_cast<int>(list.size());
    const auto groupOf = [](const WrestlerPtr& wrestler) { return wrestler->Form->SSGroup; };
    // The search goes by group and not by object, because the list may hold another object for the
    // same wrestler.
    int index = static_cast<int>(std::ranges::find(list, current.Form->SSGroup, groupOf) - list.begin());
    // A wrestler who is not in the list has the index `count`. Going forward he starts from -1, so
    // that the first entry is tried first; going back, `count` already leads to the last.
    if (index == count && direction > 0) index = -1;
    for (int step = 0; step < count; ++step) {
        // Adding `count` keeps the remainder from being negative: in a list of 5, going back from
        // 0 gives 4.
        index = (index + direction + count) % count;
        const WrestlerPtr owned = GRResourceData::Current().FindOwnedCounterpart(list[index]);
        // After a full round the search may arrive at the current wrestler again. He is skipped,
        // so a player who owns nobody else gets null.
        if (owned && owned.get() != &current) return owned;
    }
    return nullptr;
}

/// The home of one wrestler, its parameter "wrestler": he stands on the stage, above a tray with a tab for each way to
/// make him stronger. The arrows browse through the roster screen's list.
class RosterSuperstarHubController : public UIScreen, public IUITabController, public IRosterHub {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, stage, stageFade, header, tray, tabManager, arrows, sidebar, overlay, showOverlayButton, bannerPoint,
               levelUpSound);
        ACTIONS(f, OnClickBrowse, OnClickInfoToggle);
    }

    void Setup() override {
        tabManager->SetDataProvider(this);
        GRResourceData& inventory = GRResourceData::Current();
        inventory.onWrestlerUpdated.Connect(this, &RosterSuperstarHubController::OnWrestlerUpdated);
        inventory.onProcessInventoryUpdate.Connect(this, &RosterSuperstarHubController::OnInventoryChanged);
    }

    Routine PushRoutine(ScreenInfo info) override {
        // The wrestler has to be set before the base push, as the tabs ask this screen for him.
        Show(info.Get<WrestlerPtr>("wrestler"));
        co_await UIScreen::PushRoutine(info);
    }

    Routine PopRoutine() override {
        // A swap still running would see that the stage has lost its wrestler and load him again.
        swapping.Stop();
        stage->UnloadWrestlerModel();
        co_await UIScreen::PopRoutine();
    }

    void PostPush() override {
        UIScreen::PostPush();
        PresentWhatWaits();
    }

    void OnFocus() override {
        // While another screen was in front, the player may have obtained this wrestler, and the
        // owned object then replaces the one shown until now.
        const WrestlerPtr owned = GRResourceData::Current().FindOwnedCounterpart(wrestler);
        Show(owned ? owned : wrestler);
        tabManager->OnFocus();
        UIScreen::OnFocus();
        PresentWhatWaits();
    }

    void OnFrame() override {
        // A frame may come before the first Show has set a wrestler.
        if (!wrestler) return;
        tray->SetExtraHeight(GetExtraTrayHeight());
        // The figure is hidden only when the tray covers the stage and is itself visible. With the
        // overlay switched off he can be seen on any tab.
        stage->SetWrestlerVisible(!tray->CoversStage() || !overlay->IsVisible());
        tutorial.Update(*this, wrestler->Level());
    }

    void Back() override {
        // Back undoes one thing at a time: it brings back a hidden overlay, then returns to the
        // first tab, and only then leaves the screen.
        if (!overlay->IsVisible()) return OnClickInfoToggle();
        if (tabManager->GetTabIndex() > Details) return tabManager->OpenTab(Details);
        UIScreen::Back();
    }

    void Home() override {
        // The action is given twice because it runs either here at once or later, after the player
        // has agreed.
        if (MayLeaveTab([this] { UIScreen::Home(); })) UIScreen::Home();
    }

    // The tab bar asks these.
    ScreenInfo GetScreenInfo(std::string_view) override { return ScreenInfo().Add("wrestler", wrestler); }

    bool CanTabBeOpened(std::string_view name) override {
        // The name is copied, since the answer may come long after the caller's text is gone.
        return MayLeaveTab([this, tab = std::string(name)] { tabManager->OpenTab(tab, {}, true); });
    }

    void OnTabChangeStart() override {
        const int tab = tabManager->GetTabIndex();
        stage->ShowGearCam(tab == Gear);
        ITutorial& lessons = Neighbour<ITutorial>();
        if (tab == Trainers && lessons.IsFTUEComplete() && !lessons.IsBlockComplete("Trainer_Set_New"))
            lessons.StartTutorialBlock("Trainer_Set_New", false);
        ShowBadges();
    }

    WrestlerPtr GetCurrentWrestler() const override { return wrestler; }

    void CelebrateLevelUp(const std::map<std::string, int>& usedItems, const SceneObject& plate) override {
        const Vec3 from = plate.GetTransform().GetPosition();
        const Vec3 to(stage->GetFigure().GetRect().GetWorldRect().GetCenter(), 0);
        float delay = 0;
        // One flight starts for each kind of item, however many were used, so the third kind takes
        // off after 0.4 seconds. The lambda copies the id and both positions, because the caller's
        // map need not last that long.
        for (const std::string& itemId : usedItems | std::views::keys) {
            CallLater(delay, [=] { ItemTravelManager::Instance()->AddRewards(itemId, 1, from, to); });
            delay += usedItemInterval;
        }
        stage->WrestlerRotationReset();
        stage->PlayWrestlerFuseEvoAnim("Cheer");
        Effect::Spawn("confetti", bannerPoint, bannerPoint->GetTransform().GetPosition());
        BannerController::CreateAndShowBanner(*bannerPoint, "!!LEVEL_UP", bannerSeconds);
        AudioMixer::Get().Play({.clip = levelUpSound});
    }

private:
    void Show(WrestlerPtr newWrestler) {
        // This has to come first, as the calls below and the tab's request for its parameters read
        // the member.
        wrestler = std::move(newWrestler);
        tabManager->ignoreTabClick = !wrestler->IsPlayerOwned();
        // One direction is enough for this test, since the search goes round the whole list.
        arrows->SetActive(FindNeighbour(Neighbour<RosterContext>().GetWrestlerList(), *wrestler, 1) != nullptr);
        sidebar->SetWrestler(wrestler);
        RefreshStats();
        tabManager->RefreshActiveTab();
        Analytics::TriggerSuperstarInterstitial("trigger.interstitial_roster", *wrestler);
    }

    void RefreshStats() {
        header->Show(wrestler);
        const WrestlerPtr& shown = stage->GetWrestler();
        if (!shown || shown->Form->SSGroup == wrestler->Form->SSGroup) {
            // An empty stage, or another form of the same wrestler, needs no darkness, so the
            // model is loaded directly.
            stage->SpawnWrestlerModel(wrestler);
        } else if (!swapping.IsActive()) {
            // A second swap is not started while one runs, as the running one picks up the latest
            // wrestler by itself.
            swapping = StartRoutine(SwapFigures());
        }
        ShowBadges();
    }

    /// The stage lies in the dark while one wrestler takes the place of another.
    Routine SwapFigures() {
        co_await Answer([this](Completion covered) { stageFade->ShowBlackFade(std::move(covered), false, 0.2f); });
        // The player may browse on while a model loads. If B arrives after C was chosen, the loop
        // loads C as well before the light returns, so B is not seen.
        while (stage->GetWrestler() != wrestler) {
            co_await Answer([this](Completion shown) { stage->SpawnWrestlerModel(wrestler, std::move(shown)); });
        }
        stageFade->HideBlackFade({}, false, 0.3f);
    }

    void OnWrestlerUpdated(const WrestlerPtr& updated) {
        // The comparison is by object, so updates of other wrestlers cause no work here.
        if (updated == wrestler) RefreshStats();
    }

    void OnInventoryChanged(bool /*isPartial*/) {
        // The inventory can change before the hub has been given a wrestler.
        if (wrestler) RefreshStats();
    }

    /// An activation or a promotion is presented when the hub next shows its wrestler.
    void PresentWhatWaits() {
        const EvoSequenceMode mode = EvoSequenceController::ShouldShowPresentation(wrestler->Form->SSGroupID);
        if (mode == EvoSequenceMode::None) return;
        const Completion presented(this, [this, mode](Outcome) {
            // A promotion ends on the details tab, whose Populate takes the earlier form and
            // counts the stats up from it.
            if (mode == EvoSequenceMode::Promote) tabManager->OpenTab(Details, {}, true);
        });
        EvoSequenceController::StartEvoEnhanceSequence(wrestler, mode, presented);
    }

    /// Looking at the moves or the trainers marks their news as seen.
    void ShowBadges() {
        PlayerTrackers& trackers = GRPlayerData::Current().Trackers;
        const std::string& groupId = wrestler->Form->SSGroupID;
        const int tab = tabManager->GetTabIndex();
        // The news is cleared before the counts below are read, so the trainers' badge already
        // reflects it when their tab is open.
        if (tab == Moves) trackers.ClearSSBadgeStackInfo(PlayerTrackers::SS_MOVE_BADGE_HEADER, groupId);
        if (tab == Trainers) trackers.ClearSSBadgeStackInfo(PlayerTrackers::SS_TRAINER_BADGE_HEADER, groupId);

        // At level 7 with items enough for level 10 this gives 3. The lower bound keeps a negative
        // count off the badge.
        const int levels = std::max(wrestler->GetMaxLevelWithCurrentInventory() - wrestler->Level(), 0);
        tabManager->SetStackCount(Details, levels, levels > 1);
        tabManager->SetStackCount(Gear, WrestlerGear::GetGearStackCount(*wrestler), true);
        tabManager->SetStackCount(Moves, wrestler->GetAvailableMoveUpgrades());
        tabManager->SetStackCount(Trainers,
                                  trackers.GetSSBadgeStackInfo(PlayerTrackers::SS_TRAINER_BADGE_HEADER, groupId));
    }

    float GetExtraTrayHeight() const {
        // This relies on the order of the enum: the moves, the trainers and the weapon take the
        // whole height. The gear tab gets 0 below, because its screen is not a details controller.
        if (tabManager->GetTabIndex() > Gear) return wholeScreen;
        const auto details = tabManager->GetActiveTabScreen().As<RosterSuperstarDetailsController>();
        return details ? details->GetDrawerHeight() : 0;
    }

    /// A tab with a choice that is not confirmed yet is left only after a question, whose yes runs `leave`.
    bool MayLeaveTab(std::function<void()> leave) {
        const Ref<UITabScreen> tab = tabManager->GetActiveTabScreen();
        // The tab itself decides through CloseScreen; without an active tab there is nothing to
        // ask.
        if (!tab || tab->CloseScreen()) return true;
        const Completion confirmed = WhenDone(this, leave);
        SimplePopupController::Instance()->ShowPrompt({.title = "!!TRAINERS_NOT_SET_TITLE",
                                                       .body = "!!TRAINERS_NOT_SET_CONFIRM",
                                                       .positiveCallback = confirmed,
                                                       .buttonText = "!!BUTTON_LEAVE",
                                                       .noButtonText = "!!BUTTON_CANCEL"});
        // False tells the caller to do nothing now. After a yes, `leave` does the whole action, so
        // it has to match what the caller would have done itself.
        return false;
    }

    void OnClickBrowse(int direction) {
        if (MayLeaveTab([this, direction] { Browse(direction); })) Browse(direction);
    }

    void Browse(int direction) {
        RosterContext& roster = Neighbour<RosterContext>();
        // This comes before the list is fetched, so the neighbour is not taken from an outdated
        // one.
        roster.CheckForEvoAndRefresh();
        const WrestlerPtr next = FindNeighbour(roster.GetWrestlerList(), *wrestler, direction);
        if (!next) return;
        Show(next);
        PresentWhatWaits();
    }

    void OnClickInfoToggle() {
        // The button that brings the overlay back takes on the visibility the overlay has before
        // the switch. Swapping the two lines would show the button at the wrong time.
        showOverlayButton->SetActive(overlay->IsVisible());
        overlay->SetVisible(!overlay->IsVisible());
    }

    Ref<FrontEndWrestlerController> stage;
    Ref<WrestlerScreenFadeController> stageFade;
    Ref<HubHeader> header;
    Ref<HubTray> tray;
    Ref<UITabManager> tabManager;
    Ref<SceneObject> arrows;
    Ref<Sidebar> sidebar;
    /// It holds all but the stage, and the eye hides it.
    Ref<FadeVisibility> overlay;
    Ref<SceneObject> showOverlayButton;
    Ref<SceneObject> bannerPoint;
    AudioClip levelUpSound;

    WrestlerPtr wrestler;
    // RefreshStats checks this to avoid a second swap, and PopRoutine uses it to stop the current
    // one.
    RoutineHandle swapping;
    RaiseLevelTutorial tutorial;
};

ScreenInfo MakeRosterSuperstarHubSample() {
    SampleRoster::Ensure();
    const WrestlerPtr oma = SampleRoster::GetWrestler("SS_oma");
    oma->SetCurrentHP(oma->HP_BASE() / 2);
    return ScreenInfo().Add("wrestler", oma);
}

}  // namespace

SCREEN("frontEnd_roster_ss", RosterSuperstarHubController, MakeRosterSuperstarHubSample);
