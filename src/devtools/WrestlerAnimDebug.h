#pragma once

#include <array>
#include <string>
#include <vector>

#include "superstars/tables/SSGroupData.h"

struct Fight;
struct GameStateData;

/// One wrestler whom a tester wants to see.
struct WrestlerSkinDebug {
    std::string SS;
    std::string Skin{};
    std::string SelectedAbilities{};
};

/// A tester's line-ups for trying the fight's animations, a way to go through all wrestlers one after another, and
/// switches that bend a fight. The developers' menu has these.
class WrestlerAnimDebug {
public:
    using Side = std::array<WrestlerSkinDebug, 5>;

    Side DebugP1Wrestlers;
    Side DebugP2Wrestlers;

    /// All moves are ready at the start of each wave.
    bool MaxOutDebugWrestlers = false;
    /// The tester plays the opponents too.
    bool SuspendAI = false;
    /// Nobody's health falls below 1.
    bool DisableDamage = false;
    /// The pin meter stops one notch short of its ends.
    bool DisablePinMeter = false;
    /// Only a defensive move gets out of a pin.
    bool MakeHardToBreakPin = false;
    /// The computer tags whenever it can, and has its moves ready in each turn.
    bool ForceAITagUsage = false;
    bool ForceAIAbilityUsage = false;

    bool HasSwitchOn() const {
        return MaxOutDebugWrestlers || SuspendAI || DisableDamage || DisablePinMeter || MakeHardToBreakPin ||
               ForceAITagUsage || ForceAIAbilityUsage;
    }
    /// Has all who are in this wave of the fight follow the switches.
    void Bend(Fight& fight) const;

    /// Empties both teams of `battle`, and puts the next wrestler of the top rarity first on each side. The user's are
    /// human; the opponent's are zombies if asked for, and each kind has a cycle of its own.
    void CycleDebugWrestlers(GameStateData& battle, CharacterType opponentType);

private:
    /// The groups that were shown already.
    using Cycle = std::vector<std::string>;

    static void ShowNext(CharacterType type, Cycle& cycle, Side& side);

    Cycle CycledP1;
    Cycle CycledP2J;
    Cycle CycledP2K;
};
