#include "engine/templates/Fields.h"
#include "mail/MailManager.h"
#include "mail/SampleMail.h"
#include "mail/tiles/LetterView.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Opens the letter of its parameter "Mail", out of which the player takes the rewards.
class MailClaimController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, letter, claimButton, deleteButton);
        ACTIONS(f, OnClickClaimRewards, OnClickDelete);
    }

    Routine PushRoutine(ScreenInfo info) override {
        const auto mail = info.Get<MailPtr>("Mail");
        letter->Show(mail);
        titleString = mail->GetTitle();
        MailManager::Instance()->ReadMail(*mail);
        ShowButtons();
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    void ShowButtons() {
        const bool holdsReward = letter->GetMail()->HoldsReward();
        claimButton->SetActive(holdsReward);
        deleteButton->SetActive(!holdsReward);
    }

    Routine OnClickClaimRewards() {
        claimButton->SetActive(false);
        co_await letter->Claim();
        if (letter->GetMail()->mailbox.empty()) CloseScreen();
        ShowButtons();
    }

    void OnClickDelete() {
        MailManager::Instance()->DeleteMails({letter->GetMail()});
        CloseScreen();
    }

    Ref<LetterView> letter;
    Ref<SceneObject> claimButton;
    Ref<SceneObject> deleteButton;
};

ScreenInfo MakeMailClaimSample() {
    return ScreenInfo().Add("Mail", SampleMail::MakeLetters().front());
}

}  // namespace

SCREEN("frontend_mail_claim", MailClaimController, MakeMailClaimSample);
