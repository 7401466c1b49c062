#include "battle/level/LevelBoards.h"

#include "app/session/ContentArchives.h"
#include "app/session/SessionManager.h"
#include "battle/board/rules/level/BoardContent.h"
#include "battle/board/rules/level/LevelBoardDef.h"
#include "battle/level/PracticeBoard.h"
#include "core/tables/ContentFolder.h"
#include "engine/base/Log.h"
#include "engine/scene/World.h"

namespace {

std::shared_ptr<const LevelBoardDef> ReadBoard(const LevelData& level, const BoardContent& content) {
    const Ref<SessionManager> session = SessionManager::Instance();
    if (!session || !session->GetArchives()->levels)
        return LevelBoardDef::LoadFromFile(ContentFolder::Demo().GetRoot() / level.LevelFile, content);
    const std::optional<std::string> text = LevelDataManager::LoadLevelJson(level.LevelFile, *session->GetArchives());
    if (!text) Throw("The levels archive lacks {}", level.LevelFile);
    return LevelBoardDef::Deserialize(*text, content);
}

}  // namespace

const BoardContent& LevelBoards::GetContent() {
    return WorldService<BoardContent>();
}

const BoardContent& LevelBoards::ReadContent() {
    WorldService<BoardContent>().ReadTables();
    return GetContent();
}

// A level that nobody could play would keep its players from all later ones.
std::shared_ptr<const LevelBoardDef> LevelBoards::Load(const LevelData& level) {
    const BoardContent& content = ReadContent();
    const PracticeBoard::Trial* trial = PracticeBoard::GetTrial();
    if (trial && trial->level == &level) return LevelBoardDef::Deserialize(trial->board, content);
    const int step = level.LevelIndex > 0 ? -1 : 1;
    const LevelData* source = &level;
    while (true) {
        try {
            return ReadBoard(*source, content);
        } catch (const std::exception& error) {
            const LevelData* neighbour = LevelDataManager::Instance().GetData(source->LevelIndex + step);
            if (!neighbour) throw;
            Log::Warning("{} is played on the board of {}: {}", level.ID, neighbour->ID, error.what());
            source = neighbour;
        }
    }
}
