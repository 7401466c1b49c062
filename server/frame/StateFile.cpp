#include "server/frame/StateFile.h"

#include <sqlite3.h>

#include "engine/base/Log.h"
#include "server/frame/Database.h"

namespace fs = std::filesystem;

namespace {

/// Other failures, such as a full disk, are no damage: the start then fails and says so.
bool IsDamaged(const fs::path& file) {
    sqlite3* opened = nullptr;
    int status = sqlite3_open_v2(file.c_str(), &opened, SQLITE_OPEN_READWRITE, nullptr);
    const std::unique_ptr<sqlite3, int (*)(sqlite3*)> connection(opened, sqlite3_close);
    std::string finding = "ok";
    const auto note = [](void* text, int, char** columns, char**) {
        *static_cast<std::string*>(text) = columns[0];
        return 0;
    };
    if (status == SQLITE_OK) status = sqlite3_exec(opened, "PRAGMA quick_check(1)", note, &finding, nullptr);
    return finding != "ok" || status == SQLITE_CORRUPT || status == SQLITE_NOTADB;
}

void SetAside(const fs::path& file, std::initializer_list<const char*> parts) {
    for (const char* part : parts) {
        std::error_code absent;
        fs::rename(file.string() + part, file.string() + ".damaged" + part, absent);
    }
}

/// Whenever this is cut short, there still is a file, so the next start does not begin a new world.
void Replace(const fs::path& file, const fs::path& copy) {
    const fs::path draft = file.string() + ".draft";
    fs::copy_file(copy, draft, fs::copy_options::overwrite_existing);
    fs::copy_file(file, file.string() + ".damaged", fs::copy_options::overwrite_existing);
    // They belong to the damaged file, and would spoil the other one.
    SetAside(file, {"-wal", "-shm"});
    fs::rename(draft, file);
}

}  // namespace

StateFile::StateFile(const fs::path& folder) : file(folder / "state.sqlite"), copy(folder / "state.copy.sqlite") {}

StateFile::Condition StateFile::Mend() const {
    const bool hasCopy = fs::exists(copy);
    if (!fs::exists(file)) return Condition::Sound;
    // An empty file without a copy is what a first start leaves that was cut short.
    if (fs::is_empty(file) ? !hasCopy : !IsDamaged(file)) return Condition::Sound;

    const bool isReplaced = hasCopy && !IsDamaged(copy);
    Log::Warning("{} is damaged and set aside; {}", file.string(),
                 isReplaced ? "the copy replaces it" : "there is no sound copy");
    if (isReplaced) {
        Replace(file, copy);
        return Condition::Restored;
    }
    SetAside(file, {"", "-wal", "-shm"});
    return Condition::Lost;
}

void StateFile::Copy(Database& db) const {
    db.Run("PRAGMA wal_checkpoint(TRUNCATE)");
    if (db.Find("PRAGMA quick_check(1)") != "ok") return;
    const fs::path draft = copy.string() + ".draft";
    fs::remove(draft);
    db.Run("VACUUM INTO ?", {draft.native()});
    fs::rename(draft, copy);
}
