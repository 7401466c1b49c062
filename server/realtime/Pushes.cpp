#include "server/realtime/Pushes.h"

#include "server/frame/Call.h"
#include "server/frame/ChannelLog.h"
#include "server/players/People.h"

void Pushes::Tell(Call& call, const std::string& personId, const YKMessageResponse& message) {
    if (!Cast::Instance().ContainsKey(personId)) call.For(personId).Send(message);
}

void Pushes::Post(Call& call, const std::string& channel, const JsonValue& entry) {
    ChannelLog::Add(call.db, channel, WriteJson(entry));
}
