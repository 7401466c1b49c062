// The game record and the save, what a new player starts with, and the gifts that come once or once a day.

#include "core/params/MiscParams.h"
#include "core/time/LastTime.h"
#include "engine/base/Log.h"
#include "loot/rules/RewardEntry.h"
#include "net/protocol/ProfileRecords.h"
#include "profile/tables/CurrencyData.h"
#include "server/account/Account.h"
#include "server/adverts/WatchedVideos.h"
#include "server/battle/MatchRules.h"
#include "server/battle/PlayerStreak.h"
#include "server/chat/BlockedPlayers.h"
#include "server/factions/Factions.h"
#include "server/frame/Handlers.h"
#include "server/profile/StoredPlayer.h"
#include "superstars/tables/WrestlerData.h"

namespace {

// A tuning value that makes no sense gives nothing. It must not lock out every new player.
void SetUpNewPlayer(Call& call) {
    StoredPlayer& player = StoredPlayer::Of(call);
    player.Grant(CurrencyIds::SoftCurrency, std::max(MiscParams::StartingAmountSoftCurrency(), 0));
    player.Grant(CurrencyIds::HardCurrency, std::max(MiscParams::StartingAmountHardCurrency(), 0));
    for (const std::string& item : SplitTrimmed(MiscParams::GetRows().Read("StartingItems", ""), ',')) {
        if (const WrestlerData* form = WrestlerDataManager::Instance().GetData(item, AllowNull)) {
            player.AddWrestler(*form);
        } else if (const auto reward = RewardEntry::TryMake(item); reward && reward->Amount > 0) {
            player.Grant(*reward);
        } else if (!item.empty()) {
            Log::Warning("No new player can be given \"{}\"", item);
        }
    }

    PlayerStanding& standing = call.State<PlayerStanding>();
    standing.weaponLimit = std::max(MiscParams::GetRows().Read("StartingWeaponLimit", 0), 0);
    standing.lastRunRosterUpgradeVersion = MiscParams::RosterUpgradeVersion();
}
ON_NEW_ACCOUNT(SetUpNewPlayer);

GameRecord GetClientData(Call& call, const GetClientDataRequest&) {
    MatchRules::AbandonOpenFight(call);
    const StoredSave& save = call.State<StoredSave>();
    const PlayerStanding& standing = call.State<PlayerStanding>();
    const Account& account = call.State<Account>();
    const WatchedVideos& videos = call.State<WatchedVideos>();
    JsonObject videoTimes;
    for (const auto& [placement, views] : videos.byPlacement) videoTimes[placement] = views.lastRewardTime;
    return {.playerData = {.clientData = save.text.empty() ? std::string(PlayerRecord::newPlayer) : save.text,
                           .savedAt = save.savedAt,
                           .playerId = call.playerId,
                           .name = standing.name,
                           .rankXP = call.State<Holdings>().rankXP,
                           .gcId = account.gcId,
                           .gpsId = account.gpsId,
                           .isBanned = standing.isBanned,
                           .banType = standing.banType,
                           .banEnd = standing.banEnd,
                           .banReason = standing.banReason,
                           .lastRunRosterUpgradeVersion = standing.lastRunRosterUpgradeVersion,
                           .purchasedBoosts = standing.purchasedBoosts,
                           .dailyGachaLastReceivedTime = standing.dailyGachaLastReceivedTime,
                           .advertLastRewardedTimes = std::move(videoTimes),
                           .adsTheaterExpirationTime = static_cast<uint32_t>(videos.theaterEnd),
                           .adsTheaterLastWatchedIndex = videos.theaterIndex}};
}
HANDLER(GetClientData);

// A text that no client could load again would lock the player out, so it is not stored.
void SetClientData(Call& call, const SetClientDataRequest& request) {
    const std::optional<JsonValue> parsed = ParseJson(request.clientData);
    if (!parsed || !parsed->is_object()) Refuse(ErrorCode::BadRequest);
    StoredSave& save = call.State<StoredSave>();
    // A clock that was ahead once must not refuse all saves until that date.
    const bool isFromTheFuture = save.savedAt > QZUtils::EpochTimeMillis();
    const int64_t savedAt = request.savedAt == 0 ? QZUtils::EpochTimeMillis() : request.savedAt;
    if (savedAt < save.savedAt && !isFromTheFuture) Refuse(ErrorCode::NotNow);
    save = {request.clientData, savedAt};
    BlockedPlayers::Update(call, *parsed);
}
HANDLER(SetClientData);

PlayerProfileMessage GetPlayerProfile(Call& call, const GetPlayerProfileRequest&) {
    const StoredMember& member = Factions::Of(call).GetMember(call.playerId);
    JsonArray applications;
    for (const auto& [factionId, time] : member.applications) applications.push_back(ToWire(factionId));
    const JsonObject part{{"role", member.profile.Role}, {"pending_apply_syndicate_ids", applications}};
    return {{part, PlayerStreak::Of(call).ToJson()}};
}
HANDLER(GetPlayerProfile);

GetDailyGachaTokenRequest::Reply GetDailyGachaToken(Call& call, const GetDailyGachaTokenRequest&) {
    // The client's clock may be this far ahead when its countdown ends.
    constexpr int graceSeconds = 2;
    uint32_t& lastTime = call.State<PlayerStanding>().dailyGachaLastReceivedTime;
    const int64_t wait = int64_t{60} * MiscParams::DailyGachaRespawnMin();
    if (QZUtils::GetSecondsSince(lastTime) + graceSeconds < wait) Refuse(ErrorCode::NotNow);
    lastTime = static_cast<uint32_t>(QZUtils::EpochTime());

    StoredPlayer& player = StoredPlayer::Of(call);
    player.BeginTransaction("rewards", "Daily");
    player.Grant(MiscParams::DailyGachaCurrencyName(), 1);
    return {};
}
HANDLER(GetDailyGachaToken);

// A client asks whenever its save does not say that it has. So this takes nothing away, and gives only once.
ResetUserFromTutorialRequest::Reply ResetUserFromTutorial(Call& call, const ResetUserFromTutorialRequest&) {
    if (std::exchange(call.State<PlayerStanding>().wasResetFromTutorial, true)) return {};
    StoredPlayer& player = StoredPlayer::Of(call);
    player.BeginTransaction("rewards", "tutorial");
    const auto topUp = [&](std::string_view id, int held, int wanted) { player.Grant(id, std::max(wanted - held, 0)); };
    using namespace CurrencyIds;
    topUp(SoftCurrency, player.GetCurrencyAmount(SoftCurrency), MiscParams::EndingAmountSoftCurrency());
    topUp(HardCurrency, player.GetCurrencyAmount(HardCurrency), MiscParams::EndingAmountHardCurrency());
    topUp(PlayerRankXP, player.GetRankXP(), MiscParams::EndingAmountXP());
    return {};
}
HANDLER(ResetUserFromTutorial);

}  // namespace
