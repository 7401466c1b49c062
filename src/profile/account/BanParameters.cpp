#include "profile/account/BanParameters.h"

#include <algorithm>

BanParameters BanParameters::ParseBanStatus(int status, int64_t endMillis, std::string reason) {
    constexpr DateTime forEver = std::chrono::sys_days(std::chrono::year(2200) / 1 / 1);
    const int64_t end =
        std::clamp(endMillis, QZUtils::UTCToEpochTimeMillis(zeroDateTime), QZUtils::UTCToEpochTimeMillis(forEver));
    const bool isKnown =
        status >= static_cast<int>(BanType::NotBanned) && status <= static_cast<int>(BanType::TournamentAndChat);
    return {.UserBanType = endMillis == 0 ? BanStatus::PermaBan : BanStatus::Suspension,
            .UserBanStatus = isKnown ? static_cast<BanType>(status) : BanType::EntireApp,
            .UserBannedUntil = endMillis == 0 ? forEver : QZUtils::ServerTimestamp(end),
            .UserBanReason = std::move(reason)};
}
