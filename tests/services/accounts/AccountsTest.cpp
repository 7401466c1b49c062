#include "app/session/SessionManager.h"
#include "engine/storage/Preferences.h"
#include "profile/account/LoginIdentity.h"
#include "services/platform/IPlatformIdentity.h"
#include "support/LaunchTest.h"

namespace {

/// Two players: one was made here, and the other, whose account is Auntie Doris's, on a device before that.
class AccountsTest : public LaunchTest {
protected:
    AccountsTest() {
        Launch();
        AwaitArrival();
        doris = SessionManager::PlayerID();
        SignIn();
        Play("tap text:OK");
        Preferences::DeleteKey("socialAlias");
        LoginIdentity::GenerateNewPlayerName();
        Restart();
        own = SessionManager::PlayerID();
    }

    static void Restart() {
        Reload();
        AwaitArrival();
    }
    /// For what starts the game over by itself.
    void AwaitRestart(std::string_view script) {
        const Ref<SessionManager> old = SessionManager::Instance();
        Play(script);
        ASSERT_TRUE(RunUntil([old] { return !old && SessionManager::Instance(); }));
        AwaitArrival();
    }

    static IPlatformIdentity& Identity() { return Neighbour<IPlatformIdentity>(); }
    void SignIn() {
        Identity().Link();
        Play("tap \"list/text:Auntie Doris\" \n wait exists Modal");
    }

    std::string doris;
    std::string own;
};

TEST_F(AccountsTest, LoadingTheLinkedPlayerKeepsTheOwnOne) {
    ASSERT_NE(own, doris);
    SignIn();
    Play("tap \"text:The other one\"");
    AwaitRestart("tap text:Yes");
    EXPECT_EQ(SessionManager::PlayerID(), doris);

    Identity().Unlink({});
    AwaitRestart("");
    EXPECT_EQ(SessionManager::PlayerID(), own);
    SignIn();
    Play("wait exists \"text:The other one\"");
}

TEST_F(AccountsTest, WhoeverStopsHalfWayChangesNothing) {
    for (const char* refusal :
         {"tap buttonClose", "tap \"text:The other one\" \n tap text:No", "tap \"text:This one\" \n tap text:No"}) {
        SignIn();
        Play(refusal);
        Play("wait gone Modal \n wait 0.5");
        EXPECT_EQ(Identity().GetSocialIdToken(), "") << refusal;
    }
    Restart();
    EXPECT_EQ(SessionManager::PlayerID(), own);
}

TEST_F(AccountsTest, TheAccountThatWasTakenOverGoesBackWhenItIsUnlinked) {
    SignIn();
    Play(R"(tap "text:This one"
            server lose
            tap text:Yes
            tap text:Retry
            tap text:OK)");
    Restart();
    EXPECT_EQ(SessionManager::PlayerID(), own);

    Play("server lose");
    Identity().Unlink({});
    Play("tap text:Retry \n wait answered \n wait 1");
    EXPECT_EQ(SessionManager::PlayerID(), own);
    EXPECT_EQ(Identity().GetSocialIdToken(), "");
    SignIn();
    Play("tap \"text:The other one\"");
    AwaitRestart("tap text:Yes");
    EXPECT_EQ(SessionManager::PlayerID(), doris);
}

}  // namespace
