#pragma once

#include <deque>

#include "core/Singleton.h"
#include "engine/network/WebSocket.h"
#include "net/protocol/RealtimeRecords.h"

/// Holds the live channel to the server, on which the server speaks without being asked. The player's own messages go
/// to the dispatcher, like those of replies; those of a chat go to whoever has subscribed. A lost connection comes back
/// by itself, and brings what was said meanwhile. It stands in "singletons/session-services" and lives until the app
/// reloads.
class RealtimeManager : public Singleton<RealtimeManager> {
public:
    using MessageHandler = std::function<void(const JsonValue& message, int64_t timeToken)>;

    void OnFrame() override;

    /// The handler gets each message that is said from now on, once and in order, also while there is no connection.
    /// From a component, pass a `Callback`.
    void Subscribe(const std::string& channel, MessageHandler handler);
    void Unsubscribe(const std::string& channel);
    bool IsConnected() const;
    /// Messages change what the game knows of the player, so they wait until it has loaded him and this is called.
    void StartDelivery() { isDelivering = true; }

    /// In lockstep, the next frame waits until so many texts have come on the open socket.
    static void ExpectTexts(int64_t count) { expectedTexts = std::max(expectedTexts, count); }

private:
    // How many seconds pass before it connects again. Each failure doubles them.
    static constexpr double shortestPause = 1;
    static constexpr double longestPause = 30;

    struct Channel {
        MessageHandler handler;
        /// Nothing up to this token is wanted any more.
        int64_t lastToken = 0;
    };

    void KeepConnected();
    void Connect();
    void SendChannels();
    void AwaitServer();
    /// Tells whether there was a text.
    bool ReceiveText();
    void Deliver(const ChannelMessage& message);

    static inline int64_t expectedTexts = 0;

    std::map<std::string, Channel> channels;
    std::unique_ptr<WebSocket> socket;
    int64_t textCount = 0;
    /// How often the channels were sent on this socket, and how often the server has answered that.
    int sentCount = 0;
    int answeredCount = 0;
    std::deque<ChannelMessage> messages;
    bool isDelivering = false;

    /// In the world's real time.
    double connectAt = 0;
    double pause = shortestPause;
};
