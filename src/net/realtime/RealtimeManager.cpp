/*
 * Keeps one WebSocket to the server and hands what it brings to the handlers of the subscribed
 * channels. OnFrame drives it: it renews the socket, moves received texts into a queue and, after
 * StartDelivery, delivers from there. Each channel keeps a token, which goes out with each list of
 * channels and also decides what Deliver drops. Changes made while there is no socket are not
 * lost, because Connect sends the whole list.
 */
#include "net/realtime/RealtimeManager.h"

#include <thread>

#include "core/time/ServerClock.h"
#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "net/api/MessageToken.h"
#include "net/api/YKMultiplayer.h"
#include "net/protocol/Channels.h"
#include "net/protocol/RequestForm.h"
#include "net/transport/JVSettings.h"
#include "net/transport/QZServerOp.h"
#include "net/transport/Session.h"
#include "net/transport/WebCall.h"

COMPONENT(RealtimeManager);

namespace {

/// From "http://host/" to "ws://host/realtime/".
std::string GetAddress() {
    return "ws" + JVSettings::SERVER_URL.substr(std::string_view("http").size()) +
           std::string(ChannelSubscription::path);
}

/// The token that a message of this moment would get. It is a little older, since the client's copy of the server's
/// clock may be ahead.
int64_t GetCurrentToken() {
    // Two seconds, in milliseconds. A channel subscribed at 10,000 ms starts from the token of
    // 8,000 ms, so a message from between still counts as new in Deliver.
    constexpr int64_t clockError = 2000;
    return (QZUtils::EpochTimeMillis() - clockError) * ChannelMessage::tokensPerMillisecond;
}

/// Asks the server for anything. If the player has logged in elsewhere, it refuses that, and the dispatcher tells him.
void CheckSession() {
    if (!YKMultiplayer::Instance()->HasPendingRequests()) MakeOp(GetChannelHistoryRequest())->ExecuteQuietly();
}

}  // namespace

void RealtimeManager::OnFrame() {
    const Ref<Session> session = Session::FindInstance();
    if (!session || !session->PlayerIsLoggedIn()) return;
    const std::string ownChannel = Channels::OfPlayer(session->player.playerId);
    // This comes before KeepConnected, so that the first list that Connect sends already names the
    // player's channel.
    if (!channels.contains(ownChannel)) {
        Subscribe(ownChannel, [](const JsonValue& pushed, int64_t token) {
            const Hold isApplying = MessageToken::Set(token);
            YKMultiplayer::Instance()->UpdateMessagesHandler(pushed);
        });
    }
    KeepConnected();
    if (socket && WebCall::IsInLockstep()) AwaitServer();
    while (ReceiveText()) {
    }
    while (isDelivering && !messages.empty()) {
        // The message leaves the queue before its handler runs, so a handler that fails does not
        // meet it again.
        const ChannelMessage message = std::move(messages.front());
        messages.pop_front();
        Guarded(this, "A message on " + message.channel, [&] { Deliver(message); });
    }
}

void RealtimeManager::Subscribe(const std::string& channel, MessageHandler handler) {
    channels[channel] = {std::move(handler), GetCurrentToken()};
    SendChannels();
}

void RealtimeManager::Unsubscribe(const std::string& channel) {
    if (channels.erase(channel) > 0) SendChannels();
}

bool RealtimeManager::IsConnected() const {
    return socket && socket->GetStatus().state == WebSocket::State::Open;
}

void RealtimeManager::KeepConnected() {
    const double now = World::GetClock().GetRealTime();
    if (socket && socket->GetStatus().state == WebSocket::State::Closed) {
        // Texts that came before the end would be lost with the socket. An answer among them also
        // sets pause back to the shortest, before it is used below.
        while (ReceiveText()) {
        }
        Log::Info("The live channel has ended: {}", socket->GetStatus().error);
        if (socket->GetStatus().handshakeStatus == Session::endedStatus) CheckSession();
        socket.reset();
        // Failures in a row wait 1, 2, 4, 8, 16 and then 30 seconds each.
        connectAt = now + pause;
        pause = std::min(2 * pause, longestPause);
    }
    if (!socket && now >= connectAt) Connect();
}

// The address may have changed since the last time, because a server that was started again may have another port.
void RealtimeManager::Connect() {
    socket = std::make_unique<WebSocket>(WebSocket::Settings{
        .url = GetAddress(), .headers = {{WireHeader::sessionToken, Session::Instance()->sessionToken}}});
    // The counts belong to one socket, and SendChannels then raises sentCount to 1.
    textCount = expectedTexts = sentCount = answeredCount = 0;
    SendChannels();
}

void RealtimeManager::SendChannels() {
    if (!socket) return;
    ChannelSubscription subscription;
    for (const auto& [name, channel] : channels) subscription.channels[name] = channel.lastToken;
    socket->Send({.bytes = WriteJson(ToWire(subscription))});
    ++sentCount;
}

void RealtimeManager::AwaitServer() {
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    while (answeredCount < sentCount || textCount < expectedTexts) {
        // Reading comes before the look at the state, so a closed socket is emptied first.
        if (ReceiveText()) continue;
        if (socket->GetStatus().state == WebSocket::State::Closed) return;
        if (std::chrono::steady_clock::now() > deadline) return Log::Warning("The live channel is silent");
        std::this_thread::sleep_for(std::chrono::microseconds(100));
    }
}

bool RealtimeManager::ReceiveText() {
    const std::optional<WebSocket::Message> text = socket ? socket->Receive() : std::nullopt;
    if (!text) return false;
    ++textCount;
    Guarded(this, "Reading a message", [&] {
        auto message = FromWire<ChannelMessage>(ParseJson(text->bytes).value_or(JsonValue()));
        if (message.channel.empty()) {
            pause = shortestPause;
            // Only the answer to the latest list is queued. With two lists sent, the first answer
            // makes the count 1 and is dropped. Its token would otherwise also raise channels that
            // only the second list named, and their messages could be taken for old ones.
            if (++answeredCount < sentCount) return;
        }
        messages.push_back(std::move(message));
    });
    return true;
}

// What the server sends twice, because the channels have changed while it was on its way, is dropped.
void RealtimeManager::Deliver(const ChannelMessage& message) {
    if (message.channel.empty()) {
        // The answer stands in the queue behind the messages that came before it, so raising the
        // tokens here does not drop those. The maximum keeps a token from going back.
        for (auto& [name, channel] : channels) channel.lastToken = std::max(channel.lastToken, message.token);
        return;
    }
    const auto found = channels.find(message.channel);
    if (found == channels.end() || message.token <= found->second.lastToken) return;
    found->second.lastToken = message.token;
    // A copy, because the handler may unsubscribe or replace itself while it runs, which would
    // destroy the one in the map.
    const MessageHandler handler = found->second.handler;
    handler(message.payload, message.token);
}
