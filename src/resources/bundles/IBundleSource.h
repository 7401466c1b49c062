#pragma once

#include <string>
#include <string_view>

#include "core/Neighbour.h"
#include "engine/base/Completion.h"

enum class AssetBundleType {
    /// The start-up bundles and the program's own files.
    None,
    /// One picture or one piece of music.
    OnDemandLoose,
    /// A package: a character, a map, a weapon.
    OnDemandBundle,
    Streaming,
};

/// Which bundle to fetch, and how.
struct BundleRequest {
    std::string name = {};
    AssetBundleType type = AssetBundleType::None;
    /// A failure asks the player to try again, as often as it takes.
    bool retryOnError = false;
    bool showProgressBar = false;
};

/// For the component that downloads bundles. A loaded bundle is a root of `Assets`, so what it brings is read like
/// the program's own files. Where the scene has no source, those files are all there is.
class IBundleSource {
public:
    static constexpr Presence presence = Presence::Sometimes;

    /// `fullPath` comes from `QelResourceManager::FixPath`.
    virtual bool HoldsResource(std::string_view /*fullPath*/) const { return false; }
    /// Done at once for a bundle that is loaded, and for one that the server does not offer, because the program ships
    /// those assets itself. One that the server offers but cannot give fails once, and is then done without. The
    /// download goes on even if nobody waits for it any more.
    virtual void LoadAssetBundle(const BundleRequest& /*bundle*/, Completion loaded) { loaded.Fail(); }
    /// The bundle may go with the next `UnloadQueuedAssetBundles`; what was read from it stays.
    virtual void QueueUnload(std::string_view /*name*/) {}
    virtual void UnloadQueuedAssetBundles() {}
};
