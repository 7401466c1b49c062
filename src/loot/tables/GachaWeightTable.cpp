/*
 * Builds the weighted reward tables and the pools they refer to, and derives the lists that can be
 * displayed. A weight table is spread over many rows, so ParseRows gathers them in
 * TablesInProgress and passes the tables to the database only after the last row. AddEntry files
 * each line as an item or as a pool. CompleteInitialization then copies the pools' items, so the
 * pools must be loaded before the weight tables are completed.
 */
#include "loot/tables/GachaWeightTable.h"

#include "engine/base/Log.h"

TABLE(GachaWeightDataManager);
TABLE(GachaPoolDataManager);

namespace {

constexpr int topRewardCount = 10;
constexpr int noPriority = -1;
constexpr std::string_view prioritySuffix = "_Priority";

/// The tables of a file while it is read, in the order of their first mention.
class TablesInProgress {
public:
    GachaWeightTable& FindOrAdd(std::string_view id) {
        // A new id is given the index that its table is about to take, so the third id gets 2.
        // Tables are held by pointer, which keeps returned references valid while the vector
        // grows.
        const auto [found, isNew] = positions.try_emplace(std::string(id), tables.size());
        if (isNew) tables.emplace_back(std::make_unique<GachaWeightTable>())->ID = id;
        return *tables[found->second];
    }

    std::vector<std::unique_ptr<GachaWeightTable>> tables;

private:
    StringMap<size_t> positions;
};

// Any column that is not excluded here counts as a table. A new descriptive column has to join the
// list, or its numbers would be read as weights.
bool IsTableColumn(std::string_view column) {
    constexpr std::string_view others[] = {"GachaID", "ItemID", "ItemType", "Amount", "DropLevel", "gate"};
    return std::ranges::find(others, column) == std::end(others) && !column.ends_with(prioritySuffix);
}

void ReadWeightRow(const JsonObject& row, TablesInProgress& tables) {
    const std::string itemId = QZUtils::LoadString(row, "ItemID", "");
    const int amount = QZUtils::LoadInt(row, "Amount", 0);
    bool isKnown = true;
    for (const auto& cell : row) {
        const std::string_view column = cell.key();
        // For example, a cell "A" of 5 with "A_Priority" of 2 puts the row's item into table A
        // with weight 5 and priority 2. A weight below 1 means that the table does not hold the
        // item.
        const int weight = IsTableColumn(column) ? QZUtils::LoadInt(row, column, 0) : 0;
        if (weight < 1) continue;
        const int priority = QZUtils::LoadInt(row, fmt::format("{}{}", column, prioritySuffix), noPriority);
        isKnown &= tables.FindOrAdd(column).AddEntry(itemId, amount, weight, priority);
    }
    // An unknown id is reported only if some column gives it a weight, since AddEntry is not
    // called otherwise. An empty id is passed over silently.
    if (!isKnown && !itemId.empty()) Throw("unknown id \"{}\"", itemId);
}

void ReadPool(const JsonObject& row, TablesInProgress& pools) {
    const std::string poolId = QZUtils::LoadString(row, "id", "");
    if (poolId.empty() || !row.contains("drops")) return;
    std::string unknownId;
    for (const JsonObject* drop : QZUtils::LoadList<const JsonObject*>(row, "drops")) {
        if (!drop) continue;
        const std::string poster = QZUtils::LoadString(*drop, "Poster", "");
        // If a drop names both a poster and a skin, the poster counts.
        const std::string itemId = poster.empty() ? QZUtils::LoadString(*drop, "Skin", "") : poster;
        const int weight = QZUtils::LoadInt(*drop, "weight", 0);
        if (weight < 1 || itemId.empty()) continue;
        // The error waits until the loop is done, so one unknown id does not keep the pool's other
        // drops out. The last unknown one is named.
        if (!pools.FindOrAdd(poolId).AddEntry(itemId, 1, weight, noPriority)) unknownId = itemId;
    }
    if (!unknownId.empty()) Throw("unknown id \"{}\"", unknownId);
}

}  // namespace

bool GachaWeightTable::AddEntry(std::string_view itemId, int amount, int weight, int priority) {
    std::optional<RewardEntry> entry = RewardEntry::TryMake(itemId, amount);
    if (!entry) return false;
    // An id that is accepted but has no item of its own is a pool. The line keeps a pointer to it,
    // so the pool has to outlive this table.
    if (!entry->HasItem()) {
        PoolEntries.push_back({GachaPoolDataManager::Instance().GetData(itemId), amount, weight});
        return true;
    }
    entry->Weight = weight;
    entry->Priority = priority;
    // A skin goes into both lists. The copy must come first, because the next line moves the entry
    // away.
    if (entry->ItemRewarded.Skin) WeightEntriesSkins.push_back(*entry);
    WeightEntries.push_back(std::move(*entry));
    return true;
}

void GachaWeightTable::CompleteInitialization() {
    TopRewards = GetTopRewards(topRewardCount);
    AllPossibleRewards = WeightEntries;
    for (auto line = PoolEntries.begin(); line != PoolEntries.end(); ++line) {
        // The search returns the first line with this pool, so a pool that stands on two lines
        // adds its items once.
        const bool isFirstMention = std::ranges::find(PoolEntries, line->pool, &PoolEntry::pool) == line;
        if (isFirstMention) std::ranges::copy(line->pool->WeightEntries, std::back_inserter(AllPossibleRewards));
    }
}

std::vector<RewardEntry> GachaWeightTable::GetTopRewards(int max) const {
    std::vector<RewardEntry> top = WeightEntries;
    const bool hasPriorities = std::ranges::any_of(top, [](const RewardEntry& entry) { return entry.Priority >= 0; });
    size_t count = std::max(max, 0);
    if (hasPriorities) {
        // As soon as one entry has a priority, those without one are left out, even if fewer than
        // the maximum remain.
        std::erase_if(top, [](const RewardEntry& entry) { return entry.Priority < 0; });
        std::ranges::stable_sort(top, std::greater(), &RewardEntry::Priority);
    } else {
        // The lowest weights come first. With weights 1, 2, 2, 5 and a maximum of 2, the third
        // entry ties with the second, so the count grows to 3. The test for a count above 0
        // protects the look at the entry before.
        std::ranges::stable_sort(top, {}, &RewardEntry::Weight);
        while (count > 0 && count < top.size() && top[count].Weight == top[count - 1].Weight) ++count;
    }
    // Resizing to a count beyond the size would append blank entries.
    top.resize(std::min(count, top.size()));
    return top;
}

GachaWeightDataManager::GachaWeightDataManager() : DataManager("db_GachaWeights.json") {
    AddRewardTables(*this);
}

void GachaWeightDataManager::ParseRows(const JsonArray& jsonRows) {
    TablesInProgress read;
    ForEachRow(jsonRows, [&](const JsonObject& row) { ReadWeightRow(row, read); });
    for (std::unique_ptr<GachaWeightTable>& table : read.tables) {
        // The lists are filled before the table is handed over, since the pointer is given away in
        // the next line.
        table->CompleteInitialization();
        AddToDatabase(std::move(table), {});
    }
}

GachaPoolDataManager::GachaPoolDataManager() : DataManager("db_GachaPoolsV2.json") {
    AddItemTables(*this);
}

void GachaPoolDataManager::ParseRows(const JsonArray& jsonRows) {
    TablesInProgress read;
    ForEachRow(jsonRows, [&](const JsonObject& row) { ReadPool(row, read); });
    for (std::unique_ptr<GachaWeightTable>& pool : read.tables) AddToDatabase(std::move(pool), {});
}
