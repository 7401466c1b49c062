#include "downloads/VersionFile.h"

#include "core/json/FieldReaders.h"
#include "engine/base/Log.h"
#include "resources/bundles/protocol/BundleFormat.h"

namespace {

/// Joins "<family>_url_base" and "<family>_change_list", which may be a number.
std::string ReadFolderUrl(const JsonObject& file, std::string_view family, std::string_view ownUrl) {
    std::string base = QZUtils::LoadString(file, fmt::format("{}_url_base", family));
    if (base.find("://") == base.npos) base.insert(0, ownUrl.substr(0, ownUrl.rfind('/') + 1));
    if (!base.ends_with('/')) base += '/';

    const JsonValue* changeList = file.if_contains(fmt::format("{}_change_list", family));
    if (!changeList) Throw("no [{}_change_list] is set in the gr_ODL_version.json file.", family);
    return base + (changeList->is_string() ? std::string(changeList->get_string()) : WriteJson(*changeList)) + '/';
}

}  // namespace

VersionFile VersionFile::Parse(std::string_view text, std::string_view ownUrl) {
    const std::optional<JsonValue> json = ParseJson(text);
    if (!json || !json->is_object()) Throw("The version file is not a JSON object");
    const JsonObject& file = json->get_object();

    VersionFile version{ReadFolderUrl(file, "odl", ownUrl), ReadFolderUrl(file, "odb", ownUrl), {}};
    if (!QZUtils::LoadString(file, "device_list_url_base", "").empty() && file.contains("device_list_change_list"))
        version.deviceListURL = ReadFolderUrl(file, "device_list", ownUrl).append(BundleFormat::deviceListName);
    return version;
}
