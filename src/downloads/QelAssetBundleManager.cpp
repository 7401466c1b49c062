#include "downloads/QelAssetBundleManager.h"

#include "core/events/QelDebug.h"
#include "core/tables/DataErrorLog.h"
#include "core/tables/LoadableData.h"
#include "core/util/Strings.h"
#include "downloads/QelWWWManager.h"
#include "engine/base/Log.h"
#include "engine/base/Workers.h"
#include "engine/files/Assets.h"
#include "engine/scene/World.h"
#include "engine/storage/Preferences.h"
#include "engine/storage/UserFolder.h"
#include "net/transport/WebCall.h"
#include "resources/bundles/ODBPackageInfo.h"
#include "resources/loading/QelResourceManager.h"
#include "resources/quality/QelLODConfigManager.h"
#include "services/analytics/TechnicalEvents.h"
#include "ui/framework/scenes/SceneFlowManager.h"

COMPONENT(QelAssetBundleManager);

namespace {

constexpr uintmax_t megabyte = 1 << 20;

double GetRealTime() {
    return World::GetClock().GetRealTime();
}

}  // namespace

BundleCache QelAssetBundleManager::GetCache() {
    return BundleCache(UserFolder::Locate("cache/bundles"));
}

void QelAssetBundleManager::PrepareCache(std::string_view clientVersion) {
    constexpr std::string_view key = "GRAssetBundleDownloader_ClientVersionString";
    if (Preferences::HasKey(key) && Preferences::GetString(key) == clientVersion)
        return GetCache().Trim(1024 * megabyte);
    GetCache().Clear();
    Preferences::SetString(key, clientVersion);
    Preferences::Save();
}

bool QelAssetBundleManager::IsDiskSpaceFull() const {
    std::error_code isUnknown;
    const std::filesystem::space_info disk = std::filesystem::space(UserFolder::GetPath(), isUnknown);
    return !isUnknown && disk.available / megabyte <= minimumDiskSpace;
}

// Where the content lies.

Routine QelAssetBundleManager::ReadVersionFile(std::string url, WWWInfo* www) {
    versionFileURL = url;
    lastVersionCheck = GetRealTime();
    const QelWWWManager::Reader read = [this](std::string text) { version = VersionFile::Parse(text, versionFileURL); };
    co_await QelWWWManager::LoadFromCacheOrDownload(url, UserFolder::Locate("cache/gr_ODL_version.json"), read, www);
    if (!www->error.empty()) co_return;
    MoveFamily(looseFiles, version.odlAssetBundleURL);
    MoveFamily(packages, version.odbAssetBundleURL);
}

void QelAssetBundleManager::MoveFamily(Family& family, const std::string& baseURL) {
    const std::string platformURL = baseURL + std::string(BundleFormat::platformFolder);
    if (std::exchange(family.platformURL, platformURL) != platformURL) {
        family.manifest.reset();
        family.manifestLoad.Stop();
    }
    RefreshManifest(family);
}

RoutineHandle QelAssetBundleManager::RefreshManifest(Family& family) {
    if (!family.manifestLoad.IsActive()) family.manifestLoad = StartRoutine(LoadManifest(&family));
    return family.manifestLoad;
}

Routine QelAssetBundleManager::LoadManifest(Family* family) {
    if (family->platformURL.empty()) co_return;
    const std::string url = family->platformURL + std::string(BundleFormat::manifestName);
    if (!family->manifest) Analytics::ReportStartupTime("MANIFEST_START : " + url);
    const QelWWWManager::Reader read = [family](std::string bytes) {
        family->manifest = BundleFormat::UnpackManifest(std::move(bytes));
        family->isManifestInDoubt = false;
    };
    WWWInfo& www = family->manifestAnswer;
    co_await QelWWWManager::LoadFromCacheOrDownload(url, UserFolder::Locate(family->manifestCopy), read, &www);
    if (!www.error.empty()) Log::Warning("The manifest {} did not load: {}", url, www.error);
}

void QelAssetBundleManager::RevalidateIfDue() {
    const bool isDue = !versionFileURL.empty() && GetRealTime() >= lastVersionCheck + revalidationSeconds;
    if (isDue && !SceneFlowManager::InBattleScene()) StartRoutine(Revalidate());
}

Routine QelAssetBundleManager::Revalidate() {
    WWWInfo www;
    co_await ReadVersionFile(versionFileURL, &www);
    if (!www.error.empty()) Log::Warning("The version file did not load: {}", www.error);
}

Routine QelAssetBundleManager::LoadDeviceList() {
    if (version.deviceListURL.empty()) co_return;
    const QelWWWManager::Reader read = [](std::string list) {
        if (!Trim(list).starts_with('[')) Throw("It is not a JSON array");
        QelLODConfigManager::Instance()->ParseDeviceList(list);
        QelLODConfigManager::Instance()->SetCurrentLODConfig();
    };
    const std::filesystem::path copy = UserFolder::Locate("cache") / BundleFormat::deviceListName;
    WWWInfo www;
    co_await QelWWWManager::LoadFromCacheOrDownload(version.deviceListURL, copy, read, &www);
    if (!www.error.empty()) Log::Warning("The list of devices did not load: {}", www.error);
}

// Loading.

void QelAssetBundleManager::LoadAssetBundle(const BundleRequest& bundle, Completion loaded) {
    const bool isLoose = bundle.type == AssetBundleType::OnDemandLoose;
    if (isLoose) RevalidateIfDue();
    const std::string name = ToLower(bundle.name);
    unloadQueue.erase(name);
    const bool shipsWithProgram = !isLoose && bundle.type != AssetBundleType::OnDemandBundle;
    if (shipsWithProgram || loadedAssetBundles.contains(name)) return loaded.Done();

    const bool isOnItsWay = waiting.contains(name);
    waiting[name].push_back(std::move(loaded));
    if (!isOnItsWay) StartRoutine(LoadAssetBundleRoutine(isLoose ? &looseFiles : &packages, name));
}

