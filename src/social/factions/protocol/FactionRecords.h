#pragma once

#include "net/protocol/Message.h"
#include "social/factions/rules/AllianceData.h"

// Factions, which the server calls syndicates. Whoever changes something in his faction gets a `PlayerAllianceMessage`
// before the reply to his request, and so does every other member, as a push. The server checks every right itself, and
// takes the player's own faction for whatever only its members may ask. For other servers, `FactionActions` names it.

namespace ErrorCode {
/// Another faction has this name.
inline constexpr int FactionNameIsTaken = -16;
/// The player's role does not allow it.
inline constexpr int RoleForbidsIt = -20;
/// One must ask to be let in, or cannot join at all.
inline constexpr int FactionIsNotOpen = -24;
inline constexpr int FactionIsFull = -25;
/// The text is too long, too short, or rude.
inline constexpr int TextIsRefused = -44;
/// The player must leave his faction first.
inline constexpr int IsInFaction = -57;
/// The player is in no faction any more.
inline constexpr int HasNoFaction = -58;
/// The other player has left the faction, has withdrawn his application, or has found another faction.
inline constexpr int PlayerIsGone = -59;
}  // namespace ErrorCode

/// For what a faction tells its members and newcomers, and for an application. In characters; the server cuts what is
/// longer.
inline constexpr int longestFactionMessage = 140;

/// A faction with what is known of its members, and for these also of the applicants.
struct FactionRecord {
    AllianceData faction;
    std::vector<AllianceUserData> players;

    void Describe(WireFields& f) {
        faction.Describe(f);
        f.Optional("user_data", players);
    }
};

// The player's own faction

/// The player's whole standing.
struct PlayerAllianceMessage {
    static constexpr MessageType type = "201";
    /// It is not real for a player who is in no faction.
    FactionRecord record;
    /// The ids of the factions that the player has asked to let him in. Not every server tells them here.
    std::optional<std::vector<std::string>> applications;

    void Describe(WireFields& f) {
        f("syndicate", record);
        f("pending_apply_syndicate_ids", applications);
    }
};

struct GetPlayerAllianceRequest {
    static constexpr std::string_view path = "yk_syndicate/get_player_syndicate/";
    static constexpr bool isQuery = true;
    using Reply = PlayerAllianceMessage;
};

/// It costs `MiscParams::AllianceCreateCost` of soft currency.
struct CreateAllianceRequest {
    static constexpr std::string_view path = "yk_syndicate/create_syndicate/";
    struct Reply {
        static constexpr MessageType type = "200";
        FactionRecord record;

        void Describe(WireFields& f) { f("syndicate", record); }
    };
    std::string name;
    /// What invites new members.
    std::string description;
    /// The message of the day.
    std::string headline;
    /// The `Name` of a logo that costs nothing.
    std::string symbol;
    std::string status = AllianceData::FACTION_TYPE_ID_OPEN;
    /// The same as the name.
    std::string tag;
    // Nobody can choose these.
    std::string language = "language";
    std::string color = "00000000";

    void Describe(WireFields& f) {
        f("tag", tag);
        f("name", name);
        f("description", description);
        f("headline", headline);
        f("symbol", symbol);
        f("language", language);
        f("recruitment_status", status);
        f("color", color);
    }
};

/// One thing that a faction shows has a new value. It answers whoever has changed it, and the other members get it too.
struct AllianceEditedMessage {
    static constexpr MessageType type = "230";
    std::string factionId;
    /// Its key in the record of a faction or a member, without "syndicate_".
    std::string parameter;
    /// For "profile_picture", the member's id and the form's, with a colon between them.
    std::string value;

    void Describe(WireFields& f) {
        f("syndicate_id", factionId);
        f("parameter", parameter);
        f.IfFits("value", value);
    }
};

struct SetAllianceHeadlineRequest {
    static constexpr std::string_view path = "yk_syndicate/set_syndicate_headline/";
    using Reply = AllianceEditedMessage;
    std::string headline;

    void Describe(WireFields& f) {
        // Some servers take an empty text for a missing one, so a blank stands for it.
        std::string text = headline.empty() ? " " : headline;
        f("headline", text);
        headline = text == " " ? "" : text;
    }
};

struct SetAllianceDescriptionRequest {
    static constexpr std::string_view path = "yk_syndicate/set_syndicate_description/";
    using Reply = AllianceEditedMessage;
    std::string description;

    void Describe(WireFields& f) { f("description", description); }
};

struct SetAllianceSymbolRequest {
    static constexpr std::string_view path = "yk_syndicate/set_syndicate_symbol/";
    using Reply = AllianceEditedMessage;
    /// The `Name` of a logo that the faction may wear.
    std::string symbol;

    void Describe(WireFields& f) { f("symbol", symbol); }
};

