#include "battle/board/view/demo/DemoBoards.h"

#include <fmt/ranges.h>

#include "core/json/EnumReaders.h"
#include "core/tables/ContentFolder.h"
#include "engine/base/Log.h"
#include "engine/files/Preferences.h"

namespace {

std::filesystem::path GetFolder() {
    return ContentFolder::Demo().GetRoot() / "levels";
}

std::vector<std::string> ListNames() {
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(GetFolder())) {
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
            boards.push_back({name, LevelBoardDef::LoadFromFile(GetFolder() / (name + ".json"), content)});
        } catch (const std::exception& error) {
            Log::Error("The board {} cannot be read: {}", name, error.what());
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

int DemoBoards::Board::GetBestStars() const {
    return Preferences::GetInt(GetStarsKey(name), 0);
}

void DemoBoards::Board::SaveStars(int stars) const {
    if (stars <= GetBestStars()) return;
    Preferences::SetInt(GetStarsKey(name), stars);
    Preferences::Save();
}
