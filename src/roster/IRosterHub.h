#pragma once

#include "core/Neighbour.h"
#include "superstars/rules/IWrestlerOwner.h"

/// Where the hub was opened from: its optional parameter "panelFrom".
enum class PanelFromEnum { None, PVE, PVP_OffensiveSS, PVP_DefensiveSS, FightCard };

/// The hub of one wrestler, as its tabs and the screens and presentations above it see it. The hub keeps its header
/// and badges up to date by itself whenever the server changes the wrestler or the inventory.
class IRosterHub {
public:
    static constexpr Presence presence = Presence::Sometimes;
    static constexpr std::string_view screenName = "frontEnd_roster_ss";

    static void OpenCharacterHub(WrestlerPtr wrestler);

    virtual WrestlerPtr GetCurrentWrestler() const { return nullptr; }
    /// Lets the wrestler and the house cheer for his new level.
    virtual void CelebrateLevelUp() {}
};
