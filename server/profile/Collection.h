#pragma once

#include "server/profile/Holdings.h"
#include "superstars/rules/IWrestlerOwner.h"

class WeaponData;
class WrestlerData;

/// A player's superstars and weapons as objects, between reading their stored records and writing them back.
/// `StoredPlayer` keeps it.
class Collection {
public:
    std::vector<WrestlerPtr> wrestlers;
    std::vector<WeaponPtr> weapons;

    Collection(StoredCollection& stored, const IWrestlerOwner& owner) : stored(stored), owner(owner) {}

    /// A record whose row has left the tables is set aside and written back, so it returns when the row does.
    void Read();
    void Write();

    WrestlerItem& AddWrestler(const WrestlerData& form);
    /// Its variant is rolled.
    WeaponItem& AddWeapon(const WeaponData& weapon);
    int CountWeapons(const WeaponData& weapon) const;

private:
    StoredCollection& stored;
    const IWrestlerOwner& owner;
    std::vector<JsonObject> unknownWrestlers;
    std::vector<JsonObject> unknownWeapons;
};
