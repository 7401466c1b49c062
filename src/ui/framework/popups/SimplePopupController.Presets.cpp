/*
 * Fills in the popup data for recurring cases and passes it to the general functions. Server
 * errors get a priority of their own, and alerts are server errors under another signature. The
 * tutorial variants wait in a routine and enter the queue only afterwards.
 */
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/ITutorial.h"

void SimplePopupController::ShowServerErrorMessage(std::string title, std::string body, PopupButtonCallback callback,
                                                   std::string buttonText) {
    ShowMessage({.title = std::move(title),
                 .body = std::move(body),
                 .positiveCallback = std::move(callback),
                 .buttonText = std::move(buttonText),
                 .priority = PopupPriority::ServerError});
}

void SimplePopupController::ShowAlert(std::string title, std::string body, std::string buttonText, Completion closed) {
    ShowServerErrorMessage(std::move(title), std::move(body), std::move(closed), std::move(buttonText));
}

// Both plates act here, so the close button, which has no callback, is the way out that does
// neither.
void SimplePopupController::ShowBlockChatPrompt(PopupButtonCallback block, PopupButtonCallback report) {
    ShowPrompt({.positiveCallback = std::move(block),
                .negativeCallback = std::move(report),
                .buttonText = "!!BLOCK",
                .noButtonText = "!!REPORT",
                .showClose = true});
}

void SimplePopupController::ShowMessageAfterTutorial(std::string title, std::string body, bool playErrorSound,
                                                     PopupButtonCallback callback) {
    PopupData popup{.title = std::move(title), .body = std::move(body), .positiveCallback = std::move(callback)};
    // The popup is not in the queue while the routine waits, so there is no handle to return and
    // RemovePopup cannot reach it. Disabling the controller ends the wait and drops the popup.
    StartRoutine(ShowAfterTutorial(PopupType::Message, std::move(popup), playErrorSound));
}

void SimplePopupController::ShowPromptAfterTutorial(std::string title, std::string body, PopupButtonCallback yes,
                                                    PopupButtonCallback no) {
    PopupData popup{.title = std::move(title),
                    .body = std::move(body),
                    .positiveCallback = std::move(yes),
                    .negativeCallback = std::move(no)};
    StartRoutine(ShowAfterTutorial(PopupType::Prompt, std::move(popup), false));
}

// This wait lasts as long as the player likes, so it is no matter for the log.
Routine SimplePopupController::ShowAfterTutorial(PopupType type, PopupData popup, bool playErrorSound) {
    while (Neighbour<ITutorial>().IsAnyTutorialActive()) co_await NextFrame();
    // The sound belongs to the end of the wait, not to the request.
    if (playErrorSound) PlayErrorSound();
    Show(type, std::move(popup));
}
