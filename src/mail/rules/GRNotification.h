#pragma once

#include <string>
#include <vector>

#include "core/json/Json.h"
#include "core/time/DateTime.h"
#include "engine/base/EnumNames.h"

// clang-format off
enum class NotifyType {
    NewTournament = 0,
    LeaderboardReward = 1000, MilestoneReward, RBELeaderboardReward, RBEMilestoneReward,
    LeagueChange = 2000, GeneralReward, CsAdminReward, FactionGift, FactionFeudReward
};
// clang-format on
ENUM_NAMES(NotifyType, NewTournament, LeaderboardReward, MilestoneReward, RBELeaderboardReward, RBEMilestoneReward,
           LeagueChange, GeneralReward, CsAdminReward, FactionGift, FactionFeudReward);

/// Who tells the server that the player has seen the notification: nobody, the player's own action, or its arrival.
enum class GRNotifyCategory { Announcement, UserNotificationManualAck, UserNotificationAutoAck };

/// What has happened in the player's absence, as the server describes it: mostly the reason of a reward, which travels
/// with the letter that brings it. A type uses only some of the fields.
struct GRNotification {
    NotifyType notifyType = NotifyType::GeneralReward;
    std::string id;
    int64_t ts = 0;
    /// Reward texts such as "SoftCurrency:100".
    std::vector<std::string> rewards;

    std::string tournamentId;
    std::string seasonId;
    std::string questId;
    bool isNewSeason = false;
    std::optional<DateTime> start;
    std::optional<DateTime> end;

    std::string leagueId;
    std::string prevLeagueId;
    bool isPromoted = false;
    /// The player's final place; 0 if the server does not tell it.
    int myRank = 0;
    int fameRequired = 0;

    std::string eventId;
    int pointsRequired = 0;

    /// None for an unknown type, and if something is unreadable, or missing although the type needs it.
    static std::optional<GRNotification> Parse(const JsonObject& data);
    /// Leaves out what is empty.
    JsonObject ToJson() const;
    GRNotifyCategory GetCategory() const;

private:
    /// Throws where a value is of the wrong kind.
    static std::optional<GRNotification> Read(const JsonObject& data);
};
