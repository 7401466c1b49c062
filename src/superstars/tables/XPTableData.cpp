/*
 * Turns each experience column of the file into a table of its own and answers questions about
 * levels from it. ParseRows fills the tables; afterwards a level is found by its position in the
 * list. The search for a level relies on totals that do not fall from one level to the next.
 * GetLevelData joins both directions, from experience to level and back, and leaves the arithmetic
 * to XPLevelData::Measure.
 */
#include "superstars/tables/XPTableData.h"

#include "engine/base/Log.h"

TABLE(XPTableDataManager);

namespace {

// These two columns stand beside the curves and make no table. The number in "Level" is not read,
// since the order of the rows sets the level.
bool IsTableColumn(std::string_view key) {
    return key != "Level" && key != "gate";
}

/// A level is its row's position. So one that cannot be read keeps its place, and is reached with the one before it.
void ReadLevel(const JsonValue& row, XPTableData& table) {
    std::vector<int>& levels = table.XPToReachLevel;
    try {
        // The row is opened inside the try as well, so a failure there also keeps its place. An
        // empty cell adds no level: a column with 3 filled cells and blanks after them ends at
        // level 3.
        const std::string xp = QZUtils::LoadString(row.as_object(), table.ID, "");
        if (!xp.empty()) levels.push_back(QZUtils::ParseInvariant<int>(xp));
    } catch (const std::exception& error) {
        Log::Error("db_XPTables.json, level {} of {}: {}", levels.size() + 1, table.ID, error.what());
        levels.push_back(levels.empty() ? 0 : levels.back());
    }
}

}  // namespace

int XPTableData::GetXpToReachLevel(int level) const {
    return level >= 1 && level <= GetMaxLevel() ? XPToReachLevel[level - 1] : -1;
}

int XPTableData::GetXpForCurrentLevel(int level) const {
    const int nearest = std::min(level, GetMaxLevel());
    return nearest < 1 ? 0 : XPToReachLevel[nearest - 1];
}

int XPTableData::GetCurrentLevel(int currentXP, int levelCap) const {
    if (currentXP < 0) return 1;
    // The number of totals that are not above the experience is the level. With 0, 100 and 250, an
    // experience of 99 gives 1 and 100 gives 2. Where levels share a total, the highest of them
    // counts.
    const auto reached = static_cast<int>(std::ranges::upper_bound(XPToReachLevel, currentXP) - XPToReachLevel.begin());
    return levelCap < 0 ? reached : std::min(reached, levelCap);
}

int XPTableData::GetMaxLevelWithCurrentInventory(int currentXP, int softCurrency, int maxLevel) const {
    // Each step compares the whole distance from the present experience, so the currency is not
    // reduced on the way. With totals 0, 100 and 250, 40 experience and 60 currency reach level 2;
    // level 3 would take 210.
    int level = GetCurrentLevel(currentXP, maxLevel);
    while (level < maxLevel && GetXpToReachLevel(level + 1) - currentXP <= softCurrency) ++level;
    return level;
}

XPLevelData XPTableData::GetLevelData(int currentXP, int levelCap) const {
    // Holding the cap within the table means that Measure, which asks for the next level only
    // below the cap, finds that level there.
    const int cap = levelCap < 0 ? GetMaxLevel() : std::min(levelCap, GetMaxLevel());
    return XPLevelData::Measure(currentXP, GetCurrentLevel(currentXP, cap), cap,
                                [this](int level) { return GetXpToReachLevel(level); });
}

void XPTableDataManager::ParseRows(const JsonArray& jsonRows) {
    // The first row that is an object decides which tables exist. A column that appears only in
    // later rows is ignored.
    const auto firstRow = std::ranges::find_if(jsonRows, [](const JsonValue& row) { return row.is_object(); });
    if (firstRow == jsonRows.end()) return;
    for (const auto& column : firstRow->get_object()) {
        if (!IsTableColumn(column.key())) continue;
        auto table = std::make_unique<XPTableData>();
        // The id must be set before the levels are read, because ReadLevel uses it as the column's
        // key.
        table->ID = column.key();
        for (const JsonValue& row : jsonRows) ReadLevel(row, *table);
        AddToDatabase(std::move(table), firstRow->get_object());
    }
}
