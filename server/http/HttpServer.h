#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "server/http/ClientSocket.h"

// The source behind this header takes over a minute to compile, so the header includes next to nothing of ours.

struct IncomingRequest {
    std::string method;
    /// Path and query, beginning with "/".
    std::string target;
    /// By lower-case name.
    std::map<std::string, std::string> headers;
    std::string body;

    /// Empty if there is no such header.
    std::string GetHeader(const std::string& name) const {
        const auto found = headers.find(name);
        return found == headers.end() ? "" : found->second;
    }
};

struct OutgoingReply {
    int status = 200;
    std::string body;
    std::map<std::string, std::string> headers;
    /// For the test controls: the reply waits this long, and the connection breaks after so many bytes of its body.
    int delaySeconds = 0;
    std::optional<size_t> breakAfter;
    /// Set in place of all the rest, it lets the client open a WebSocket, and is called once that is open.
    std::function<void(std::shared_ptr<ClientSocket>)> onSocket = {};
};

/// Serves HTTP and WebSockets on the loopback address, to any number of connections, on the one thread that calls
/// `Run`.
class HttpServer {
public:
    /// It must not throw.
    using Handler = std::function<OutgoingReply(const IncomingRequest&)>;
    /// The size of the largest body that a request with this target may have. It must not throw.
    using BodyLimit = std::function<size_t(std::string_view target)>;

    /// Listens on `preferredPort`, or on a free one if that is 0 or taken. Throws when it cannot listen.
    explicit HttpServer(int preferredPort);
    ~HttpServer();

    int GetPort() const;
    void Run(Handler handler, BodyLimit getLargestBody);
    /// While `Run` runs, `work` is called once a second between the requests. It must not throw.
    void CallEachSecond(std::function<void()> work);
    /// Makes `Run` return. Any thread may call it.
    void Stop();

private:
    class Listener;
    std::unique_ptr<Listener> listener;
};
