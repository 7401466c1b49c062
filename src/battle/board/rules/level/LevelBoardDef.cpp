#include "battle/board/rules/level/LevelBoardDef.h"

#include <algorithm>
#include <charconv>

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/rules/level/BoardContent.h"
#include "battle/board/rules/level/LevelFileText.h"
#include "core/json/EnumReaders.h"
#include "engine/base/Log.h"
#include "engine/files/AtomicFile.h"
#include "engine/files/ReadFile.h"

namespace {

constexpr std::string_view plainTile = "GridCell1";
/// What a plain cell becomes when its level gives it hits.
constexpr std::string_view countingTile = "GridCell_Plate";
constexpr std::array defaultSpawnGems = {GemType::Purple, GemType::Yellow, GemType::Red, GemType::Blue, GemType::Black};

void ReadSize(LevelBoardDef& level) {
    level.gridWidth = std::clamp(QZUtils::LoadInt(level.keys, "gridWidth"), minGridSize, maxGridSize);
    level.gridHeight = std::clamp(QZUtils::LoadInt(level.keys, "gridHeight"), minGridSize, maxGridSize);
    level.topRow = std::clamp(QZUtils::LoadInt(level.keys, "hiddenRowCount"), 0, level.gridHeight - 1);
    QZUtils::LoadInt(level.keys, "topRow");  // every level has it, but the hidden rows decide
    level.initialBoardFillType =
        QZUtils::LoadEnum(level.keys, "initialBoardFillType", InitialBoardFillType::FillFromTop);
}

void DealOutCellKeys(LevelBoardDef& level) {
    constexpr std::string_view prefix = "gridcell";
    for (const auto& entry : level.keys) {
        const std::string_view key = entry.key();
        if (!key.starts_with(prefix)) continue;
        int index = -1;
        const char* end = key.data() + key.size();
        const char* suffix = std::from_chars(key.data() + prefix.size(), end, index).ptr;
        if (index < 0 || index >= level.gridWidth * level.gridHeight) continue;
        const CellIndex cell = CellAt(index % level.gridWidth, index / level.gridWidth);
        level.cells[cell].keys[std::string_view(suffix, end)] = entry.value();
    }
}

GridCellType ReadCellType(const JsonObject& keys) {
    int canContainBlock = 1;
    int passThrough = 0;
    QZUtils::TryLoadInt(canContainBlock, keys, "_canContainBlock");
    QZUtils::TryLoadInt(passThrough, keys, "_passThrough");
    if (canContainBlock != 0) return GridCellType::Inside;
    return passThrough != 0 ? GridCellType::Outside_PassThrough : GridCellType::Outside_Blocking;
}

/// Empty when no earlier piece covers any of `cells`.
std::string NameOccupant(const LevelBoardDef& level, CellSet cells) {
    for (const CellIndex home : level.GetCells()) {
        const BlockTemplate* blockTemplate = level.cells[home].block;
        if (!blockTemplate || !blockTemplate->shape.MovedTo(home).Overlaps(cells)) continue;
        return fmt::format("{} in {}", blockTemplate->name, PZGameGridCell::GetGridCellString(home));
    }
    return {};
}

void WarnOfLeftOutPiece(LevelBoardDef& level, CellIndex cell, const BlockTemplate& blockTemplate) {
    const std::string occupant = NameOccupant(level, blockTemplate.shape.MovedTo(cell));
    level.warnings.push_back(fmt::format(
        "WARNING: GridCell_{} contained {} when it should have been empty ({}).  The issue has been fixed in memory, "
        "but resaving this file using the level editor is recommended.",
        PZGameGridCell::GetGridCellString(cell), blockTemplate.name,
        occupant.empty() ? "it has no room for it" : "it is occupied by " + occupant));
}

/// Null for a cell that starts without a piece.
const BlockTemplate* FindStartingPiece(LevelBoardDef& level, CellIndex cell) {
    const std::string path = QZUtils::LoadString(level.cells[cell].keys, "_objectprefab", "");
    const BlockTemplate* blockTemplate = path.empty() ? nullptr : level.content->FindBlockTemplate(path);
    if (!path.empty() && !blockTemplate)
        level.warnings.push_back(fmt::format("The level starts with {}, which is no piece", path));
    return blockTemplate;
}

/// Leaves out a piece that would lie on another or where none can.
void ReadStartingPieces(LevelBoardDef& level) {
    const CellSet all = level.GetCells();
    const CellSet inside = all.Where([&](CellIndex cell) { return level.cells[cell].type == GridCellType::Inside; });
    CellSet covered;
    for (const CellIndex cell : all) {
        LevelBoardDef::Cell& def = level.cells[cell];
        const BlockTemplate* blockTemplate = FindStartingPiece(level, cell);
        if (!blockTemplate) continue;
        const CellSet room = (blockTemplate->canBePlacedInOutsideCell ? all : inside) - covered;
        if (!room.Contains(blockTemplate->shape.MovedTo(cell))) {
            WarnOfLeftOutPiece(level, cell, *blockTemplate);
            continue;
        }
        def.block = blockTemplate;
        covered |= blockTemplate->shape.MovedTo(cell);
    }
}

/// Null for a plain cell.
const TileTemplate* ReadTile(LevelBoardDef& level, CellIndex cell) {
    const JsonObject& keys = level.cells[cell].keys;
    const std::string path = QZUtils::LoadString(keys, "_prefab", "");
    if (path.empty() || path.ends_with(plainTile)) {
        int hits = 0;
        QZUtils::TryLoadInt(hits, keys, "_startingCounter");
        const bool isCounting = hits > 0 && level.cells[cell].type == GridCellType::Inside;
        return isCounting ? level.content->FindTileTemplate(countingTile) : nullptr;
    }
    if (const TileTemplate* tile = level.content->FindTileTemplate(path)) return tile;
    level.warnings.push_back(
        fmt::format("{} has the tile {}, which does not exist", PZGameGridCell::GetGridCellString(cell), path));
    return nullptr;
}

/// The pieces of the hidden rows wait above the board until there is room for them.
void ReadHiddenPieces(LevelBoardDef& level) {
    for (const CellIndex cell : CellSet::OfArea(0, 0, level.gridWidth, level.topRow)) {
        LevelBoardDef::Cell& def = level.cells[cell];
        def.type = ReadCellType(def.keys);
        def.block = FindStartingPiece(level, cell);
        // A bad key fails the load, and not the moment when the piece comes in.
        if (def.block) def.block->blockClass.copy(*def.block->model)->Deserialize(def.keys);
    }
}

void ReadCells(LevelBoardDef& level) {
    DealOutCellKeys(level);
    for (const CellIndex cell : level.GetCells()) {
        LevelBoardDef::Cell& def = level.cells[cell];
        def.type = ReadCellType(def.keys);
        def.tile = ReadTile(level, cell);
    }
    ReadStartingPieces(level);
    ReadHiddenPieces(level);
}

SpawnerDef ReadSpawner(LevelBoardDef& level, int column) {
    const auto key = [&](std::string_view name) { return fmt::format("spawner{}_{}", column, name); };
    SpawnerDef spawner{
        .spawningEnabled = QZUtils::LoadBool(level.keys, key("spawningEnabled"), true),
        .spawnOrder = QZUtils::LoadEnum(level.keys, key("spawnOrder"), SpawnOrderType::Random),
        .disableItemDrops = QZUtils::LoadBool(level.keys, key("disableItemDrops"), false),
    };
    if (const JsonObject* list = QZUtils::TryLoadDict(level.keys, key("spawnList"))) {
        spawner.spawnList = SpawnInfo::ReadList(*list, *level.content);
    }
    for (size_t entry = 0; entry < spawner.spawnList.size(); ++entry) {
        if (spawner.spawnList[entry].blockTemplate) continue;
        level.warnings.push_back(fmt::format("Entry {} of {} names no piece", entry, key("spawnList")));
    }
    if (!spawner.spawnList.empty()) return spawner;
    spawner.isDefaultList = true;
    for (const GemType color : defaultSpawnGems) spawner.spawnList.push_back({level.content->FindGemTemplate(color)});
    return spawner;
}

/// One numbered entry of "spawnLimits" or "tileSpawnLimits". Its numbers are written as texts.
class LimitEntry {
public:
    LimitEntry(const JsonObject& level, std::string_view listName, size_t number)
        : list(QZUtils::TryLoadDict(level, listName)), listName(listName), number(number) {}

