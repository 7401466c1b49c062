/*
 * Reads numbered spawn entries from a JSON object until a number has no "spawnBlockPrefab" key.
 */
#include "battle/board/rules/level/SpawnInfo.h"

#include <fmt/core.h>

#include "battle/board/rules/level/BoardContent.h"
#include "core/json/FieldReaders.h"

std::vector<SpawnInfo> SpawnInfo::ReadList(const JsonObject& list, const BoardContent& content) {
    std::vector<SpawnInfo> entries;
    // The number is the count of entries read so far: after two entries it asks for
    // "spawnBlockPrefab2". A gap in the numbers therefore ends the list.
    const auto key = [&](std::string_view name) { return fmt::format("{}{}", name, entries.size()); };
    while (const JsonValue* path = list.if_contains(key("spawnBlockPrefab"))) {
        // A path that is no string still takes up an entry, or the numbers after it would no
        // longer fit.
        entries.push_back({
            .blockTemplate = path->is_string() ? content.FindBlockTemplate(path->get_string()) : nullptr,
            .weight = QZUtils::TryLoadNullableInt(list, key("spawnWeight")).value_or(1),
            .spawnParams = QZUtils::LoadString(list, key("spawnParams"), ""),
            .disableSpawnDuringInitialFill = QZUtils::LoadBool(list, key("disableSpawnDuringInitialFill"), false),
            .minSpawnRow = QZUtils::TryLoadNullableInt(list, key("minSpawnRow")).value_or(-1),
            .maxSpawnRow = QZUtils::TryLoadNullableInt(list, key("maxSpawnRow")).value_or(-1),
        });
    }
    return entries;
}
