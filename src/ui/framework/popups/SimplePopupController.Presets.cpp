#include "ui/framework/popups/SimplePopupController.h"
#include "core/text/QelLocalization.h"
#include "core/util/Strings.h"
#include "ui/framework/menus/IBottomBar.h"
#include "ui/framework/popups/PopupNeighbours.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"

namespace {

struct Balance {
    int amount;
    std::string name;
};

Balance GetHardBalance() {
    return {Neighbour<IWallet>().GetHardCurrency(), QelLocalization::Get("!!CURRENCY_HARD")};
}

Balance GetSoftBalance() {
    return {Neighbour<IWallet>().GetSoftCurrency(), QelLocalization::Get("!!CURRENCY_SOFT")};
}

/// The message with the price in it, and below that what the player has.
std::string DescribePrice(std::string_view message, int cost, std::string_view balanceKey, const Balance& balance) {
    const std::string price = fmt::format("{} {}", cost, balance.name);
    return fmt::format("{}\n\n{}: {} {}", ReplaceAll(QelLocalization::Get(message), "<val1>", price),
                       QelLocalization::Get(balanceKey), balance.amount, balance.name);
}

PopupData OfferToPlay(std::string title, std::string body, std::string buttonText = "!!PLAY_GAME") {
    return {.title = std::move(title),
            .body = std::move(body),
            .positiveCallback = SimplePopupController::OpenPlayGame,
            .buttonText = std::move(buttonText),
            .noButtonText = "!!BUTTON_CANCEL"};
}

bool IsStoreOpen() {
    return Neighbour<IStoreEntrance>().IsStoreOpen();
}

}  // namespace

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

// This wait and the store's last as long as the player likes, so they are no matter for the log.
Routine SimplePopupController::ShowAfterTutorial(PopupType type, PopupData popup, bool playErrorSound) {
    while (Neighbour<ITutorial>().IsAnyTutorialActive()) co_await NextFrame();
    if (playErrorSound) PlayErrorSound();
    Show(type, std::move(popup));
}

void SimplePopupController::ShowHardCurrencyPurchasePrompt(HardCurrencyPurchase purchase) {
    const Balance balance = GetHardBalance();
    if (balance.amount >= purchase.cost) {
        ShowPrompt({.title = purchase.confirmTitle,
                    .body = DescribePrice(purchase.confirmMsg, purchase.cost, "!!YOU_HAVE", balance),
                    .positiveCallback = purchase.confirmCallback,
                    .buttonText = purchase.buttonYes,
                    .noButtonText = purchase.buttonNo,
                    .cost = PopupData::Cost{purchase.costCurrencyID, purchase.cost}});
    } else if (HasNeighbour<IStoreEntrance>()) {
        Neighbour<IStoreEntrance>().ShowCashPackOffer(purchase.cost - balance.amount, purchase.insufficientActionMsg,
                                                      purchase.confirmCallback, purchase.promptContext);
    } else {
        ShowNotEnoughHardCurrency("!!TOO_DEAR", purchase.cost, false, "!!TOO_DEAR_TITLE");
    }
}

void SimplePopupController::ShowSoftCurrencyPurchasePrompt(SoftCurrencyPurchase purchase) {
    const Balance balance = GetSoftBalance();
    if (balance.amount < purchase.cost) {
        return ShowNotEnoughSoftCurrency(purchase.insufficientString, purchase.cost, purchase.takeToStore,
                                         purchase.insufficientTitle);
    }
    ShowPrompt(purchase.confirmTitle, DescribePrice(purchase.confirmMsg, purchase.cost, "!!YOU_HAVE", balance),
               purchase.confirmCallback);
}

void SimplePopupController::ShowNotEnoughHardCurrency(std::string_view message, int cost, bool takeToBank,
                                                      std::string title) {
    ShowNotEnough({.title = std::move(title),
                   .body = DescribePrice(message, cost, "!!YOUR_BALANCE", GetHardBalance()),
                   .positiveCallback = OpenStoreToHardCurrency,
                   .buttonText = "!!BUY_HARD_CURRENCY"},
                  takeToBank);
}

void SimplePopupController::ShowNotEnoughSoftCurrency(std::string_view message, int cost, bool takeToBank,
                                                      std::string title) {
    ShowNotEnough({.title = std::move(title),
                   .body = DescribePrice(message, cost, "!!YOUR_BALANCE", GetSoftBalance()),
                   .positiveCallback = OpenStoreToSoftCurrency,
                   .buttonText = "!!BUY_SOFT_CURRENCY"},
                  takeToBank);
    PlayErrorSound();
}

void SimplePopupController::ShowNotEnough(PopupData offer, bool takeToBank) {
    if (takeToBank && HasNeighbour<IStoreEntrance>()) {
        offer.noButtonText = "!!BUTTON_CANCEL";
        ShowPrompt(std::move(offer));
    } else {
        ShowMessage(offer.title, offer.body);
    }
}

void SimplePopupController::ShowNotEnoughTokens(std::string_view message, int cost, int balance, std::string_view name,
                                                std::string title) {
    const std::string price = DescribePrice(message, cost, "!!YOUR_BALANCE", {balance, QelLocalization::Get(name)});
    ShowPrompt(OfferToPlay(std::move(title), price + "\n\n" + QelLocalization::Get("!!BEAT_LEVELS_FOR_TOKENS")));
}

void SimplePopupController::ShowNotEnoughLives() {
    ShowPrompt(OfferToPlay("Out of lives", "Out of lives"));
}

void SimplePopupController::ShowInfoPopup(std::string titleKey, std::string bodyKey) {
    ShowPrompt(OfferToPlay(std::move(titleKey), std::move(bodyKey), "!!PLAY_OK"));
}

void SimplePopupController::StartStorePurchaseObserverForCharacterActivate(int activatePromoteMode,
                                                                           std::string wrestlerID) {
    storePurchaseObserver.Stop();
    storePurchaseObserver = StartRoutine(ObserveStore(activatePromoteMode, std::move(wrestlerID)));
}

Routine SimplePopupController::ObserveStore(int activatePromoteMode, std::string wrestlerID) {
    while (!IsStoreOpen()) co_await NextFrame();
    while (IsStoreOpen()) co_await NextFrame();
    Neighbour<IWallet>().OfferIfAffordable(activatePromoteMode, wrestlerID);
}

void SimplePopupController::OpenStoreToHardCurrency() {
    Neighbour<IStoreEntrance>().ShowStore("Cash");
}

void SimplePopupController::OpenStoreToSoftCurrency() {
    Neighbour<IStoreEntrance>().ShowStore("Gold");
}

void SimplePopupController::OpenPlayGame() {
    const Ref<UIScreen> compendium = UIManager::Instance()->GetScreen("frontEnd_compendium");
    if (!compendium) return;
    ScreenInfo info = compendium->GetInfoParam();
    const std::function<void()> earlier = info.GetPopRoutineCallback();
    info.RemovePopRoutineCallback();
    info.AddPopRoutineCallback([earlier] {
        if (earlier) earlier();
        Neighbour<IBottomBar>().OnClickPlayButton();
    });
    compendium->CloseScreen();
}
