#pragma once

#include <optional>
#include <string>

#include "core/json/Json.h"
#include "core/time/DateTime.h"
#include "engine/base/EnumNames.h"

/// One message of a chat channel, and its form on the wire. Kinds of message that carry more derive from it.
class ChatEntryInfo {
public:
    /// It travels by name.
    enum class EType {
        Chat,
        AllianceHelp,
        AllianceHelpRemove,
        System,
        Request,
        RequestAccepted,
        RequestRejected,
        RequestRevoked,
        Management,
        MileStone_RosterSize,
        MileStone_PVE,
        MileStone_FC,
        FactionFeud_Chat,
        FactionFeud_Starting,
        FactionFeud_Started,
        FactionFeud_BrawlSummary,
        FactionFeud_Ending,
        FactionFeud_Ended,
        TrainerBuilds_v2,
        AllianceHelpUpdate,
    };
    enum class PolarityType { Neutral, Positive, Negative };

    // These describe the sender: id, name, faction name, faction id, feud team and picture.
    std::string UDID;
    std::string UserName;
    std::string TargetAlliance;
    std::string AllianceId;
    std::string TeamID;
    std::optional<std::string> portrait;
    /// The reader of the message is its sender.
    bool isUser = false;

    /// What others read. The server writes text keys, such as "!!FACTION_SYS_MES_JOINED", which are translated when the
    /// message is read.
    std::string Message;
    /// What such a text says beside the sender and his faction: "by", "new_rank" or "faction_level".
    JsonObject CustomData;
    DateTime TimeOfSubmission;
    /// The key under which the server has stored the message. It grows with time.
    int64_t timeToken = 0;
    EType Type = EType::Chat;
    PolarityType Polarity = PolarityType::Neutral;

    /// The entry is dated now.
    ChatEntryInfo();
    virtual ~ChatEntryInfo() = default;

    /// Returns the text that is published on a channel.
    std::string Serialize() const;
    /// Every key may be absent. `readerId` is the id of the player who is logged in.
    virtual void Deserialize(const JsonObject& message, std::string_view readerId);
    /// Whether both say the same. A channel tells its messages apart by their `timeToken`.
    virtual bool Equals(const ChatEntryInfo& other) const;
    /// The object that `Serialize` writes.
    virtual JsonObject ToJson() const;

protected:
    /// What the reader gets for a `Message` that is a text key, in his own language.
    virtual std::string Translate() const;
};

ENUM_NAMES(ChatEntryInfo::EType, Chat, AllianceHelp, AllianceHelpRemove, System, Request, RequestAccepted,
           RequestRejected, RequestRevoked, Management, MileStone_RosterSize, MileStone_PVE, MileStone_FC,
           FactionFeud_Chat, FactionFeud_Starting, FactionFeud_Started, FactionFeud_BrawlSummary, FactionFeud_Ending,
           FactionFeud_Ended, TrainerBuilds_v2, AllianceHelpUpdate);
ENUM_NAMES(ChatEntryInfo::PolarityType, Neutral, Positive, Negative);
