#pragma once

#include <array>
#include <deque>

#include "battle/board/rules/level/BlockTemplate.h"
#include "battle/board/rules/level/BoardTimes.h"
#include "battle/board/rules/level/TileTemplate.h"

/// All templates of pieces and tiles, and the board's times. It outlives every level and game that is made from it.
class BoardContent {
public:
    /// Reads "times.json" and the files in "blocks" and "tiles" of the assets' "board" folder, each an object of
    /// templates by name.
    /// Throws, naming the template, when something cannot be read.
    BoardContent();
    BoardContent(const BoardContent&) = delete;

    /// Takes points and chances from the gem, tile and obstacle tables, once these are loaded.
    void ReadTables();

    /// By name, or by a level file's path that ends in the name. Null when there is none.
    const BlockTemplate* FindBlockTemplate(std::string_view path) const;
    const TileTemplate* FindTileTemplate(std::string_view path) const;
    /// The template that is named "Block_" and the gem type. Null when there is none.
    const BlockTemplate* FindGemTemplate(GemType gemType) const;
    /// The colour that a colour clear removes; `None` for other gems.
    GemType GetClearedColor(GemType gemType) const;

    const std::deque<BlockTemplate>& GetBlockTemplates() const { return blocks; }
    const std::deque<TileTemplate>& GetTileTemplates() const { return tiles; }
    const BoardTimes& GetTimes() const { return times; }

private:
    std::deque<BlockTemplate> blocks;
    std::deque<TileTemplate> tiles;
    std::array<const BlockTemplate*, gemSlotCount> gems{};
    BoardTimes times;
};
