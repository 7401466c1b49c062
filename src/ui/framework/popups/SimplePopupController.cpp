/*
 * Runs the modal popups as a state machine over a single view that is reused. Requests enter the
 * waiting queue through Enqueue; RaisePopUp picks the strongest and gives it to Present, which
 * starts Appear. An answer goes through Dismiss to Disappear, which plays the outro, frees the
 * frame, raises the next popup and runs the chosen callback last. A stronger popup may displace
 * the current one, which then returns to the queue with its typed texts.
 */
#include "ui/framework/popups/SimplePopupController.h"

#include "engine/templates/Fields.h"
#include "engine/widgets/Button.h"
#include "resources/audio/QelSoundPlayer.h"
#include "ui/framework/input/BackButtonManager.h"
#include "ui/framework/menus/IBottomBar.h"
#include "ui/framework/overlays/TimedNotice.h"
#include "ui/framework/popups/ModalPopupView.h"
#include "ui/framework/popups/PopupFrameController.h"
#include "ui/framework/popups/PopupNeighbours.h"
#include "ui/framework/popups/QuitQuestion.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(SimplePopupController);

namespace {

/// A popup that cannot be cancelled is not answered by a tap that was meant for something else.
constexpr double noCancelLockSeconds = 1;

}  // namespace

void SimplePopupController::Describe(Fields& f) {
    Singleton::Describe(f);
    FIELDS(f, viewTemplate, contextMenu, notice);
}

void SimplePopupController::OnFirstFrame() {
    if (const auto backKey = BackButtonManager::Instance()) {
        backKey->nothingToGoBackFrom.Connect(this, &SimplePopupController::OfferToQuit);
    }
}

void SimplePopupController::OnFrame() {
    if (state != State::Shown) return;
    SetTakesBackKey(true);  // also from a screen that has opened below
    // A popup that was switched off from outside counts as gone: no callback runs, and the next
    // one gets its turn.
    if (view->IsActiveAndEnabled()) return;
    FreeFrame();  // something else has switched the popup off
    RaisePopUp();
}

void SimplePopupController::OnDisable() {
    // This also drops the callback that a running Disappear still holds, and the popups that wait
    // for a tutorial to end.
    StopAllRoutines();
    waiting.clear();
    FreeFrame();
}

auto SimplePopupController::ShowMessage(std::string title, std::string body, PopupButtonCallback callback) -> Handle {
    return ShowMessage({.title = std::move(title), .body = std::move(body), .positiveCallback = std::move(callback)});
}

auto SimplePopupController::ShowPrompt(std::string title, std::string body, PopupButtonCallback yes,
                                       PopupButtonCallback no) -> Handle {
    return ShowPrompt({.title = std::move(title),
                       .body = std::move(body),
                       .positiveCallback = std::move(yes),
                       .negativeCallback = std::move(no)});
}

auto SimplePopupController::QueueMessage(PopupData popup) -> Handle {
    // The popup joins the queue at once, so its handle can be used right away; only the raising is
    // put off.
    StartRoutine(RaiseNextFrame());
    return Enqueue(PopupType::Message, std::move(popup));
}

Routine SimplePopupController::RaiseNextFrame() {
    co_await NextFrame();
    RaisePopUp();
}

auto SimplePopupController::Show(PopupType type, PopupData popup) -> Handle {
    const Handle handle = Enqueue(type, std::move(popup));
    RaisePopUp();
    return handle;
}

auto SimplePopupController::Enqueue(PopupType type, PopupData popup) -> Handle {
    // RaisePopUp demands a priority above that of the current popup, which is None when there is
    // none. A popup with None could therefore never appear and would stay in the queue for good.
    if (popup.priority == PopupPriority::None || !IsActiveAndEnabled()) return {};
    popup.type = type;
    return waiting.emplace_back(std::make_shared<PopupData>(std::move(popup)));
}

bool SimplePopupController::RemovePopup(const Handle& handle) {
    const auto popup = handle.lock();
    // An expired handle locks to null. The queue holds no nulls, so nothing is erased and the
    // result is false.
    if (!popup || popup != current) return std::erase(waiting, popup) > 0;
    Dismiss(nullptr);
    return true;
}

// An answered popup leaves first: its end raises the next one.
void SimplePopupController::RaisePopUp() {
    if (state == State::Hiding) return;
    // Of several equal maxima this finds the first, which keeps the order of the requests. The
    // comparison below lets an equal priority wait instead of displacing the current popup.
    const auto next = std::ranges::max_element(waiting, {}, &PopupData::priority);
    if (next == waiting.end() || (*next)->priority <= GetPopupPriority()) return;
    const Record popup = *next;
    waiting.erase(next);
    if (current) {
        view->KeepTypedTexts(*current);
        // It goes to the front to stay ahead of its equals. If A is shown, B waits with the same
        // priority and a stronger C arrives, the queue becomes A, B, and A returns after C.
        waiting.push_front(current);
    }
    Present(popup);
}

void SimplePopupController::Present(Record popup) {
    if (!view) CreateView();
    current = std::move(popup);
    view->GetObject().SetActive(true);
    view->Populate(*current);
    bypass.reset();
    SetTakesBackKey(true);
    // A displaced popup may still be in its intro. Its routine would otherwise set the state to
    // Shown while the new popup is only appearing.
    appearing.Stop();
    appearing = StartRoutine(Appear());
}

