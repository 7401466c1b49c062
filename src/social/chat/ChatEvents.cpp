#include "social/chat/ChatEvents.h"

#include "core/text/PlayerText.h"
#include "services/analytics/GRAnalyticsManager.h"

namespace {

constexpr char chatEvent[] = "sys.chat";

}  // namespace

void Analytics::TrackChat(std::string_view recipient, std::string_view message) {
    GRAnalyticsManager::Instance()->TrackEvent(chatEvent, {{"recipient_id", recipient},
                                                           {"message_length", PlayerText::GetLength(message)},
                                                           {"message", message},
                                                           {"room_id", recipient},
                                                           {"room_name", recipient}});
}

void Analytics::TrackChatReportEvent(std::string_view reported, std::string_view reporter, int64_t time,
                                     std::string_view message) {
    GRAnalyticsManager::Instance()->TrackEvent(chatEvent, {{"reported_id", reported},
                                                           {"reporter_id", reporter},
                                                           {"message_length", PlayerText::GetLength(message)},
                                                           {"message", message},
                                                           {"timestamp", time}});
}
