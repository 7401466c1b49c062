#include <ranges>

#include "net/protocol/Channels.h"
#include "net/protocol/ChatRecords.h"
#include "server/factions/Factions.h"
#include "server/frame/Handlers.h"
#include "server/realtime/ChannelHandlers.h"
#include "social/chat/tables/ChatChannelData.h"

// Each room is one of the live channels, so those who have the gate "chatV2" on and those who have it off hear each
// other.
namespace {

/// Refuses a player who is not in the room. All players of a language share one.
template <ChatRoom room>
std::string FindChannel(Call& call, const std::string& locale) {
    if (room == ChatRoom::Global) {
        const ChatChannelData* language = ChatChannelDataManager::Instance().GetDataByLanguageCode(locale);
        return language ? language->GetChannelName(1) : std::string(Channels::global);
    }
    const std::string& factionId = Factions::Of(call).RequireOwn().data.ID;
    return room == ChatRoom::Faction ? Channels::OfFaction(factionId) : Channels::OfFeud(factionId);
}

template <ChatRoom room>
RoomHistoryRequest<room>::Reply GetRoomHistory(Call& call, const RoomHistoryRequest<room>& request) {
    typename RoomHistoryRequest<room>::Reply reply{.channel = FindChannel<room>(call, request.locale)};
    const auto page =
        ChannelHandlers::GetChannelHistory(call, {.channel = reply.channel, .count = ChannelHandlers::mostPerPage});
    for (const auto& message : page.messages | std::views::reverse) reply.entries.push_back(WriteJson(ToWire(message)));
    return reply;
}

template <ChatRoom room>
RoomPostRequest<room>::Reply PostInRoom(Call& call, const RoomPostRequest<room>& request) {
    ChannelHandlers::Publish(call, {FindChannel<room>(call, request.locale), request.message});
    return {};
}

template <ChatRoom room>
bool OpenRoom() {
    return Handlers::Add(&GetRoomHistory<room>) && Handlers::Add(&PostInRoom<room>);
}
[[maybe_unused]] const bool areRoomsOpen =
    OpenRoom<ChatRoom::Global>() && OpenRoom<ChatRoom::Faction>() && OpenRoom<ChatRoom::Feud>();

}  // namespace