    bool HasAny(std::initializer_list<std::string_view> names) const {
        return list && std::ranges::any_of(names, [&](auto name) { return list->contains(GetKey(name)); });
    }
    std::string GetText(std::string_view name) const {
        const JsonValue* value = list->if_contains(GetKey(name));
        return value && value->is_string() ? std::string(value->get_string()) : "";
    }
    template <class Enum>
    Enum GetEnum(std::string_view name, Enum fallback) const {
        return GetText(name).empty() ? fallback : QZUtils::LoadEnum<Enum>(*list, GetKey(name));
    }
    int GetCount(std::string_view name, int fallback) const {
        const std::optional<std::string> text = QZUtils::TryLoadString(*list, GetKey(name));
        if (!text) return fallback;
        if (const std::optional<int> count = QZUtils::TryParseInvariant<int>(*text)) return *count;
        throw FieldError(FieldError::Kind::BadText, GetKey(name), *text);
    }

private:
    std::string GetKey(std::string_view name) const { return fmt::format("{}_{}_{}", listName, name, number); }

    const JsonObject* list;
    std::string_view listName;
    size_t number;
};

void ReadSpawnLimits(LevelBoardDef& level) {
    while (true) {
        const LimitEntry entry(level.keys, "spawnLimits", level.spawnLimits.size());
        if (!entry.HasAny({"gemType", "obstacleType", "minBoardCount", "maxBoardCount", "maxSpawnsPerLevel"})) return;
        level.spawnLimits.push_back({entry.GetEnum("gemType", GemType::None),
                                     entry.GetEnum("obstacleType", ObstacleType::Crate),
                                     entry.GetCount("minBoardCount", 0), entry.GetCount("maxBoardCount", -1),
                                     entry.GetCount("maxSpawnsPerLevel", -1)});
    }
}

void ReadTileSpawnLimits(LevelBoardDef& level) {
    while (true) {
        const LimitEntry entry(level.keys, "tileSpawnLimits", level.tileSpawnLimits.size());
        if (!entry.HasAny({"tileName", "maxBoardCount", "maxSpawnsPerLevel"})) return;
        level.tileSpawnLimits.push_back(
            {entry.GetText("tileName"), entry.GetCount("maxBoardCount", -1), entry.GetCount("maxSpawnsPerLevel", -1)});
    }
}

void ReadBattleKeys(LevelBoardDef& level) {
    const JsonObject& keys = level.keys;
    level.useGoals = QZUtils::LoadBool(keys, "useGoals", false);
    level.goals = GoalInfo::DeserializeGoals(keys, *level.content);
    level.maxMoves = QZUtils::LoadInt(keys, "maxMoves");
    // Null reads as 0, with which the level would be lost at once.
    if (keys.at("maxMoves").is_null()) throw FieldError(FieldError::Kind::WrongKind, "maxMoves", "null");
    level.maxJellySpawnsPerTurn = QZUtils::LoadInt(keys, "maxJellySpawnsPerTurn", 1);
    const auto readStar = [&](int star) {
        const std::string key = fmt::format("overrideStarScores{}", star);
        const int score = QZUtils::LoadInt(keys, key, 0);
        if (score < 0) throw FieldError(FieldError::Kind::OutOfRange, key, std::to_string(score));
        return score;
    };
    const std::array starScores = {readStar(0), readStar(1), readStar(2)};
    if (QZUtils::LoadBool(keys, "useOverrideStarScores", false)) level.overrideStarScores = starScores;
}

}  // namespace

