#pragma once

#include <memory>
#include <optional>

#include "engine/network/Http.h"

/// A WebSocket connection (ws or wss), run on a thread of its own. Its owner asks for the state and takes the
/// messages once a frame; destroying it drops the connection.
class WebSocket {
public:
    enum class State { Connecting, Open, Closed };

    struct Settings {
        std::string url;
        HttpHeaders headers;
        /// For connecting and for closing. A server that is silent for this long, even to a ping, counts as gone.
        std::chrono::milliseconds timeout = std::chrono::seconds(30);
        /// When more than this has come and was not taken, the connection ends as broken.
        size_t mostInboxBytes = 16 << 20;
        /// A PEM file with the authority of a private server; when empty, the system's authorities are trusted.
        std::filesystem::path trustedCertificates;
    };

    struct Message {
        std::string bytes;
        bool binary = false;
    };

    struct Status {
        State state = State::Connecting;
        /// `None` also after an orderly close by either side.
        NetworkFailure failure = NetworkFailure::None;
        std::string error;
        /// The HTTP status with which the server answered the handshake; 0 if it did not.
        int handshakeStatus = 0;
        /// What the server gave when it closed; 0 and empty if it did not.
        int closeCode = 0;
        std::string closeReason;
    };

    /// Begins to connect.
    explicit WebSocket(Settings settings);
    ~WebSocket();

    Status GetStatus() const;
    /// Messages leave in order, as soon as the connection is open. False once it is closed or closing.
    bool Send(Message message);
    /// The oldest message not yet taken; they can still be taken after the connection has closed.
    std::optional<Message> Receive();
    /// Sends what is waiting and says goodbye.
    void Close();

private:
    class Connection;
    std::unique_ptr<Connection> connection;
    bool closing = false;
};
