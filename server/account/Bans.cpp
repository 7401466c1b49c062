#include "server/account/Bans.h"

#include "core/time/ServerClock.h"
#include "server/frame/Call.h"
#include "server/profile/Holdings.h"

bool Bans::KeepOut(Call& call, BanArea area) {
    const PlayerStanding& standing = call.State<PlayerStanding>();
    const bool lasts = standing.banEnd == 0 || standing.banEnd > QZUtils::EpochTimeMillis();
    const BanArea other = area == BanArea::Chat ? BanArea::Tournaments : BanArea::Chat;
    return standing.isBanned && lasts && standing.banType != static_cast<int>(other);
}
