#include "social/chat/protocol/AllianceHelpChat.h"

#include "core/time/ServerClock.h"

bool AllianceHelpChat::IsExpired() const {
    return QZUtils::ServerTimeUtc() >= TimeExpire;
}

bool AllianceHelpChat::Equals(const ChatEntryInfo& other) const {
    if (!ChatEntryInfo::Equals(other)) return false;
    const auto& help = static_cast<const AllianceHelpChat&>(other);
    return WrestlerId == help.WrestlerId && ProgressCurrent == help.ProgressCurrent &&
           ProgressMax == help.ProgressMax && TimeExpire == help.TimeExpire;
}
