#include "inventory/WeaponRequests.h"

#include "engine/base/WhenDone.h"
#include "net/api/MessageHandlers.h"
#include "net/protocol/WeaponRecords.h"
#include "profile/EconomyEvents.h"
#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"
#include "services/analytics/GRAnalyticsManager.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

void TrackWeapon(const WeaponItem& weapon, std::string_view action, JsonValue transactionId = nullptr) {
    const WrestlerPtr carrier = GRResourceData::Current().GetWrestlerWithWeapon(&weapon);
    GRAnalyticsManager::Instance()->TrackEvent(
        "upgradable_entity", {{"entity_id", weapon.UniqueID},
                              {"entity_variant_number", std::to_string(weapon.VariantNo)},
                              {"entity_class", GetEnumName(weapon.Weapon->Color)},
                              {"entity_rarity", weapon.Weapon->Rarity},
                              {"transaction_id", std::move(transactionId)},
                              {"type", action},
                              {"entity_level", weapon.Level()},
                              {"entity_xp", weapon.Xp},
                              {"entity_count", GRResourceData::Current().Weapons.size()},
                              {"entity_storage", GRResourceData::Current().WeaponInventorySpace},
                              {"character_id", carrier ? JsonValue(carrier->Form->ID) : JsonValue()}});
    Analytics::TrackRemoteVarsRoster();
}

/// No reply names the weapons that are gone, so their requests remember them.
void Forget(WeaponItem& weapon) {
    weapon.owner = nullptr;
    GRPlayerData::Current().Trackers.ClearWeaponNotNewStatus(weapon.UniqueID);
    GRResourceData::Current().Weapons.erase(weapon.UniqueID);
}

void OnWeaponEquipped(const WeaponEquippedMessage& message) {
    GRResourceData::Current().ProcessUpdateWrestlers(message.wrestlers);
}
MESSAGE_HANDLER(OnWeaponEquipped);

void OnWeaponDropped(const WeaponDroppedMessage& message) {
    GRResourceData::Current().ProcessUpdateWrestlers(message.wrestlers);
}
MESSAGE_HANDLER(OnWeaponDropped);

void OnWeaponUpgraded(const WeaponUpgradedMessage& message) {
    GRResourceData::Current().ProcessUpdateWrestlers(message.wrestlers);
    const WeaponPtr weapon = GRResourceData::Current().FindWeapon(QZUtils::LoadString(message.weapon, "UniqueID"));
    if (!weapon) return;
    weapon->Deserialize(message.weapon);
    if (const WrestlerPtr carrier = GRResourceData::Current().GetWrestlerWithWeapon(weapon.get()))
        GRResourceData::Current().onWrestlerUpdated.Raise(carrier);
}
MESSAGE_HANDLER(OnWeaponUpgraded);

}  // namespace

ServerOp WeaponRequests::EquipWeapon(const WrestlerItem& wrestler, const WeaponPtr& weapon) {
    return MakeOp(EquipWeaponRequest{wrestler.Form->ID, weapon->UniqueID},
                  WhenDone([weapon] { TrackWeapon(*weapon, "Equip"); }));
}

ServerOp WeaponRequests::DropWeapon(const WeaponPtr& weapon) {
    return MakeOp(DropWeaponRequest{weapon->UniqueID}, WhenDone([weapon] {
                      TrackWeapon(*weapon, "Drop");
                      Forget(*weapon);
                  }));
}

ServerOp WeaponRequests::UpgradeWeapon(const WeaponPtr& weapon, const std::vector<WeaponPtr>& consumed) {
    UpgradeWeaponRequest request{weapon->UniqueID, {}};
    for (const WeaponPtr& other : consumed) request.consumedIds.push_back(other->UniqueID);
    GRResourceData::Current().OnGoingTransactionSubType = weapon->Weapon->ID;
    return MakeOp(request, WhenDone([weapon, consumed] {
                      for (const WeaponPtr& other : consumed) Forget(*other);
                      TrackWeapon(*weapon, "Level Up", JsonValue(GRResourceData::Current().OnGoingTransactionID));
                  }));
}

ServerOp WeaponRequests::IncreaseCap() {
    GRResourceData::Current().OnGoingTransactionSubType = "weapon_limit";
    return MakeOp(IncreaseWeaponLimitRequest{});
}
