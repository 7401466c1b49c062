#include <signal.h>
#include <sys/wait.h>

#include "core/codecs/ZipArchive.h"
#include "engine/files/AtomicFile.h"
#include "engine/files/FileLock.h"
#include "engine/files/ReadFile.h"
#include "net/protocol/ServerFolder.h"
#include "net/transport/JVSettings.h"
#include "net/transport/WebCall.h"
#include "net/transport/WebFileServer.h"
#include "support/Eventually.h"
#include "support/OnlineTest.h"

namespace {

using Result = WebFile::Result;

class WebFileServerTest : public OnlineTest {
protected:
    WebFile Get(std::string entityTag = {}) {
        const auto file = std::make_shared<WebFile>(url, std::move(entityTag));
        Finish(WebFileServer::Get(file), 16);
        return *file;
    }

    std::string url = JVSettings::SERVER_URL + "files/archives/levels.zip";
};

TEST_F(WebFileServerTest, AFileIsFetchedOnceAndThenKnownByItsTag) {
    const WebFile file = Get();
    ASSERT_EQ(file.result, Result::Done);
    EXPECT_TRUE(ZipArchive(file.bytes).Contains("01-opening-bell.json"));
    EXPECT_EQ(Get(file.entityTag).result, Result::NotModified);
    url += "x";
    EXPECT_EQ(Get().result, Result::Missing);
}

TEST_F(WebFileServerTest, ADamagedDownloadFailsAndKeepsTheOldTag) {
    for (const char* fault : {"half", "lose", "rubbish", "busy", "delay 600", "kill"}) {
        Play(std::string("server ") + fault);
        const WebFile file = Get("\"old\"");
        EXPECT_EQ(file.result, Result::Failed) << fault;
        EXPECT_EQ(file.entityTag + file.bytes, "\"old\"") << fault;
        EXPECT_NE(file.error, "") << fault;
    }
}

TEST_F(WebFileServerTest, OutsideLockstepADelayedReplyReallyWaitsAndHoldsUpNoOther) {
    lockstep.Release();
    Play("server delay 1 at levels");
    const auto start = std::chrono::steady_clock::now();
    const WebCall slow({.url = url});
    EXPECT_TRUE(WebCall::SendAndWait({.url = JVSettings::SERVER_URL + "time/server_time/"}).IsSuccess());
    ASSERT_TRUE(Eventually([&] { return slow.IsDone(); }));
    EXPECT_TRUE(slow.GetResponse().IsSuccess());
    EXPECT_GE(std::chrono::steady_clock::now() - start, std::chrono::seconds(1));
}

TEST(JVSettingsTest, TheSubdomainIsTheHostWithoutItsLastTwoLabels) {
    const std::pair<const char*, const char*> cases[] = {{"https://Live.EU.example.test/", "live.eu"},
                                                         {"https://example.test/", ""},
                                                         {"http://127.0.0.1:80/", ""},
                                                         {"nonsense", ""}};
    for (const auto& [url, subdomain] : cases) {
        JVSettings::Init({.serverUrl = url});
        EXPECT_EQ(JVSettings::SERVER_SUBDOMAIN_NAME, subdomain) << url;
    }
}

class LocalServerTest : public SceneTest {
protected:
    // The server still copies its state after the last game, which must not happen while the folder is being removed.
    ~LocalServerTest() override {
        const Hold hasEnded = LockFile(folder / ServerFolder::serverLock, LockMode::Exclusive);
    }

    bool IsRunning() const { return !TryLockFile(folder / ServerFolder::serverLock); }
    static bool Answers(const ServerAddress& address) {
        return WebCall::SendAndWait({.url = address.serverUrl + "time/server_time/"}).IsSuccess();
    }

    TemporaryFolder folder;
};

TEST_F(LocalServerTest, GamesShareOneServerWhichEndsAfterTheLast) {
    auto first = std::make_optional<LocalServer>(folder.GetPath(), LocalServer::Use::Game);
    auto second = std::make_optional<LocalServer>(folder.GetPath(), LocalServer::Use::Game);
    const ServerAddress address = first->Start();
    EXPECT_EQ(second->Start().serverUrl, address.serverUrl);

    first.reset();
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    EXPECT_TRUE(Answers(address));
    second.reset();
    EXPECT_TRUE(Eventually([&] { return !IsRunning(); }));

    LocalServer tomorrow(folder.GetPath(), LocalServer::Use::Game);
    EXPECT_EQ(tomorrow.Start().signingKey, address.signingKey);
}

TEST_F(LocalServerTest, TheServerEndsWithAGameThatIsKilled) {
    const pid_t game = fork();
    if (game == 0) {
        LocalServer server(folder.GetPath(), LocalServer::Use::Game);
        try {
            server.Start();
        } catch (...) {
            _exit(EXIT_FAILURE);
        }
        raise(SIGKILL);
    }
    int status = 0;
    waitpid(game, &status, 0);
    ASSERT_TRUE(WIFSIGNALED(status));
    EXPECT_TRUE(Eventually([&] { return !IsRunning(); }));
}

TEST_F(LocalServerTest, ItsFilesAreTheUsersAloneAndTheLogOfADeadServerIsKept) {
    using std::filesystem::perms;
    LocalServer server(folder.GetPath(), LocalServer::Use::Game);
    ASSERT_TRUE(Answers(server.Start()));
    server.Kill();
    ASSERT_TRUE(Answers(server.Start()));

    EXPECT_THAT(ReadWholeFile(folder / "server.previous.log").value_or(""), testing::HasSubstr("Listening"));
    for (const auto& file : std::filesystem::directory_iterator(folder.GetPath()))
        EXPECT_EQ(file.status().permissions() & (perms::group_all | perms::others_all), perms::none) << file;
}

TEST_F(LocalServerTest, AServerThatCannotStartSaysWhy) {
    ASSERT_TRUE(WriteFileAtomically(folder / "config.json", "{"));
    LocalServer server(folder.GetPath(), LocalServer::Use::Game);
    EXPECT_THAT([&] { server.Start(); },
                testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("config.json is not JSON")));
}

}  // namespace
