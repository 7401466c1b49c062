#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

// The source behind this header takes over a minute to compile, so the header includes nothing of ours.

/// A WebSocket that a client holds open. It lives in the server's one thread, like all requests. A client that reads
/// too slowly, sends too much at once or answers no ping is cut off, so its socket never keeps the others waiting. Let
/// go of it before the `HttpServer` ends.
class ClientSocket {
public:
    /// Called with each text of the client, whose connection ends if this returns false. Neither this nor the next may
    /// throw.
    std::function<bool(std::string_view text)> onText;
    /// Called once, when the connection has ended, except for one that `Close` has ended.
    std::function<void()> onClosed;

    virtual ~ClientSocket() = default;
    /// Texts leave in their order. It never waits.
    virtual void Send(std::shared_ptr<const std::string> text) = 0;
    /// Drops the connection at once.
    virtual void Close() = 0;
};
