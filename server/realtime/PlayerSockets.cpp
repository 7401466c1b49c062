#include "server/realtime/PlayerSockets.h"

#include <algorithm>

#include "core/time/ServerClock.h"
#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "net/protocol/RealtimeRecords.h"
#include "net/protocol/RequestForm.h"
#include "server/account/Sessions.h"
#include "server/chat/BlockedPlayers.h"
#include "server/frame/Call.h"
#include "server/frame/ChannelLog.h"
#include "server/realtime/ChannelMembers.h"
#include "server/realtime/Presence.h"
#include "server/testing/ChosenDamage.h"

namespace {

/// The payload is JSON already, so the whole message need not be parsed and written again.
std::shared_ptr<const std::string> WriteMessage(const ChannelLog::Entry& entry) {
    return std::make_shared<const std::string>(fmt::format(R"({{"channel":{},"token":{},"payload":{}}})",
                                                           WriteJson(ToWire(entry.channel)), entry.token,
                                                           ChosenDamage::ApplyToPush(entry.payload)));
}

}  // namespace

PlayerSockets::PlayerSockets(Database& db, const ServerConfig& config)
    : db(db), config(config), lastToken(ChannelLog::GetLastToken(db)) {}

OutgoingReply PlayerSockets::Open(const IncomingRequest& request) {
    const std::string token = request.GetHeader(WireHeader::sessionToken);
    const std::optional<Sessions::Caller> caller = Sessions::Identify(db, RequestAccess::Session, {}, token);
    if (!caller) return {.status = 401};
    return {.onSocket = [this, playerId = caller->playerId, token](std::shared_ptr<ClientSocket> socket) {
        Guarded(nullptr, "Opening a socket", [&] { Add(playerId, token, std::move(socket)); });
    }};
}

void PlayerSockets::Add(const std::string& playerId, const std::string& sessionToken,
                        std::shared_ptr<ClientSocket> socket) {
    // A bad text ends the socket, or its client could fill the log with them.
    socket->onText = [this, playerId](std::string_view text) {
        try {
            Subscribe(playerId, text);
            return true;
        } catch (...) {
            LogFailure(nullptr, "Subscribing");
            return false;
        }
    };
    socket->onClosed = [this, playerId] { Guarded(nullptr, "Closing a socket", [&] { Remove(playerId); }); };
    Listener& listener = listeners[playerId];
    if (listener.socket) listener.socket->Close();
    listener = {.socket = std::move(socket), .sessionToken = sessionToken};
    Presence::Note(db, playerId, true);
}

void PlayerSockets::Remove(const std::string& playerId) {
    listeners.erase(playerId);
    Presence::Note(db, playerId, false);
}

// Whoever has just come names this moment. Once a clock has been ahead, all tokens since then are beyond it.
int64_t PlayerSockets::FindStart(int64_t token) const {
    constexpr int64_t oneMinute = 60'000;
    const int64_t now = QZUtils::EpochTimeMillis();
    const bool wasAhead = lastToken / ChannelMessage::tokensPerMillisecond > now + oneMinute;
    return wasAhead && token <= now * ChannelMessage::tokensPerMillisecond ? lastToken : token;
}

// All messages up to `lastToken` have been delivered, so the listener misses none between these and the next.
void PlayerSockets::Subscribe(const std::string& playerId, std::string_view text) {
    const auto subscription = FromWire<ChannelSubscription>(ParseJson(text).value_or(JsonValue()));
    Listener& listener = listeners.at(playerId);
    Call call(db, config, playerId);
    std::vector<ChannelLog::Entry> missed;
    listener.channels.clear();
    for (const auto& [channel, token] : subscription.channels) {
        listener.channels.push_back(channel);
        if (token <= 0 || !ChannelMembers::MayHear(call, playerId, channel)) continue;
        for (ChannelLog::Entry& entry : ChannelLog::ReadAfter(db, channel, FindStart(token))) {
            if (!BlockedPlayers::FindDeaf(db, entry.payload).contains(playerId)) missed.push_back(std::move(entry));
        }
    }
    std::ranges::sort(missed, {}, &ChannelLog::Entry::token);
    missed.push_back({.token = lastToken, .payload = "null"});
    for (const ChannelLog::Entry& entry : missed) listener.Send(WriteMessage(entry));
}

void PlayerSockets::Listener::Send(std::shared_ptr<const std::string> text) {
    ++textCount;
    socket->Send(std::move(text));
}

void PlayerSockets::Deliver() {
    if (!ChannelLog::MayHaveNews(lastToken)) return;
    Call call(db, config, "");
    for (const ChannelLog::Entry& entry : ChannelLog::ReadAfter(db, lastToken)) {
        lastToken = entry.token;
        const std::shared_ptr<const std::string> text = WriteMessage(entry);
        const std::set<std::string> deaf = BlockedPlayers::FindDeaf(db, entry.payload);
        for (auto& [playerId, listener] : listeners) {
            const bool listens = std::ranges::count(listener.channels, entry.channel) > 0 && !deaf.contains(playerId);
            if (listens && ChannelMembers::MayHear(call, playerId, entry.channel)) listener.Send(text);
        }
    }
}

void PlayerSockets::CloseStrangers() {
    std::erase_if(listeners, [&](const auto& entry) {
        const Listener& listener = entry.second;
        if (Sessions::Identify(db, RequestAccess::Session, {}, listener.sessionToken)) return false;
        listener.socket->Close();
        return true;
    });
}

int64_t PlayerSockets::CountTexts(const std::string& sessionToken) const {
    const auto found =
        std::ranges::find(listeners, sessionToken, [](const auto& entry) { return entry.second.sessionToken; });
    return found == listeners.end() ? 0 : found->second.textCount;
}
