#pragma once

#include <memory>
#include <vector>

#include "battle/board/rules/core/PZGameBlock.h"

/// Owns the pieces of one board. Gems that are gone are used again, so that play allocates nothing for them.
class BlockPool {
public:
    /// A copy of `model` that belongs to `game`.
    PZGameBlock& Copy(const PZGameBlock& model, PZGame& game);
    /// The piece stays readable until `Recycle`.
    void Retire(PZGameBlock& block) { retired.push_back(&block); }
    void Recycle();

private:
    std::vector<std::unique_ptr<PZGameBlock>> gems;
    std::vector<std::unique_ptr<PZGameBlock>> others;
    std::vector<PZGameBlock*> spareGems;
    std::vector<PZGameBlock*> retired;
};
