#include "social/factions/protocol/AllianceHelpChat.h"

#include "core/time/ServerClock.h"
#include "net/protocol/RealtimeRecords.h"
#include "social/factions/protocol/HealRequestRecords.h"

AllianceHelpChat::AllianceHelpChat(const HealRequest& request, std::string_view readerId) : AllianceHelpChat() {
    UDID = request.userId;
    UserName = request.playerName;
    isUser = UDID == readerId;
    TimeOfSubmission = QZUtils::EpochToDateTime(request.timeSubmission);
    timeToken = QZUtils::UTCToEpochTimeMillis(TimeOfSubmission) * ChannelMessage::tokensPerMillisecond;
    WrestlerId = request.wrestlerId;
    ProgressCurrent = static_cast<int>(request.helperIds.size());
    ProgressMax = request.progressMax;
    TimeExpire = QZUtils::EpochToDateTime(request.timeExpire);
    SelfClicked = request.WasHelpedBy(readerId);
}

bool AllianceHelpChat::IsExpired() const {
    return QZUtils::ServerTimeUtc() >= TimeExpire;
}

bool AllianceHelpChat::Equals(const ChatEntryInfo& other) const {
    if (!ChatEntryInfo::Equals(other)) return false;
    const auto& help = static_cast<const AllianceHelpChat&>(other);
    return WrestlerId == help.WrestlerId && ProgressCurrent == help.ProgressCurrent &&
           ProgressMax == help.ProgressMax && TimeExpire == help.TimeExpire;
}
