#pragma once

#include <filesystem>

/// A new, empty folder that is removed with all its files when this object ends.
class TemporaryFolder {
public:
    TemporaryFolder();
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;
    ~TemporaryFolder();

    const std::filesystem::path& GetPath() const { return path; }
    std::filesystem::path operator/(const std::filesystem::path& inside) const { return path / inside; }

private:
    std::filesystem::path path;
};
