#include "core/language/Language.h"
#include "core/time/ServerClock.h"
#include "net/api/ServerCallNode.h"
#include "net/api/YKMultiplayer.h"
#include "net/protocol/InventoryRecords.h"
#include "net/transport/JVServer.h"
#include "net/transport/Session.h"
#include "net/transport/WebCall.h"
#include "support/LogCapture.h"
#include "support/OnlineTest.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/notices/GameNoticeManager.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"

using testing::ElementsAre;

namespace {

struct BellMessage {
    static constexpr MessageType type = "90001";
    int rings = 0;

    void Describe(WireFields& f) { f("rings", rings); }
};

/// The server answers it without its message, unless it is told to pretend.
struct BellRequest : UpdateChatRequest {
    using Reply = BellMessage;
};

struct BellCountRequest : BellRequest {
    static constexpr bool isQuery = true;
};

/// Its reply only confirms it.
struct GongRequest : UpdateChatRequest {
    struct Reply {
        static constexpr MessageType type = "90003";
    };
};

std::vector<std::string> heard;

void OnBell(const BellMessage& message) {
    heard.push_back(fmt::format("{} rings", message.rings));
}
MESSAGE_HANDLER(OnBell);

void OnBellRefused(const YKMessageResponse& message) {
    heard.push_back(fmt::format("refused {}", message.errorCode));
}
REFUSAL_HANDLER(BellMessage, OnBellRefused);

void OnGong(const GongRequest::Reply&) {
    heard.emplace_back("gong");
}
MESSAGE_HANDLER(OnGong);

MessageCallback Note(std::string name) {
    return [name](bool success, const JsonObject&) { heard.push_back(name + (success ? " done" : " failed")); };
}

class DispatcherTest : public OnlineTest {
protected:
    DispatcherTest() {
        heard.clear();
        Language::ReloadLanguage();
        LogIn();
    }
    ~DispatcherTest() override { EXPECT_THAT(log.errors, testing::IsEmpty()); }

    static ServerOp MakeChatOp(std::string name = "chat") { return MakeOp(UpdateChatRequest{"EN1"}, Note(name)); }
    static bool HasPopup() { return SimplePopupController::Instance()->IsActive(); }

    /// Asks past the dispatcher, whose queue may be held up.
    static bool IsAliasKnown(std::string alias) {
        const HttpResponse response = WebCall::SendAndWait(MakeOp(CheckAuthRequest{alias})->BuildHttpRequest());
        return !Envelope::Parse(response.body).value().Read<CheckAuthRequest::Reply>().isNew;
    }

