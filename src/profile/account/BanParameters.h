#pragma once

#include <string>

#include "core/time/DateTime.h"

enum class BanStatus { NotBanned, PermaBan, Suspension };
enum class BanType { NotBanned = -1, EntireApp, TournamentOnly, ChatOnly, TournamentAndChat };

/// What a ban covers and how long it lasts. The first two fields are named crosswise to their types, and a player
/// without a ban reads as `PermaBan`, so ask `GRPlayerData::UserBanned` first.
struct BanParameters {
    BanStatus UserBanType = BanStatus::NotBanned;
    BanType UserBanStatus = BanType::NotBanned;
    DateTime UserBannedUntil = zeroDateTime;
    std::string UserBanReason;

    /// An unknown `status` bans from the entire app, and an end of 0 for ever.
    static BanParameters ParseBanStatus(int status, int64_t endMillis, std::string reason);
};
