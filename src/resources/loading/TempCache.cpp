/*
 * Each operation turns a name into a path below one cache folder through Locate, which gives an
 * empty path for a name that leads outside. Reading and purging then see no regular file there and
 * stop, while saving tests for the empty path itself.
 */
#include "resources/loading/TempCache.h"

#include "engine/files/Assets.h"
#include "engine/files/AtomicFile.h"
#include "engine/files/ReadFile.h"
#include "engine/storage/UserFolder.h"

namespace fs = std::filesystem;

namespace {

fs::path GetFolder() {
    return UserFolder::Locate("cache/temporary");
}

/// Empty for a name that leads out of the cache.
fs::path Locate(std::string_view name) {
    return Assets::StaysInsideRoot(name) ? GetFolder() / name : fs::path();
}

}  // namespace

bool TempCache::DoesTempCacheDataExist(std::string_view name) {
    std::error_code ignored;
    return fs::is_regular_file(Locate(name), ignored);
}

std::optional<std::string> TempCache::LoadTempCacheData(std::string_view name) {
    return DoesTempCacheDataExist(name) ? ReadWholeFile(Locate(name)) : std::nullopt;
}

void TempCache::SaveTempCacheData(std::string_view name, std::string_view bytes) {
    if (const fs::path file = Locate(name); !file.empty()) std::ignore = WriteFileAtomically(file, bytes);
}

void TempCache::PurgeTempCacheData(std::string_view name) {
    std::error_code ignored;
    if (DoesTempCacheDataExist(name)) fs::remove(Locate(name), ignored);
}

void TempCache::PurgeAllTempCacheData() {
    std::error_code ignored;
    // With the error code, a missing folder gives an empty range instead of an exception.
    for (const fs::path& file : fs::directory_iterator(GetFolder(), ignored)) {
        // Locate adds the folder again, so only the bare file name is passed on.
        PurgeTempCacheData(file.filename().string());
    }
}
