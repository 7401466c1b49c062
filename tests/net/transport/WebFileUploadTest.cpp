#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <future>

#include "engine/base/Log.h"
#include "net/transport/WebCall.h"
#include "net/transport/WebFileServer.h"
#include "support/SceneTest.h"

using testing::AllOf;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

namespace {

using Result = WebFile::Result;
using Texts = std::vector<std::string>;

/// The local server takes no uploads, so these tests play the file server themselves, on a bare socket.
class WebFileUploadTest : public SceneTest {
protected:
    WebFileUploadTest() {
        sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof(address);
        const timeval patience{.tv_sec = 20};
        setsockopt(listener, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof(patience));
        if (bind(listener, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(listener, 1) != 0)
            Throw("The test cannot listen");
        getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
        file = std::make_shared<WebFile>(fmt::format("http://127.0.0.1:{}/belt", ntohs(address.sin_port)));
        file->bytes = "gold";
    }
    ~WebFileUploadTest() override { close(listener); }

    /// Answers one request with each reply, which is a status and its headers. Returns the requests.
    Texts Exchange(Routine exchange, const Texts& replies) {
        std::future<Texts> requests = std::async(std::launch::async, [&] {
            Texts received;
            for (const std::string& reply : replies) received.push_back(Serve(reply));
            return received;
        });
        const Hold lockstep = WebCall::HoldLockstep();
        const RoutineHandle running = World::StartRoutine(std::move(exchange));
        EXPECT_TRUE(RunUntil([&] { return !running.IsActive(); }));
        return requests.get();
    }

    std::shared_ptr<WebFile> file;

private:
    // The reply goes out first, so the request is whole when the client hangs up.
    std::string Serve(const std::string& reply) const {
        const int connection = accept(listener, nullptr, nullptr);
        const std::string text = "HTTP/1.1 " + reply + "\r\nConnection: close\r\nContent-Length: 0\r\n\r\n";
        std::string request;
        for (char chunk[1024]; true;) {
            const ssize_t count = recv(connection, chunk, sizeof(chunk), 0);
            if (count <= 0) break;
            if (request.empty()) send(connection, text.data(), text.size(), MSG_NOSIGNAL);
            request.append(chunk, count);
        }
        close(connection);
        return request;
    }

    const int listener = socket(AF_INET, SOCK_STREAM, 0);
};

TEST_F(WebFileUploadTest, AFileIsMadeChangedAndDeletedUnderTheConditionOfItsTag) {
    EXPECT_THAT(Exchange(WebFileServer::Put(file), {"201 Created\r\nETag: \"v1\""})[0],
                AllOf(StartsWith("PUT /belt "), HasSubstr("If-None-Match: *"), EndsWith("\r\n\r\ngold")));
    EXPECT_EQ(file->result, Result::Done);

    EXPECT_THAT(Exchange(WebFileServer::Put(file), {"412 Changed\r\nETag: \"v2\""})[0],
                AllOf(HasSubstr("If-Match: \"v1\""), Not(HasSubstr("If-None-Match"))));
    EXPECT_EQ(file->result, Result::Conflict);
    EXPECT_EQ(file->bytes, "gold");

    EXPECT_THAT(Exchange(WebFileServer::Delete(file), {"200 OK"})[0],
                AllOf(StartsWith("DELETE /belt "), HasSubstr("If-Match: \"v1\""), Not(HasSubstr("gold"))));
    EXPECT_EQ(file->result, Result::Done);
    EXPECT_EQ(file->entityTag, "");
}

TEST_F(WebFileUploadTest, ThePasswordTravelsOnlyAsADigest) {
    file->login = "comet:secret";
    const Texts requests = Exchange(WebFileServer::Put(file),
                                    {"401 Who\r\nWWW-Authenticate: Digest realm=\"ring\", nonce=\"1\"", "200 OK"});
    EXPECT_THAT(requests[0], Not(HasSubstr("Authorization")));
    EXPECT_THAT(requests[1], AllOf(HasSubstr("Authorization: Digest username=\"comet\""), Not(HasSubstr("secret")),
                                   EndsWith("\r\n\r\ngold")));
    EXPECT_EQ(file->result, Result::Done);

    Exchange(WebFileServer::Put(file), {"401 Who\r\nWWW-Authenticate: Basic realm=\"ring\""});
    EXPECT_EQ(file->result, Result::Failed);
    EXPECT_EQ(file->error, "Status 401");
}

}  // namespace
