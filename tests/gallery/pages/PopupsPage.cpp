/*
 * Opens one kind of overlay for each action: framed screens, prompts, input fields, menus, toasts,
 * tooltips, notices and a banner. Most popups go through the one SimplePopupController and get a
 * callback that toasts the answer. The two drop-downs are filled on the first frame, one for a
 * single choice and one with checkboxes. The framed popup is a screen of its own, pushed by name
 * with its theme as a parameter.
 */
#include "core/language/Language.h"
#include "core/tables/ContentFolder.h"
#include "core/tables/Tables.h"
#include "core/time/ServerClock.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "ui/framework/overlays/BannerController.h"
#include "ui/framework/overlays/ToastController.h"
#include "ui/framework/overlays/UIToolTipController.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/popups/PopupNeighbours.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/widgets/DropDownControllerScript.h"

/// A popup screen in the frame that its parameters name.
class GalleryPopup : public PopupContentScreen {
public:
    Routine PushRoutine(ScreenInfo info) override {
        // Set before the base class's routine, so that the theme is in place when that one runs.
        // The name "Theme" must match the one that OpenFrame adds.
        theme = info.TryGet<PopupFrameController::Theme>("Theme");
        co_await PopupContentScreen::PushRoutine(info);
    }
    void PostPush() override {
        PopupContentScreen::PostPush();
        // Comes after the base class's PostPush, so that its own setup can't undo the button. The
        // button does nothing but go back.
        PopupFrameController::ShowButton(popupFrame->buttonOK, true, "Collect");
        popupFrame->onClickOK = {this, &UIScreen::Back};
    }
};
SCREEN("gallery_popup", GalleryPopup);

/// A plate for everything that pops up. It stands in for the player's missions, and toasts each answer.
class PopupsPage : public Component, public IMissionTexts {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, sorting, filter);
        ACTIONS(f, OpenFrame, ShowMessage, ShowPrompt, ShowWarning, AskName, AskFaction, Buy, BreakIn);
        ACTIONS(f, ShowHelp, ShowMission, ShowUnlock, ShowTip, ShowCountdown, ShowMenu, ShowNotice, ShowBanner, Speak);
        ACTIONS(f, ShowWordy, ShowBlock);
    }

    void OnCreate() override { Tables::LoadAll(ContentFolder::Demo()); }

    void OnFirstFrame() override {
        // The entries show different parts of a drop-down item: the first starts out selected, the
        // second has a second text and the third a count.
        sorting->DefineDropDownDataItem({.index = 0, .textA = "By level", .isSelected = true});
        sorting->DefineDropDownDataItem({.index = 1, .textA = "By name", .textB = "A to Z"});
        sorting->DefineDropDownDataItem({.index = 2, .textA = "New ones", .stackCount = 3});
        int index = 0;
        for (const char* name : {"Chairs", "Ladders", "Tables"}) {
            filter->DefineDropDownDataItem({.index = index++, .textA = name, .showCheckbox = true});
        }
        // Flips only the clicked entry, so several can be ticked at once: clicking Chairs and then
        // Tables ticks both, and Chairs again leaves Tables.
        filter->onSelectIndex.Connect(this, [this](int i) { filter->SetSelectedFlag(i, !filter->GetFilters()[i]); });
    }

