#pragma once

#include "battle/fight/rules/FightSetup.h"
#include "battle/fight/rules/records/TurnRecords.h"

struct Fight;

/// Who takes part in a fight: it brings in wave after wave of opponents, and lets wrestlers join and leave the user's
/// team. The buffs and the log follow the line-ups.
class FightWaves {
public:
    /// The fight was made from this set-up, and stands at its first wave.
    FightWaves(Fight& fight, FightSetup setup);

    WaveRecord GetWave() const { return {wave, static_cast<int>(setup.waves.size())}; }
    bool IsLastWave() const { return wave + 1 == std::ssize(setup.waves); }
    /// Destroys the present opponents.
    void LoadNextWave();

    /// A new wrestler of this id joins at the end of the team. False for an unknown id, for one who is in the team
    /// already, and when the team is full.
    bool CharacterJoin(std::string_view wrestlerID);
    /// False for one who is not in the team, who is the last one standing, or who is part of a pin or a hold.
    bool CharacterLeave(std::string_view wrestlerID);
    const FightSetup::LineUp& GetUsers() const { return setup.users; }

private:
    PlayerState* FindUser(std::string_view wrestlerID) const;
    void OnLineUpChanged();
    void StartLog();

    Fight& fight;
    FightSetup setup;
    int wave = 0;
    /// Records may still point at those who have left.
    std::vector<std::unique_ptr<PlayerState>> departed;
};
