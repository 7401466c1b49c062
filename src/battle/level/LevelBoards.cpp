#include "battle/level/LevelBoards.h"

#include "app/session/ContentArchives.h"
#include "app/session/SessionManager.h"
#include "battle/board/rules/level/BoardContent.h"
#include "battle/board/rules/level/LevelBoardDef.h"
#include "battle/level/PracticeBoard.h"
#include "core/tables/ContentFolder.h"
#include "engine/base/Log.h"
#include "engine/scene/World.h"

const BoardContent& LevelBoards::GetContent() {
    return WorldService<BoardContent>();
}

const BoardContent& LevelBoards::ReadContent() {
    WorldService<BoardContent>().ReadTables();
    return GetContent();
}

std::shared_ptr<const LevelBoardDef> LevelBoards::Load(const LevelData& level) {
    const BoardContent& content = ReadContent();
    const PracticeBoard::Trial* trial = PracticeBoard::GetTrial();
    if (trial && trial->level == &level) return LevelBoardDef::Deserialize(trial->board, content);
    const Ref<SessionManager> session = SessionManager::Instance();
    if (!session || !session->GetArchives()->levels)
        return LevelBoardDef::LoadFromFile(ContentFolder::Demo().GetRoot() / level.LevelFile, content);
    const std::optional<std::string> text = LevelDataManager::LoadLevelJson(level.LevelFile, *session->GetArchives());
    if (!text) Throw("The levels archive lacks {}", level.LevelFile);
    return LevelBoardDef::Deserialize(*text, content);
}
