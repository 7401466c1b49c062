#pragma once

#include "social/chat/protocol/ChatEntryInfo.h"

struct HealRequest;

/// A member asks his faction to heal a superstar. It is made from the request, and never from a message.
class AllianceHelpChat : public ChatEntryInfo {
public:
    /// The id of the superstar's form.
    std::string WrestlerId;
    int ProgressCurrent = 1;
    int ProgressMax = 1;
    /// A request without an end has expired.
    DateTime TimeExpire;
    /// The reader has helped already.
    bool SelfClicked = false;

    AllianceHelpChat() { Type = EType::AllianceHelp; }
    AllianceHelpChat(const HealRequest& request, std::string_view readerId);

    bool IsExpired() const;
    bool IsComplete() const { return ProgressCurrent >= ProgressMax; }
    bool IsActive() const { return !SelfClicked && !IsExpired() && !IsComplete(); }
    /// Whether the reader can help.
    bool CanClick() const { return !isUser && IsActive(); }

    bool Equals(const ChatEntryInfo& other) const override;
};
