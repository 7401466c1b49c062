/*
 * Turns pictures of small boards into levels, plays moves on them and draws the outcome as a
 * picture again. Start reads the legend, the extra keys and the spawn list, so these have to be
 * set before it; the moves and Draw use the game that it makes. Tap and Swap each begin a turn,
 * make their move and run the game until it is done. What the game reports meanwhile gathers in
 * one list, which is emptied when a turn begins.
 */
#include "support/BoardFixture.h"

#include "engine/files/Assets.h"

namespace {

// Read in both directions, from sign to gem when a level is built and from gem to sign when a
// board is drawn. A gem type listed twice would be drawn with whichever sign sorts first.
const std::map<char, GemType> gemSigns = {
    {'K', GemType::Black},
    {'R', GemType::Red},
    {'B', GemType::Blue},
    {'G', GemType::Green},
    {'Y', GemType::Yellow},
    {'P', GemType::Purple},
    {'W', GemType::White},
    {'k', GemType::Power_ClearBlack},
    {'r', GemType::Power_ClearRed},
    {'b', GemType::Power_ClearBlue},
    {'g', GemType::Power_ClearGreen},
    {'y', GemType::Power_ClearYellow},
    {'p', GemType::Power_ClearPurple},
    {'w', GemType::Power_ClearWhite},
    {'|', GemType::Power_ClearVertical},
    {'-', GemType::Power_ClearHorizontal},
    {'*', GemType::Power_ClearArea},
    {'?', GemType::Rainbow},
};

JsonObject GetUsualKeys(char sign) {
    if (sign == '.') return {};
    if (sign == '#' || sign == '_') return {{"_canContainBlock", 0}, {"_passThrough", sign == '_' ? 1 : 0}};
    // A sign that is neither here nor in the legend makes at() throw, so a mistyped picture stops
    // the test.
    return {{"_objectprefab", fmt::format("Block_{}", GetEnumName(gemSigns.at(sign)))}};
}

}  // namespace

const BoardContent& GetTestContent() {
    // Built on first use and then shared by the tests of the process. The hold on the test folder
    // ends with the lambda, so it covers just the making of the content.
    static const auto content = [] {
        const Hold root = Assets::AddRoot(Assets::GetProjectFolder() / "tests/battle/board/rules/assets");
        return std::make_unique<BoardContent>();
    }();
    return *content;
}

void BoardFixture::Spawn(const std::vector<std::string>& templateNames) {
    // The number is the size before the insertion, so the keys count up from spawnBlockPrefab0,
    // and a second call continues the list.
    for (const std::string& name : templateNames) spawnList[fmt::format("spawnBlockPrefab{}", spawnList.size())] = name;
}

JsonObject BoardFixture::MakeLevel(const Picture& picture) const {
    // The first row sets the width, so a picture needs at least one row.
    const size_t width = picture[0].size();
    JsonObject level{
        {"gridWidth", width}, {"gridHeight", picture.size()}, {"hiddenRowCount", 0}, {"topRow", 0}, {"maxMoves", -1}};
    for (size_t column = 0; column < width; ++column) {
        level[fmt::format("spawner{}_spawningEnabled", column)] = !spawnList.empty();
        level[fmt::format("spawner{}_spawnList", column)] = spawnList;
    }
    for (size_t index = 0; index < width * picture.size(); ++index) {
        // Cells are numbered row by row: with a width of 3, index 5 is row 1, column 2. A row
        // shorter than the first makes at() throw.
        const char sign = picture[index / width].at(index % width);
        // The legend is asked first and can give a usual sign another meaning.
        for (const auto& [key, value] : legend.contains(sign) ? legend.at(sign) : GetUsualKeys(sign)) {
            level[fmt::format("gridcell{}{}", index, std::string(key))] = value;
        }
    }
    // These come last so that a test can override what was set above, such as maxMoves.
    for (const auto& [key, value] : keys) level[key] = value;
    return level;
}

void BoardFixture::Start(const Picture& picture, const BoardContent& content) {
    game = std::make_shared<PZGame>(LevelBoardDef::Deserialize(WriteJson(MakeLevel(picture)), content), options);
    game->changed.Connect(this, [this](const BoardChange& change) { changes.push_back(change); });
    // This drops what an earlier game left. Changes made while the new game starts are kept until
    // the first turn.
    changes.clear();
    game->StartGame();
    game->RunToEnd();
}

void BoardFixture::BeginTurn() {
    // Emptied before the turn begins, so what its beginning changes counts towards the move.
    changes.clear();
    game->BeginTurn();
    game->AcceptMoves();
}

PZGame::MoveResult BoardFixture::Tap(std::string_view cell) {
    BeginTurn();
    const PZGame::MoveResult result = game->Tap(At(cell));
    game->RunToEnd();
    return result;
}

PZGame::MoveResult BoardFixture::Swap(std::string_view from, std::string_view to) {
    BeginTurn();
    const PZGame::MoveResult result = game->Swap(At(from), At(to));
    game->RunToEnd();
    return result;
}

Picture BoardFixture::Draw() const {
    Picture picture(game->GetLevel().gridHeight, std::string(game->GetLevel().gridWidth, '.'));
    for (const CellIndex cell : Board().GetCells()) picture[GetRow(cell)][GetColumn(cell)] = GetSign(cell);
    return picture;
}

char BoardFixture::GetSign(CellIndex cell) const {
    const PZGameBlock* block = Board().GetBlock(cell);
    if (!block)
        return Board().GetInsideCells().Contains(cell) ? '.' : Board().GetPassThroughCells().Contains(cell) ? '_' : '#';
    // Gem types are tried before the legend, so a piece with one of these types keeps its usual
    // sign even if the legend names its template.
    for (const auto& [sign, gemType] : gemSigns) {
        if (block->GetGemType() == gemType) return sign;
    }
    for (const auto& [sign, cellKeys] : legend) {
        const JsonValue* path = cellKeys.if_contains("_objectprefab");
        // Templates are compared by address, so the path has to be looked up in the content that
        // the game itself uses.
        if (path && Board().GetContent().FindBlockTemplate(path->as_string()) == &block->GetTemplate()) return sign;
    }
    // A block that nothing describes gets a sign of its own, so it stands out in a compared
    // picture.
    return '!';
}

std::vector<BoardChange> BoardFixture::GetChanges(BoardChange::Kind kind) const {
    std::vector<BoardChange> found;
    std::ranges::copy_if(changes, std::back_inserter(found),
                         [&](const BoardChange& each) { return each.kind == kind; });
    return found;
}
