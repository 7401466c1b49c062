#pragma once

#include <memory>
#include <vector>

#include "battle/board/rules/core/BoardChange.h"

class PZGameBlock;
struct AppliedModifier;

/// Cells that are cleared together, in order, each with what stood there when it was added. Damage, healing and the
/// HUD read it after the pieces are gone. `PZGame::NewMatch` hands them out.
class GemMatch {
public:
    struct GemInfo {
        CellIndex cell = noCell;
        /// 0 for an empty cell.
        BlockSerial serial = 0;
        GemType gemType = GemType::None;
        int ownerPlayerIndex = -1;
        int multiplier = 1;
        std::shared_ptr<const AppliedModifier> modifier;

        /// 1 unless the modifier acts on the user.
        int GetMultiplier() const;
        /// Null unless it acts on that player.
        const AppliedModifier* GetModifierFor(int playerIndex) const;
    };

    /// The two cells of the swap that made it, or the tapped cell twice.
    std::array<CellIndex, 2> swappedGridCells{noCell, noCell};
    /// A tap or a swap made it. What an ability destroys counts for no combo.
    bool isCombo = false;
    int cascadeLevel = 0;
    /// Its size when it was found; power gems add the cells that they reach.
    int origMatchCount = 0;
    /// Where its power gem is born, if it earns one.
    CellIndex birthCell = noCell;
    /// Neighbours whose piece it has worn down.
    CellSet hitNeighbors;

    /// Does nothing when the cell is in the match already.
    void Add(CellIndex cell, const PZGameBlock* block);
    /// Makes it as new, keeping its memory.
    void Clear();

    const std::vector<GemInfo>& GetGems() const { return gems; }
    CellSet GetCells() const { return cells; }
    CellIndex GetTappedGridCell() const { return swappedGridCells[0]; }
    /// Of its first gem that is no rainbow.
    GemType GetGemType() const;
    std::vector<GemType> GetUniqueGemTypes() const;
    bool ContainsGemType(GemType gemType) const;
    bool ContainsGemModifier(GemModifier modifier, int ownerPlayerIndex = -1) const;
    /// Multipliers count. `None` and -1 stand for any.
    int GetGemCount(GemType gemType = GemType::None, GemModifier modifier = GemModifier::None,
                    int ownerPlayerIndex = -1) const;
    bool MatchesLoot(int index) const;

    /// What the gem at `index` deals and heals: once for each gem type of the match that it fits.
    int CalculateDamage(int index) const;
    int CalculateHealing(int index) const;

private:
    int CountTypesMatching(GemType gemType) const;

    std::vector<GemInfo> gems;
    CellSet cells;
};
