#include "social/chat/ChatEvents.h"

#include "core/text/PlayerText.h"
#include "services/analytics/GRAnalyticsManager.h"

namespace {

constexpr char chatEvent[] = "sys.chat";

}  // namespace

void Analytics::TrackChat(std::string_view recipient, std::string_view message) {
    GRAnalyticsManager::Instance()->TrackEvent(chatEvent, {{"recipient_id", recipient},
                                                           {"message_length", PlayerText::GetLength(message)},
                                                           {"room_id", recipient},
                                                           {"room_name", recipient}});
}

void Analytics::TrackChatReportEvent(std::string_view reportedId, std::string_view reporterId, int64_t time,
                                     std::string_view message) {
    GRAnalyticsManager::Instance()->TrackEvent(chatEvent, {{"reported_id", reportedId},
                                                           {"reporter_id", reporterId},
                                                           {"message_length", PlayerText::GetLength(message)},
                                                           {"timestamp", time}});
}
