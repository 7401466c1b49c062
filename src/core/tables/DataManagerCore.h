#pragma once

#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

#include "core/tables/LoadableData.h"
#include "core/util/Strings.h"

class TableSource;

/// Tables load stage by stage, and within a stage after their dependencies.
enum class TableStage {
    /// Decides which of the other tables are wanted.
    FeatureGates,
    /// What any row may read without naming it as a dependency: texts and tuning values.
    Early,
    Main,
};

struct TableOptions {
    /// The game cannot start without it. Any other table may be missing, and then stays empty.
    bool required = false;
    TableStage stage = TableStage::Main;
};

/// A table as a whole could not be loaded. The message is the one that the player is shown.
class TableError : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// What all tables share, whatever their rows: the file, the dependencies, loading, the index and unloading.
/// Tables derive from `DataManager`, which adds the row type.
class DataManagerCore {
public:
    DataManagerCore(const DataManagerCore&) = delete;
    DataManagerCore& operator=(const DataManagerCore&) = delete;
    virtual ~DataManagerCore();

    /// Every table that has been made, on the load list or not.
    static const std::vector<DataManagerCore*>& GetAll();

    const std::string& GetFileName() const { return fileName; }
    /// "Blueprints/db_Gems.json"
    std::string GetFilePath() const;
    /// "Gems"
    std::string GetName() const;
    TableStage GetStage() const { return options.stage; }
    const std::vector<DataManagerCore*>& GetDependencies() const { return dependencies; }
    /// For the constructor: `table` is loaded before this one.
    void AddDependency(DataManagerCore& table) { dependencies.push_back(&table); }
    /// Asked once the feature gates are in. A table that is not wanted loads only as another's dependency.
    virtual bool IsWanted() const { return true; }

    bool IsLoaded() const { return loaded; }
    bool ContainsKey(std::string_view id) const { return FindRow(id) != nullptr; }

    /// Throws `TableError` for a broken file, and for a missing one that is required.
    void Load(const TableSource& source);
    /// Replaces the rows by those of a JSON array. Throws `TableError` and leaves the table empty when that fails.
    void LoadText(std::string_view json);
    void Unload();

protected:
    DataManagerCore(std::string fileName, TableOptions options);

    virtual void ParseRows(const JsonArray& rows) = 0;
    /// Runs once all rows are in.
    virtual void PostLoad() {}
    /// Forget here whatever was derived from the rows.
    virtual void OnUnload() {}

    /// For a row that reads itself before it is in the table, and may have to name its file.
    void SetParentOf(LoadableData& row) const { row.parent = this; }

    /// Hands each row to `read`. A row at which it throws is reported with file, position and reason.
    void ForEachRow(const JsonArray& rows, const std::function<void(const JsonObject&)>& read) const;

private:
    template <class Manager, class Row>
    friend class DataManager;
    friend class Tables;

    virtual void ForgetRows() = 0;
    /// Logs an error if another table, while it loads, reads this one before its turn.
    void CheckRead() const {
        if (isWaiting) ReportEarlyRead();
    }
    void ReportEarlyRead() const;
    [[noreturn]] void Fail(const std::exception& reason);
    /// Takes the row over and indexes it, unless its id is empty or taken. `onIndexed` may still refuse it by throwing.
    void Adopt(std::unique_ptr<LoadableData> row, const std::function<void()>& onIndexed);
    const LoadableData* FindRow(std::string_view id) const;
    const LoadableData* RequireRow(std::string_view id) const;

    std::string fileName;
    TableOptions options;
    std::vector<DataManagerCore*> dependencies;
    bool loaded = false;
    /// It is on the list of a load that has not come to it yet.
    mutable bool isWaiting = false;
    StringMap<const LoadableData*> index;
    std::vector<std::unique_ptr<LoadableData>> ownedRows;
    /// An app reload unloads the tables while screens and the profile still point at rows, so those of the last
    /// load stay in memory until the next unload.
    std::vector<std::unique_ptr<LoadableData>> retiredRows;
};
