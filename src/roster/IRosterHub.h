#pragma once

#include <map>
#include <string>

#include "core/Neighbour.h"
#include "superstars/rules/IWrestlerOwner.h"

class SceneObject;

/// Where the hub was opened from: its optional parameter "panelFrom".
enum class PanelFromEnum { None, PVE, PVP_OffensiveSS, PVP_DefensiveSS, FightCard };

/// The hub of one wrestler, as its tabs and the screens and presentations above it see it. The hub keeps its header
/// and badges up to date by itself whenever the server changes the wrestler or the inventory.
class IRosterHub {
public:
    static constexpr Presence presence = Presence::Sometimes;
    static constexpr std::string_view screenName = "frontEnd_roster_ss";

    static void OpenCharacterHub(WrestlerPtr wrestler, PanelFromEnum panelFrom = PanelFromEnum::None);

    virtual WrestlerPtr GetCurrentWrestler() const { return nullptr; }
    /// Flies one of each item that brought the new level from `plate` to the wrestler, while he and the house cheer.
    virtual void CelebrateLevelUp(const std::map<std::string, int>& /*usedItems*/, const SceneObject& /*plate*/) {}
};
