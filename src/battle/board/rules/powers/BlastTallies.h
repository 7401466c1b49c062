#pragma once

#include <array>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "battle/board/rules/core/BoardTallies.h"
#include "battle/board/rules/core/CellSet.h"

class PZGameBlock;

/// What a battle's end-of-level report says about its board: the pieces and matches that were blasted, the powers
/// that went off and the items that were collected.
class BlastTallies {
public:
    /// Pieces and matches are not counted meanwhile, as in the bonus stage.
    bool isFrozen = false;

    void OnDestroyBlock(const PZGameBlock& block, bool silent);
    void AddBlastedCountInfo(int matchLength);
    void TrackPowerUsed(PowerEffectType effect) { ++powersUsed[static_cast<int>(effect)]; }

    /// Calls `use` with what the next two list, but may name a piece twice.
    void ForEachBlastedPiece(const std::function<void(std::string_view name, int count)>& use) const;
    void ForEachMatchLength(const std::function<void(int length, int count)>& use) const;
    /// By the names of gem types and obstacle types, and "Power_ClearLine" and "Power_ClearColor" for the families.
    std::map<std::string, int> GetBlastedBlockInfo() const;
    /// By the length of the match, written out.
    std::map<std::string, int> GetBlastedComboInfo() const;
    int GetPowerUsedCount(PowerEffectType effect) const { return powersUsed[static_cast<int>(effect)]; }
    /// Of all effects together.
    int GetPowerUsedCount() const;
    const std::vector<int>& GetCollectedSpawnItemIndices() const { return collectedSpawnItemIndices; }

private:
    BlockTally blocks;
    std::array<int, cellIndexCount> matchesByLength{};
    std::array<int, powerEffectCount> powersUsed{};
    std::vector<int> collectedSpawnItemIndices;
};
