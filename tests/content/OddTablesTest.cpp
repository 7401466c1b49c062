#include <gtest/gtest.h>

#include <iterator>

#include "core/json/Json.h"
#include "core/tables/ContentFolder.h"
#include "core/tables/DataManagerCore.h"
#include "core/tables/Tables.h"
#include "support/LogCapture.h"

namespace {

JsonValue GetOdd(size_t number) {
    const JsonValue odd[] = {nullptr, "odd", 7, -3, 1e15, JsonArray(), JsonObject(), true, ""};
    return odd[number % std::size(odd)];
}

/// A value of another kind may cost its row, but never the table: the game would not start without it.
void DamageCells(DataManagerCore& table, const JsonArray& rows, size_t firstOdd) {
    // The rows of large tables are much alike, and only those of small ones mean something by themselves.
    constexpr size_t mostRows = 30;
    for (size_t row = 0; row < rows.size(); row += 1 + rows.size() / mostRows) {
        if (!rows[row].is_object()) continue;
        for (const auto& cell : rows[row].get_object()) {
            JsonArray damaged = rows;
            JsonValue& value = damaged[row].as_object()[cell.key()];
            value = GetOdd(firstOdd++);
            const LogCapture log;
            EXPECT_NO_THROW(table.LoadText(WriteJson(damaged)))
                << table.GetFileName() << ", row " << row + 1 << ", " << cell.key() << ": " << WriteJson(value) << "\n"
                << (log.errors.empty() ? "" : log.errors.back());
        }
    }
}

TEST(OddTablesTest, AnOddValueNeverCostsTheWholeTable) {
    const ContentFolder content = ContentFolder::Demo();
    Tables::UnloadAll();
    Tables::LoadAll(content);
    size_t firstOdd = 0;
    // In this order, no table holds on to rows of one that is damaged later.
    for (DataManagerCore* table : Tables::SortByDependencies(Tables::List(DataManagerCore::GetAll()))) {
        const std::optional<std::string> text = content.ReadTable(table->GetFileName());
        if (!text || text->empty()) continue;
        DamageCells(*table, ParseJsonOrThrow(*text).as_array(), firstOdd++);
        table->Load(content);
    }
    Tables::UnloadAll();
}

}  // namespace
