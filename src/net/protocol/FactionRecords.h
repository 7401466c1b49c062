#pragma once

#include "net/protocol/Message.h"
#include "social/factions/rules/AllianceData.h"

// Factions, which the server calls syndicates. Whoever changes something in his faction gets the whole faction back,
// and so does every other member, as a push. The server checks every right itself, and takes the player's own faction
// for whatever only its members may ask.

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
/// The help is not needed any more, or the player has helped already.
inline constexpr int HelpIsOver = -61;
}  // namespace ErrorCode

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

struct PlayerAllianceMessage {
    static constexpr MessageType type = "201";
    /// None for a player who is in no faction.
    std::optional<FactionRecord> record;
    /// The ids of the factions that the player has asked to let him in.
    std::vector<std::string> applications;

    void Describe(WireFields& f) {
        f("syndicate", record);
        f("pending_apply_syndicate_ids", applications);
    }
};

struct GetPlayerAllianceRequest {
    static constexpr std::string_view path = "yk_syndicate/get_player_syndicate/";
    using Reply = PlayerAllianceMessage;
};

/// It costs `MiscParams::AllianceCreateCost` of soft currency.
struct CreateAllianceRequest {
    static constexpr std::string_view path = "yk_syndicate/create_syndicate/";
    using Reply = PlayerAllianceMessage;
    std::string name;
    /// What invites new members.
    std::string description;
    /// The message of the day.
    std::string headline;
    /// The `Name` of a logo that costs nothing.
    std::string symbol;
    std::string status = AllianceData::FACTION_TYPE_ID_OPEN;

    void Describe(WireFields& f) {
        f("name", name);
        f("description", description);
        f("headline", headline);
        f("symbol", symbol);
        f("recruitment_status", status);
    }
};

struct SetAllianceHeadlineRequest {
    static constexpr std::string_view path = "yk_syndicate/set_syndicate_headline/";
    using Reply = PlayerAllianceMessage;
    std::string headline;

    void Describe(WireFields& f) { f("headline", headline); }
};

struct SetAllianceDescriptionRequest {
    static constexpr std::string_view path = "yk_syndicate/set_syndicate_description/";
    using Reply = PlayerAllianceMessage;
    std::string description;

    void Describe(WireFields& f) { f("description", description); }
};

struct SetAllianceSymbolRequest {
    static constexpr std::string_view path = "yk_syndicate/set_syndicate_symbol/";
    using Reply = PlayerAllianceMessage;
    /// The `Name` of a logo that the faction may wear.
    std::string symbol;

    void Describe(WireFields& f) { f("symbol", symbol); }
};

struct SetAllianceStatusRequest {
    static constexpr std::string_view path = "yk_syndicate/set_syndicate_recruitment_status/";
    using Reply = PlayerAllianceMessage;
    std::string status;

    void Describe(WireFields& f) { f("status", status); }
};

/// The player pays, and the faction can wear the logo from then on.
struct SyndicatePurchaseLogoRequest {
    static constexpr std::string_view path = "yk_syndicate/purchase_logo/";
    using Reply = PlayerAllianceMessage;
    /// The id of the logo's row.
    std::string logoId;

    void Describe(WireFields& f) { f("logo_id", logoId); }
};

/// Writes a letter to all other members.
struct SyndicateSendMessageRequest {
    static constexpr std::string_view path = "yk_syndicate/send_mail/";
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
    using Reply = PlayerAllianceMessage;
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
    using Reply = AlliancesMessage;
};

/// Finds all factions with the text in their name, also closed ones.
struct GetAllAlliancesByNameRequest {
    static constexpr std::string_view path = "yk_syndicate/get_all_syndicates_by_name/";
    using Reply = AlliancesMessage;
    std::string name;

    void Describe(WireFields& f) { f("syndicate_name", name); }
};

/// The reply holds this one faction, or nothing if it is gone.
struct GetAllianceRequest {
    static constexpr std::string_view path = "yk_syndicate/get_syndicate/";
    using Reply = AlliancesMessage;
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
    using Reply = PlayerProfileByIdMessage;
    std::string userId;

    void Describe(WireFields& f) { f("user_id", userId); }
};

// Joining and leaving

struct JoinAllianceRequest {
    static constexpr std::string_view path = "yk_syndicate/join_syndicate/";
    using Reply = PlayerAllianceMessage;
    std::string factionId;