    LogCapture log;
    Ref<SceneObject> services = Build(R"({"use": "ui/services"})");
    Ref<YKMultiplayer> dispatcher = YKMultiplayer::Instance();
};

TEST_F(DispatcherTest, ALogInGivesTheSessionItsPlayerAndSettings) {
    const Ref<Session> session = Session::Instance();
    const Session::Player first = session->player;
    EXPECT_TRUE(first.isNew);
    Finish(session->LoadServerSettings());
    EXPECT_THAT(session->GetScrambledSetting("pnpub"), testing::MatchesRegex("[0-9a-f]{32}"));

    LogIn();
    EXPECT_EQ(session->player.playerId, first.playerId);
    EXPECT_FALSE(session->player.isNew);

    Play("server refuse -1 at account/auth");
    Finish(session->Login({.deviceId = "test-device"}));
    EXPECT_FALSE(session->PlayerIsLoggedIn());

    session->nonce = "of another handshake";
    const auto login = MakeOp(LoginRequest{.deviceId = "test-device"});
    Finish(login->Send());
    EXPECT_EQ(login->status, 403) << "sending the same once more would not help";
}

TEST_F(DispatcherTest, RepliesComeInTheOrderOfTheirRequestsAFrameEach) {
    Play("server delay 1");
    MakeChatOp("first")->Execute();
    MakeChatOp("second")->Execute();
    RunSeconds(0.9);
    EXPECT_THAT(heard, testing::IsEmpty());
    EXPECT_FALSE(InputLock::IsLocked());
    RunSeconds(0.2);
    EXPECT_THAT(heard, ElementsAre("first done", "second done"));

    MakeChatOp("third")->Execute();
    RunFrames();
    EXPECT_EQ(heard.back(), "third done");
}

TEST_F(DispatcherTest, AtAPersonsPaceSomeRepliesAreASecondLate) {
    Play("pace 1");
    int lateCount = 0;
    for (int i = 0; i < 40; ++i) {
        const double start = World::GetClock().GetRealTime();
        Finish(MakeChatOp()->Send());
        lateCount += World::GetClock().GetRealTime() - start > 0.9;
    }
    EXPECT_THAT(lateCount, testing::AllOf(testing::Gt(0), testing::Lt(10)));
}

TEST_F(DispatcherTest, ABlockLocksInputAndShowsThePlateAfterHalfASecond) {
    Play("server delay 2");
    MakeChatOp()->ExecuteBlocking();
    EXPECT_TRUE(InputLock::IsLocked());
    Play("wait 0.4 \n expect gone Waiting \n wait 0.3 \n expect exists Waiting/Plate \n wait answered");
    EXPECT_FALSE(InputLock::IsLocked() || dispatcher->IsBlocked());
    Play("wait gone Waiting within 0.3");
}

TEST_F(DispatcherTest, EveryKindOfFailureEndsInARetryThatGoesOn) {
    for (const char* fault : {"lose", "rubbish", "half", "delay 60", "busy times 4", "kill"}) {
        SCOPED_TRACE(fault);
        heard.clear();
        Play(std::string("server ") + fault);
        MakeChatOp("first")->ExecuteBlocking();
        MakeChatOp("second")->Execute();
        Play("wait exists \"text:No connection\" within 16 \n wait gone Waiting");
        EXPECT_THAT(heard, testing::IsEmpty());
        EXPECT_TRUE(dispatcher->IsBlocked());

        Play("server start \n tap text:Retry \n wait answered");
        EXPECT_THAT(heard, ElementsAre("first done", "second done"));
        EXPECT_FALSE(InputLock::IsLocked() || HasPopup());
    }
}

TEST_F(DispatcherTest, ABusyServerIsAskedAgainWithoutThePlayer) {
    Play("server busy times 3");
    Finish(MakeChatOp()->SendAndBlock());
    EXPECT_THAT(heard, ElementsAre("chat done"));
}

// Run twice, the request would be refused, because the alias is gone by then.
TEST_F(DispatcherTest, ARequestWhoseReplyDiedWithTheServerRunsOnce) {
    Finish(JVAuth::AuthSocial("fb_7")->Send());
    ASSERT_TRUE(IsAliasKnown("fb_7"));
    Play("server lose");
    JVAuth::DisconnectAuthSocial("fb_7", Note("disconnect"))->ExecuteBlocking();
    Play("server kill \n tap text:Retry \n wait 1 \n server start");
    EXPECT_FALSE(IsAliasKnown("fb_7"));
    Play("tap text:Retry \n wait answered");
    EXPECT_THAT(heard, ElementsAre("disconnect done"));
}

TEST_F(DispatcherTest, ARequestThatArrivesTwiceRunsOnce) {
    Finish(JVAuth::AuthSocial("fb_7")->Send());
    Play("server twice at disconnectAuth");
    Finish(JVAuth::DisconnectAuthSocial("fb_7", Note("disconnect"))->Send());
    EXPECT_THAT(heard, ElementsAre("disconnect done"));
}

TEST_F(DispatcherTest, TheRetryPopupComesBackInTheNextScene) {
    Play("server lose");
    MakeChatOp()->Execute();
    Play("wait exists text:Retry");
    Destroy(*services);
    RunSeconds(1);
    Build(R"({"use": "ui/services"})");
    Play("tap text:Retry \n wait answered");
    EXPECT_THAT(heard, ElementsAre("chat done"));
}

TEST_F(DispatcherTest, ARequestWithoutRetryFailsQuietlyAndFreesItsBlock) {
    Play("server kill");
    Finish(JVServer::UpdateChat("EN1", Note("chat"))->SendAndBlock());
    EXPECT_THAT(heard, ElementsAre("chat failed"));
    EXPECT_FALSE(InputLock::IsLocked() || HasPopup());
}

TEST_F(DispatcherTest, QuietRequestsThatTimeOutKeepNobodyWaitingLongerThanOneTimeLimit) {
    Play("server delay 60 times 2");
    JVServer::UpdateChat("EN1", Note("alone"))->Execute();
    Play("wait answered within 16");
    EXPECT_FALSE(HasPopup());

    JVServer::UpdateChat("EN1", Note("quiet"))->Execute();
    MakeChatOp("blocking")->ExecuteBlocking();
    Play("wait exists text:Retry within 16 \n tap text:Retry \n wait answered");
    EXPECT_THAT(heard, ElementsAre("alone failed", "quiet done", "blocking done"));
}

TEST_F(DispatcherTest, SlowRepliesInARowLockInputForEightSecondsAtMost) {
    Play("server delay 5 times 3");
    JVServer::UpdateChat("EN1", Note("quiet"))->Execute();
    MakeChatOp("first")->Execute();
    MakeChatOp("blocking")->ExecuteBlocking();
    Play("wait exists text:Retry within 8.5 \n wait 5 \n tap text:Retry \n wait answered within 7");
    EXPECT_THAT(heard, ElementsAre("quiet done", "first done", "blocking done"));
    EXPECT_FALSE(InputLock::IsLocked() || HasPopup());
}

TEST_F(DispatcherTest, ABlockThatFollowsAnotherAtOnceGoesOnCountingTheEightSeconds) {
    Play("server delay 5 times 2");
    const auto sendBoth = []() -> Routine {
        co_await MakeChatOp("first")->SendAndBlock();
        co_await MakeChatOp("second")->SendAndBlock();
    };
    const RoutineHandle sending = World::StartRoutine(sendBoth());
    Play("wait exists text:Retry within 8.5 \n tap text:Retry \n wait answered");
    EXPECT_THAT(heard, ElementsAre("first done", "second done"));
}

TEST_F(DispatcherTest, ARefusalIsToldUnlessSomebodyElseDoesThat) {
    Play("server refuse -3 \n server pretend [[90001,-3]] \n server refuse -3");
    const ServerOp silent = MakeChatOp("silent");
    silent->tellsRefusal = false;
    Finish(silent->SendAndBlock());
    Finish(MakeOp(BellRequest{{"EN1"}}, Note("bell"))->SendAndBlock());
    EXPECT_EQ(silent->errorCode, -3);
    EXPECT_EQ(dispatcher->GetMessageResponse(BellMessage::type)->errorCode, -3);
    EXPECT_FALSE(HasPopup());

    Finish(MakeChatOp("told")->SendAndBlock());
    EXPECT_THAT(heard, ElementsAre("silent failed", "refused -3", "bell failed", "told failed"));
    EXPECT_FALSE(dispatcher->IsBlocked());
    Play("wait exists \"text:The referee says: you cannot afford it.\" \n tap text:OK");
}

TEST_F(DispatcherTest, TheCallbackComesAfterAllMessagesAndTheEndOfTheBlock) {
    server.Spoil({.fault = ServerFault::Pretend,
                  .messages = R"([[90001, 0, 1], [1000, 0, {"result": "okay"}], [90001, 0, 2]])"});
    const auto op = MakeOp(BellRequest{{"EN1"}}, [](bool success, const JsonObject& data) {
        heard.push_back(fmt::format("{} {} {}", success, WriteJson(data), InputLock::IsLocked()));
    });
    Finish(op->SendAndBlock());
    EXPECT_THAT(heard, ElementsAre("1 rings", "2 rings", R"(true {"result":"okay"} false)"));
    EXPECT_EQ(op->reply.rings, 2);
}

TEST_F(DispatcherTest, AMessageThatCannotBeReadCostsOnlyItself) {
    Play("server pretend [[90001,0,[]],[90001],[90001,0,2]]");
    Finish(MakeChatOp()->SendAndBlock());
    EXPECT_THAT(heard, ElementsAre("2 rings", "chat done"));
}

// The server would answer the same request in the same way for ever.
TEST_F(DispatcherTest, AQueryWithoutItsReplyCountsAsRefused) {
    for (const char* reply : {"[[90002,0]]", "[[90001,0,[]]]"}) {
        heard.clear();
        Play(fmt::format("server pretend {}", reply));
        const auto op = MakeOp(BellCountRequest{{{"EN1"}}}, Note("count"));
        Finish(op->SendAndBlock());
        EXPECT_EQ(op->errorCode, ErrorCode::Failed);
        EXPECT_THAT(heard, ElementsAre("count failed"));
        Play("wait exists text:OK \n tap text:OK \n wait gone text:OK");
    }
}

// It has been paid for whatever it has done, so the player must neither be told that it failed nor pay again.
TEST_F(DispatcherTest, SuccessWithoutItsConfirmationIsToldOnceThePlayersStateHasBeenFetched) {
    dispatcher->OnMessage(AllCurrencyMessage::type).Connect(&*dispatcher, [](const YKMessageResponse&) {
        heard.push_back(InputLock::IsLocked() ? "amounts" : "amounts, too late");
    });
    Play("server pretend [] \n server pretend [[90001,0,[]]] \n server pretend []");
    const ServerOp ops[] = {MakeOp(BellRequest{{"EN1"}}, Note("bell")), MakeOp(BellRequest{{"EN1"}}, Note("odd bell")),
                            MakeOp(GongRequest{{"EN1"}}, Note("gong request"))};
    for (const ServerOp& op : ops) Finish(op->SendAndBlock());
    EXPECT_THAT(
        heard, ElementsAre("amounts", "bell done", "amounts", "odd bell done", "amounts", "gong", "gong request done"));
    EXPECT_FALSE(HasPopup());
    log.errors.clear();  // Here is nobody to keep what was fetched.
}

TEST_F(DispatcherTest, APlayerWhoHasPaidDoesNotGoOnBeforeHisStateIsThere) {
    dispatcher->OnMessage(AllCurrencyMessage::type).Connect(&*dispatcher, [](const YKMessageResponse&) {
        heard.emplace_back("amounts");
    });
    Play("server pretend [] \n server rubbish at get_all_user_currency");
    MakeOp(GongRequest{{"EN1"}}, Note("gong request"))->ExecuteBlocking();
    Play("wait exists \"text:No connection\"");
    EXPECT_THAT(heard, testing::IsEmpty());
    Play("tap text:Retry \n wait answered");
    EXPECT_THAT(heard, ElementsAre("amounts", "gong", "gong request done"));
    log.errors.clear();  // Here is nobody to keep what was fetched.
}

TEST_F(DispatcherTest, AnEndedSessionIsToldAsSuchAlsoByAQuietRequest) {
    Session::Instance()->sessionToken = "ended";
    JVServer::UpdateChat("EN1", Note("chat"))->Execute();
    Play("wait exists \"text:Logged out\" \n wait exists text:Restart \n expect gone text:Retry");
}

TEST_F(DispatcherTest, ABlockEndsByItsMessageAndItsTestOrByTheClock) {
    const auto block = [&](OnShouldUnblockUI test) {
        const ServerOp op = MakeChatOp();
        dispatcher->BlockTillMessage(BellMessage::type, std::move(test), op);
        Finish(op->Send());
    };
    block({});
    RunSeconds(0.9);
    EXPECT_TRUE(dispatcher->IsBlocked());
    RunSeconds(0.2);
    EXPECT_FALSE(dispatcher->IsBlocked());

    bool agrees = false;
    block([&](MessageType) { return agrees; });
    dispatcher->UpdateMessagesHandler("[90001, 0, 1]");
    RunSeconds(5);
    EXPECT_TRUE(dispatcher->IsBlocked());
    agrees = true;
    RunFrames();
    EXPECT_FALSE(dispatcher->IsBlocked());

    block([](MessageType) { return false; });
    dispatcher->UpdateMessagesHandler("[90001, 0, 1]");
    EXPECT_TRUE(RunUntil([] { return !InputLock::IsLocked(); }, 9));
}

TEST_F(DispatcherTest, ABlockWhoseRequestIsNeverSentEndsButOneThatWaitsForARetryDoesNot) {
    for (const ServerOp& op : {ServerOp(), MakeChatOp()}) {
        dispatcher->BlockTillMessage(BellMessage::type, {}, op);
        RunSeconds(5);
        EXPECT_TRUE(InputLock::IsLocked());
        EXPECT_TRUE(RunUntil([] { return !InputLock::IsLocked(); }, 4));
    }
    Play("server lose");
    MakeChatOp()->ExecuteBlocking();
    RunSeconds(31);
    EXPECT_TRUE(dispatcher->IsBlocked());
}

TEST_F(DispatcherTest, APushIsAppliedLikeAReplyAndABadMessageStopsNoOther) {
    dispatcher->OnMessage(BellMessage::type).Connect(&*dispatcher, [](const YKMessageResponse&) {
        heard.push_back("event");
    });
    EXPECT_TRUE(dispatcher->UpdateMessagesHandler(R"([["90001", 0, "many"], [90001, 0, 2], [90002, 0]])"));
    EXPECT_THAT(heard, ElementsAre("event", "2 rings", "event"));
    for (const char* nothing : {"[]", "{}", "rubbish", "[90001]"}) {
        EXPECT_FALSE(dispatcher->UpdateMessagesHandler(nothing)) << nothing;
    }
}

TEST_F(DispatcherTest, ServerNoticesTakeTurnsAndEndHoweverTheirRequestsDo) {
    const auto note = [](std::string name) { return Completion([name](Outcome) { heard.push_back(name); }); };
    Play("server pretend [[90001,-6]] \n server lose");
    ServerCallNode::Queue("bell", MakeOp(BellRequest{{"EN1"}}), note("first notice"));
    ServerCallNode::Queue("quiet", JVServer::UpdateChat("EN1"), note("second notice"));
    ServerCallNode::Queue("chat", MakeChatOp(), note("third notice"));
    EXPECT_FALSE(InputLock::IsLocked()) << "nobody has asked for these";
    RunSeconds(0.5);
    EXPECT_THAT(heard, ElementsAre("refused -6", "first notice", "second notice", "chat done", "third notice"));
    EXPECT_FALSE(InputLock::IsLocked() || GameNoticeManager::Instance()->IsShowingNotification());
}

TEST_F(DispatcherTest, AScreenOpensAtOnceOverAServerNoticeAndThoseBehindItWait) {
    const auto note = [](std::string name) { return Completion([name](Outcome) { heard.push_back(name); }); };
    for (const bool closesBeforeTheReply : {false, true}) {
        SCOPED_TRACE(closesBeforeTheReply);
        heard.clear();
        Play("server delay 1");
        ServerCallNode::Queue("first", MakeChatOp("first"), note("first notice"));
        ServerCallNode::Queue("second", MakeChatOp("second"), note("second notice"));
        const float timer = closesBeforeTheReply ? 0.3f : 2;
        UIManager::Instance()->QueuePush("general_blackout", ScreenInfo().Add("KEY_TIMER", timer));
        RunSeconds(0.2);
        EXPECT_TRUE(UIManager::Instance()->IsOpen("general_blackout"));
        RunSeconds(1.3);
        if (!closesBeforeTheReply) {
            EXPECT_THAT(heard, ElementsAre("first done"));
        }
        RunSeconds(1.5);
        EXPECT_THAT(heard, ElementsAre("first done", "first notice", "second done", "second notice"));
    }
}

TEST_F(DispatcherTest, WaitingRequestsReachTheServerWhenTheProgramEndsAlsoBehindOneThatFails) {
    Play("server busy at update_chat times 9");
    MakeChatOp()->Execute();
    JVAuth::AuthSocial("fb_1")->Execute();
    dispatcher->OnProgramQuitting();
    JVAuth::AuthSocial("fb_2")->Execute();
    EXPECT_TRUE(IsAliasKnown("fb_1") && IsAliasKnown("fb_2"));
}

TEST_F(DispatcherTest, TheEndOfTheDispatcherFreesWhoeverWaits) {
    Play("server delay 5");
    const RoutineHandle waiter = World::StartRoutine(MakeChatOp()->SendAndBlock());
    Destroy(dispatcher->GetObject());
    RunFrames(2);
    EXPECT_FALSE(waiter.IsActive() || InputLock::IsLocked());
}

TEST_F(DispatcherTest, EveryReplyCarriesTheServersClockWhichMovesOnlyWithTheGame) {
    using namespace std::chrono_literals;
    const TimeSpan before = QZUtils::GetServerTimeDiff();
    Play("server clock 2 hours \n wait 90 \n server seed 1 \n server kill \n server start");
    QZUtils::UpdateServerTime(QZUtils::DeviceTimeUtc());
    Finish(MakeChatOp()->Send());
    EXPECT_LT(std::chrono::abs(QZUtils::GetServerTimeDiff() - before - 2h), 1s);
}

}  // namespace
