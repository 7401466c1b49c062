#pragma once

#include <vector>

struct BlockTemplate;
struct EditedLevel;
struct LevelBoardDef;

/// What the level editor shows and changes of the pieces that fall into the columns of a board.
namespace FallingPieces {

/// One kind of piece, seen over several columns.
struct Kind {
    const BlockTemplate* block = nullptr;
    /// Those of the columns into which it falls.
    std::vector<int> columns;
    /// How many of a hundred pieces are of this kind.
    float percentage = 0;
    /// How often it comes compared with the others; the largest of the columns.
    int weight = 0;
    /// How many may lie on the board at once, and how many may come in one level; negative without a limit.
    int maxBoardCount = -1;
    int maxSpawnsPerLevel = -1;
};

enum class Limit { AtOnce, InLevel };

std::vector<Kind> Find(const LevelBoardDef& level, const std::vector<int>& columns);
/// Adds the kind where it does not fall yet, and 0 takes it out. `level` is `edited` as it reads now. Answers false
/// where nothing would be left to fall.
bool SetWeight(EditedLevel& edited, const LevelBoardDef& level, int column, const BlockTemplate& block, int weight);
/// A negative number lifts the limit.
void SetLimit(EditedLevel& edited, const BlockTemplate& block, Limit kind, int count);

}  // namespace FallingPieces
