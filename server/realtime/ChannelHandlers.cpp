#include "engine/base/ParseNumber.h"
#include "net/protocol/RealtimeRecords.h"
#include "server/chat/CastTalk.h"
#include "server/chat/ChatPosts.h"
#include "server/frame/Handlers.h"
#include "server/realtime/ChannelLog.h"
#include "server/realtime/ChannelMembers.h"
#include "server/realtime/Pushes.h"

namespace {

constexpr int mostPerPage = 100;

void Publish(Call& call, const PublishRequest& request) {
    if (!ChannelMembers::MaySpeak(call, call.playerId, request.channel)) Refuse(ErrorCode::NotOwned);
    const JsonObject entry = ChatPosts::Admit(call, request.message);
    Pushes::Post(call, request.channel, entry);
    CastTalk::Hear(call, request.channel, entry.at("UserName").get_string().c_str());
}
HANDLER(Publish);

ChannelHistoryRequest::Reply GetHistory(Call& call, const ChannelHistoryRequest& request) {
    if (!ChannelMembers::MayHear(call, call.playerId, request.channel)) Refuse(ErrorCode::NotOwned);
    const int64_t before = ParseNumber<int64_t>(request.before).value_or(std::numeric_limits<int64_t>::max());
    ChannelHistoryRequest::Reply reply;
    for (const ChannelLog::Entry& entry :
         ChannelLog::ReadBefore(call.db, request.channel, before, std::min(request.count, mostPerPage)))
        reply.messages.push_back({ParseJsonOrThrow(entry.payload), entry.token});
    return reply;
}
HANDLER(GetHistory);

}  // namespace
