#include "battle/board/view/demo/DemoBoards.h"

#include <fmt/ranges.h>

#include "core/json/EnumReaders.h"
#include "core/tables/ContentFolder.h"
#include "engine/base/Log.h"
#include "engine/storage/Preferences.h"
#include "net/session/ContentArchives.h"
#include "net/session/SessionManager.h"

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

std::vector<std::string> ListNames(const ZipArchive& levels) {
    std::vector<std::string> names;
    for (const std::filesystem::path file : levels.GetNames()) {
        if (file.extension() == ".json" && !file.has_parent_path()) names.push_back(file.stem());
    }
    return names;
}

std::string FindAmong(const std::vector<std::string>& names, std::string_view wanted) {
    const std::string number = fmt::format("{:0>2}-", wanted);
    for (const std::string& name : names) {
        if (name == wanted || name.starts_with(number) || name.substr(name.find('-') + 1) == wanted) return name;
    }
    Throw("There is no board \"{}\". The boards are:\n  {}", wanted, fmt::join(names, "\n  "));
}

std::shared_ptr<const ContentArchives> FindArchives() {
    const Ref<SessionManager> session = SessionManager::Instance();
    return session && session->GetArchives()->levels ? session->GetArchives() : nullptr;
}

std::string GetStarsKey(const std::string& name) {
    return "BoardStars_" + name;
}

}  // namespace

std::string DemoBoards::FindName(std::string_view wanted) {
    return FindAmong(ListNames(), wanted);
}

size_t DemoBoards::FindIndex(std::string_view wanted) const {
    const auto found = std::ranges::lower_bound(boards, FindAmong(names, wanted), {}, &Board::name);
    return found == boards.end() ? 0 : static_cast<size_t>(found - boards.begin());
}

void DemoBoards::Refresh() {
    if (archives != FindArchives()) Read();
}

void DemoBoards::Read() {
    boards.clear();
    unreadableNames.clear();
    archives = FindArchives();
    content.emplace().ReadTables();
    names = archives ? ListNames(*archives->levels) : ListNames();
    for (const std::string& name : names) {
        try {
            const std::string file = name + ".json";
            boards.push_back({name, archives ? LevelBoardDef::Deserialize(archives->GetCachedLevelJson(file), *content)
                                             : LevelBoardDef::LoadFromFile(GetFolder() / file, *content)});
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
