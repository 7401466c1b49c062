#include "app/session/SessionManager.h"
#include "core/platform/Platform.h"
#include "engine/routines/PlayersAnswer.h"
#include "engine/scene/Component.h"
#include "engine/scene/ComponentClass.h"
#include "engine/storage/Preferences.h"
#include "net/transport/JVServer.h"
#include "profile/PlayerInfoScript.h"
#include "services/accounts/SocialAccount.h"
#include "services/analytics/CommonEvents.h"
#include "services/platform/IAgeGate.h"
#include "services/platform/IPlatformIdentity.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/scenes/SceneFlowManager.h"
#include "ui/framework/screens/UIManager.h"

namespace {

constexpr std::string_view aliasKey = "socialAlias";
constexpr std::string_view usesGamesServiceKey = "usesGamesService";

// Of these questions, "yes" is done and "no" is failed. Closing the first one drops it.

void AskWhichPlayer(Completion loadsLinkedPlayer) {
    SimplePopupController::Instance()->ShowPrompt(
        {.title = "!!FB_SETTINGS_LINKED",
         .body = "!!FB_SETTINGS_LINKED_DESC",
         .positiveCallback = loadsLinkedPlayer,
         .negativeCallback = [loadsLinkedPlayer] { loadsLinkedPlayer.Fail(); },
         .buttonText = "!!LOAD_DATA",
         .noButtonText = "!!OVERRIDE_DATA",
         .showClose = true});
}

void ConfirmLoading(Completion confirmed) {
    SimplePopupController::Instance()->ShowPrompt("!!LOAD_DATA_TITLE", "!!LOAD_DATA_DESC", confirmed);
}

void ConfirmKeeping(Completion confirmed) {
    SimplePopupController::Instance()->ShowPrompt("!!OVERRIDE_DATA_TITLE", "!!OVERRIDE_DATA_DESC", confirmed);
}

/// Stands in for the platform's services on a desktop: the sign-in with an invented account, and a games service that
/// takes everybody. There is no advertising id.
///
/// An alias only ever adds a way to a player. The device's own name for its player stays as it is, so whoever signs out
/// is back with that player.
class LocalIdentity : public Component, public IPlatformIdentity {
public:
    bool HasSocialNetwork() const override { return true; }
    std::string GetSocialIdToken() const override { return Preferences::GetString(aliasKey); }

    void Link() override {
        if (linking.IsActive()) return;
        const Callback<std::string> chosen(this, [this](std::string alias) { linking = StartRoutine(LinkTo(alias)); });
        UIManager::Instance()->QueuePush("frontEnd_signIn", ScreenInfo().Add("Chosen", chosen));
    }
    void Unlink(Completion unlinked) override {
        if (!linking.IsActive()) linking = StartRoutine(TakeApart(std::move(unlinked)));
    }
    void Logout() override { Preferences::DeleteKey(aliasKey); }

    bool HasGamesService() const override { return true; }
    bool IsSignedIn() const override { return Preferences::GetInt(usesGamesServiceKey, 1) == 1; }
    void SignIn() override { Preferences::SetInt(usesGamesServiceKey, 1); }
    void SignOut() override { Preferences::SetInt(usesGamesServiceKey, 0); }
    void ShowAchievements() override { UIManager::Instance()->QueuePush("frontEnd_achievements"); }
    /// Nobody is told of a player who is too young or has not given his age.
    std::string GetPlatformID() const override {
        const IAgeGate& age = Neighbour<IAgeGate>();
        const bool isProtected = !age.PlayerAgeStatusSetYet() || age.IsPlayerUnderage();
        return IsSignedIn() && !isProtected ? Platform::GetDeviceToken() : "";
    }

private:
    static void SignInWith(std::string_view alias) {
        Preferences::SetString(aliasKey, alias);
        Preferences::Save();
        Analytics::TrackConnect(alias.starts_with("fb_") ? Analytics::ConnectionType::Social
                                                         : Analytics::ConnectionType::PlatformId);
    }

    /// The device signs in last, when the server has agreed to everything.
    Routine LinkTo(std::string alias) {
        const auto check = MakeOp(CheckAuthRequest{alias});
        co_await check->SendAndBlock();
        if (!check->succeeded) co_return;
        const bool isOwn = check->reply.userId == SessionManager::PlayerID();
        if (!isOwn && !check->reply.isNew) {
            Outcome choice = Outcome::Dropped;
            co_await PlayersAnswer(AskWhichPlayer, &choice);
            if (choice == Outcome::Dropped) co_return;
            const bool loadsLinkedPlayer = choice == Outcome::Done;
            co_await PlayersAnswer(loadsLinkedPlayer ? ConfirmLoading : ConfirmKeeping, &choice);
            if (choice != Outcome::Done) co_return;
            if (loadsLinkedPlayer) {
                SignInWith(alias);
                SceneFlowManager::ReloadGame();
                co_return;
            }
        }
        if (!isOwn) {
            const ServerOp connect = check->reply.isNew ? JVAuth::AuthSocial(alias) : JVAuth::RemapAuthSocial(alias);
            co_await connect->SendAndBlock();
            if (!connect->succeeded) co_return;
        }
        SignInWith(alias);
        GRPlayerData::Current().UsingSocial = true;
        PlayerInfoScript::SaveGR();
        SimplePopupController::Instance()->ShowMessage("!!ACCOUNT_LINKED", "!!ACCOUNT_LINKED_DESC");
    }

    /// The server refuses if the account leads to another player by now. Signing out is right then, too.
    Routine TakeApart(Completion unlinked) {
        const auto disconnect = MakeOp(DisconnectAuthRequest{GetSocialIdToken()});
        disconnect->tellsRefusal = false;
        co_await disconnect->SendAndBlock();
        Logout();
        unlinked.Done();
        if (disconnect->reply.userId != SessionManager::PlayerID()) SceneFlowManager::ReloadGame();
    }

    RoutineHandle linking;
};
COMPONENT(LocalIdentity);

}  // namespace
