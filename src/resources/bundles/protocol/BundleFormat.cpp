#include "resources/bundles/protocol/BundleFormat.h"

#include <algorithm>

#include "core/codecs/ZipArchive.h"
#include "core/json/FieldReaders.h"
#include "core/util/Strings.h"
#include "engine/base/Log.h"
#include "engine/files/Assets.h"

namespace BundleFormat {

namespace {

const std::string manifestAsset = "AssetBundleManifest";

JsonObject ParseObject(std::string_view text, std::string_view what) {
    std::optional<JsonValue> parsed = ParseJson(text);
    if (!parsed || !parsed->is_object()) Throw("The {} is not a JSON object", what);
    return std::move(parsed->get_object());
}

std::string ReadEntry(const ZipArchive& archive, std::string_view name) {
    std::optional<std::string> bytes = archive.Read(name);
    if (!bytes) Throw("The bundle lacks \"{}\"", name);
    return std::move(*bytes);
}

bool IsDigest(std::string_view text) {
    return text.size() == 32 && text.find_first_not_of("0123456789abcdef") == text.npos;
}

}  // namespace

std::string Pack(const AssetFiles& assets) {
    ZipArchive::Files entries{{std::string(indexName), WriteIndex(assets)}};
    for (const auto& [path, bytes] : assets) entries[std::string(assetFolder) + path] = bytes;
    return ZipArchive::Pack(entries);
}

AssetFiles Unpack(std::string bundle) {
    const ZipArchive archive(std::move(bundle));
    AssetFiles assets;
    for (const std::string& path : ReadIndex(ReadEntry(archive, indexName)))
        assets[path] = ReadEntry(archive, std::string(assetFolder) + path);
    return assets;
}

std::string WriteIndex(const AssetFiles& assets) {
    JsonArray paths;
    for (const auto& [path, bytes] : assets) paths.emplace_back(path);
    return WriteJson(JsonObject{{"assets", std::move(paths)}});
}

std::vector<std::string> ReadIndex(std::string_view index) {
    std::vector<std::string> paths = QZUtils::LoadList<std::string>(ParseObject(index, "bundle's index"), "assets");
    for (const std::string& path : paths) {
        if (path.empty() || !Assets::StaysInsideRoot(path)) Throw("The asset \"{}\" lies outside its bundle", path);
    }
    return paths;
}

std::string PackManifest(const Manifest& manifest) {
    return Pack({{manifestAsset, WriteJson(boost::json::value_from(manifest))}});
}

Manifest UnpackManifest(std::string bundle) {
    const JsonObject digests = ParseObject(Unpack(std::move(bundle))[manifestAsset], "manifest");
    Manifest manifest;
    for (const auto& entry : digests) {
        const std::string name(entry.key());
        // The digest becomes the name of a folder in the cache, so nothing else is taken for one.
        const std::string digest = entry.value().is_string() ? ToLower(entry.value().get_string()) : "";
        if (IsDigest(digest)) {
            manifest[name] = digest;
        } else {
            Log::Warning("The manifest has no MD5 digest for \"{}\"", name);
        }
    }
    return manifest;
}

std::string GetResourcePath(std::string_view assetPath) {
    const std::filesystem::path belowKind = assetPath.substr(assetPath.find('/') + 1);
    return ToLower((belowKind.parent_path() / belowKind.stem()).string());
}

std::string GetOnDemandLooseAssetBundleName(std::string_view resourcePath, std::string_view variant) {
    return ToLower(fmt::format("OnDemandLoose/{}.{}", resourcePath, variant));
}

}  // namespace BundleFormat
