#include "resources/bundles/BundleCache.h"

#include <algorithm>

#include "core/codecs/Md5.h"
#include "engine/base/Log.h"
#include "engine/files/AtomicFile.h"
#include "engine/files/ReadFile.h"
#include "resources/bundles/protocol/BundleFormat.h"

namespace fs = std::filesystem;

namespace {

void Write(const fs::path& file, std::string_view bytes) {
    if (!WriteFileAtomically(file, bytes)) Throw("{} cannot be written", file.filename().string());
}

uintmax_t MeasureFolder(const fs::path& folder) {
    uintmax_t bytes = 0;
    std::error_code ignored;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder, ignored)) {
        if (entry.is_regular_file(ignored)) bytes += entry.file_size(ignored);
    }
    return bytes;
}

}  // namespace

std::optional<BundleCache::Entry> BundleCache::Find(const std::string& digest) const {
    const fs::path bundle = folder / digest;
    const std::optional<std::string> index = ReadWholeFile(bundle / BundleFormat::indexName);
    if (!index) return std::nullopt;

    Entry entry{.root = bundle / BundleFormat::assetFolder};
    try {
        entry.assets = BundleFormat::ReadIndex(*index);
    } catch (const std::exception& error) {
        Log::Warning("The cached bundle {} is damaged: {}", digest, error.what());
        return std::nullopt;
    }
    std::error_code ignored;
    const auto isThere = [&](const std::string& asset) { return fs::is_regular_file(entry.root / asset, ignored); };
    if (!std::ranges::all_of(entry.assets, isThere)) return std::nullopt;

    fs::last_write_time(bundle, fs::file_time_type::clock::now(), ignored);  // `Trim` goes by this time
    return entry;
}

BundleCache::Entry BundleCache::Store(const std::string& digest, std::string bundle) const {
    if (Md5Sum(bundle) != digest) Throw("The bundle is not the one that the manifest lists");
    const BundleFormat::AssetFiles assets = BundleFormat::Unpack(std::move(bundle));

    Entry entry{.root = folder / digest / BundleFormat::assetFolder};
    for (const auto& [path, bytes] : assets) {
        Write(entry.root / path, bytes);
        entry.assets.push_back(path);
    }
    Write(folder / digest / BundleFormat::indexName, BundleFormat::WriteIndex(assets));
    return entry;
}

void BundleCache::Clear() const {
    std::error_code ignored;
    fs::remove_all(folder, ignored);
}

void BundleCache::Trim(uintmax_t byteLimit) const {
    std::error_code ignored;
    std::vector<std::pair<fs::file_time_type, fs::path>> bundles;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder, ignored))
        bundles.emplace_back(entry.last_write_time(ignored), entry.path());
    std::ranges::sort(bundles, std::greater());

    uintmax_t bytes = 0;
    for (const auto& [lastUse, bundle] : bundles) {
        bytes += MeasureFolder(bundle);
        if (bytes > byteLimit) fs::remove_all(bundle, ignored);
    }
}
