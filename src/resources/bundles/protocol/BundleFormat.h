#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

// What the server and the client agree on about bundles. A bundle is a zip file that holds an index and, below
// "files/", the assets that the index lists. All readers throw for bytes that are not what they should be.
namespace BundleFormat {

/// A family's manifest and bundles lie in this folder of its base URL.
inline constexpr std::string_view platformFolder = "Android/";
inline constexpr std::string_view manifestName = "Android";
inline constexpr std::string_view indexName = "index.json";
inline constexpr std::string_view assetFolder = "files/";
inline constexpr std::string_view deviceListName = "db_LowRezDeviceList.json";

/// The bytes of files by their paths, which are those that `Assets` takes: "sounds/BGM/Overture.json".
using AssetFiles = std::map<std::string, std::string>;
/// The MD5 digest of each bundle of a family, by the bundle's name.
using Manifest = std::map<std::string, std::string, std::less<>>;

std::string Pack(const AssetFiles& assets);
AssetFiles Unpack(std::string bundle);

std::string WriteIndex(const AssetFiles& assets);
/// None of the paths leads out of the bundle's folder.
std::vector<std::string> ReadIndex(std::string_view index);

/// A manifest travels as a bundle with the one asset "AssetBundleManifest".
std::string PackManifest(const Manifest& manifest);
Manifest UnpackManifest(std::string bundle);

/// The path by which the game asks for an asset, in lower case: "bgm/overture" for "sounds/BGM/Overture.json".
std::string GetResourcePath(std::string_view assetPath);
/// The name of the bundle that holds one picture or one piece of music. The variant is "high" or "low".
std::string GetOnDemandLooseAssetBundleName(std::string_view resourcePath, std::string_view variant);

}  // namespace BundleFormat
