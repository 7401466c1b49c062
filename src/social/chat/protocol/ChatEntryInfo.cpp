#include "social/chat/protocol/ChatEntryInfo.h"

#include <tuple>
#include <typeinfo>

#include "core/json/FieldReaders.h"
#include "core/text/FillText.h"
#include "core/time/ServerClock.h"

namespace {

/// Takes a member's name or its number. Anything else is the first member.
template <class Enum>
Enum ReadEnum(const JsonObject& message, std::string_view key) {
    const std::string text = QZUtils::LoadString(message, key, "");
    return ParseEnum<Enum>(text).value_or(static_cast<Enum>(QZUtils::TryLoadNullableInt(message, key).value_or(0)));
}

auto GetIdentity(const ChatEntryInfo& entry) {
    return std::tie(entry.UDID, entry.UserName, entry.Message, entry.TargetAlliance, entry.TeamID, entry.portrait,
                    entry.TimeOfSubmission);
}

}  // namespace

ChatEntryInfo::ChatEntryInfo() : TimeOfSubmission(QZUtils::ServerTimeUtc()) {}

std::string ChatEntryInfo::Serialize() const {
    return WriteJson(ToJson());
}

JsonObject ChatEntryInfo::ToJson() const {
    JsonObject message{{"timeToken", timeToken},
                       {"UDID", UDID},
                       {"UserName", UserName},
                       {"Message", Message},
                       {"TargetAlliance", TargetAlliance},
                       {"AllianceId", AllianceId},
                       {"TeamID", TeamID},
                       {"isUser", isUser},
                       {"portrait", portrait ? JsonValue(*portrait) : JsonValue()},
                       {"TimeOfSubmission", QZUtils::ToIsoText(TimeOfSubmission)},
                       {"TimestampSubmissionMS", QZUtils::UTCToEpochTimeMillis(TimeOfSubmission)},
                       {"Type", GetEnumName(Type)},
                       {"Polarity", GetEnumName(Polarity)}};
    if (!CustomData.empty()) message["CustomData"] = CustomData;
    return message;
}

void ChatEntryInfo::Deserialize(const JsonObject& message, std::string_view readerId) {
    // The chat service adds this key, in lower case, to the messages that it has stored.
    timeToken = QZUtils::LoadLong(message, "timetoken");
    UDID = QZUtils::LoadString(message, "UDID", "");
    isUser = UDID == readerId;
    UserName = QZUtils::LoadString(message, "UserName", "");
    Message = QZUtils::LoadString(message, "Message", "");
    TargetAlliance = QZUtils::LoadString(message, "TargetAlliance", "");
    AllianceId = QZUtils::LoadString(message, "AllianceId", "");
    TeamID = QZUtils::LoadString(message, "TeamID", "");
    portrait = QZUtils::TryLoadString(message, "portrait");
    TimeOfSubmission = QZUtils::EpochTimeMillisToUTC(QZUtils::LoadLong(message, "TimestampSubmissionMS"));
    Type = ReadEnum<EType>(message, "Type");
    Polarity = ReadEnum<PolarityType>(message, "Polarity");
    const JsonObject* data = QZUtils::TryLoadDict(message, "CustomData");
    CustomData = data ? *data : JsonObject();
    if (Message.starts_with("!!")) Message = Translate();
}

std::string ChatEntryInfo::Translate() const {
    return FillText(Message, {{"member_name", UserName},
                              {"member_name_by", QZUtils::LoadString(CustomData, "by", "")},
                              {"faction_name", TargetAlliance}});
}

bool ChatEntryInfo::Equals(const ChatEntryInfo& other) const {
    return typeid(*this) == typeid(other) && GetIdentity(*this) == GetIdentity(other);
}
