#include "server/realtime/Pushes.h"

#include "net/protocol/Channels.h"
#include "net/protocol/Envelope.h"
#include "server/frame/Call.h"
#include "server/players/People.h"
#include "server/realtime/ChannelLog.h"

// Whoever runs the request gives `PlayerSockets` the new messages after the commit.

void Pushes::Send(Call& call, const std::string& playerId, const YKMessageResponse& message) {
    ChannelLog::Add(call.db, Channels::OfPlayer(playerId), WriteJson(Envelope::WriteMessages({&message, 1})));
}

void Pushes::Tell(Call& call, const std::string& personId, const YKMessageResponse& message) {
    if (Cast::Instance().ContainsKey(personId)) return;
    if (personId != call.playerId) return Send(call, personId, message);
    call.reply.messages.push_back(message);
}

void Pushes::Post(Call& call, const std::string& channel, const JsonValue& entry) {
    ChannelLog::Add(call.db, channel, WriteJson(entry));
}
