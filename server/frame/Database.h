#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "core/util/Strings.h"

struct sqlite3;
struct sqlite3_stmt;

/// The server's SQLite file. Values reach a statement through its "?" places only. Every failure throws.
class Database {
public:
    using Values = std::initializer_list<std::variant<int64_t, std::string_view>>;
    /// A row's columns as texts; NULL reads as an empty one.
    using Row = std::vector<std::string>;

    /// Makes the file if need be, and the tables of all `SCHEMA` lines.
    explicit Database(const std::filesystem::path& file);

    /// A statement is prepared once and kept, so `sql` must be a fixed text.
    std::vector<Row> Run(const char* sql, Values values = {});
    /// The first column of the first row; none without a row.
    std::optional<std::string> Find(const char* sql, Values values = {});
    /// The id of the row that was inserted last.
    int64_t GetLastRowId() const;
    /// Grows with each row that is inserted, changed or deleted, also if that is undone later.
    int64_t GetChangeCount() const;
    /// All that `work` changes is kept, or none of it if it throws. Transactions may nest.
    void Transact(const std::function<void()>& work);

    static bool AddSchema(const char* sql);

private:
    sqlite3_stmt* Prepare(const char* sql);
    void Check(int status) const;

    std::unique_ptr<sqlite3, int (*)(sqlite3*)> connection;
    StringMap<std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)>> statements;
};

/// Declares a feature's tables and indexes, each with "IF NOT EXISTS". Most state needs no table: see
/// `Call::State`.
#define SCHEMA(sql) SCHEMA_NUMBERED(__COUNTER__, sql)
#define SCHEMA_NUMBERED(number, sql) SCHEMA_NAMED(number, sql)
#define SCHEMA_NAMED(number, sql) [[maybe_unused]] static const bool schema##number##IsKnown = Database::AddSchema(sql)
