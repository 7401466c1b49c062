#pragma once

#include <map>
#include <optional>
#include <set>

#include "core/Singleton.h"
#include "downloads/QelWWWManager.h"
#include "downloads/VersionFile.h"
#include "engine/base/Hold.h"
#include "resources/bundles/BundleCache.h"
#include "resources/bundles/IBundleSource.h"
#include "resources/bundles/protocol/BundleFormat.h"

class LoadableData;
enum class ODBPackageType;

/// Owns the loaded bundles. It looks a name up in the manifest of its family, downloads the bundle unless the cache
/// has it, and makes it a root of `Assets`. It lives from the asset-loader scene until the app reloads. A failed load
/// is only reported to its caller, who decides whether to ask the player.
class QelAssetBundleManager : public Singleton<QelAssetBundleManager>, public IBundleSource {
public:
    /// After so many real seconds, the next load of a loose file asks whether the server has newer content.
    static constexpr double revalidationSeconds = 300;
    /// The queued bundles are unloaded once nothing has been loaded for so many real seconds.
    static constexpr double idleSeconds = 5;

    /// With this many megabytes free or fewer, the disk counts as full.
    uintmax_t minimumDiskSpace = 300;

    void OnFrame() override;
    void OnDisable() override { UnloadAllAssetBundles(); }

    /// Empties the cache if another version of the game has filled it, and else keeps it below a gigabyte.
    void PrepareCache(std::string_view clientVersion);
    bool IsDiskSpaceFull() const;

    /// Learns where the content lies, and starts to fetch the manifests. After a failure, all stays as it was.
    Routine ReadVersionFile(std::string url, WWWInfo* www);
    /// Gives the server's list of weak devices to the quality tiers. Without it, the program's own list holds.
    Routine LoadDeviceList();

    bool HoldsResource(std::string_view fullPath) const override;
    void LoadAssetBundle(const BundleRequest& bundle, Completion loaded) override;
    void QueueUnload(std::string_view name) override;
    /// The bundles go as soon as no tracked load is at work.
    void UnloadQueuedAssetBundles() override;

    bool IsAssetBundleLoaded(std::string_view name) const;
    bool IsBusy() const { return !waiting.empty(); }
    /// The number of bundles that have come over the network, as opposed to from the cache.
    int GetDownloadCount() const { return downloadCount; }
    void UnloadAssetBundle(std::string_view name);
    void UnloadAllAssetBundles();

    /// Reports a package that a row names and the game has to do without.
    static void ODBLoadFailedCallback(ODBPackageType type, const LoadableData& row, std::string_view missingBundleName);

private:
    /// The loose files, or the packages.
    struct Family {
        std::string_view manifestCopy;
        std::string platformURL;
        std::optional<BundleFormat::Manifest> manifest;
        /// A download has failed, perhaps because the server's content has changed since the manifest came.
        bool isManifestInDoubt = false;
        WWWInfo manifestAnswer;
        RoutineHandle manifestLoad;
    };
    struct LoadedBundle {
        Hold assetRoot;
        std::set<std::string> resourcePaths;
    };

    static BundleCache GetCache();
    void MoveFamily(Family& family, const std::string& baseURL);
    RoutineHandle RefreshManifest(Family& family);
    Routine LoadManifest(Family* family);
    void RevalidateIfDue();
    Routine Revalidate();

    Routine LoadAssetBundleRoutine(Family* family, std::string name);
    Routine FetchBundle(std::string url, std::string digest, std::optional<BundleCache::Entry>* entry, WWWInfo* www);
    Outcome JudgeFailure(const std::string& name, const WWWInfo& www);
    void CacheAssetBundle(const std::string& name, const BundleCache::Entry& entry);
    void FinishLoad(const std::string& name, Outcome outcome);

    std::string versionFileURL;
    VersionFile version;
    double lastVersionCheck = 0;
    Family looseFiles{.manifestCopy = "cache/ManifestCache/Android"};
    Family packages{.manifestCopy = "cache/ManifestCache/AndroidPackages"};

    std::map<std::string, LoadedBundle> loadedAssetBundles;
    /// Everyone who waits for a bundle that is on its way.
    std::map<std::string, std::vector<Completion>> waiting;
    /// Those of which the server has already given something unusable, or nothing.
    std::set<std::string> spoiltBundles;
    std::set<std::string> unloadQueue;
    bool isUnloadWanted = false;
    double lastLoadTime = 0;
    int downloadCount = 0;
};
