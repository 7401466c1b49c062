#pragma once

#include "net/protocol/Message.h"

// Letters lie in three mailboxes. The server tells of a new letter with its next reply, and the client then asks for
// the letter itself.

namespace MailboxNames {
/// Gifts, news, and what the player has won in events and leagues.
inline constexpr const char* Inbox = "Inbox";
/// The rewards of tournaments.
inline constexpr const char* Tournaments = "PVP";
/// The rewards of faction feuds.
inline constexpr const char* Feuds = "FACTIONFEUD";
inline constexpr const char* all[] = {Inbox, Tournaments, Feuds};
}  // namespace MailboxNames

namespace ErrorCode {
/// What lay in the letter has been taken out already, perhaps on another device.
inline constexpr int LetterIsEmpty = -3001;
/// The letter has been deleted, or its time is over.
inline constexpr int LetterIsGone = -3002;
}  // namespace ErrorCode

/// The sender's name of a letter from the game itself. No player may have it.
inline constexpr char gameAsSender[] = "System";

struct MailRecord {
    std::string id;
    /// A text key, or a plain text. So is the body.
    std::string subject;
    std::string body;
    /// The id of the player who wrote the letter; empty for one from the game itself.
    std::string senderId;
    std::string senderName;
    std::string portrait;
    /// When it was posted, in Unix milliseconds.
    int64_t date = 0;
    /// When it vanishes, in Unix seconds; 0 for never.
    int64_t endTime = 0;
    /// What `GRNotification` reads about the rewards, and under "values" what replaces the tags of the texts.
    std::optional<JsonObject> customData;
    bool isRead = false;
    bool isFlagged = false;
    bool isClaimed = false;
    /// A place on a map, as x, y and kingdom. Some servers write a text here, which does not count.
    std::optional<std::vector<int>> location;

    void Describe(WireFields& f) {
        f("mail_id", id);
        f.Optional("subject", subject);
        f.Optional("body", body);
        f.Optional("src_id", senderId);
        f.Optional("src_name", senderName);
        f.Optional("portrait", portrait);
        f.Optional("date", date);
        f.Optional("end", endTime);
        f("custom_data", customData);
        f.Optional("read", isRead);
        f.Optional("flagged", isFlagged);
        f.Optional("claimed", isClaimed);
        f("location", location);
    }
};

struct NewMailMessage {
    static constexpr MessageType type = "300";
    std::string mailbox;
    std::string mailId;
    int64_t date = 0;
    std::optional<JsonObject> customData;

    void Describe(WireFields& f) {
        f("mailbox", mailbox);
        f("mail_id", mailId);
        // The game tells of letters with a badge, not with a toast.
        bool hasToast = false;
        std::string toast;
        f("has_toast", hasToast);
        if (hasToast) f("toast", toast);
        f("date", date);
        f("custom_data", customData);
    }
};

struct MailMessage {
    static constexpr MessageType type = "301";
    std::string mailbox;
    /// The client now has every letter of the mailbox.
    bool isComplete = true;
    /// Each is the JSON text of a `MailRecord`, the newest first.
    std::vector<std::string> mails;

    void Describe(WireFields& f) {
        f("mailbox", mailbox);
        f.IfFits("complete", isComplete);
        f.Rest("mails", mails);
    }
};

struct GetMailRequest {
    static constexpr std::string_view path = "yk_mail/get_mail_range/";
    static constexpr bool isQuery = true;
    using Reply = MailMessage;
    std::string mailbox;
    /// The newest so many.
    int count = 1000;

    void Describe(WireFields& f) {
        f("mailbox", mailbox);
        f("count", count);
        // The range begins before this letter and date, which means at the newest one.
        std::string previousMail;
        int64_t date = 0;
        f("prev_mail_id", previousMail);
        f("date", date);
    }
};

struct ReadMailRequest {
    static constexpr std::string_view path = "yk_mail/read_mail/";
    std::string mailId;

    void Describe(WireFields& f) { f("mail_id", mailId); }
};

/// Letters that still hold something stay.
struct DeleteMailListRequest {
    static constexpr std::string_view path = "yk_mail/delete_mail_list/";
    std::vector<std::string> mailIds;

    void Describe(WireFields& f) { f("json_mail_ids", mailIds); }
};

struct MailClaimedMessage {
    static constexpr MessageType type = "310";
    /// An item's id, its amount, the next item's id, and so on.
    JsonArray rewards;

    void Describe(WireFields& f) {
        f.Group("reply", [this](WireFields& reply) { reply("rewards", rewards); });
    }
};

/// All of these letters must still hold something, or nothing is granted.
struct ClaimMailRewardsRequest {
    static constexpr std::string_view path = "yk_mail/claim_mail_rewards/";
    using Reply = MailClaimedMessage;
    std::vector<std::string> mailIds;

    void Describe(WireFields& f) { f("mail_ids", mailIds); }
};
