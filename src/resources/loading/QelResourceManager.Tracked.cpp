/*
 * Runs loads as routines that are tracked by id in `loads`. Each one waits a frame, waits until
 * `QelMemoryManager` is idle, downloads its bundle if it needs one, reads the asset and calls
 * back. The at-work mark is the other half of that agreement: the memory manager frees nothing
 * until no tracked load bears it. Downloads that fail and may be retried all wait for one shared
 * prompt and then try again.
 */
#include "resources/loading/QelResourceManager.h"
#include "core/events/QelDebug.h"
#include "core/text/QelLocalization.h"
#include "engine/base/Guard.h"
#include "engine/sound/AudioClip.h"
#include "resources/loading/IAlertService.h"
#include "resources/loading/QelMemoryManager.h"

namespace {

Hold QueueUnloadAfterwards(std::string bundleName) {
    return Hold([bundleName] { Neighbour<IBundleSource>().QueueUnload(bundleName); });
}

void AskForBundle(const BundleRequest& bundle, Completion loaded) {
    Neighbour<IBundleSource>().LoadAssetBundle(bundle, std::move(loaded));
}

template <class Asset>
bool IsReady(const Asset&) {
    return true;
}

// Overload resolution prefers this to the template for clips, which may still be in preparation
// after they have been loaded.
bool IsReady(const AudioClip& clip) {
    return !clip.IsBeingPrepared();
}

}  // namespace

template <class Asset>
int QelResourceManager::StartLoadResourceRoutine(ResourceRequest request, Callback<Asset> loaded) {
    const int loadId = ++lastLoadId;
    TrackedLoad& load = loads[loadId];
    load.isODL = request.bundle.type == AssetBundleType::OnDemandLoose;
    load.routine = StartRoutine(LoadResourceRoutine(loadId, std::move(request), std::move(loaded)));
    return loadId;
}

template <class Asset>
Routine QelResourceManager::LoadResourceRoutine(int loadId, ResourceRequest request, Callback<Asset> loaded) {
    co_await NextFrame();  // the caller notes the id first
    co_await Until([] { return !QelMemoryManager::Instance()->IsBusy(); });
    // Nothing waits between the busy check and this mark, so the memory manager cannot start in
    // between.
    SetAtWork(loadId, true);
    // Declared outside the branch so that it lasts until the asset has been read; inside, it would
    // end before that.
    Hold downloaded;
    if (NeedsDownload(request)) {
        if (request.unloadAssetBundle) downloaded = QueueUnloadAfterwards(request.bundle.name);
        // The outcome is not looked at. After a failed download the path is still tried, and the
        // callback gets an empty asset if nothing is found.
        co_await DownloadAssetBundle(request.bundle, Completion());
    }
    Asset asset;
    Guarded(this, request.path, [&] { asset = LoadResource<Asset>(request.path); });
    // From here on the load no longer counts as at work, so a clip in preparation does not delay
    // the freeing of memory.
    SetAtWork(loadId, false);
    co_await Until([&asset] { return IsReady(asset); });
    // Erased before the callback, so that the caller sees the load as finished there and a stop
    // for this id cannot hit the routine that is still running.
    loads.erase(loadId);
    loaded(asset);
}

// The template's body is visible only here, so these are the asset types that other files can
// load.
template int QelResourceManager::StartLoadResourceRoutine(ResourceRequest, Callback<SpritePtr>);
template int QelResourceManager::StartLoadResourceRoutine(ResourceRequest, Callback<AudioClip>);
template int QelResourceManager::StartLoadResourceRoutine(ResourceRequest, Callback<Ref<SceneObject>>);

void QelResourceManager::SetAtWork(int loadId, bool isAtWork) {
    // The entry may be gone while the routine runs on, after a stop with `odlOnly`. Searching
    // instead of indexing keeps it from being created again.
    if (const auto load = loads.find(loadId); load != loads.end()) load->second.isAtWork = isAtWork;
}

