#pragma once

#include <filesystem>

class Database;

/// The database file of a server's folder. When the last game has gone, the server copies it, and a start that finds it
/// damaged puts that copy in its place.
class StateFile {
public:
    enum class Condition { Sound, Restored, Lost };

    explicit StateFile(const std::filesystem::path& folder);

    const std::filesystem::path& GetPath() const { return file; }
    /// Call it before the database is opened. A damaged file is set aside, never deleted. A missing one is sound:
    /// whoever deletes it wants a new world.
    Condition Mend() const;
    /// Brings everything into the file itself, and copies it if it is sound.
    void Copy(Database& db) const;

private:
    std::filesystem::path file;
    std::filesystem::path copy;
};
