#pragma once

#include <memory>

class BoardContent;
class LevelData;
struct LevelBoardDef;

/// The board files of the levels: from the session's archive, or without a session from the demo's content folder.
namespace LevelBoards {

/// The templates of all pieces and tiles. They last as long as the world, and so outlive every board.
const BoardContent& GetContent();
/// The same after reading the tables, which the app may have reloaded since the last battle.
const BoardContent& ReadContent();
/// A level whose file is missing or faulty takes the board of the one before it, and the first that of the next.
std::shared_ptr<const LevelBoardDef> Load(const LevelData& level);

}  // namespace LevelBoards