Routine SimplePopupController::Appear() {
    state = State::Showing;
    const PopupFrameController& frame = view->GetFrame();
    const Ref<UITweenController> show = frame.showPopupTween;
    show->Play();
    if (current->type == PopupType::InputNoCancel) {
        // The lock lasts to the end of this block, so it covers the whole wait and the focusing of
        // the field.
        const InputLock::Hold lock;
        co_await RealSeconds(noCancelLockSeconds);
        view->FocusFirstField();
    } else {
        co_await NextFrame();  // the tween's lock ends what a finger is doing below
        // A popup without text fields can be answered during its intro, as Dismiss accepts the
        // state Showing.
        if (!current->TakesText()) bypass.emplace();
        co_await Until([show] { return !show->IsPlaying(); });
        if (current->TakesText()) view->FocusFirstField();
    }
    state = State::Shown;
}

void SimplePopupController::OnClickYes() {
    // The popup stays open after a locked click. A lock for which no menu was ever named does not
    // hold the button.
    if (isOKButtonLocked && lockedMenu != MenuType::None && !IsShowingError()) {
        return Neighbour<IBottomBar>().HandleOnClickLockedMenu(lockedMenu);
    }
    Dismiss(&PopupData::positiveCallback);
}

void SimplePopupController::Dismiss(PopupButtonCallback PopupData::*choice) {
    // A second click during the outro ends here, so one popup runs at most one callback.
    if (state == State::Free || state == State::Hiding) return;
    state = State::Hiding;
    appearing.Stop();
    bypass.reset();
    // Answering an ordinary popup ends the lock, since true and false give false. Answering a
    // server error leaves it as it was, for the popup below.
    isOKButtonLocked &= IsShowingError();
    if (current->TakesText()) {
        view->KeepTypedTexts(*current);
        inputValue = current->primaryInputConfig.defaultText;
        secondaryInputValue = current->secondaryInputConfig.value_or(InputFieldConfig()).defaultText;
    }
    // The callback travels by value, because FreeFrame lets go of the record before it runs.
    StartRoutine(Disappear(choice ? std::invoke(choice, *current) : nullptr));
}

Routine SimplePopupController::Disappear(PopupButtonCallback chosen) {
    co_await view->GetFrame().hidePopupTween->PlayAndWait();
    // The frame must be free first, as RaisePopUp does nothing while the state is Hiding. The
    // callback comes last, so a popup that it asks for has to compete with the one just raised.
    FreeFrame();
    RaisePopUp();
    if (chosen) chosen();
}

void SimplePopupController::FreeFrame() {
    state = State::Free;
    current.reset();
    bypass.reset();
    SetTakesBackKey(false);
    if (view) view->GetObject().SetActive(false);
}

void SimplePopupController::CreateView() {
    view = viewTemplate.Instantiate(GetObject());
    view->confirmed.Connect(this, &SimplePopupController::OnClickYes);
    view->toggled.Connect(this, [this](bool isOn) {
        if (current->toggleCallback) current->toggleCallback(isOn);
    });
    PopupFrameController& frame = view->GetFrame();
    frame.onClickYes = frame.onClickOK = frame.onClickPurchase = {this, &SimplePopupController::OnClickYes};
    frame.onClickNo = {this, &SimplePopupController::OnClickNo};
    frame.onClickClose = {this, &SimplePopupController::OnClickClose};
}

void SimplePopupController::SetTakesBackKey(bool takes) {
    BackButtonManager::SetTakesBackKey({this, &SimplePopupController::ProcessBackButton}, takes);
}

// A popup that ignores the key also keeps it from the screen below.
void SimplePopupController::ProcessBackButton() {
    if (state != State::Shown || current->ignoreBackButton || current->type == PopupType::InputNoCancel) return;
    // A visible close button takes precedence. Without it, the key confirms a popup with one
    // button, or one with a visible yes button over the open pause menu; otherwise it means "no".
    if (view->GetFrame().buttonClose->IsActiveAndEnabled()) return OnClickClose();
    const bool confirms =
        Neighbour<IBattlePause>().IsPauseMenuOpen() && view->GetFrame().buttonYes->IsActiveAndEnabled();
    if (current->HasOneButton() || confirms) return OnClickYes();
    OnClickNo();
}

void SimplePopupController::OfferToQuit() {
    if (HasNeighbour<IBattlePause>()) return Neighbour<IBattlePause>().OnClickSettingsButton();
    AskToQuit();
}

void SimplePopupController::LockOKButton(bool isLocked, MenuType menu) {
    isOKButtonLocked = isLocked;
    if (menu != MenuType::None) lockedMenu = menu;
}

void SimplePopupController::RemoveTutorialObjects() {
    if (!view) return;
    const PopupFrameController& frame = view->GetFrame();
    InputLock::UnlockButtonInput({frame.buttonYes->GetObject(), frame.buttonNo->GetObject(),
                                  frame.buttonOK->GetObject(), frame.buttonPurchase->GetObject()});
}

void SimplePopupController::PlayErrorSound() {
    if (const auto player = QelSoundPlayer::Instance()) player->PlayErrorSound();
}

void SimplePopupController::ShowContext(Vec3 position, NewButtonContext first, NewButtonContext second) {
    contextMenu->Show(position, {std::move(first), std::move(second)}, ContextMenu::Acts::AtOnce);
}

void SimplePopupController::ShowNewContext(Vec3 position, std::vector<NewButtonContext> entries) {
    contextMenu->Show(position, std::move(entries), ContextMenu::Acts::WhenHidden);
}

void SimplePopupController::ShowNotice(Vec2 screenPoint, std::string_view text, float seconds) {
    notice->Show(screenPoint, text, seconds);
}
