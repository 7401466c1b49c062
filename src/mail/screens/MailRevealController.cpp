#include "engine/canvas/CanvasGroup.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/text/RichText.h"
#include "mail/MailManager.h"
#include "mail/SampleMail.h"
#include "mail/tiles/LetterView.h"
#include "profile/account/GRPlayerData.h"
#include "services/platform/ISupport.h"
#include "services/segmentation/GameSegmentationManager.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/Ramp.h"

namespace {

/// Shows the letter of its parameter "Mail" in full. From there the player leafs through the other letters of the same
/// mailbox, which slide in from the side.
class MailRevealController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, letter, PrevButton, NextButton, DeleteButton, ClaimButton, supportButton);
        ACTIONS(f, OnNext, OnPrev, OnClaim, OnDelete, OnClickSupport);
    }

    Routine PushRoutine(ScreenInfo info) override {
        ShowMail(info.Get<MailPtr>("Mail"));
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    void ShowMail(MailPtr mail) {
        letter->Show(mail);
        SetTitle(mail->IsFromPlayer() ? RichText::Escape(mail->GetTitle()) : mail->GetTitle());
        MailManager::Instance()->ReadMail(*mail);
        ShowButtons();
    }

    void ShowButtons() {
        const MailData& mail = *letter->GetMail();
        const bool hasNeighbours = MailManager::Instance()->GetNext(mail) != nullptr;
        PrevButton->SetActive(hasNeighbours);
        NextButton->SetActive(hasNeighbours);
        ClaimButton->SetActive(mail.HoldsReward());
        DeleteButton->SetActive(!mail.HoldsReward());
        supportButton->SetActive(mail.IsBanNotice() && Neighbour<ISupport>().IsOffered());
    }

    Routine SwapTo(MailPtr mail, float direction) {
        const InputLock::Hold lock;
        co_await Slide(0, -direction);
        ShowMail(mail);
        co_await Slide(direction, 0);
    }

    /// The letter moves between these places, in shares of the way on which it fades.
    Routine Slide(float from, float to) {
        constexpr float distance = 250;
        constexpr float seconds = 0.12f;
        const Callback<float> move(this, [this](float place) {
            letter->GetComponent<RectTransform>()->SetAnchoredPosition({place * distance, 0});
            letter->GetComponent<CanvasGroup>()->SetAlpha(1 - std::abs(place));
        });
        co_await Ramp(from, to, seconds, move);
    }

    Routine OnNext() { return Step(1); }
    Routine OnPrev() { return Step(-1); }
    Routine Step(int step) {
        const MailPtr next = MailManager::Instance()->GetNext(*letter->GetMail(), step);
        if (next) co_await SwapTo(next, static_cast<float>(step));
    }

    Routine OnClaim() {
        ClaimButton->SetActive(false);
        co_await letter->Claim();
        if (letter->GetMail()->mailbox.empty()) CloseScreen();
        ShowButtons();
    }

    Routine OnDelete() {
        const MailPtr mail = letter->GetMail();
        const MailPtr next = MailManager::Instance()->GetNext(*mail);
        const std::vector<MailPtr> deleted(1, mail);
        MailManager::Instance()->DeleteMails(deleted);
        if (!next) CloseScreen();
        if (next) co_await SwapTo(next, 1);
    }

    void OnClickSupport() {
        const GRPlayerData& player = GRPlayerData::Current();
        Neighbour<ISupport>().ShowQuestions({player.ID, player.Name, GameSegmentationManager::Instance().CSLabels});
    }

    Ref<LetterView> letter;
    Ref<SceneObject> PrevButton;
    Ref<SceneObject> NextButton;
    Ref<SceneObject> DeleteButton;
    Ref<SceneObject> ClaimButton;
    /// A banned player may ask why.
    Ref<SceneObject> supportButton;
};

ScreenInfo MakeMailRevealSample() {
    return ScreenInfo().Add("Mail", SampleMail::MakeLetters().at(1));
}

}  // namespace

SCREEN("frontEnd_mailReveal", MailRevealController, MakeMailRevealSample);
