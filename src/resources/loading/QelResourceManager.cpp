/*
 * Turns paths into assets and into the longer paths by which bundles list them. `LoadResource`
 * works at once and picks a `Find` overload by the asset's type. `FixPath` builds its result from
 * the quality tier and the kind of bundle, and `MakeLooseRequest` joins a path with its bundle for
 * the tracked loads.
 */
#include "resources/loading/QelResourceManager.h"

#include "core/util/Strings.h"
#include "engine/sound/AudioClip.h"
#include "engine/templates/Fields.h"
#include "resources/bundles/BundleNames.h"
#include "resources/loading/QelTemplateManager.h"
#include "resources/quality/QelLODConfigManager.h"
#include "resources/quality/QelLODManager.h"

COMPONENT(QelResourceManager);

namespace {

constexpr std::string_view plainPrefix = "Assets/Resources/";

void Find(std::string_view path, SpritePtr& sprite) {
    sprite = Sprite::Find(path);
}

void Find(std::string_view path, AudioClip& clip) {
    clip = AudioClip::Load(path);
}

void Find(std::string_view path, Ref<SceneObject>& prototype) {
    prototype = QelTemplateManager::FixTemplate(Templates::Find(path));
}

std::string GetPathPrefix(std::string_view path, bool forceHighRes, AssetBundleType bundleType) {
    const bool isHighRes =
        forceHighRes || bundleType == AssetBundleType::None || bundleType == AssetBundleType::OnDemandBundle;
    const QelLODConfigManager& tiers = *QelLODConfigManager::Instance();
    // Packages and assets without a bundle type take the high tier on every device. A path that
    // contains "UI/Gems" follows the device's tier regardless, even with `forceHighRes`.
    const bool followsDevice = !isHighRes || path.find("UI/Gems") != path.npos;
    const QelLODConfig& tier = followsDevice ? tiers.GetCurrentLODConfig() : tiers.GetDefaultHighConfig();
    const std::string prefix = tier.GetLegacyResourcePath();
    switch (bundleType) {
    // A prefix such as "Assets/X/Resources/" becomes "Assets/X/OnDemandLoose/Resources/".
    case AssetBundleType::OnDemandLoose: return ReplaceAll(prefix, "/Resources/", "/OnDemandLoose/Resources/");
    case AssetBundleType::OnDemandBundle: return ReplaceAll(prefix, "/Resources/", "/ODB/Resources/");
    default: return prefix;
    }
}

}  // namespace

void QelResourceManager::Describe(Fields& f) {
    QelSingleton::Describe(f);
    FIELDS(f, useLocalResources, forceLoadODBSS);
}

template <class Asset>
Asset QelResourceManager::LoadResource(std::string_view path) {
    Asset asset;
    if (QelLODManager::IsLowEndDevice()) Find(GetResourceName(path, true), asset);
    if (!asset) Find(path, asset);
    return asset;
}

template SpritePtr QelResourceManager::LoadResource(std::string_view);
template AudioClip QelResourceManager::LoadResource(std::string_view);
template Ref<SceneObject> QelResourceManager::LoadResource(std::string_view);

std::string QelResourceManager::GetResourceName(std::string_view name, bool lowRes) {
    // For "gems/red" this is 5. Without a slash `rfind` gives `npos`, and adding 1 wraps round to
    // 0, so the whole name counts as the file name.
    const size_t fileStart = name.rfind('/') + 1;
    std::string result(name);
    // A file name that already has the prefix is left alone, so applying this twice does no harm.
    if (lowRes && !name.substr(fileStart).starts_with(QelLODManager::lowPrefix)) {
        result.insert(fileStart, QelLODManager::lowPrefix);
    }
    return result;
}

std::string QelResourceManager::FixPath(std::string_view path, bool forceHighRes, AssetBundleType bundleType) {
    const std::string prefix = GetPathPrefix(path, forceHighRes, bundleType);
    // This test must come first, as such a path also starts with "Assets/". "Assets/Resources/a/b"
    // has its start exchanged for the prefix, other paths below "Assets/" count as complete, and
    // "a/b" gets the prefix put in front.
    if (path.starts_with(plainPrefix)) return ReplaceAll(std::string(path), plainPrefix, prefix);
    return path.starts_with("Assets/") ? std::string(path) : prefix + std::string(path);
}

ResourceRequest QelResourceManager::MakeLooseRequest(std::string path, bool retryOnError) {
    BundleRequest bundle{.name = BundleNames::GetOnDemandLooseAssetBundleName(path),
                         .type = AssetBundleType::OnDemandLoose,
                         .retryOnError = retryOnError,
                         .showProgressBar = true};
    // The path is moved only now, after the bundle's name has been made from it.
    return {.path = std::move(path), .bundle = std::move(bundle), .unloadAssetBundle = true};
}

void QelResourceManager::SetUsingAssetBundles(bool use, bool forcing) {
    // With the mode on, `use` false leaves it on unless `forcing` is set too. Under
    // `useLocalResources` the call changes nothing.
    if (!useLocalResources) usingAssetBundles = use || (usingAssetBundles && !forcing);
}