std::shared_ptr<const LevelBoardDef> LevelBoardDef::Deserialize(std::string_view json, const BoardContent& content) {
    JsonValue parsed = ParseJsonOrThrow(json);
    if (!parsed.is_object()) Throw("The level is no JSON object");

    auto level = std::make_shared<LevelBoardDef>();
    level->content = &content;
    level->keys = std::move(parsed.as_object());
    ReadSize(*level);
    ReadCells(*level);
    for (int column = 0; column < level->gridWidth; ++column) level->spawners.push_back(ReadSpawner(*level, column));
    ReadSpawnLimits(*level);
    ReadTileSpawnLimits(*level);
    ReadBattleKeys(*level);
    // Pieces and tiles read their own keys when they are put on a board.
    const PZGame trial(level, {});
    for (const std::string& warning : level->warnings) Log::Warning("{}", warning);
    return level;
}

std::shared_ptr<const LevelBoardDef> LevelBoardDef::LoadFromFile(const std::filesystem::path& path,
                                                                 const BoardContent& content) {
    const std::optional<std::string> text = ReadWholeFile(path);
    if (!text) Throw("The level {} cannot be opened", path.string());
    return Deserialize(*text, content);
}

std::string LevelBoardDef::Serialize() const {
    return WriteLevelFile(keys);
}

bool LevelBoardDef::SaveToFile(const std::filesystem::path& path) const {
    return WriteFileAtomically(path, Serialize());
}

std::string LevelBoardDef::GetText(std::string_view key) const {
    const JsonValue* value = keys.if_contains(key);
    return value && value->is_string() ? std::string(value->get_string()) : "";
}

std::vector<GemType> LevelBoardDef::GetUsedColorGemTypes() const {
    std::vector<GemType> colors;
    for (const SpawnerDef& spawner : spawners) {
        for (const SpawnInfo& info : spawner.spawnList) {
            const GemType type = info.blockTemplate && info.weight > 0 ? info.blockTemplate->gemType : GemType::None;
            if (IsColoredGem(type) && std::ranges::count(colors, type) == 0) colors.push_back(type);
        }
    }
    return colors;
}

bool LevelBoardDef::HasSpawner(GemType gemType, ObstacleType obstacleType) const {
    const SpawnLimitInfo wanted{gemType, obstacleType};
    return std::ranges::any_of(spawners, [&](const SpawnerDef& spawner) {
        return spawner.spawningEnabled && std::ranges::any_of(spawner.spawnList, [&](const SpawnInfo& info) {
                   const BlockTemplate* blockTemplate = info.blockTemplate;
                   return blockTemplate && info.weight > 0 &&
                          wanted.Concerns(blockTemplate->gemType, blockTemplate->obstacleType);
               });
    });
}
