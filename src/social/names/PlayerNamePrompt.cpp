/*
 * Asks a nameless player for a name in a popup and stores what the server accepts. Require answers
 * at once if a name is stored, and otherwise queues the popup and hands it the completion. Each
 * confirmation trims the text, looks for a bad word and sends the name. Success saves it, closes
 * the popup and lets GoOn answer, while a refusal leaves the popup open for another try. Set sends
 * a name without the popup and without its word check.
 */
#include "core/events/QelDebug.h"
#include "core/text/FillText.h"
#include "core/text/PlayerText.h"
#include "core/text/ProfanityFilterData.h"
#include "core/text/QelLocalization.h"
#include "engine/base/WhenDone.h"
#include "engine/routines/Waits.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/InputField.h"
#include "net/api/YKMultiplayer.h"
#include "net/protocol/PlayerNameRecords.h"
#include "net/transport/QZServerOp.h"
#include "profile/PlayerInfoScript.h"
#include "social/names/PlayerName.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/widgets/SubmitInputField.h"

namespace {

/// For a name that the server has accepted.
void TakePlayerName(const std::string& name) {
    // Require tests MultiplayerPlayerName, so filling it here is what keeps the player from being
    // asked again.
    GRPlayerData::Current().MultiplayerPlayerName = GRPlayerData::Current().Name = name;
    PlayerInfoScript::SaveGR();
}

/// No menu opens before the prompt has left.
Routine GoOn(Completion named) {
    // Both conditions must hold in the same check: the popup is no longer found, and no transition
    // is running.
    co_await Until([] {
        const Ref<UIManager> screens = UIManager::Instance();
        return !screens->GetScreen("frontend_playernameprompt") && screens->IsScreenTransitionIdle();
    });
    named.Done();
}

/// Asks for the player's name until the server accepts one, and then completes its parameter "infoCallback".
class PlayerNamePrompt : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, NameField, confirmButton);
        ACTIONS(f, OnClickConfirm);
    }

    Routine PushRoutine(ScreenInfo info) override {
        named = info.TryGet<Completion>("infoCallback");
        NameField->validator = PlayerText::KeepAllowed;
        // Finishing on the keyboard takes the same path as a tap on the button, with the same
        // checks.
        NameField->GetComponent<SubmitInputField>()->onKeyboardDone.Connect(this,
                                                                            [this] { StartRoutine(OnClickConfirm()); });
        NameField->SetCharacterLimit(SetPlayerNameRequest::longestName);
        NameField->onValueChanged.Connect(this, &PlayerNamePrompt::OnPlayerNameChanged);
        // Called once by hand, so that the button matches the text the field holds before the
        // player's first change.
        OnPlayerNameChanged(NameField->GetText());
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    void OnPlayerNameChanged(const std::string& text) { confirmButton->SetInteractable(!Trim(text).empty()); }

    Routine OnClickConfirm() {
        const std::string name(Trim(NameField->GetText()));
        // The keyboard can submit while the button is disabled, so an empty name must be caught
        // here too.
        if (name.empty() || RefuseRudeName(name)) co_return;
        const auto op = MakeOp(SetPlayerNameRequest{.name = name});
        op->tellsRefusal = false;
        co_await op->SendAndBlock();
        if (op->succeeded) {
            TakePlayerName(name);
            CloseScreen();
            // The UIManager runs this wait, because it has to outlast the screen that is closing.
            UIManager::Instance()->StartRoutine(GoOn(named));
        } else if (op->errorCode == ErrorCode::NameTaken || op->errorCode == ErrorCode::NameTakenButLike) {
            // Without a reply the suggestion stays empty, and the plain message is shown. A
            // suggestion is put into the field but not sent: the player has to confirm it.
            const auto* reply = YKMultiplayer::Instance()->GetMessageResponse(SetPlayerNameRequest::Reply::type);
            const std::string suggestion = reply ? reply->Read<SetPlayerNameRequest::Reply>().suggestion : "";
            ShowToolTip(
                QelLocalization::Get(suggestion.empty() ? "!!NAME_TAKEN_MESSAGE" : "!!NAME_TAKEN_MESSAGE_DEFER"));
            if (!suggestion.empty()) NameField->SetText(suggestion);
        } else if (op->errorCode != 0) {
            ShowToolTip(QelLocalization::Get("!!ERR_INVALID_NAME_BODY"));
        }
    }

    bool RefuseRudeName(const std::string& name) {
        const std::string word = ProfanityFilterDataManager::Instance().GetProfanityWord(name);
        if (word.empty()) return false;
        ShowToolTip(FillText("!!USER_NAME_WARNING", {{"word", word}}));
        QelDebug::LogCriticalError("A player's name was refused because of a bad word");
        return true;
    }

    void ShowToolTip(const std::string& text) {
        SimplePopupController::PlayErrorSound();
        ToolTip::Show(NameField->GetObject(), text);
    }

    Ref<InputField> NameField;
    Ref<Button> confirmButton;

    Completion named;
};

}  // namespace

SCREEN("frontend_playernameprompt", PlayerNamePrompt);

void PlayerName::Require(Completion named) {
    if (!GRPlayerData::Current().MultiplayerPlayerName.empty()) return named.Done();
    UIManager::Instance()->QueuePush("frontend_playernameprompt", ScreenInfo().Add("infoCallback", std::move(named)));
}

void PlayerName::Set(const std::string& name) {
    // The name is captured by copy, since the answer can come after the caller's string is gone.
    MakeOp(SetPlayerNameRequest{.name = name}, WhenDone([name] { TakePlayerName(name); }))->ExecuteQuietly();
}
