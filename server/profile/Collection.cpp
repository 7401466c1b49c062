#include "server/profile/Collection.h"

#include "core/util/QelRandom.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

template <class Table>
bool HasRow(const JsonObject& record) {
    return Table::Instance().GetData(QZUtils::LoadString(record, "ID", ""), AllowNull) != nullptr;
}

}  // namespace

void Collection::Read() {
    for (const JsonObject& record : stored.weapons) {
        if (HasRow<WeaponDataManager>(record)) {
            weapons.push_back(std::make_shared<WeaponItem>(record, &owner));
        } else {
            unknownWeapons.push_back(record);
        }
    }
    for (const JsonObject& record : stored.wrestlers) {
        if (HasRow<WrestlerDataManager>(record)) {
            wrestlers.push_back(std::make_shared<WrestlerItem>(record, &owner));
        } else {
            unknownWrestlers.push_back(record);
        }
    }
}

void Collection::Write() {
    stored.weapons = unknownWeapons;
    for (const WeaponPtr& weapon : weapons) stored.weapons.push_back(weapon->ToDict(true));
    stored.wrestlers = unknownWrestlers;
    for (const WrestlerPtr& wrestler : wrestlers) stored.wrestlers.push_back(wrestler->ToServerRecord());
}

WrestlerItem& Collection::AddWrestler(const WrestlerData& form) {
    const auto wrestler = std::make_shared<WrestlerItem>(form);
    wrestler->UniqueId = std::to_string(++stored.lastUniqueId);
    wrestler->UnlockOrder = static_cast<int>(wrestlers.size() + unknownWrestlers.size());
    wrestler->SetOwner(&owner);
    return *wrestlers.emplace_back(wrestler);
}

WeaponItem& Collection::AddWeapon(const WeaponData& weapon) {
    const auto added = std::make_shared<WeaponItem>(weapon.ID, 0, QelRandom::GetRandomIndex(WeaponItem::MaxVariant));
    added->UniqueID = std::to_string(++stored.lastUniqueId);
    added->owner = &owner;
    return *weapons.emplace_back(added);
}

int Collection::CountWeapons(const WeaponData& weapon) const {
    return static_cast<int>(std::ranges::count(weapons, &weapon, &WeaponItem::Weapon));
}
