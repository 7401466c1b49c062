#pragma once

#include <memory>

#include "battle/board/rules/core/ObstacleType.h"
#include "battle/board/rules/level/BoardTemplate.h"

class PZGameBlock;

enum class BlockType { Gem = 1, Obstacle = 2, Item = 4 };

/// One kind of piece: what never changes about it, and the model of which every such piece is a copy.
struct BlockTemplate : BoardTemplate {
    struct Class {
        std::unique_ptr<PZGameBlock> (*create)();
        std::unique_ptr<PZGameBlock> (*copy)(const PZGameBlock&);
    };

    BlockType blockType = BlockType::Gem;
    GemType gemType = GemType::None;
    /// Of a colour clear: the colour that it removes. The gem table may name another than its own.
    GemType clearedColor = GemType::None;
    ObstacleType obstacleType = ObstacleType::None;
    /// An unbreakable piece counts as destroyed each time that it is hit.
    bool incrementDestroyedTallyForInvincibleBlock = false;
    /// One line or area clear hits it once, however many of its cells that crosses.
    bool oneHitPerPowerGem = false;
    /// One match may hit it with each of its gems.
    bool allowMultiHit = true;
    bool canBePlacedInOutsideCell = false;
    /// Percent; from the gem table.
    float multipliedChance = 0;
    Class blockClass{};
    std::shared_ptr<PZGameBlock> model;

    /// Reads `keys` and makes a blank model. Throws for a bad value or an unknown class.
    void Read();

    template <class Block>
    static Class Describe() {
        return {[]() -> std::unique_ptr<PZGameBlock> { return std::make_unique<Block>(); },
                [](const PZGameBlock& original) -> std::unique_ptr<PZGameBlock> {
                    return std::make_unique<Block>(static_cast<const Block&>(original));
                }};
    }
    template <class Block>
    static bool Register(std::string_view className) {
        return Register(className, Describe<Block>());
    }

private:
    static bool Register(std::string_view className, Class blockClass);
    Class FindClass() const;
};