private:
    // Gives the same text for each mission ID, "slams" in ShowMission included.
    std::optional<std::string> FindMissionDescription(std::string_view) const override { return "Land ten slams"; }

    static SimplePopupController& Popups() { return *SimplePopupController::Instance(); }
    // Returns a function that shows the toast later, when the popup is answered. The text is
    // captured by copy, since the parameter is gone by then.
    static PopupButtonCallback Toast(std::string text) {
        return [text] { ToastController::ShowSimpleText(text); };
    }
    // Reads the input when it is called, so it must run while the controller still has the value.
    // AskName and AskFaction share it; the battle cry from the second field is not used.
    static void Greet() { ToastController::ShowSimpleText("Welcome, " + Popups().GetInputValue() + "!"); }

    void Speak(bool german) { Language::SwitchLanguage(german ? LanguageCode::DE : LanguageCode::EN); }
    // The number of the theme comes from the button and travels to GalleryPopup in the screen's
    // parameters.
    void OpenFrame(int theme) { UIManager::Instance()->QueuePush("gallery_popup", ScreenInfo().Add("Theme", theme)); }
    void ShowMessage() { Popups().ShowMessage("Ring closed", "The mat is being mopped. Come back in a minute."); }
    void ShowPrompt() { Popups().ShowPrompt("Rematch?", "He says that you got lucky.", Toast("Ding ding!")); }
    void ShowWarning() {
        Popups().ShowWarning({.title = "Sell a legend?",
                              .body = "Granny Slam will leave your show for good, and she will take her knitting.",
                              .positiveCallback = Toast("She slammed the door.")});
    }
    void AskName() {
        // The name is limited to 16 characters, and this form of the popup offers no way to
        // cancel.
        Popups().ShowInputNoCancel(
            {.title = "Your ring name", .positiveCallback = Greet, .primaryInputConfig = {.characterLimit = 16}});
    }
    void AskFaction() {
        Popups().ShowInput({.title = "Found a faction",
                            .positiveCallback = Greet,
                            .primaryInputConfig = {.hint = "Name"},
                            .secondaryInputConfig = InputFieldConfig{.hint = "Battle cry"}});
    }
    void Buy() {
        Popups().ShowPrompt({.title = "Doctor's orders",
                             .body = "Heal the whole team?",
                             .positiveCallback = Toast("Good as new."),
                             .cost = PopupData::Cost{"HardCurrency", 50}});
    }
    void ShowBlock() { Popups().ShowBlockChatPrompt(Toast("Blocked."), Toast("Reported.")); }
    void ShowWordy() {
        std::string smallPrint;
        // Builds a body of 1,407 characters in 24 numbered sentences. With the long title, the
        // long German button texts and the five-digit price, it strains each part of the popup's
        // layout at once.
        for (int i = 1; i <= 24; ++i)
            smallPrint += fmt::format("Rule {}: chairs are for sitting on, and tables for eating. ", i);
        Popups().ShowPrompt({.title = "The complete house rules of this old theatre",
                             .body = smallPrint,
                             .buttonText = "Jetzt freischalten",
                             .noButtonText = "Vielleicht ein andermal",
                             .showClose = true,
                             .cost = PopupData::Cost{"HardCurrency", 12500}});
    }
    Routine BreakIn() {
        // Opens the prompt first, so that a second later the error arrives while the prompt is
        // still up, unless it has been answered by then.
        ShowPrompt();
        co_await Seconds(1);
        Popups().ShowServerErrorMessage("Connection lost", "Somebody tripped over the cable.");
    }

    void ShowHelp() { ToastController::ShowAllianceHelpReceived(); }
    // 7 of 10; the wording of the mission comes from FindMissionDescription above.
    void ShowMission() { ToastController::ShowMissionProgress("slams", 7, 10); }
    void ShowUnlock() { ToastController::ShowSurvivorUnlocked("El Cometa", "wrestlers/comet-portrait"); }
    void ShowTip(Ref<SceneObject> target) {
        UIToolTipController::Config config{.tailDirection = UIToolTipController::TailDirection::Auto};
        UIToolTipController::Instance()->Show(*target, config, "Hits every rival and takes a fifth of their strength.");
    }
    void ShowCountdown(Ref<SceneObject> target) {
        UIToolTipController::Config config{.timeout = 5};
        // The end is counted from the server's time and not from the device's clock. It lies 90
        // seconds ahead, while the timeout of 5 is set apart from it.
        const DateTime end = QZUtils::ServerTimeUtc() + std::chrono::seconds(90);
        UIToolTipController::Instance()->Show(*target, config, "Double coins!", -1, end);
    }
    void ShowMenu(Ref<SceneObject> target) {
        using enum NewButtonContext::ButtonColor;
        // Opens at the position of the object that was tapped. "Visit" names no colour and keeps
        // the default, and "Promote" is disabled and so has no callback.
        Popups().ShowNewContext(target->GetTransform().GetPosition(),
                                {{"Challenge", Toast("Challenged."), Gold},
                                 {"Visit", Toast("Nobody home.")},
                                 {.title = "Promote", .disabled = true},
                                 {"Throw out", Toast("Over the top rope!"), Red}});
    }
    void ShowNotice() { Popups().ShowNotice({620, 0}, "Opens at level 12", 2); }
    void ShowBanner() { BannerController::CreateAndShowBanner(GetObject(), "Level up!", 1.2f); }

    // The two have different controller types: only the filter's keeps a flag for each entry,
    // which the click handler reads and flips.
    Ref<DropDownControllerScript> sorting;
    Ref<DropDownFilterControllerScript> filter;
};
COMPONENT(PopupsPage);
