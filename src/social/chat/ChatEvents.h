#pragma once

#include <cstdint>
#include <string_view>

// Of a message, only its length is reported.
namespace Analytics {

/// The player writes to a channel, whose name stands without a leading "Chat".
void TrackChat(std::string_view recipient, std::string_view message);
/// `time` is that of the message, in Unix milliseconds.
void TrackChatReportEvent(std::string_view reportedId, std::string_view reporterId, int64_t time,
                          std::string_view message);

}  // namespace Analytics
