#pragma once

#include <memory>
#include <vector>

#include "core/json/Json.h"

class WrestlerItem;

/// The player's two PvP line-ups. Their members are copies from the save until the roster has arrived, and the
/// roster's own superstars from then on. A place may be empty.
class GRMultiplayerData {
public:
    using LineUp = std::vector<std::shared_ptr<WrestlerItem>>;

    static constexpr std::string_view saveKey = "MultiplayerData";
    static constexpr int maxTeamSize = 5;

    LineUp OffensiveSS;
    LineUp DefensiveSS;

    int TotalTalentOfOffensiveSS() const;
    int TotalTalentOfDefensiveSS() const;
    bool isPVPTeamSizeValid(bool isOffense) const;
    static bool isPVPTeamSizeValid(int teamSize) { return teamSize >= 1 && teamSize <= maxTeamSize; }

    /// Links the members to the roster and drops those who are gone or, in the offence, committed elsewhere. Every save
    /// does this and closes the gaps, so a screen that shows slots keeps them itself and assigns the whole line-up.
    void UpdateMultiplayerData();

    JsonObject ToDict() const;
    void LoadFromDict(const JsonObject& section);
};
