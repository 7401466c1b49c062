/*
 * Asks through the popup controller whether to quit, with leaving on the negative button. The
 * positive and the close button have no callback, so they merely close the popup.
 */
#include "ui/framework/popups/QuitQuestion.h"

#include "engine/app/Application.h"
#include "ui/framework/popups/SimplePopupController.h"

void AskToQuit() {
    SimplePopupController::Instance()->ShowPrompt({.title = "!!QUIT_GAME_TITLE",
                                                   .body = "!!QUIT_GAME_MESSAGE",
                                                   .negativeCallback = Application::Quit,
                                                   .buttonText = "!!QUIT_GAME_STAY",
                                                   .noButtonText = "!!QUIT_GAME_LEAVE",
                                                   .showClose = true});
}
