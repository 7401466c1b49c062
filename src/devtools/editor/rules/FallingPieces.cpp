/*
 * Reads and changes which pieces fall into the columns of a board and how many of them may come.
 * Find sums up the parsed level, one entry for each kind over the given columns, while SetWeight
 * and SetLimit work on the JSON of the edited level. Both edits split the numbered keys into
 * entries, change one entry and write the whole list back, so the numbers stay without gaps. A
 * changed level has to be parsed again before Find can tell of the change.
 */
#include "devtools/editor/rules/FallingPieces.h"

#include <algorithm>

#include "battle/board/rules/level/BoardContent.h"
#include "battle/board/rules/level/LevelBoardDef.h"
#include "core/json/EnumReaders.h"
#include "devtools/editor/rules/EditedLevel.h"
#include "devtools/editor/rules/NumberedEntries.h"

namespace {

constexpr std::string_view prefabKey = "spawnBlockPrefab";
constexpr std::string_view weightKey = "spawnWeight";
constexpr std::string_view gemKey = "spawnLimits_gemType_";
constexpr std::string_view obstacleKey = "spawnLimits_obstacleType_";
constexpr std::string_view atOnceKey = "spawnLimits_maxBoardCount_";
constexpr std::string_view inLevelKey = "spawnLimits_maxSpawnsPerLevel_";

JsonObject MakeSpawnEntry(const BlockTemplate& block) {
    JsonObject entry{{prefabKey, EditedLevel::GetPath(block)}};
    // Obstacles that lie there from the start are painted onto the board.
    if (block.blockType == BlockType::Obstacle) entry["disableSpawnDuringInitialFill"] = true;
    return entry;
}

}  // namespace

std::vector<FallingPieces::Kind> FallingPieces::Find(const LevelBoardDef& level, const std::vector<int>& columns) {
    std::vector<Kind> kinds;
    for (const int column : columns) {
        const std::vector<SpawnInfo>& list = level.spawners.at(column).spawnList;
        // The share of a kind is taken within each column and then averaged over the columns. With
        // two columns, a weight of 1 beside a 3 gives 100 * 1 / (4 * 2) = 12.5, and alone in the
        // other column it gives 50, so 62.5 in all.
        int total = 0;
        for (const SpawnInfo& info : list) total += std::max(info.weight, 0);
        for (const SpawnInfo& info : list) {
            if (!info.blockTemplate) continue;
            auto kind = std::ranges::find(kinds, info.blockTemplate, &Kind::block);
            if (kind == kinds.end()) kind = kinds.insert(kinds.end(), {.block = info.blockTemplate});
            kind->columns.push_back(column);
            kind->weight = std::max(kind->weight, info.weight);
            kind->percentage += 100.f * static_cast<float>(info.weight) / static_cast<float>(total * columns.size());
        }
    }
    for (Kind& kind : kinds) {
        const auto limit = std::ranges::find_if(level.spawnLimits, [&](const SpawnLimitInfo& info) {
            return info.Concerns(kind.block->gemType, kind.block->obstacleType);
        });
        // Without a limit of its own the kind keeps -1 for both numbers.
        if (limit == level.spawnLimits.end()) continue;
        kind.maxBoardCount = limit->maxBoardCount;
        kind.maxSpawnsPerLevel = limit->maxSpawnsPerLevel;
    }
    return kinds;
}

bool FallingPieces::SetWeight(EditedLevel& edited, const LevelBoardDef& level, int column, const BlockTemplate& block,
                              int weight) {
    JsonObject& spawner = edited.spawners.at(column);
    std::vector<JsonObject> entries = NumberedEntries::Read(QZUtils::TryLoadDict(spawner, "spawnList"));
    // A column without a list of its own falls by the list of `level`. That one is copied first,
    // or the first change would drop all the other pieces.
    if (entries.empty()) {
        for (const SpawnInfo& usual : level.spawners.at(column).spawnList)
            entries.push_back(MakeSpawnEntry(*usual.blockTemplate));
    }
    // Entries are compared by the template that their path leads to, not by the text of the path.
    auto found = std::ranges::find_if(entries, [&](const JsonObject& entry) {
        return level.content->FindBlockTemplate(QZUtils::LoadString(entry, prefabKey, "")) == &block;
    });
    if (weight <= 0) {
        if (found == entries.end()) return true;
        // The last piece stays. Nothing has been written yet, so the column keeps the list it had.
        if (entries.size() == 1) return false;
        entries.erase(found);
    } else {
        if (found == entries.end()) found = entries.insert(entries.end(), MakeSpawnEntry(block));
        // A new entry of weight 1 goes without the key. Where the key is there it must be
        // overwritten, or a step from 2 back to 1 would leave the 2.
        if (weight != 1 || found->contains(weightKey)) (*found)[weightKey] = weight;
    }
    spawner["spawnList"] = NumberedEntries::Write(entries);
    return true;
}

void FallingPieces::SetLimit(EditedLevel& edited, const BlockTemplate& block, Limit kind, int count) {
    std::vector<JsonObject> limits = NumberedEntries::Read(QZUtils::TryLoadDict(edited.common, "spawnLimits"));
    // The same test as in Find, so the limit that is shown is also the one that is changed.
    auto limit = std::ranges::find_if(limits, [&](const JsonObject& entry) {
        const SpawnLimitInfo info{QZUtils::LoadEnum(entry, gemKey, GemType::None),
                                  QZUtils::LoadEnum(entry, obstacleKey, ObstacleType::Crate)};
        return info.Concerns(block.gemType, block.obstacleType);
    });
    if (limit == limits.end()) {
        limit = limits.insert(limits.end(), {{gemKey, GetEnumName(block.gemType)}});
        if (block.gemType == GemType::Obstacle) (*limit)[obstacleKey] = GetEnumName(block.obstacleType);
    }
    const std::string_view key = kind == Limit::AtOnce ? atOnceKey : inLevelKey;
    if (count >= 0) (*limit)[key] = std::to_string(count);
    if (count < 0) limit->stable_erase(key);
    // An entry with nothing but its gem and obstacle keys limits nothing. This also takes out the
    // entry added above when a limit is lifted that was never set.
    const bool saysNothing = std::ranges::none_of(
        *limit, [](const auto& entry) { return entry.key() != gemKey && entry.key() != obstacleKey; });
    if (saysNothing) limits.erase(limit);
    edited.common["spawnLimits"] = NumberedEntries::Write(limits);
    if (limits.empty()) edited.common.stable_erase("spawnLimits");
}