struct SetAllianceStatusRequest {
    static constexpr std::string_view path = "yk_syndicate/set_syndicate_recruitment_status/";
    using Reply = AllianceEditedMessage;
    std::string status;

    void Describe(WireFields& f) { f("status", status); }
};

/// The player pays, and the faction can wear the logo from then on.
struct SyndicatePurchaseLogoRequest {
    static constexpr std::string_view path = "yk_syndicate/purchase_logo/";
    struct Reply {
        static constexpr MessageType type = "268";
    };
    /// The id of the logo's row.
    std::string logoId;

    void Describe(WireFields& f) { f("logo_id", logoId); }
};

/// Writes a letter to all other members.
struct SyndicateSendMessageRequest {
    static constexpr std::string_view path = "yk_syndicate/send_mail/";
    struct Reply {
        static constexpr MessageType type = "267";
    };
    // In characters. The server cuts what is longer.
    static constexpr int longestSubject = 20;
    static constexpr int longestBody = 420;

    std::string subject;
    std::string body;

    void Describe(WireFields& f) {
        f("subject", subject);
        f("body", body);
    }
};

/// The game sends it every few minutes while it runs.
struct UpdateLastOnlineRequest {
    static constexpr std::string_view path = "yk_syndicate/update_last_online/";
};

struct SetPlayerProfilePictureRequest {
    static constexpr std::string_view path = "yk_syndicate/set_profile_picture/";
    struct Reply {
        static constexpr MessageType type = "269";
    };
    /// The id of a form.
    std::string characterId;

    void Describe(WireFields& f) { f("character_id", characterId); }
};

// Other factions and players

struct AlliancesMessage {
    static constexpr MessageType type = "206";
    std::vector<FactionRecord> records;

    void Describe(WireFields& f) { f("syndicates", records); }
};

/// Finds the factions that a player can join or ask to join.
struct GetOpenAlliancesRequest {
    static constexpr std::string_view path = "yk_syndicate/get_open_syndicates/";
    static constexpr bool isQuery = true;
    using Reply = AlliancesMessage;
};

struct AlliancesByNameMessage : AlliancesMessage {
    static constexpr MessageType type = "208";
};

/// Finds all factions with the text in their name, also closed ones.
struct GetAllAlliancesByNameRequest {
    static constexpr std::string_view path = "yk_syndicate/get_all_syndicates_by_name/";
    static constexpr bool isQuery = true;
    using Reply = AlliancesByNameMessage;
    std::string name;

    void Describe(WireFields& f) { f("syndicate_name", name); }
};

struct AllianceMessage {
    static constexpr MessageType type = "202";
    /// None for a faction that is gone.
    std::optional<FactionRecord> record;

    void Describe(WireFields& f) { f("syndicate", record); }
};

struct GetAllianceRequest {
    static constexpr std::string_view path = "yk_syndicate/get_syndicate/";
    static constexpr bool isQuery = true;
    using Reply = AllianceMessage;
    std::string factionId;

    void Describe(WireFields& f) { f("syndicate_id", factionId); }
};

struct OtherAlliancesMessage : AlliancesMessage {
    static constexpr MessageType type = "231";
};

struct GetOtherAlliancesRequest {
    static constexpr std::string_view path = "yk_syndicate/get_other_syndicates/";
    static constexpr bool isQuery = true;
    using Reply = OtherAlliancesMessage;
    std::vector<std::string> factionIds;

    void Describe(WireFields& f) { f("syndicate_ids", factionIds); }
};

struct DoesAllianceExistRequest {
    static constexpr std::string_view path = "yk_syndicate/does_syndicate_exist/";
    static constexpr bool isQuery = true;
    struct Reply {
        static constexpr MessageType type = "250";
        bool exists = false;

        void Describe(WireFields& f) { f("exists", exists); }
    };
    std::string factionId;

    void Describe(WireFields& f) { f("syndicate_id", factionId); }
};

struct PlayerProfileByIdMessage {
    static constexpr MessageType type = "47";
    AllianceUserData player;

    void Describe(WireFields& f) { f("player", player); }
};

struct GetPlayerProfileByIdRequest {
    static constexpr std::string_view path = "yk_multiplayer/get_player_profile_by_id/";
    static constexpr bool isQuery = true;
    using Reply = PlayerProfileByIdMessage;
    std::string userId;

    void Describe(WireFields& f) { f("user_id", userId); }
};

// Joining and leaving

struct JoinAllianceRequest {
    static constexpr std::string_view path = "yk_syndicate/join_syndicate/";
    struct Reply {
        static constexpr MessageType type = "207";
    };
    std::string factionId;

    void Describe(WireFields& f) { f("syndicate_id", factionId); }
};

struct ApplyToAllianceRequest {
    static constexpr std::string_view path = "yk_syndicate/apply_to_syndicate/";
    struct Reply {
        static constexpr MessageType type = "210";
        std::string factionId;

