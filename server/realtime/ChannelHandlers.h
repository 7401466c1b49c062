#pragma once

#include "net/protocol/RealtimeRecords.h"

class Call;

// What the requests for a channel do, for other requests that lead to one.
namespace ChannelHandlers {

inline constexpr int mostPerPage = 100;

void Publish(Call& call, const PublishRequest& request);
GetChannelHistoryRequest::Reply GetChannelHistory(Call& call, const GetChannelHistoryRequest& request);

}  // namespace ChannelHandlers
