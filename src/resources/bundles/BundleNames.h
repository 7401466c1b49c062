#pragma once

#include <string>
#include <string_view>

enum class ODBPackageType;

// The names of the bundles, which are their paths on the server. A texture variant is "high" or "low".
namespace BundleNames {

/// The folder of that kind of package, if it has one, and the asset's name, all in lower case.
std::string GetBundleNameByPackageType(ODBPackageType type, std::string_view assetName);
std::string GetCharacterAssetBundleName(std::string_view wrestlerGroup, std::string_view templateName);
/// The textures of a character in one of its skin's sets of colours.
std::string GetSSVariantAssetBundleName(std::string_view wrestlerGroup, std::string_view templateName,
                                        std::string_view variant);

/// The texture variant of this device.
std::string GetHiLowVariant();
/// The textures that belong to the package `baseName` on this device.
std::string GetHiLoVariantAssetBundleName(std::string_view baseName);
/// The bundle of one picture or one piece of music on this device.
std::string GetOnDemandLooseAssetBundleName(std::string_view assetName);

}  // namespace BundleNames
