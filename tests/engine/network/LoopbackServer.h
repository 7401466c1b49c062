#pragma once

#include <filesystem>
#include <memory>
#include <string>

/// A real HTTP and WebSocket server for the clients' tests. Its pages:
/// /echo, /status/N, /login, /tagged, /moved, /to?URL, /to-file, /circle, /gzip, /cut, /cut-headers, /cut-gzip,
/// /silent, /trickle, /crawl; and as sockets /echo, /bye, /deaf, /cut.
class LoopbackServer {
public:
    /// A secure server shows a fresh self-signed certificate for 127.0.0.1.
    explicit LoopbackServer(bool secure = false);
    ~LoopbackServer();

    std::string GetUrl(std::string_view scheme, std::string_view path, std::string_view host = "127.0.0.1") const;
    std::filesystem::path GetCertificateFile() const;
    /// How many clients are waiting on /silent or /deaf.
    int GetWaitingCount() const;

private:
    class Listener;
    std::unique_ptr<Listener> listener;
};
