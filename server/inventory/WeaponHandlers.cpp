// The weapon cache: equipping, dropping and improving weapons, and buying room for more.

#include <algorithm>

#include "core/params/MiscParams.h"
#include "inventory/rules/WeaponRules.h"
#include "inventory/tables/WeaponCacheLimitData.h"
#include "net/protocol/WeaponRecords.h"
#include "profile/tables/CurrencyData.h"
#include "server/frame/Handlers.h"
#include "server/profile/StoredPlayer.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

std::vector<WrestlerPtr> FindCarriers(const StoredPlayer& player, std::span<const WeaponPtr> weapons) {
    std::vector<WrestlerPtr> carriers;
    std::ranges::copy_if(player.GetWrestlers(), std::back_inserter(carriers), [&](const WrestlerPtr& wrestler) {
        return std::ranges::find_first_of(wrestler->WeaponSet, weapons) != wrestler->WeaponSet.end();
    });
    return carriers;
}

JsonArray GetRecords(std::span<const WrestlerPtr> wrestlers) {
    JsonArray records;
    for (const WrestlerPtr& wrestler : wrestlers) records.push_back(wrestler->ToServerRecord());
    return records;
}

WeaponEquippedMessage EquipWeapon(Call& call, const EquipWeaponRequest& request) {
    const StoredPlayer& player = StoredPlayer::Of(call);
    WrestlerItem& wrestler = player.RequireWrestler(request.wrestlerId);
    const WeaponPtr weapon = player.RequireWeapon(request.weaponId);
    if (!WeaponRules::FitsClass(*weapon, wrestler)) Refuse(ErrorCode::BadRequest);
    if (!WeaponRules::HasLevelFor(*weapon, wrestler)) Refuse(ErrorCode::NotNow);

    const std::vector<WrestlerPtr> formerCarriers = FindCarriers(player, {&weapon, 1});
    for (const WrestlerPtr& carrier : formerCarriers) std::erase(carrier->WeaponSet, weapon);
    wrestler.WeaponSet = {weapon};
    WeaponEquippedMessage equipped{GetRecords(formerCarriers)};
    equipped.wrestlers.push_back(wrestler.ToServerRecord());
    return equipped;
}
HANDLER(EquipWeapon);

WeaponDroppedMessage DropWeapon(Call& call, const DropWeaponRequest& request) {
    StoredPlayer& player = StoredPlayer::Of(call);
    const WeaponPtr weapon = player.RequireWeapon(request.weaponId);
    const std::vector<WrestlerPtr> carriers = FindCarriers(player, {&weapon, 1});
    player.RemoveWeapon(weapon);
    return {{GetRecords(carriers)}};
}
HANDLER(DropWeapon);

WeaponUpgradedMessage UpgradeWeapon(Call& call, const UpgradeWeaponRequest& request) {
    StoredPlayer& player = StoredPlayer::Of(call);
    const WeaponPtr weapon = player.RequireWeapon(request.weaponId);
    if (weapon->AtMaxLevel()) Refuse(ErrorCode::LimitReached);

    std::vector<WeaponPtr> involved{weapon};
    for (const std::string& id : request.consumedIds) {
        const WeaponPtr other = player.RequireWeapon(id);
        if (std::ranges::count(involved, other) > 0) Refuse(ErrorCode::BadRequest);
        involved.push_back(other);
    }
    const std::span<const WeaponPtr> consumed = std::span(involved).subspan(1);
    if (consumed.empty()) Refuse(ErrorCode::BadRequest);

    const WeaponImprovement plan = WeaponRules::PlanImprovement(*weapon, consumed);
    player.BeginTransaction("progression", "Superstar Fuse");
    player.Charge(CurrencyIds::SoftCurrency, plan.cost);
    const std::vector<WrestlerPtr> carriers = FindCarriers(player, involved);
    for (const WeaponPtr& other : consumed) player.RemoveWeapon(other);
    weapon->Xp += plan.gainedXp;
    return {weapon->ToDict(true), GetRecords(carriers)};
}
HANDLER(UpgradeWeapon);

WeaponLimitMessage IncreaseWeaponLimit(Call& call, const IncreaseWeaponLimitRequest&) {
    int& limit = call.State<PlayerStanding>().weaponLimit;
    const WeaponCacheLimitData* next = WeaponCacheLimitDataManager::Instance().GetNextCap(limit);
    if (!next) Refuse(ErrorCode::LimitReached);

    StoredPlayer& player = StoredPlayer::Of(call);
    player.BeginTransaction("buy", "Buy");
    player.Charge(MiscParams::WeaponCacheLimitExpandCurrency(), next->HCCost);
    limit = next->Limit;
    return {limit};
}
HANDLER(IncreaseWeaponLimit);

}  // namespace
