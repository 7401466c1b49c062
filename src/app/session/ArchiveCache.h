#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "core/codecs/ZipArchive.h"

/// The copy of one content archive in the user's folder, with the entity tag that the server gave it. Whenever the
/// program dies, what is left is a whole archive with its own tag, or no tag.
class ArchiveCache {
public:
    struct Copy {
        ZipArchive archive;
        std::string entityTag;
    };

    /// `assetName` is the archive's name at the server. All languages share one file.
    explicit ArchiveCache(std::string assetName);

    /// None unless the copy is whole and is of this asset. A damaged one is deleted.
    std::optional<Copy> Open() const;
    /// Throws for bytes that are no sound archive, and then keeps the old copy. A disk that takes no file costs only
    /// the next start's download.
    ZipArchive Store(std::string bytes, std::string_view entityTag) const;
    void Delete() const;

private:
    std::string assetName;
    std::filesystem::path archiveFile;
    std::filesystem::path tagFile;
};
