/*
 * Keeps a downloaded archive on disk as two files: the zip, and a tag file with the asset's name
 * on its first line and the entity tag after it. The tag vouches for the zip, so it is written
 * last and removed first, and Open accepts nothing without it.
 */
#include "app/session/ArchiveCache.h"

#include "engine/base/Log.h"
#include "engine/files/AtomicFile.h"
#include "engine/files/ReadFile.h"
#include "engine/storage/UserFolder.h"

namespace {

// A variant's id comes from the segmentation service, so it must not be able to name another folder.
std::string GetFileStem(std::string assetName) {
    // Storing one language therefore replaces another, and the name in the tag file tells whose
    // texts are there.
    if (assetName.starts_with("localization_")) return "localization";
    std::ranges::replace_if(
        assetName, [](unsigned char letter) { return !std::isalnum(letter) && letter != '-'; }, '_');
    return assetName;
}

ZipArchive OpenVerified(std::string bytes) {
    ZipArchive archive(std::move(bytes));
    archive.Verify();
    return archive;
}

}  // namespace

ArchiveCache::ArchiveCache(std::string name)
    : assetName(std::move(name)),
      archiveFile(UserFolder::Locate("archives/" + GetFileStem(assetName) + ".zip")),
      tagFile(archiveFile.string() + ".tag") {}

std::optional<ArchiveCache::Copy> ArchiveCache::Open() const {
    const std::string owner = assetName + "\n";
    const std::optional<std::string> tag = ReadWholeFile(tagFile);
    // For the asset `levels`, a tag file of "levels\nabc" passes and yields the tag "abc".
    if (!tag || !tag->starts_with(owner)) return std::nullopt;
    try {
        return Copy{OpenVerified(ReadWholeFile(archiveFile).value_or("")), tag->substr(owner.size())};
    } catch (const std::runtime_error& error) {
        Log::Warning("The cached archive {} is deleted. {}", assetName, error.what());
        Delete();
        return std::nullopt;
    }
}

ZipArchive ArchiveCache::Store(std::string bytes, std::string_view entityTag) const {
    // Checked before Delete, so bytes that throw here leave the old pair untouched. The bytes are
    // copied because they are written to disk below.
    ZipArchive archive = OpenVerified(bytes);
    Delete();
    if (!WriteFileAtomically(archiveFile, bytes) ||
        !WriteFileAtomically(tagFile, fmt::format("{}\n{}", assetName, entityTag))) {
        Delete();
    }
    return archive;
}

void ArchiveCache::Delete() const {
    std::error_code absent;
    std::filesystem::remove(tagFile, absent);
    std::filesystem::remove(archiveFile, absent);
}