    void Describe(WireFields& f) { f("syndicate_id", factionId); }
};

struct ApplyToAllianceRequest {
    static constexpr std::string_view path = "yk_syndicate/apply_to_syndicate/";
    using Reply = PlayerAllianceMessage;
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
    using Reply = PlayerAllianceMessage;
    std::string factionId;

    void Describe(WireFields& f) { f("syndicate_id", factionId); }
};

struct ApproveApplicationRequest {
    static constexpr std::string_view path = "yk_syndicate/approve_application/";
    using Reply = PlayerAllianceMessage;
    std::string userId;

    void Describe(WireFields& f) { f("target_user_id", userId); }
};

struct RejectApplicationRequest {
    static constexpr std::string_view path = "yk_syndicate/reject_application/";
    using Reply = PlayerAllianceMessage;
    std::string userId;

    void Describe(WireFields& f) { f("target_user_id", userId); }
};

/// A leader is followed by the member of the highest role, the strongest of these.
struct LeaveAllianceRequest {
    static constexpr std::string_view path = "yk_syndicate/leave_syndicate/";
    using Reply = PlayerAllianceMessage;
};

struct KickMemberRequest {
    static constexpr std::string_view path = "yk_syndicate/kick_member/";
    using Reply = PlayerAllianceMessage;
    std::string userId;

    void Describe(WireFields& f) { f("target_user_id", userId); }
};

/// A push to a player whose standing others have decided upon. His new `PlayerAllianceMessage` has come before.
struct MembershipDecidedMessage {
    static constexpr MessageType type = "218";
    enum class Decision { Accepted, Rejected, Kicked };

    Decision decision = Decision::Accepted;
    std::string factionName;

    void Describe(WireFields& f) {
        f("decision", decision);
        f("syndicate_name", factionName);
    }
};

// Roles

struct PromoteMemberRequest {
    static constexpr std::string_view path = "yk_syndicate/r12/promote_syndicate_member/";
    using Reply = PlayerAllianceMessage;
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
    using Reply = PlayerAllianceMessage;
    std::string userId;

    void Describe(WireFields& f) { f("new_user_id", userId); }
};

// Help

/// What a member asks the others for. The first three fields together name the request.
struct HelpRecord {
    std::string userId;
    /// The id of the form.
    std::string wrestlerId;
    /// In Unix seconds.
    int64_t timeSubmission = 0;
    std::string playerName;
    /// Those who have helped already, and how many it takes.
    std::vector<std::string> helperIds;
    int progressMax = 1;
    /// In Unix seconds.
    int64_t timeExpire = 0;

    bool IsComplete() const { return std::ssize(helperIds) >= progressMax; }
    bool WasHelpedBy(std::string_view id) const { return std::ranges::count(helperIds, id) > 0; }

    void Describe(WireFields& f) {
        f("UserId", userId);
        f("wrestlerId", wrestlerId);
        f("timeSubmission", timeSubmission);
        f("playerName", playerName);
        f("helperIds", helperIds);
        f("progressMax", progressMax);
        f("timeExpire", timeExpire);
    }
};

/// All requests for help in the player's faction that still count, the oldest first. Every member gets it as a push
/// when one has come, has moved on or has gone.
struct FactionHelpMessage {
    static constexpr MessageType type = "4000";
    std::vector<HelpRecord> requests;

    void Describe(WireFields& f) { f("requests", requests); }
};

struct GetHealRequestDataRequest {
    static constexpr std::string_view path = "yk_syndicate/get_heal_request_data/";
    using Reply = FactionHelpMessage;
};

/// Asks the faction to heal an injured superstar, or for hearts if that one is well.
struct SendHealRequestRequest {
    static constexpr std::string_view path = "gr_healtask/request_heal/";
    using Reply = FactionHelpMessage;
    std::string wrestlerId;

    void Describe(WireFields& f) { f("wrestlerId", wrestlerId); }
};

/// It costs the player a heart.
struct AcceptHealRequest {
    static constexpr std::string_view path = "gr_healtask/accept_heal_request/";
    using Reply = FactionHelpMessage;
    std::string userId;
    std::string wrestlerId;

    void Describe(WireFields& f) {
        f("otherPlayerId", userId);
        f("wrestlerId", wrestlerId);
    }
};
