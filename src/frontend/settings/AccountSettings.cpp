/*
 * Shows which accounts are signed in by reading the platform's state in each frame and touching
 * the plates only when it has changed. Button handlers merely start a sign-in or sign-out and
 * never update the plates themselves; the next changed reading does that. The social network and
 * the games service are tracked side by side in one status, so a change in either refreshes both
 * groups and the account plate.
 */
#include "core/gates/FeatureSwitches.h"
#include "core/params/MiscParams.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "profile/PlayerInfoScript.h"
#include "services/accounts/SocialAccount.h"
#include "services/accounts/SocialPortraits.h"
#include "services/platform/IAgeGate.h"
#include "services/platform/IPlatformIdentity.h"
#include "ui/framework/popups/SimplePopupController.h"

namespace {

IPlatformIdentity& Identity() {
    return Neighbour<IPlatformIdentity>();
}

/// The plates of the settings that sign in to the social network and to the platform's games service. A sign-in ends
/// outside the game, so they look at it in every frame. A platform without such a service shows none of its plates.
class AccountSettings : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, socialLogin, socialLogout, gamesSignIn, gamesSignOut, achievements);
        FIELDS(f, account, accountPortrait, accountName);
        ACTIONS(f, OnClickSocialLogin, OnClickSocialLogout, OnClickGamesService, OnClickAchievements);
    }

    void OnEnable() override {
        // Whether the buttons can be pressed is settled once per opening, while their visibility
        // follows the status.
        socialLogin->SetInteractable(MiscParams::AllowSocialConnect());
        socialLogout->SetInteractable(MiscParams::AllowSocialConnect());
        // The plates are brought up to date at once instead of showing the template's state until
        // the next frame.
        OnFrame();
    }

    void OnFrame() override {
        const Status status = ReadStatus();
        // The remembered status is empty at first and so differs from any reading, which makes the
        // first call set every plate.
        if (std::exchange(shown, status) == status) return;
        socialLogin->GetObject().SetActive(status.social == SignIn::Out);
        socialLogout->GetObject().SetActive(status.social == SignIn::In);
        gamesSignIn->SetActive(status.games == SignIn::Out);
        gamesSignOut->SetActive(status.games == SignIn::In);
        achievements->SetActive(status.games == SignIn::In);
        ShowAccount();
    }

private:
    // NotOffered matches neither test in OnFrame, so both the sign-in and the sign-out plate stay
    // hidden.
    enum class SignIn { NotOffered, Out, In };
    struct Status {
        SignIn social = SignIn::NotOffered;
        SignIn games = SignIn::NotOffered;

        bool operator==(const Status&) const = default;
    };

    static Status ReadStatus() {
        const IPlatformIdentity& identity = Identity();
        // The age lock counts only while its feature switch is on, and it affects the social
        // network alone, not the games service.
        const bool isTooYoung = FeatureSwitches::AgeGate_Active() && Neighbour<IAgeGate>().IsSocialNetworkLocked();
        Status status;
        if (identity.HasSocialNetwork() && !isTooYoung)
            status.social = identity.GetSocialIdToken().empty() ? SignIn::Out : SignIn::In;
        if (identity.HasGamesService()) status.games = identity.IsSignedIn() ? SignIn::In : SignIn::Out;
        return status;
    }

    void ShowAccount() {
        const SocialAccount* signedIn = SocialAccount::Find(Identity().GetSocialIdToken());
        account->SetActive(signedIn != nullptr);
        // Without a matching account the plate is hidden, and its old name and portrait can stay.
        if (!signedIn) return;
        accountName->SetText(QelLocalization::Get(signedIn->name));
        const auto show = [this](SpritePtr portrait) { accountPortrait->SetSprite(portrait); };
        // The portrait is set through a callback, so the name can already be on show before the
        // picture is there.
        SocialPortraits::Instance()->Load(signedIn->portrait, {this, show});
    }

    // Being static, this needs nothing from the settings screen, which may have closed by the time
    // the answer comes.
    static void Unlink() {
        Identity().Unlink(Completion([](Outcome outcome) {
            // Any other outcome leaves the profile as it was, so it is not marked as unlinked
            // while the link still stands.
            if (outcome != Outcome::Done) return;
            GRPlayerData::Current().UsingSocial = false;
            PlayerInfoScript::SaveGR();
        }));
    }

    void OnClickSocialLogin() { Identity().Link(); }
    void OnClickSocialLogout() {
        SimplePopupController::Instance()->ShowPrompt("!!FB_SETTINGS_LOGOUT", "!!FB_SETTINGS_LOGOUT_DESC", Unlink);
    }
    // Both plates share this handler, and the state at the moment of the tap decides the
    // direction.
    void OnClickGamesService() { Identity().IsSignedIn() ? Identity().SignOut() : Identity().SignIn(); }
    void OnClickAchievements() { Identity().ShowAchievements(); }

    Ref<Button> socialLogin;
    Ref<Button> socialLogout;
    Ref<SceneObject> gamesSignIn;
    Ref<SceneObject> gamesSignOut;
    Ref<SceneObject> achievements;
    /// Who is signed in.
    Ref<SceneObject> account;
    Ref<Image> accountPortrait;
    Ref<Label> accountName;

    std::optional<Status> shown;
};
COMPONENT(AccountSettings);

}  // namespace
