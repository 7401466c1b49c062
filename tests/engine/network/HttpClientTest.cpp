#include "engine/network/HttpClient.h"

#include <gtest/gtest.h>

#include "LoopbackServer.h"
#include "SlowNameServer.h"
#include "support/Eventually.h"

using namespace std::chrono_literals;

namespace {

class HttpClientTest : public testing::Test {
protected:
    HttpResponse Fetch(HttpRequest request) {
        const HttpCall call = client->Send(std::move(request));
        EXPECT_TRUE(Eventually([&] { return call.IsDone(); }));
        return call.GetResponse();
    }
    std::string At(std::string_view path) const { return server.GetUrl("http", path); }

    LoopbackServer server;
    std::optional<HttpClient> client{std::in_place};
};

TEST_F(HttpClientTest, SendsMethodHeadersAndBinaryBody) {
    const std::string body = std::string("a\0b", 3).append(200'000, 'x');
    const HttpResponse response =
        Fetch({.url = At("/echo"), .method = "PUT", .headers = {{"X-Token", "secret"}}, .body = body});
    EXPECT_TRUE(response.IsSuccess());
    EXPECT_EQ(response.GetHeader("x-METHOD"), "PUT");
    EXPECT_EQ(response.GetHeader("X-Token"), "secret");
    EXPECT_TRUE(response.body == body);
}

TEST_F(HttpClientTest, AnErrorStatusIsAnAnswerButNoSuccess) {
    const HttpResponse response = Fetch({.url = At("/status/503")});
    EXPECT_EQ(response.status, 503);
    EXPECT_EQ(response.body, "sorry");
    EXPECT_EQ(response.failure, NetworkFailure::None);
    EXPECT_FALSE(response.IsSuccess());
}

TEST_F(HttpClientTest, CookiesGoBackOnlyToTheirHost) {
    Fetch({.url = At("/login")});
    EXPECT_EQ(Fetch({.url = At("/echo")}).GetHeader("X-Cookie"), "session=42");
    const HttpResponse other = Fetch({.url = server.GetUrl("http", "/echo", "localhost")});
    EXPECT_TRUE(other.IsSuccess());
    EXPECT_EQ(other.GetHeader("X-Cookie").find("42"), std::string::npos);
}

TEST_F(HttpClientTest, FollowsRedirectsAndRevalidatesByEntityTag) {
    const HttpResponse first = Fetch({.url = At("/moved")});
    EXPECT_EQ(first.body, "tables");
    EXPECT_EQ(first.GetHeader("X-Hop"), "");
    EXPECT_TRUE(Fetch({.url = At("/tagged"), .entityTag = first.GetEntityTag()}).IsNotModified());
}

TEST_F(HttpClientTest, OurHeadersStayWithTheirHost) {
    const auto getTokenSeenAt = [&](const std::string& url) {
        const HttpResponse response = Fetch({.url = At("/to?" + url), .headers = {{"X-Token", "secret"}}});
        EXPECT_TRUE(response.IsSuccess());
        return response.GetHeader("X-Token");
    };
    EXPECT_EQ(getTokenSeenAt(At("/echo")), "secret");
    EXPECT_NE(getTokenSeenAt(server.GetUrl("http", "/echo", "localhost")), "secret");
}

TEST_F(HttpClientTest, UnpacksABodyAndBearsASlowOneThatKeepsComing) {
    EXPECT_EQ(Fetch({.url = At("/gzip"), .mostBytes = 5000}).body, std::string(5000, 'x'));
    EXPECT_TRUE(Fetch({.url = At("/trickle"), .timeout = 0s, .stallTimeout = 1s}).IsSuccess());
}

TEST_F(HttpClientTest, TellsWhyNoAnswerCame) {
    const std::string gone = LoopbackServer().GetUrl("http", "/");
    const std::pair<HttpRequest, NetworkFailure> cases[] = {
        {{.url = gone}, NetworkFailure::Unreachable},
        {{.url = At("/silent"), .timeout = 100ms}, NetworkFailure::TimedOut},
        {{.url = At("/cut")}, NetworkFailure::Broken},
        {{.url = At("/silent"), .timeout = 0s, .stallTimeout = 100ms}, NetworkFailure::TimedOut},
        {{.url = At("/crawl"), .timeout = 0s, .stallTimeout = 250ms}, NetworkFailure::TimedOut},
        {{.url = At("/cut-headers")}, NetworkFailure::Broken},
        {{.url = At("/cut-gzip")}, NetworkFailure::Broken},
        {{.url = At("/tagged"), .mostBytes = 5}, NetworkFailure::Broken},
        {{.url = At("/gzip"), .mostBytes = 4999}, NetworkFailure::Broken},
        {{.url = At("/circle")}, NetworkFailure::Broken},
        {{.url = At("/to-file")}, NetworkFailure::Broken},
        {{.url = "file:///etc/passwd"}, NetworkFailure::BadRequest},
        {{.url = At("/echo"), .headers = {{"X-Token", "a\r\nX-Admin: 1"}}}, NetworkFailure::BadRequest},
    };
    for (const auto& [request, failure] : cases) {
        SCOPED_TRACE(request.url);
        const HttpResponse response = Fetch(request);
        EXPECT_EQ(response.failure, failure);
        EXPECT_EQ(response.status, 0);
        EXPECT_EQ(response.body, "");
        EXPECT_NE(response.error, "");
    }
}

TEST_F(HttpClientTest, ChecksTheCertificateAndItsName) {
    const LoopbackServer secure(true);
    const std::filesystem::path authority = secure.GetCertificateFile();
    EXPECT_EQ(Fetch({.url = secure.GetUrl("https", "/tagged"), .trustedCertificates = authority}).body, "tables");
    EXPECT_EQ(Fetch({.url = secure.GetUrl("https", "/tagged")}).failure, NetworkFailure::Untrusted);
    EXPECT_EQ(Fetch({.url = secure.GetUrl("https", "/tagged", "localhost"), .trustedCertificates = authority}).failure,
              NetworkFailure::Untrusted);
}

TEST_F(HttpClientTest, AStalledCallHoldsUpNoOtherAndEndsWhenLetGo) {
    std::optional<HttpCall> stalled = client->Send({.url = At("/silent"), .timeout = 1h});
    ASSERT_TRUE(Eventually([&] { return server.GetWaitingCount() == 1; }));
    EXPECT_TRUE(Fetch({.url = At("/echo")}).IsSuccess());
    EXPECT_FALSE(stalled->IsDone());
    stalled.reset();
    EXPECT_TRUE(Eventually([&] { return server.GetWaitingCount() == 0; }));
}

TEST_F(HttpClientTest, CallsEndWithTheirClient) {
    const HttpCall call = client->Send({.url = At("/silent"), .timeout = 1h});
    client.reset();
    EXPECT_EQ(call.GetResponse().failure, NetworkFailure::Broken);
}

TEST_F(HttpClientTest, AHangingNameLookUpHoldsUpNeitherOtherCallsNorTheEnd) {
    const SlowNameServer names;
    const std::string url = fmt::format("http://{}/", SlowNameServer::host);
    EXPECT_EQ(Fetch({.url = url, .timeout = 500ms}).failure, NetworkFailure::TimedOut);
    EXPECT_TRUE(Fetch({.url = At("/echo")}).IsSuccess());
    client.reset();
    EXPECT_TRUE(names.IsAsked());
}

}  // namespace
