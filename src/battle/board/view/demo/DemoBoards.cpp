#include "battle/board/view/demo/DemoBoards.h"

#include <fmt/ranges.h>

#include "core/json/EnumReaders.h"
#include "core/tables/ContentFolder.h"
#include "engine/base/Log.h"
#include "engine/storage/Preferences.h"

namespace {

std::filesystem::path GetFolder() {
    return ContentFolder::Demo().GetRoot() / "levels";
}

std::vector<std::string> ListNames() {
    std::vector<std::string> names;
    std::error_code noFolder;
    for (const auto& file : std::filesystem::directory_iterator(GetFolder(), noFolder)) {
        if (file.path().extension() == ".json") names.push_back(file.path().stem());
    }
    std::ranges::sort(names);
    return names;
}

std::string GetStarsKey(const std::string& name) {
    return "BoardStars_" + name;
}

}  // namespace

std::string DemoBoards::FindName(std::string_view wanted) {
    const std::vector<std::string> names = ListNames();
    const std::string number = fmt::format("{:0>2}-", wanted);
    for (const std::string& name : names) {
        if (name == wanted || name.starts_with(number) || name.substr(name.find('-') + 1) == wanted) return name;
    }
    Throw("There is no board \"{}\". The boards are:\n  {}", wanted, fmt::join(names, "\n  "));
}

DemoBoards::DemoBoards() {
    content.ReadTables();
    for (const std::string& name : ListNames()) {
        try {
            const Board board{name, LevelBoardDef::LoadFromFile(GetFolder() / (name + ".json"), content)};
            // Obstacles read their keys only when a game is made.
            board.MakeGame(0);
            boards.push_back(board);
        } catch (const std::exception& error) {
            Log::Error("The board {} cannot be read: {}", name, error.what());
            unreadableNames.push_back(name);
        }
    }
}

std::string DemoBoards::Board::GetTitle() const {
    return QZUtils::LoadString(level->keys, "name", name);
}

std::string DemoBoards::Board::GetHint() const {
    return QZUtils::LoadString(level->keys, "hint", "");
}

std::shared_ptr<PZGame> DemoBoards::Board::MakeGame(uint64_t seed) const {
    const PZGame::Options options{
        .gameMode = QZUtils::LoadEnum(level->keys, "gameMode", GameMode::Tap1ToMatch2),
        .seed = seed,
        .allowDiagonalDropping = QZUtils::LoadBool(level->keys, "allowDiagonalDropping", false)};
    return std::make_shared<PZGame>(level, options);
}

bool DemoBoards::Board::CashInMove(PZGame& game) const {
    if (game.GetMovesLeft() <= 0) return false;
    game.AddTurnCount(1);
    game.GetBoard().AddScore(QZUtils::LoadInt(level->keys, "pointsPerMoveLeft", 0));
    return true;
}

int DemoBoards::Board::GetBestStars() const {
    return Preferences::GetInt(GetStarsKey(name), 0);
}

void DemoBoards::Board::SaveStars(int stars) const {
    if (stars <= GetBestStars()) return;
    Preferences::SetInt(GetStarsKey(name), stars);
    Preferences::Save();
}
