// Amounts, timers, posters, weapons and the roster: telling them, and turning one into another.

#include "core/params/MiscParams.h"
#include "loot/rules/RewardEntry.h"
#include "net/protocol/RosterRecords.h"
#include "net/protocol/TestRecords.h"
#include "profile/tables/CurrencyData.h"
#include "profile/tables/RecipeData.h"
#include "server/frame/Handlers.h"
#include "server/frame/RequireRow.h"
#include "server/profile/StoredPlayer.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/PosterData.h"

namespace {

/// Like `StoredPlayer::Grant`, but the id may also be that of a superstar.
void GrantItemOrWrestler(Call& call, const std::string& id, int amount) {
    StoredPlayer& player = StoredPlayer::Of(call);
    if (const WrestlerData* form = WrestlerDataManager::Instance().GetData(id, AllowNull)) {
        call.Send(WrestlerUnlockedMessage{{player.AddWrestler(*form).ToServerRecord()}});
    } else {
        player.Grant(id, amount);
    }
}

bool GiveItem(Call& call, const std::string& itemId, int amount) {
    if (!RewardEntry::TryMake(itemId, amount) && !WrestlerDataManager::Instance().GetData(itemId, AllowNull))
        return false;
    StoredPlayer::Of(call).BeginTransaction("debug", "Debug");
    GrantItemOrWrestler(call, itemId, amount);
    return true;
}
ON_GIFT(GiveItem);

/// Lets a play or a test make the player poorer: `server give Spend_HardCurrency 100` takes that much, or all he has.
bool SpendCurrency(Call& call, const std::string& itemId, int amount) {
    constexpr std::string_view prefix = "Spend_";
    if (!itemId.starts_with(prefix)) return false;
    const std::string currencyId = itemId.substr(prefix.size());
    StoredPlayer& player = StoredPlayer::Of(call);
    player.BeginTransaction("debug", "Debug");
    player.Charge(currencyId, std::min(amount, player.GetCurrencyAmount(currencyId)));
    return true;
}
ON_GIFT(SpendCurrency);

// It reads what is stored. A `StoredPlayer` would let currencies grow, of which this reply could not tell the client.
ListBelongingsRequest::Reply ListBelongings(Call& call, const ListBelongingsRequest& request) {
    const Holdings& holdings = call.State<Holdings>(request.playerId);
    const StoredCollection& collection = call.State<StoredCollection>(request.playerId);
    std::map<std::string, int> amounts;
    for (const CurrencyData* currency : CurrencyDataManager::Instance().GetDatabase()) {
        if (currency->RegenerationTimeInMin > 0) continue;
        const auto held = holdings.amounts.find(currency->ID);
        amounts[currency->ID] = held == holdings.amounts.end() ? 0 : held->second;
    }
    return {amounts, holdings.posters, holdings.rankXP, collection.weapons, collection.wrestlers};
}
HANDLER(ListBelongings);

// The timers come along, so that a client which has just started can count down at once.
AllCurrencyMessage GetAllCurrency(Call& call, const GetAllCurrencyRequest&) {
    StoredPlayer& player = StoredPlayer::Of(call);
    player.TakeUpdate();
    call.Send(RegenerationTimersMessage{.times = player.GetTimers().times});
    return {player.GetAmounts()};
}
HANDLER(GetAllCurrency);

CurrencyMessage GetCurrency(Call& call, const GetCurrencyRequest& request) {
    CurrencyMessage reply;
    for (const std::string& id : request.currencyIds) reply.amounts[id] = StoredPlayer::Of(call).GetCurrencyAmount(id);
    return reply;
}
HANDLER(GetCurrency);

AllRegenerationTimersMessage GetAllRegenerationTimers(Call& call, const GetAllRegenerationTimersRequest&) {
    return {StoredPlayer::Of(call).GetTimers()};
}
HANDLER(GetAllRegenerationTimers);

RegenerationTimersMessage GetRegenerationTimers(Call& call, const GetRegenerationTimersRequest& request) {
    RegenerationTimersMessage timers = StoredPlayer::Of(call).GetTimers();
    const auto isUnwanted = [&](const auto& entry) {
        return std::ranges::count(request.currencyIds, entry.first) == 0;
    };
    std::erase_if(timers.times, isUnwanted);
    std::erase_if(timers.amounts, isUnwanted);
    return timers;
}
HANDLER(GetRegenerationTimers);

RankXPMessage GetRankXP(Call& call, const GetRankXPRequest&) {
    return {StoredPlayer::Of(call).GetRankXP()};
}
HANDLER(GetRankXP);

AllPostersMessage GetAllPosters(Call& call, const GetAllPostersRequest&) {
    return {StoredPlayer::Of(call).GetPosters()};
}
HANDLER(GetAllPosters);

AllWeaponsMessage GetAllWeapons(Call& call, const GetAllWeaponsRequest&) {
    call.Send(WeaponLimitMessage{call.State<PlayerStanding>().weaponLimit});
    return {StoredPlayer::Of(call).GetWeaponRecords()};
}
HANDLER(GetAllWeapons);

AllWrestlersMessage GetWrestlers(Call& call, const GetWrestlersRequest&) {
    return {StoredPlayer::Of(call).GetWrestlerRecords()};
}
HANDLER(GetWrestlers);

// Reading the stored records with today's tables and writing them back is the whole upgrade.
LegacyRosterMessage UpdateLegacyRoster(Call& call, const UpdateLegacyRosterRequest&) {
    call.State<PlayerStanding>().lastRunRosterUpgradeVersion = MiscParams::RosterUpgradeVersion();
    const StoredPlayer& player = StoredPlayer::Of(call);
    return {player.GetWrestlerRecords(), player.GetAmounts()};
}
HANDLER(UpdateLegacyRoster);

/// Null unless the id is that of a superstar, or of a poster that recruits one.
const WrestlerData* FindRecruit(std::string_view itemId) {
    const PosterData* poster = PosterDataManager::Instance().GetData(itemId, AllowNull);
    return poster ? poster->WrestlerToRecruit : WrestlerDataManager::Instance().GetData(itemId, AllowNull);
}

// A recipe that leads to a superstar is another way to unlock it, so it has the same conditions and the same fee.
// For a poster, the fee is due when it recruits.
InventoryUpdateMessage Craft(Call& call, const CraftRequest& request) {
    const RecipeData& recipe = RequireRow<RecipeDataManager>(request.recipeId);
    StoredPlayer& player = StoredPlayer::Of(call);
    player.BeginTransaction("progression", "Create");
    player.Charge(recipe.Input);
    for (const ItemDataStrings& output : recipe.Output) {
        if (const WrestlerData* recruit = FindRecruit(output.CurrencyID)) {
            if (player.FindWrestlerOfGroup(recruit->SSGroupID)) Refuse(ErrorCode::LimitReached);
            if (recruit->ID == output.CurrencyID) player.Charge(recruit->UnlockCurrency);
        }
        GrantItemOrWrestler(call, output.CurrencyID, output.CurrencyAmount);
    }
    return player.TakeUpdate();
}
HANDLER(Craft);

}  // namespace
