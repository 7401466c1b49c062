#include "server/realtime/ChannelHandlers.h"

#include <ranges>

#include "engine/base/ParseNumber.h"
#include "server/chat/BlockedPlayers.h"
#include "server/chat/CastTalk.h"
#include "server/chat/ChatPosts.h"
#include "server/frame/ChannelLog.h"
#include "server/frame/Handlers.h"
#include "server/realtime/ChannelMembers.h"
#include "server/realtime/Pushes.h"

namespace ChannelHandlers {

HANDLER(Publish);
HANDLER(GetChannelHistory);

}  // namespace ChannelHandlers

void ChannelHandlers::Publish(Call& call, const PublishRequest& request) {
    if (!ChannelMembers::MaySpeak(call, call.playerId, request.channel)) Refuse(ErrorCode::NotOwned);
    const JsonObject entry = ChatPosts::Admit(call, request.message);
    Pushes::Post(call, request.channel, entry);
    CastTalk::Hear(call, request.channel, entry.at("UserName").get_string().c_str());
}

GetChannelHistoryRequest::Reply ChannelHandlers::GetChannelHistory(Call& call,
                                                                   const GetChannelHistoryRequest& request) {
    if (!ChannelMembers::MayHear(call, call.playerId, request.channel)) Refuse(ErrorCode::NotOwned);
    const size_t count = std::clamp(request.count, 0, mostPerPage);
    int64_t before = ParseNumber<int64_t>(request.before).value_or(std::numeric_limits<int64_t>::max());
    GetChannelHistoryRequest::Reply reply;
    std::vector<ChannelLog::Entry> page;
    // What blocked players have said is left out, and older messages fill the page.
    do {
        page = ChannelLog::ReadBefore(call.db, request.channel, before, mostPerPage);
        for (const ChannelLog::Entry& entry : page | std::views::reverse) {
            before = entry.token;
            if (reply.messages.size() == count) break;
            if (BlockedPlayers::FindDeaf(call.db, entry.payload).contains(call.playerId)) continue;
            reply.messages.push_back({ParseJsonOrThrow(entry.payload), entry.token});
        }
    } while (reply.messages.size() < count && !page.empty());
    std::ranges::reverse(reply.messages);
    return reply;
}
