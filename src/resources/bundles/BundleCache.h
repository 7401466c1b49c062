#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

/// The bundles that have been downloaded, each unpacked in a folder that is named after its digest. A bundle's index
/// is written last, so one that was stored in part reads as absent. Any thread may use a copy of the cache.
class BundleCache {
public:
    struct Entry {
        /// To be added as a root of `Assets`.
        std::filesystem::path root;
        std::vector<std::string> assets;
    };

    explicit BundleCache(std::filesystem::path folder) : folder(std::move(folder)) {}

    /// None unless the index and all the files that it lists are there.
    std::optional<Entry> Find(const std::string& digest) const;
    /// Throws if the bytes do not have that digest, are no bundle or cannot be written.
    Entry Store(const std::string& digest, std::string bundle) const;

    void Clear() const;
    /// Deletes the bundles that were used longest ago until the rest fit. None may be loaded meanwhile.
    void Trim(uintmax_t byteLimit) const;

private:
    std::filesystem::path folder;
};
