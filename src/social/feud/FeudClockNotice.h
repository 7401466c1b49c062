#pragma once

#include "social/chat/protocol/ChatEntryInfo.h"

/// Announces to a team the moment at which its feud begins or ends. The message travels as Unix seconds, and is no news
/// any more once that moment has come.
class FeudClockNotice : public ChatEntryInfo {
public:
    DateTime moment;

    void Deserialize(const JsonObject& message, std::string_view readerId) override;
};
