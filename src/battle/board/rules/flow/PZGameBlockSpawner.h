#pragma once

#include <vector>

#include "battle/board/rules/level/SpawnInfo.h"

class BattleEffects;
class BoardRandom;
class PZGame;
class PZGameBoard;
class SpawnLimits;

/// Chooses the pieces that come into one column: from the level's list and the pieces of the goal that is being
/// assembled, by weight or in order, within the level's limits.
class PZGameBlockSpawner {
public:
    /// Where the piece is needed.
    struct Request {
        /// The lowest cell that it will cover in this column.
        CellIndex cell;
        /// The cells that it may cover.
        CellSet free;
        bool isInitialFill;

        /// The top left cell that such a piece would have; `noCell` when it does not fit.
        CellIndex FindHome(const PZGameBoard& board, const BlockTemplate& blockTemplate) const;
    };

    explicit PZGameBlockSpawner(const SpawnerDef& def);

    /// Null when nothing fits.
    const SpawnInfo* GetNextSpawn(PZGame& game, const Request& request);

private:
    struct Candidate {
        const SpawnInfo* info;
        int weight;
    };

    void ListCandidates(const PZGame& game, int column);
    void RaiseSpawnRates(const BattleEffects& effects);
    void ApplyLimits(const SpawnLimits& limits);
    int GetTotalWeight() const;
    /// Passes over the entries that name nothing or do not fit.
    const SpawnInfo* PickInOrder(const PZGameBoard& board, const Request& request);
    const SpawnInfo* PickByWeight(BoardRandom& random) const;

    const SpawnerDef* def;
    /// No entry depends on where or when it lands.
    bool isPlain = true;
    int currIndex = -1;
    std::vector<Candidate> candidates;
};
