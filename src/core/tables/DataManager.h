#pragma once

#include <algorithm>
#include <iterator>

#include "core/tables/DataManagerCore.h"
#include "core/tables/Tables.h"

/// Passed to `GetData` by a caller who can do without the row.
inline constexpr struct AllowNullTag {
} AllowNull;

/// A table of the game's static data: the rows of one file, in file order and by id. `Manager` is the deriving
/// class. It names its file and dependencies in its constructor and joins the load list with `TABLE(Manager);`.
template <class Manager, class Row>
class DataManager : public DataManagerCore {
public:
    static Manager& Instance() {
        static Manager instance;
        return instance;
    }

    /// The first row with that id. Throws `std::invalid_argument` when there is none.
    const Row* GetData(std::string_view id) const { return static_cast<const Row*>(RequireRow(id)); }
    const Row* GetData(std::string_view id, AllowNullTag) const { return static_cast<const Row*>(FindRow(id)); }
    /// None outside the table.
    const Row* GetData(int position) const {
        return position >= 0 && position < GetDataCount() ? rows[position] : nullptr;
    }
    /// -1 for a row that is not in the table.
    int GetIndex(const Row* row) const {
        const auto found = std::find(rows.begin(), rows.end(), row);
        return found == rows.end() ? -1 : static_cast<int>(found - rows.begin());
    }

    /// Every row, also those without an id or with a repeated one.
    const std::vector<const Row*>& GetDatabase() const {
        CheckRead();
        return rows;
    }
    int GetDataCount() const { return static_cast<int>(GetDatabase().size()); }

    template <std::predicate<const Row&> Match>
    const Row* Find(Match match) const {
        for (const Row* row : GetDatabase()) {
            if (match(*row)) return row;
        }
        return nullptr;
    }

    template <std::predicate<const Row&> Match>
    std::vector<const Row*> FindAll(Match match) const {
        std::vector<const Row*> found;
        for (const Row* row : GetDatabase()) {
            if (match(*row)) found.push_back(row);
        }
        return found;
    }

protected:
    explicit DataManager(std::string fileName, TableOptions options = {})
        : DataManagerCore(std::move(fileName), options) {}

    /// A table whose rows are of a class derived from `Row` makes them here.
    virtual std::unique_ptr<Row> CreateRow() const { return std::make_unique<Row>(); }
    /// Runs once for each distinct id.
    virtual void OnDataAdded(Row& /*row*/, const JsonObject& /*json*/) {}

    void ParseRows(const JsonArray& jsonRows) override {
        ForEachRow(jsonRows, [this](const JsonObject& json) {
            std::unique_ptr<Row> row = CreateRow();
            SetParentOf(*row);
            row->Populate(json);
            AddToDatabase(std::move(row), json);
        });
    }

    /// For a table that builds its rows itself in `ParseRows`.
    void AddToDatabase(std::unique_ptr<Row> row, const JsonObject& json) {
        Row& added = *row;
        const auto announce = [&] { OnDataAdded(added, json); };
        Adopt(std::move(row), std::cref(announce));
        rows.push_back(&added);
    }

    /// Only its own table may change a row, to link it to others in `PostLoad`.
    static Row& Edit(const Row* row) { return *const_cast<Row*>(row); }

private:
    void ForgetRows() final { rows.clear(); }

    std::vector<const Row*> rows;
};

/// The row of a table that reads its JSON itself in `ParseRows` and keeps no rows.
class DummyData : public LoadableData {
public:
    void Populate(const JsonObject&) override {}
};
