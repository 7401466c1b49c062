/*
 * Carries a table through loading and unloading. `Load` fetches its text from a source, and
 * `LoadText` parses that into rows that the table owns and an index by id. A row that fails is
 * logged and skipped in `ForEachRow`, whereas a failure of the whole table ends in `Fail`, which
 * empties it and throws. Two pointers shared by all tables tell which table and which source are
 * being read.
 */
#include "core/tables/DataManagerCore.h"

#include "core/tables/TableSource.h"
#include "engine/base/Hold.h"
#include "engine/base/Log.h"

namespace {

// Made on first use, at the latest in a table's constructor, so the list outlives static tables,
// whose destructors still erase themselves from it.
std::vector<DataManagerCore*>& GetTables() {
    static std::vector<DataManagerCore*> tables;
    return tables;
}

/// The table whose rows are being read now.
const DataManagerCore* loading = nullptr;
const TableSource* loadingSource = nullptr;

/// The row's own id, for a reader who has to find it in the file.
std::string DescribeId(const JsonValue& row) {
    if (!row.is_object()) return {};
    for (const char* key : {"ID", "id"}) {
        if (const JsonValue* id = row.get_object().if_contains(key)) return fmt::format(" ({})", WriteJson(*id));
    }
    return {};
}

}  // namespace

const TableSource* TableSource::GetLoading() {
    return loadingSource;
}

DataManagerCore::DataManagerCore(std::string fileName, TableOptions options)
    : fileName(std::move(fileName)), options(options) {
    GetTables().push_back(this);
}

DataManagerCore::~DataManagerCore() {
    std::erase(GetTables(), this);
}

const std::vector<DataManagerCore*>& DataManagerCore::GetAll() {
    return GetTables();
}

std::string DataManagerCore::GetFilePath() const {
    return "Blueprints/" + fileName;
}

std::string DataManagerCore::GetName() const {
    return ReplaceAll(ReplaceAll(fileName, "db_", ""), ".json", "");
}

void DataManagerCore::Load(const TableSource& source) {
    // Cleared here too, because an optional table without text never reaches `LoadText` and would
    // go on counting as waiting.
    isWaiting = false;
    // Puts back the previous source rather than null, also when an exception leaves the function,
    // so loads may nest.
    const Hold turn([before = std::exchange(loadingSource, &source)] { loadingSource = before; });
    std::string text;
    try {
        text = source.ReadTable(fileName).value_or("");
    } catch (const std::exception& error) {
        Fail(error);
    }
    // A missing file and an empty one look alike here. An optional table is then left as it is; a
    // required one goes on, so that `LoadText` raises the error.
    if (!text.empty() || options.required) LoadText(text);
}

void DataManagerCore::LoadText(std::string_view json) {
    Unload();
    const Hold turn([before = std::exchange(loading, this)] { loading = before; });
    try {
        if (json.empty()) Throw("missing or empty");
        // Shared, so that a row may keep a copy of a piece of its JSON.
        const auto memory = boost::json::make_shared_resource<boost::json::monotonic_resource>(json.size());
        const JsonValue rows = ParseJsonOrThrow(json, memory);
        if (!rows.is_array()) Throw("not a JSON array");
        index.reserve(rows.get_array().size());
        ParseRows(rows.get_array());
        // Set before `PostLoad`, so the table already counts as loaded there. If `PostLoad`
        // throws, `Fail` unloads it and resets the flag.
        loaded = true;
        PostLoad();
    } catch (const std::exception& error) {
        Fail(error);
    }
}

void DataManagerCore::Fail(const std::exception& reason) {
    Unload();
    Log::Error("{}: {}", fileName, reason.what());
    throw TableError("Failed to Parse\n" + GetFilePath());
}

void DataManagerCore::ReportEarlyRead() const {
    // Outside a load nobody lacks a dependency, so the read passes silently and the table goes on
    // waiting.
    if (!loading) return;
    isWaiting = false;  // One report is enough for all rows.
    Log::Error("{} reads {} before that is loaded; add it as a dependency", loading->fileName, fileName);
}

void DataManagerCore::Unload() {
    loaded = isWaiting = false;
    ForgetRows();
    index.clear();
    // Loading after an unload unloads twice in a row. Without the check, the second pass would
    // replace the retired rows with an empty list and free them while others may still point at
    // them.
    if (!ownedRows.empty()) retiredRows = std::exchange(ownedRows, {});
    OnUnload();
}

void DataManagerCore::ForEachRow(const JsonArray& rows, const std::function<void(const JsonObject&)>& read) const {
    for (size_t position = 0; position < rows.size(); ++position) {
        const JsonValue& row = rows[position];
        try {
            if (!row.is_object()) Throw("not a JSON object");
            read(row.get_object());
        } catch (const std::exception& error) {
            // Positions count from 1: a failure in the third element with the ID "ruby" is logged
            // as row 3 ("ruby").
            Log::Error("{}, row {}{}: {}", fileName, position + 1, DescribeId(row), error.what());
        }
    }
}

void DataManagerCore::Adopt(std::unique_ptr<LoadableData> row, const std::function<void()>& onIndexed) {
    // The row lives on the heap, so pointers to it stay valid while the vector grows.
    LoadableData& adopted = *ownedRows.emplace_back(std::move(row));
    SetParentOf(adopted);
    // The first row with an id keeps it. A later one with the same id is owned but not indexed,
    // and `onIndexed` does not run for it.
    if (adopted.ID.empty() || !index.try_emplace(adopted.ID, &adopted).second) return;
    try {
        onIndexed();
    } catch (...) {
        // Frees the id of a refused row, so that a later row may still take it.
        index.erase(adopted.ID);
        throw;
    }
}

const LoadableData* DataManagerCore::FindRow(std::string_view id) const {
    CheckRead();
    const auto found = index.find(id);
    return found == index.end() ? nullptr : found->second;
}

const LoadableData* DataManagerCore::RequireRow(std::string_view id) const {
    if (const LoadableData* row = FindRow(id)) return row;
    throw std::invalid_argument(fmt::format("GetData({}) Invalid Id in {}", id, fileName));
}
