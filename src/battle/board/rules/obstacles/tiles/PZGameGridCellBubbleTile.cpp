#include "battle/board/rules/core/Tile.h"
#include "battle/board/rules/flow/PZGame.h"

namespace {

/// Pops with the gem in it, but not while it is still flying in.
class PZGameGridCellBubbleTile : public Tile {
    void OnBlockDestroyed(const PZGameBlock& block, const Hit& hit) override {
        const bool isGem = IsColoredGem(block.GetGemType()) || IsPowerGem(block.GetGemType());
        if (isGem && GetRestTime() <= GetBoard().GetTime()) Tile::OnBlockDestroyed(block, hit);
    }
};

}  // namespace

TILE(Bubble, PZGameGridCellBubbleTile);
