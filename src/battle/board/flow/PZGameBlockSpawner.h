#pragma once

#include <vector>

#include "battle/board/level/SpawnInfo.h"

class PZGame;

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
    void RaiseSpawnRates(const PZGame& game);
    void ApplyLimits(const PZGame& game, bool isInitialFill);
    const SpawnInfo* PickByWeight(PZGame& game) const;

    const SpawnerDef* def;
    /// No entry depends on where or when it lands.
    bool isPlain = true;
    int currIndex = -1;
    std::vector<Candidate> candidates;
};
