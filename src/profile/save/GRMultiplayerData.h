#pragma once

#include <memory>
#include <vector>

#include "core/json/Json.h"
#include "net/api/MessageCallback.h"

class WrestlerItem;

/// The player's two PvP line-ups. Their members are copies from the save until the roster has arrived, and the
/// roster's own superstars from then on. A place may be empty.
class GRMultiplayerData {
public:
    using LineUp = std::vector<std::shared_ptr<WrestlerItem>>;

    static constexpr int maxTeamSize = 5;

    LineUp OffensiveSS;
    LineUp DefensiveSS;

    int TotalTalentOfOffensiveSS() const;
    int TotalTalentOfDefensiveSS() const;
    bool IsWrestlerOnDefence(const WrestlerItem& wrestler) const;
    bool isPVPTeamSizeValid(bool isOffense) const;
    static bool isPVPTeamSizeValid(int teamSize) { return teamSize >= 1 && teamSize <= maxTeamSize; }

    /// Also fills that slot of the pending battle. The line-up is packed afterwards, so the superstar's position in
    /// it may be lower than `slot`. With `restoreFused`, whoever held slot 0 moves to slot 1.
    void SetOffensiveSS(std::shared_ptr<WrestlerItem> wrestler, int slot, bool restoreFused);
    /// A slot that does not exist appends.
    void SetDefensiveSS(std::shared_ptr<WrestlerItem> wrestler, int slot);
    /// Links the members to the roster and drops those who are gone or, in the offence, committed elsewhere.
    void UpdateMultiplayerData();
    /// Sends the defence to the PvP service again, if the player has a name there.
    static void UpdatePvPData(bool shouldSaveData, MessageCallback callback = {});

    JsonObject ToDict() const;
    void LoadFromDict(const JsonObject& section);
};
