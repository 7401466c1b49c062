#pragma once

#include <optional>
#include <string>
#include <string_view>

/// Files that save a download but may be lost at any time, such as manifests. Nothing here fails: what cannot be
/// done has no effect. A name may hold folders, but cannot lead out of the cache.
class TempCache {
public:
    static bool DoesTempCacheDataExist(std::string_view name);
    static std::optional<std::string> LoadTempCacheData(std::string_view name);
    static void SaveTempCacheData(std::string_view name, std::string_view bytes);
    static void PurgeTempCacheData(std::string_view name);
    /// Spares what lies in folders.
    static void PurgeAllTempCacheData();
};
