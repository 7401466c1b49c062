#include "server/realtime/Pushes.h"

#include "net/protocol/Channels.h"
#include "net/protocol/Envelope.h"
#include "server/frame/Call.h"
#include "server/realtime/ChannelLog.h"

// Whoever runs the request gives `PlayerSockets` the new messages after the commit.

void Pushes::Send(Call& call, const std::string& playerId, const YKMessageResponse& message) {
    ChannelLog::Add(call.db, Channels::OfPlayer(playerId), WriteJson(Envelope::WriteMessages({&message, 1})));
}

void Pushes::Post(Call& call, const std::string& channel, const JsonValue& entry) {
    ChannelLog::Add(call.db, channel, WriteJson(entry));
}
