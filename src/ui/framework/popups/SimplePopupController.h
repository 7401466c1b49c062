#pragma once

#include <deque>

#include "core/Singleton.h"
#include "engine/templates/TemplateRef.h"
#include "resources/loading/IAlertService.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/menus/MenuType.h"
#include "ui/framework/overlays/ContextMenu.h"
#include "ui/framework/popups/PopupData.h"

class ModalPopupView;
class TimedNotice;

/// Shows the scene's modal popups one at a time, by priority and then in the order in which they were asked for. A
/// button's callback runs once the popup has gone and the next one is on its way. docs/popups.md has the states.
///
/// New code needs three operations: `ShowMessage` to tell, `ShowPrompt` to ask, and `ShowServerErrorMessage` for a
/// refused request. The store asks before currency is spent. Anything with a layout of its own is a
/// `PopupContentScreen`.
class SimplePopupController : public Singleton<SimplePopupController>, public IAlertService {
public:
    /// A handle names a popup for `RemovePopup`.
    using Handle = std::weak_ptr<const PopupData>;

    void Describe(Fields& f) override;
    void OnFirstFrame() override;
    void OnFrame() override;
    /// Drops all popups; none of their callbacks runs.
    void OnDisable() override;

    Handle ShowMessage(PopupData popup) { return Show(PopupType::Message, std::move(popup)); }
    Handle ShowMessage(std::string title, std::string body, PopupButtonCallback callback = {});
    /// Shows a message like `ShowMessage`, but not before the next frame.
    Handle QueueMessage(PopupData popup);
    Handle ShowPrompt(PopupData popup) { return Show(PopupType::Prompt, std::move(popup)); }
    Handle ShowPrompt(std::string title, std::string body, PopupButtonCallback yes, PopupButtonCallback no = {});
    Handle ShowInput(PopupData popup) { return Show(PopupType::Input, std::move(popup)); }
    Handle ShowInputNoCancel(PopupData popup) { return Show(PopupType::InputNoCancel, std::move(popup)); }
    Handle ShowWarning(PopupData popup) { return Show(PopupType::Warning, std::move(popup)); }
    /// Removes a popup without running any of its callbacks. Returns false if it is neither shown nor waiting.
    bool RemovePopup(const Handle& handle);

    /// The service is active until the last popup has faded out.
    bool IsActive() const { return state != State::Free; }
    /// This is true only while a popup plays its intro.
    bool IsShowing() const { return state == State::Showing; }
    /// Returns null while no popup is shown.
    const PopupData* GetCurrentPopupData() const { return current.get(); }
    PopupPriority GetPopupPriority() const { return current ? current->priority : PopupPriority::None; }
    /// These two return what stood in the fields of the input popup that was answered last.
    const std::string& GetInputValue() const { return inputValue; }
    const std::string& GetSecondaryInputValue() const { return secondaryInputValue; }

    void OnClickYes();
    void OnClickNo() { Dismiss(&PopupData::negativeCallback); }
    void OnClickClose() { Dismiss(&PopupData::closeCallback); }
    /// While it is locked, the positive button only tells why `menu` is locked; `None` keeps the menu of the last call.
    /// An error popup that appears meanwhile can still be answered.
    void LockOKButton(bool isLocked, MenuType menu = MenuType::None);
    /// Frees the popup's buttons from the tutorial's lock.
    void RemoveTutorialObjects();
    static void PlayErrorSound();

    // SimplePopupController.Presets.cpp
    void ShowServerErrorMessage(std::string title, std::string body, PopupButtonCallback callback = {},
                                std::string buttonText = "!!BUTTON_RETURN");
    void ShowAlert(std::string title, std::string body, std::string buttonText, Completion closed) override;
    void ShowBlockChatPrompt(PopupButtonCallback block, PopupButtonCallback report);
    void ShowMessageAfterTutorial(std::string title, std::string body, bool playErrorSound,
                                  PopupButtonCallback callback = {});
    void ShowPromptAfterTutorial(std::string title, std::string body, PopupButtonCallback yes,
                                 PopupButtonCallback no = {});

    // These three do not wait in the queue. The menus open at a world position, the notice at a screen point.
    void ShowContext(Vec3 position, NewButtonContext first, NewButtonContext second);
    void ShowNewContext(Vec3 position, std::vector<NewButtonContext> entries);
    void ShowNotice(Vec2 screenPoint, std::string_view text, float seconds);

private:
    enum class State { Free, Showing, Shown, Hiding };
    using Record = std::shared_ptr<PopupData>;

    Handle Show(PopupType type, PopupData popup);
    Handle Enqueue(PopupType type, PopupData popup);
    bool IsShowingError() const { return GetPopupPriority() == PopupPriority::ServerError; }
    void RaisePopUp();
    Routine RaiseNextFrame();
    void Present(Record popup);
    Routine Appear();
    /// A null `choice` closes the popup without a callback.
    void Dismiss(PopupButtonCallback PopupData::*choice);
    Routine Disappear(PopupButtonCallback chosen);
    void FreeFrame();
    void CreateView();
    void SetTakesBackKey(bool takes);
    void ProcessBackButton();
    void OfferToQuit();

    Routine ShowAfterTutorial(PopupType type, PopupData popup, bool playErrorSound);

    TemplateRef<ModalPopupView> viewTemplate;
    Ref<ContextMenu> contextMenu;
    Ref<TimedNotice> notice;

    /// The view is created for the first popup.
    Ref<ModalPopupView> view;
    State state = State::Free;
    /// This is null exactly while the state is `Free`.
    Record current;
    std::deque<Record> waiting;
    RoutineHandle appearing;
    std::optional<InputLock::Bypass> bypass;
    std::string inputValue;
    std::string secondaryInputValue;
    bool isOKButtonLocked = false;
    MenuType lockedMenu = MenuType::None;
};
