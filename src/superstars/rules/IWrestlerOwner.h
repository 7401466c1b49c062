#pragma once

#include <memory>
#include <span>
#include <string_view>

class ItemDataStrings;
class WeaponItem;
class WrestlerItem;

using WeaponPtr = std::shared_ptr<WeaponItem>;
using WrestlerPtr = std::shared_ptr<WrestlerItem>;

/// What the rules of wrestlers and weapons ask of a player. The client's inventory and the server's player state
/// each implement it. The defaults describe somebody who owns nothing and whose rank limits nothing.
class IWrestlerOwner {
public:
    virtual ~IWrestlerOwner() = default;

    /// This is asked at every read of a level or a stat, so it should be cheap. It is 0 while the rank is unknown.
    virtual int GetRankLevel() const { return 0; }
    virtual int GetCurrencyAmount(std::string_view /*currencyID*/) const { return 0; }
    virtual std::span<const WrestlerPtr> GetWrestlers() const { return {}; }
    virtual WeaponPtr FindWeapon(std::string_view /*uniqueID*/) const { return nullptr; }

    /// The owned wrestler of a group, whatever the rarity, or null.
    WrestlerPtr FindWrestlerOfGroup(std::string_view groupID) const;
    /// Whether each amount of a price is held.
    bool CanPay(std::span<const ItemDataStrings> price) const;

    static const IWrestlerOwner& Nobody();
};