Routine QelResourceManager::EnumerateLoadResourceRoutine(int loadId) {
    if (!IsLoading(loadId)) co_return;
    // A copy of the handle is needed, because the routine erases its own entry before it ends.
    const RoutineHandle routine = loads[loadId].routine;
    co_await EndOf(routine);
}

void QelResourceManager::StopLoadResourceRoutine(int loadId, bool odlOnly) {
    // The entry is taken out even if the load is then left running. The loop in
    // `ForceStopAllResourceRoutines` relies on this to come to an end.
    const auto load = loads.extract(loadId);
    if (!load || (odlOnly && !load.mapped().isODL)) return;
    load.mapped().routine.Stop();
    ForgetPictureOfLoad(loadId);
}

void QelResourceManager::ForceStopAllResourceRoutines(bool odlOnly) {
    while (!loads.empty()) StopLoadResourceRoutine(loads.begin()->first, odlOnly);
}

int QelResourceManager::GetCurrentlyLoadingCount() const {
    return std::ranges::count_if(
        loads, [](const auto& load) { return load.second.isAtWork && load.second.routine.IsActive(); });
}

void QelResourceManager::LoadAssetBundle(BundleRequest bundle, Completion loaded) {
    if (bundle.name.empty() || !UsesBundles(bundle.type)) return loaded.Fail();
    StartRoutine(DownloadAssetBundle(std::move(bundle), std::move(loaded)));
}

bool QelResourceManager::UsesBundles(AssetBundleType bundleType) const {
    // Without a bundle source nothing uses bundles. With one, `OnDemandBundle` always does;
    // `OnDemandLoose` does unless `useLocalResources` is set, whatever the bundle mode; the other
    // types also need `LoadSSFromODB()`.
    if (!HasNeighbour<IBundleSource>()) return false;
    if (bundleType == AssetBundleType::OnDemandBundle) return true;
    return !useLocalResources && (bundleType == AssetBundleType::OnDemandLoose || LoadSSFromODB());
}

bool QelResourceManager::NeedsDownload(const ResourceRequest& request) const {
    // The bundles list assets by their full path, so the request's path is converted for its
    // bundle type before the question is put.
    return !request.bundle.name.empty() && UsesBundles(request.bundle.type) &&
           !Neighbour<IBundleSource>().HoldsResource(FixPath(request.path, false, request.bundle.type));
}

Routine QelResourceManager::DownloadAssetBundle(BundleRequest bundle, Completion loaded) {
    Outcome outcome = Outcome::Failed;
    while (true) {
        co_await Answer([&bundle](Completion done) { AskForBundle(bundle, done); }, &outcome);
        // Only a plain failure is tried again, and only if the request allows it and there is a
        // component to show the prompt; any other outcome is passed on.
        if (outcome != Outcome::Failed || !bundle.retryOnError || !HasNeighbour<IAlertService>()) break;
        if (!retryPrompt.IsActive()) retryPrompt = StartRoutine(PromptForRetry(bundle.name));
        co_await EndOf(retryPrompt);
    }
    loaded.Finish(outcome);
}

Routine QelResourceManager::PromptForRetry(std::string bundleName) {
    const std::string title = QelLocalization::Get("!!ERROR_LOADING_ASSETS_TITLE");
    const std::string body = QelLocalization::Get("!!ERROR_LOADING_ASSETS_BODY") + "\n" + bundleName;
    const std::string button = QelLocalization::Get("!!BUTTON_RETRY");
    QelDebug::LogCriticalError(QelLocalization::Get("!!ERROR_LOADING_ASSET_TITLE") + " - " +
                               QelLocalization::Get("!!ERROR_LOADING_ASSET_BODY"));
    co_await Answer([&](Completion closed) { Neighbour<IAlertService>().ShowAlert(title, body, button, closed); });
    co_await NextFrame();  // an alert that closes at once must not make the downloads spin
}