Routine QelAssetBundleManager::LoadAssetBundleRoutine(Family* family, std::string name) {
    Outcome outcome = Outcome::Failed;
    const Hold answer([this, &name, &outcome] { FinishLoad(name, outcome); });

    if (!family->manifest || (family->isManifestInDoubt && family->manifest->contains(name))) {
        RefreshManifest(*family);
        while (family->manifestLoad.IsActive()) co_await NextFrame();
    }
    if (!family->manifest) {
        outcome = JudgeFailure(name, family->manifestAnswer);
        co_return;
    }
    const auto listed = family->manifest->find(name);
    if (listed != family->manifest->end()) {
        const std::string digest = listed->second;
        std::optional<BundleCache::Entry> entry = GetCache().Find(digest);
        WWWInfo www;
        if (!entry) co_await FetchBundle(family->platformURL + name, digest, &entry, &www);
        family->isManifestInDoubt |= !entry;
        if (!entry) {
            outcome = JudgeFailure(name, www);
            co_return;
        }
        CacheAssetBundle(name, *entry);
    }
    outcome = Outcome::Done;
}

// Nobody is kept out of the game by one missing or damaged file on the server: the second try was the last.
Outcome QelAssetBundleManager::JudgeFailure(const std::string& name, const WWWInfo& www) {
    constexpr int notFound = 404;
    const bool isFinal = www.response.IsSuccess() || www.response.status == notFound;
    if (!isFinal || spoiltBundles.insert(name).second) return Outcome::Failed;
    Log::Warning("The game goes on without the bundle {}", name);
    return Outcome::Done;
}

Routine QelAssetBundleManager::FetchBundle(std::string url, std::string digest,
                                           std::optional<BundleCache::Entry>* entry, WWWInfo* www) {
    co_await QelWWWManager::Download(url, "", www);
    if (www->error.empty()) {
        auto unpacking = Workers::Run([cache = GetCache(), digest, bytes = std::move(www->response.body)]() mutable {
            return cache.Store(digest, std::move(bytes));
        });
        // A headless run must take the same frames however slow the disk is.
        while (!WebCall::IsInLockstep() && !Workers::IsReady(unpacking)) co_await NextFrame();
        try {
            *entry = unpacking.get();
            ++downloadCount;
        } catch (const std::exception& error) {
            www->error = error.what();
        }
    }
    if (!www->error.empty()) Log::Warning("The bundle {} did not load: {}", url, www->error);
}

void QelAssetBundleManager::CacheAssetBundle(const std::string& name, const BundleCache::Entry& entry) {
    LoadedBundle& bundle = loadedAssetBundles[name];
    bundle.assetRoot = Assets::AddRoot(entry.root);
    for (const std::string& asset : entry.assets) bundle.resourcePaths.insert(BundleFormat::GetResourcePath(asset));
}

void QelAssetBundleManager::FinishLoad(const std::string& name, Outcome outcome) {
    lastLoadTime = GetRealTime();
    const auto waiters = waiting.extract(name);
    // When the app reloads, the answers are dropped, so that nobody offers the player another try.
    if (!IsActiveAndEnabled()) return;
    for (const Completion& loaded : waiters.mapped()) loaded.Finish(outcome);
}

bool QelAssetBundleManager::HoldsResource(std::string_view fullPath) const {
    constexpr std::string_view prefixEnd = "/Resources/";
    if (const size_t end = fullPath.find(prefixEnd); end != fullPath.npos)
        fullPath.remove_prefix(end + prefixEnd.size());
    const std::string path = ToLower(fullPath);
    return std::ranges::any_of(loadedAssetBundles,
                               [&](const auto& bundle) { return bundle.second.resourcePaths.contains(path); });
}

bool QelAssetBundleManager::IsAssetBundleLoaded(std::string_view name) const {
    return loadedAssetBundles.contains(ToLower(name));
}

void QelAssetBundleManager::ODBLoadFailedCallback(ODBPackageType type, const LoadableData& row,
                                                  std::string_view missingBundleName) {
    QelDebug::LogCriticalError(fmt::format("Missing ODB : {} - ID : {}\nODB file : {} is missing.", GetEnumName(type),
                                           row.ID, missingBundleName));
    DataErrorLog::LogODBError(row, missingBundleName);
}

// Unloading.

void QelAssetBundleManager::QueueUnload(std::string_view name) {
    const std::string key = ToLower(name);
    if (loadedAssetBundles.contains(key) || waiting.contains(key)) unloadQueue.insert(key);
    lastLoadTime = GetRealTime();
}

void QelAssetBundleManager::UnloadQueuedAssetBundles() {
    isUnloadWanted = !unloadQueue.empty() && QelResourceManager::Instance()->GetCurrentlyLoadingCount() > 0;
    if (isUnloadWanted) return;
    // A bundle that is still on its way stays in the queue.
    std::erase_if(unloadQueue, [this](const std::string& name) {
        return loadedAssetBundles.erase(name) > 0 || !waiting.contains(name);
    });
}

void QelAssetBundleManager::OnFrame() {
    if (unloadQueue.empty()) return;
    if (isUnloadWanted || (!IsBusy() && GetRealTime() > lastLoadTime + idleSeconds)) UnloadQueuedAssetBundles();
}

void QelAssetBundleManager::UnloadAssetBundle(std::string_view name) {
    loadedAssetBundles.erase(ToLower(name));
}

void QelAssetBundleManager::UnloadAllAssetBundles() {
    loadedAssetBundles.clear();
    unloadQueue.clear();
}