        void Describe(WireFields& f) { f("syndicate_id", factionId); }
    };
    std::string factionId;
    /// It appears in the faction's chat.
    std::string message;

    void Describe(WireFields& f) {
        f("syndicate_id", factionId);
        f("message", message);
    }
};

struct RevokeApplicationRequest {
    static constexpr std::string_view path = "yk_syndicate/revoke_application/";
    struct Reply {
        static constexpr MessageType type = "214";
        std::string factionId;

        void Describe(WireFields& f) { f("syndicate_id", factionId); }
    };
    std::string factionId;

    void Describe(WireFields& f) { f("syndicate_id", factionId); }
};

/// Whose application a member has answered.
struct AnsweredApplication {
    std::string factionId;
    std::string userId;

    void Describe(WireFields& f) {
        f("syndicate_id", factionId);
        f("user_id", userId);
    }
};

struct ApproveApplicationRequest {
    static constexpr std::string_view path = "yk_syndicate/approve_application/";
    struct Reply : AnsweredApplication {
        static constexpr MessageType type = "217";
    };
    std::string userId;

    void Describe(WireFields& f) { f("target_user_id", userId); }
};

struct RejectApplicationRequest {
    static constexpr std::string_view path = "yk_syndicate/reject_application/";
    struct Reply : AnsweredApplication {
        static constexpr MessageType type = "219";
    };
    std::string userId;

    void Describe(WireFields& f) { f("target_user_id", userId); }
};

/// A leader is followed by the member of the highest role, the strongest of these.
struct LeaveAllianceRequest {
    static constexpr std::string_view path = "yk_syndicate/leave_syndicate/";
    struct Reply {
        static constexpr MessageType type = "209";
    };
    /// Our server finds him by itself.
    std::optional<std::string> newLeaderId;

    void Describe(WireFields& f) { f("new_leader", newLeaderId); }
};

struct KickMemberRequest {
    static constexpr std::string_view path = "yk_syndicate/kick_member/";
    struct Reply {
        static constexpr MessageType type = "221";
    };
    std::string userId;

    void Describe(WireFields& f) { f("target_user_id", userId); }
};

// What others have done reaches players as a push. Each gets his new `PlayerAllianceMessage` as well.

/// For the applicant.
struct ApplicationApprovedMessage {
    static constexpr MessageType type = "218";
    std::string factionId;
    std::string factionName;

    void Describe(WireFields& f) {
        f("syndicate_id", factionId);
        f("syndicate_name", factionName);
    }
};

/// For the applicant.
struct ApplicationRejectedMessage {
    static constexpr MessageType type = "220";
    /// The ids of the factions that may still let him in.
    std::vector<std::string> applications;
    std::string factionName;

    void Describe(WireFields& f) {
        f("pending_apply_syndicate_ids", applications);
        f("syndicate_name", factionName);
    }
};

/// For the members.
struct ApplicantsMessage {
    static constexpr MessageType type = "243";
    std::vector<AllianceUserData> applicants;

    void Describe(WireFields& f) { f("user_data", applicants); }
};

struct MemberAddedMessage {
    static constexpr MessageType type = "222";
    AllianceUserData member;
    float factionPower = 0;

    void Describe(WireFields& f) {
        f("member", member);
        f("syndicate_power", factionPower);
    }
};

/// For the other members, and for whoever was kicked.
struct MemberRemovedMessage {
    static constexpr MessageType type = "223";
    std::string factionId;
    std::string userId;
    bool wasKicked = false;
    float factionPower = 0;
    std::string factionName;

    void Describe(WireFields& f) {
        f("syndicate_id", factionId);
        f("user_id", userId);
        f("kicked", wasKicked);
        f("syndicate_power", factionPower);
        f("syndicate_name", factionName);
    }
};

/// For a member who has a new role.
struct OwnRoleMessage {
    static constexpr MessageType type = "203";
    std::string factionId;
    std::string factionName;
    std::string role;

    void Describe(WireFields& f) {
        f("syndicate_id", factionId);
        f("syndicate_name", factionName);
        f.Group("member", [this](WireFields& member) { member("role", role); });
    }
};

// Roles

struct PromoteMemberRequest {
    static constexpr std::string_view path = "yk_syndicate/r12/promote_syndicate_member/";
    std::string userId;
    std::string role;

    void Describe(WireFields& f) {
        f("target_user_id", userId);
        f("new_rank", role);
    }
};

struct DemoteMemberRequest : PromoteMemberRequest {
    static constexpr std::string_view path = "yk_syndicate/r12/demote_syndicate_member/";
};

/// The old leader takes the role below.
struct TransferLeadershipRequest {
    static constexpr std::string_view path = "yk_syndicate/transfer_leadership/";
    struct Reply {
        static constexpr MessageType type = "204";
    };
    std::string userId;

    void Describe(WireFields& f) { f("new_user_id", userId); }
};
