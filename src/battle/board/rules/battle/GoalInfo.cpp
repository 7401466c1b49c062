/*
 * Reads a level's goals from flat, numbered JSON keys and reduces each goal to one target number.
 * `goalCount` says how many goals to read, and each goal then takes its values from keys such as
 * `goal0_goalType`. Bad values that are checked here end in a `FieldError` that names the key, so
 * no partial list is returned. `LoadGoalsFromLevel` only finds and parses the file, then goes the
 * same way through `DeserializeGoals`.
 */
#include "battle/board/rules/battle/GoalInfo.h"

#include <fmt/core.h>

#include "battle/board/rules/level/BoardContent.h"
#include "battle/board/tables/LevelData.h"
#include "core/json/EnumReaders.h"
#include "core/util/Wildcard.h"

namespace {

constexpr int mostGoals = 32;

/// Letters or numbers between commas; a negative number is every column.
CellSet ParseColumns(std::string_view text) {
    // Columns are kept as cells of row 0. The text "c, 4" gives columns 2 and 4, since "a" is 0
    // and only the first letter of a part counts.
    CellSet columns;
    for (const std::string& part : SplitTrimmed(ToLower(text), ',')) {
        const bool isLetter = !part.empty() && part[0] >= 'a' && part[0] <= 'z';
        const std::optional<int> column = isLetter ? part[0] - 'a' : QZUtils::TryParseInvariant<int>(part);
        // One negative number decides for the whole text, whatever other columns it lists.
        if (column && *column < 0) return firstRow;
        // A part that is neither a letter nor a number is skipped, so a text without a usable part
        // gives an empty set.
        if (column) columns |= CellSet::Of(CellAt(*column, 0));
    }
    return columns;
}

std::vector<AssembledPieceInfo> ReadPieces(const JsonObject& list, const BoardContent& content) {
    std::vector<AssembledPieceInfo> pieces;
    for (const SpawnInfo& info : SpawnInfo::ReadList(list, content)) {
        // Each round adds exactly one piece, so `pieces.size()` is the number of the entry being
        // read: a third entry without a template is reported as `spawnBlockPrefab2`.
        if (!info.blockTemplate)
            throw FieldError(FieldError::Kind::BadText, fmt::format("spawnBlockPrefab{}", pieces.size()));
        const std::string scaleKey = fmt::format("activeWeightScale{}", pieces.size());
        const float scale = QZUtils::LoadFloat(list, scaleKey, 1);
        // An infinite or NaN factor would spoil the weight that it is applied to.
        if (!std::isfinite(scale)) throw FieldError(FieldError::Kind::OutOfRange, scaleKey, std::to_string(scale));
        // The default of "-1" lets a piece without this key come in every column.
        const std::string columns = QZUtils::LoadString(list, fmt::format("columns{}", pieces.size()), "-1");
        pieces.push_back({{info.blockTemplate, info.weight, info.spawnParams}, scale, ParseColumns(columns)});
    }
    return pieces;
}

// All fields are read whatever the goal's type is. Those that the type does not use have no effect
// on the target count.
GoalInfo ReadGoal(const JsonObject& keys, int index, const BoardContent& content) {
    const auto key = [&](std::string_view name) { return fmt::format("goal{}_{}", index, name); };
    const JsonObject* pieces = QZUtils::TryLoadDict(keys, key("assembledPieces"));
    return {
        .goalType = QZUtils::LoadEnum(keys, key("goalType"), GoalType::ClearPieces),
        .gemType = QZUtils::LoadEnum(keys, key("gemType"), GemType::None),
        .obstacleType = QZUtils::LoadEnum(keys, key("obstacleType"), ObstacleType::None),
        .gemCount = QZUtils::LoadInt(keys, key("gemCount"), 0),
        .scoreType = QZUtils::LoadEnum(keys, key("scoreType"), ScoreType::None),
        .score = QZUtils::LoadInt(keys, key("score"), 0),
        .powerPieceType = QZUtils::LoadEnum(keys, key("powerPieceType"), PowerPieceType::None),
        .powerPieceCount = QZUtils::LoadInt(keys, key("powerPieceCount"), 0),
        .tileName = QZUtils::LoadString(keys, key("tileName"), ""),
        .tileCount = QZUtils::LoadInt(keys, key("tileCount"), 0),
        .assembledPieces = pieces ? ReadPieces(*pieces, content) : std::vector<AssembledPieceInfo>(),
    };
}

/// A goal to clear all tiles of a kind that does not exist would be met before the first move.
bool NamesNoTile(const GoalInfo& goal, const BoardContent& content) {
    // An empty name is let through: such a goal has a target of 0, and the board never takes it as
    // completed.
    if (goal.goalType != GoalType::ClearTiles || goal.tileName.empty()) return false;
    return std::ranges::none_of(content.GetTileTemplates(),
                                [&](const TileTemplate& tile) { return WildcardMatch(tile.name, goal.tileName); });
}

}  // namespace

std::vector<GoalInfo> GoalInfo::DeserializeGoals(const JsonObject& keys, const BoardContent& content) {
    const int count = QZUtils::LoadInt(keys, "goalCount", 0);
    // Checked before any goal is read, so a wild count cannot make the loop run on: 32 is
    // accepted, 33 throws.
    if (count < 0 || count > mostGoals)
        throw FieldError(FieldError::Kind::OutOfRange, "goalCount", std::to_string(count));
    std::vector<GoalInfo> goals;
    for (int index = 0; index < count; ++index) {
        // The reference is good only for this round, as the next `emplace_back` may move the list.
        const GoalInfo& goal = goals.emplace_back(ReadGoal(keys, index, content));
        if (NamesNoTile(goal, content))
            throw FieldError(FieldError::Kind::BadText, fmt::format("goal{}_tileName", index), goal.tileName);
    }
    return goals;
}

std::vector<GoalInfo> GoalInfo::LoadGoalsFromLevel(const LevelData& level, const BoardContent& content,
                                                   const LevelArchive& archive) {
    const std::optional<JsonValue> json =
        ParseJson(LevelDataManager::LoadLevelJson(level.LevelFile, archive).value_or(""));
    // Text that does not parse or is no object gives an empty list, but a bad value inside a
    // readable object still throws.
    if (!json || !json->is_object()) return {};
    return DeserializeGoals(json->get_object(), content);
}

// Only pieces and tiles can have a negative target, meaning all of them. For scores and power
// pieces a negative number becomes 0: a `gemCount` of -1 stays -1, a `score` of -500 gives 0. A
// goal that names no subject has a target of 0.
int GoalInfo::GetTargetCount() const {
    switch (goalType) {
    case GoalType::ClearPieces: return gemType == GemType::None ? 0 : gemCount;
    case GoalType::ScorePoints: return scoreType == ScoreType::None ? 0 : std::max(score, 0);
    case GoalType::UsePowerPieces: return powerPieceType == PowerPieceType::None ? 0 : std::max(powerPieceCount, 0);
    case GoalType::ClearTiles: return tileName.empty() ? 0 : tileCount;
    case GoalType::AssemblePieces: return static_cast<int>(assembledPieces.size());
    }
    return 0;
}
