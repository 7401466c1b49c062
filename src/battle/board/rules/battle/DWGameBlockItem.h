#pragma once

#include "battle/board/rules/core/PZGameBlock.h"

/// A reward that dropped onto the board. It joins no match and is collected by a match beside it or a clear over it.
class DWGameBlockItem final : public PZGameBlock {
public:
    /// Its place among the level's spawn items, or -1.
    int spawnItemIndex = -1;

    /// Null for a gem, an obstacle or no piece.
    static const DWGameBlockItem* From(const PZGameBlock* block);

    void ProcessSpawnParams(std::string_view spawnParams) override;
    BoardLook GetLook() const override;
    bool CanBeDestroyed(const Hit& hit) const override;
};
