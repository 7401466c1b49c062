#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "battle/rules/MatchMode.h"
#include "core/Neighbour.h"
#include "roster/rules/RosterMenuMode.h"
#include "superstars/rules/WrestlerSorting.h"

/// The roster screen as tiles, cards and other screens see it: `Neighbour<RosterContext>()`. The defaults are the
/// answers while that screen is closed.
class RosterContext {
public:
    static constexpr Presence presence = Presence::Sometimes;

    /// The kind of match whose line-up is being chosen, or `ALL`. It decides which boosts a tile shows.
    static MatchMode GetPreMatchMode();

    virtual std::optional<RosterMenuMode> GetCurrentInventoryMode() const { return {}; }
    /// The tiles show the value by which the list is sorted.
    virtual SortTypeEnum GetPrimarySort() const { return SortTypeEnum::Talent; }
    /// The wrestlers through whom the hub browses, in the list's order. Some may not be owned yet.
    virtual std::vector<WrestlerPtr> GetWrestlerList() const { return {}; }
    /// The running gacha event in which a wrestler who is not owned can be won, or an empty text.
    virtual std::string GetLootIDForGetInLoot(std::string_view /*groupId*/) const { return {}; }

    /// Has the list rebuilt when the screen next gets the focus. Recruits and promotions do that by themselves.
    virtual void FlagForFullRefresh() {}
    /// Rebuilds a flagged list now.
    virtual void CheckForEvoAndRefresh() {}
    /// Scrolls to the tile of the wrestler with this form and returns it. "Empty" asks for the first secret one.
    virtual Ref<SceneObject> GetWrestlerCell(std::string_view /*wrestlerId*/) { return nullptr; }
};
