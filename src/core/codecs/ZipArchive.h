#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// A zip file in memory, which may have come from anywhere. It is used by one thread at a time.
class ZipArchive {
public:
    /// The bytes of files, by their paths in the archive.
    using Files = std::map<std::string, std::string>;

    /// The most that all entries together may unpack to.
    static constexpr size_t largestContent = size_t{512} << 20;

    /// The same files always give the same bytes. Names are taken as they are.
    static std::string Pack(const Files& files);

    /// Throws for bytes that are no whole archive, for an entry whose path leads out of the archive's folder, and for
    /// content above `largestContent`.
    explicit ZipArchive(std::string bytes);
    ZipArchive(ZipArchive&&) noexcept;
    ZipArchive& operator=(ZipArchive&&) noexcept;
    ~ZipArchive();

    /// The paths of all files, sorted. Folders are not listed.
    const std::vector<std::string>& GetNames() const { return names; }
    bool Contains(std::string_view name) const;
    /// None when there is no such file. Throws if its bytes are damaged.
    std::optional<std::string> Read(std::string_view name) const;
    /// Reads every file, and throws at the first one that is damaged.
    void Verify() const;

private:
    struct Opened;

    std::unique_ptr<Opened> opened;
    std::vector<std::string> names;
};
