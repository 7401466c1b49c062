#include "core/codecs/Md5.h"
#include "core/json/Json.h"
#include "engine/base/Log.h"
#include "engine/files/ReadFile.h"
#include "resources/bundles/protocol/BundleFormat.h"
#include "server/content/Files.h"

// Serves content/bundles/ below "/files/bundles/". docs/resources.md describes the folders.

namespace fs = std::filesystem;

namespace {

/// A bundle's digest tells a client that it has changed, so the folders need no more than this one number.
constexpr int changeList = 1;

/// Which files a bundle is packed from.
struct BundleSource {
    fs::path root;
    std::vector<fs::path> files;
};
using Family = std::map<std::string, BundleSource>;

std::vector<fs::path> ListFiles(const fs::path& folder) {
    std::vector<fs::path> files;
    std::error_code isAbsent;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder, isAbsent)) {
        if (entry.is_regular_file()) files.push_back(entry.path().lexically_relative(folder));
    }
    return files;
}

/// Each file is a bundle of its own. One named "low_..." joins its namesake in the bundle for weak devices.
Family ListLooseFiles(const fs::path& folder) {
    Family family;
    for (const fs::path& file : ListFiles(folder)) {
        const std::string name = file.filename();
        const bool isLowVariant = name.starts_with("low_");
        const fs::path namesake = file.parent_path() / (isLowVariant ? name.substr(4) : name);
        const std::string resource = BundleFormat::GetResourcePath(namesake.string());
        for (const std::string_view variant : {"high", "low"}) {
            if (isLowVariant && variant == "high") continue;
            BundleSource& bundle = family[BundleFormat::GetOnDemandLooseAssetBundleName(resource, variant)];
            bundle.root = folder;
            bundle.files.push_back(file);
        }
    }
    return family;
}

/// The folder "odb/<kind>/<name>" is the package of that name.
Family ListPackages(const fs::path& folder) {
    Family family;
    for (const fs::path& file : ListFiles(folder)) {
        if (std::distance(file.begin(), file.end()) < 3) continue;
        const fs::path package = *file.begin() / *std::next(file.begin());
        BundleSource& bundle = family["odb/" + ToLower(package.string())];
        bundle.root = folder / package;
        bundle.files.push_back(file.lexically_relative(package));
    }
    return family;
}

std::string PackBundle(const BundleSource& bundle) {
    BundleFormat::AssetFiles assets;
    for (const fs::path& file : bundle.files) {
        std::optional<std::string> bytes = ReadWholeFile(bundle.root / file);
        if (!bytes) Throw("{} cannot be read", (bundle.root / file).string());
        assets[file] = std::move(*bytes);
    }
    return BundleFormat::Pack(assets);
}

/// `folder` is where the family is served, and `name` is its manifest's or one of its bundles'.
std::optional<std::string> PackFromFamily(Files& files, const Family& family, const std::string& folder,
                                          const std::string& name) {
    if (const auto bundle = family.find(name); bundle != family.end()) return PackBundle(bundle->second);
    if (name != BundleFormat::manifestName) return std::nullopt;

    BundleFormat::Manifest manifest;
    for (const auto& [bundleName, source] : family)
        manifest[bundleName] = Md5Sum(files.Find("bundles/" + folder + bundleName)->bytes);
    return BundleFormat::PackManifest(manifest);
}

std::string WriteVersionFile() {
    return WriteJson(JsonObject{{"odl_url_base", "odl"},
                                {"odl_change_list", changeList},
                                {"odb_url_base", "odb"},
                                {"odb_change_list", changeList},
                                {"device_list_url_base", "devices"},
                                {"device_list_change_list", std::to_string(changeList)}});
}

std::optional<std::string> PackBundleFile(Files& files, const std::string& name) {
    const fs::path content = files.contentFolder / "bundles";
    const std::string looseFolder = fmt::format("odl/{}/{}", changeList, BundleFormat::platformFolder);
    const std::string packageFolder = fmt::format("odb/{}/{}", changeList, BundleFormat::platformFolder);

    if (name == "gr_ODL_version.json") return WriteVersionFile();
    if (name == fmt::format("devices/{}/{}", changeList, BundleFormat::deviceListName))
        return ReadWholeFile(content / BundleFormat::deviceListName).value_or("[]");
    if (name.starts_with(looseFolder))
        return PackFromFamily(files, ListLooseFiles(content / "loose"), looseFolder, name.substr(looseFolder.size()));
    if (name.starts_with(packageFolder))
        return PackFromFamily(files, ListPackages(content / "odb"), packageFolder, name.substr(packageFolder.size()));
    return std::nullopt;
}

}  // namespace

FILE_FOLDER("bundles", PackBundleFile);
