#pragma once

#include <string>
#include <string_view>

/// The content server's file "gr_ODL_version.json", which says where the current content lies.
struct VersionFile {
    /// The base URLs of the loose files and of the packages. Both end with "/".
    std::string odlAssetBundleURL;
    std::string odbAssetBundleURL;
    /// Empty if the server has no list of weak devices.
    std::string deviceListURL;

    /// An address without a host is taken from the folder of `ownUrl`. Throws if the text is no version file.
    static VersionFile Parse(std::string_view text, std::string_view ownUrl);
};
