#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "battle/rules/MatchMode.h"

class LevelData;
class WrestlerItem;

/// Which list a level comes from.
enum class PuzzleMode { Regular, ToC, Character };

/// The battle that is about to be played or is being played, held as `PlayerInfoScript::StateData`. The screens
/// before a battle fill it, and what they do not set stays as the last battle left it.
struct GameStateData {
    /// A slot may be empty.
    using Team = std::array<std::shared_ptr<WrestlerItem>, 5>;

    const LevelData* CurrentLevelData = nullptr;
    PuzzleMode CurrentPuzzleMode = PuzzleMode::Regular;
    Team PlayerWrestlers;
    Team OpponentWrestlers;
    /// The first of the opponents.
    std::shared_ptr<WrestlerItem> OpponentWrestler;
    bool IsPVP = false;
    bool IsFightCard = false;
    bool IsFactionFeud = false;

    MatchMode GetMatchMode() const;
    /// It is -1 without a level.
    int GetCurrentLevelIndex() const;
    /// Chooses a regular level; none beyond the last.
    void SetCurrentLevelData(int levelIndex);
};
