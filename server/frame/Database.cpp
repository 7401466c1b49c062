/*
 * Runs SQL on one SQLite connection and returns rows as texts. Schemas are collected before any
 * connection exists, and the constructor executes them in one transaction, after the settings.
 * `Run` binds, steps and resets a kept statement; `Find` and `Transact` are built on it. A bad
 * status becomes an exception with the connection's latest message.
 */
#include "server/frame/Database.h"

#include <sqlite3.h>

#include "engine/base/Log.h"

namespace {

// With a write-ahead log, a commit survives the end of the process without waiting for the disk. A power cut may cost
// the last commits, but never leaves half of one.
constexpr char settings[] = "PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA temp_store = MEMORY";

// Made at first use, so `SCHEMA` lines of other sources can register during static initialization,
// in whatever order.
std::vector<const char*>& GetSchemas() {
    static std::vector<const char*> schemas;
    return schemas;
}

int Bind(sqlite3_stmt* statement, int place, int64_t number) {
    return sqlite3_bind_int64(statement, place, number);
}

int Bind(sqlite3_stmt* statement, int place, std::string_view text) {
    // SQLite keeps the pointer and does not copy, so the text must live until `Run` has finished
    // stepping. An empty view may point to null, which would be bound as NULL instead of an empty
    // text.
    return sqlite3_bind_text64(statement, place, text.empty() ? "" : text.data(), text.size(), SQLITE_STATIC,
                               SQLITE_UTF8);
}

Database::Row ReadRow(sqlite3_stmt* statement) {
    Database::Row row;
    for (int column = 0; column < sqlite3_column_count(statement); ++column) {
        const char* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
        row.emplace_back(text ? text : "", sqlite3_column_bytes(statement, column));
    }
    return row;
}

}  // namespace

Database::Database(const std::filesystem::path& file) : connection(nullptr, sqlite3_close) {
    sqlite3* opened = nullptr;
    constexpr int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX;
    const int status = sqlite3_open_v2(file.c_str(), &opened, flags, nullptr);
    // Owned before the check: SQLite usually gives a handle even if opening fails. `Check` reads
    // its message, and it still must be closed.
    connection.reset(opened);
    Check(status);
    Check(sqlite3_exec(opened, settings, nullptr, nullptr, nullptr));
    Transact([&] {
        for (const char* schema : GetSchemas()) Check(sqlite3_exec(opened, schema, nullptr, nullptr, nullptr));
    });
}

std::vector<Database::Row> Database::Run(const char* sql, Values values) {
    // Resets the statement on each way out, also on a throw. Otherwise it could keep a transaction
    // open and refuse new values.
    const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> running(Prepare(sql), sqlite3_reset);
    if (std::ssize(values) != sqlite3_bind_parameter_count(running.get())) Throw("Wrong number of values for {}", sql);
    int place = 0;
    for (const auto& value : values) {
        Check(std::visit([&](auto bound) { return Bind(running.get(), ++place, bound); }, value));
    }

    std::vector<Row> rows;
    int status = 0;
    while ((status = sqlite3_step(running.get())) == SQLITE_ROW) rows.push_back(ReadRow(running.get()));
    if (status != SQLITE_DONE) Check(status);
    return rows;
}

std::optional<std::string> Database::Find(const char* sql, Values values) {
    std::vector<Row> rows = Run(sql, values);
    return rows.empty() ? std::nullopt : std::optional(std::move(rows[0].at(0)));
}

int64_t Database::GetLastRowId() const {
    return sqlite3_last_insert_rowid(connection.get());
}

int64_t Database::GetChangeCount() const {
    return sqlite3_total_changes64(connection.get());
}

// Nested calls share the savepoint's name, since SQLite picks the innermost one. Only the
// outermost `RELEASE` commits.
void Database::Transact(const std::function<void()>& work) {
    Run("SAVEPOINT work");
    try {
        work();
        Run("RELEASE work");
    } catch (...) {
        // After some failures, such as a full disk, SQLite has rolled everything back by itself.
        if (!sqlite3_get_autocommit(connection.get())) {
            Run("ROLLBACK TO work");
            // `ROLLBACK TO` undoes the changes but leaves the savepoint open, so it is released
            // too.
            Run("RELEASE work");
        }
        throw;
    }
}

bool Database::AddSchema(const char* sql) {
    GetSchemas().push_back(sql);
    return true;
}

sqlite3_stmt* Database::Prepare(const char* sql) {
    if (const auto kept = statements.find(std::string_view(sql)); kept != statements.end()) return kept->second.get();
    sqlite3_stmt* statement = nullptr;
    // This compiles just the first statement of `sql`; scripts with several go through
    // `sqlite3_exec`.
    Check(sqlite3_prepare_v2(connection.get(), sql, -1, &statement, nullptr));
    statements.try_emplace(sql, statement, sqlite3_finalize);
    return statement;
}

void Database::Check(int status) const {
    if (status != SQLITE_OK) Throw("The database failed: {}", sqlite3_errmsg(connection.get()));
}
