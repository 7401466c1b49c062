#pragma once

#include <map>
#include <unordered_map>

#include "core/QelSingleton.h"
#include "resources/bundles/IBundleSource.h"
#include "resources/loading/ShowPicture.h"

class Graphic;
class Image;
class LoadingODLScript;
class Material;
class RawImage;

/// What a tracked load fetches.
struct ResourceRequest {
    std::string path;
    /// Downloaded first, unless a loaded bundle holds the path.
    BundleRequest bundle = {};
    /// A bundle that this load has downloaded is let go again afterwards.
    bool unloadAssetBundle = false;
};

/// The one way to load an asset by its path: at once, in the background with the download of its bundle, or straight
/// into an image. It keeps no assets itself; the engine does. An asset is a `SpritePtr`, a template's prototype
/// (`Ref<SceneObject>`) or an `AudioClip`, and it is empty when the path names none.
class QelResourceManager : public QelSingleton<QelResourceManager> {
public:
    /// Only packages are downloaded, and bundle mode stays off.
    bool useLocalResources = false;
    /// Superstars come from packages even while bundle mode is off.
    bool forceLoadODBSS = false;

    void Describe(Fields& f) override;

    /// A low-end device gets the "low_" variant if there is one. A template comes fixed up.
    template <class Asset>
    static Asset LoadResource(std::string_view path);

    /// "gems/red" becomes "gems/low_red".
    static std::string GetResourceName(std::string_view name, bool lowRes);
    /// The path under which the bundles list an asset.
    static std::string FixPath(std::string_view path, bool forceHighRes, AssetBundleType bundleType);
    /// The request for a picture or a piece of music, each of which has a bundle of its own.
    static ResourceRequest MakeLooseRequest(std::string path, bool retryOnError = false);

    /// Unless `forcing`, bundle mode only ever switches on.
    void SetUsingAssetBundles(bool use, bool forcing);
    bool IsUsingAssetBundles() const { return usingAssetBundles; }
    bool LoadSSFromODB() const { return usingAssetBundles || forceLoadODBSS; }

    /// Gives the load's id, counted from 1. `loaded` is called once unless the load is stopped, and never in the
    /// frame in which it began.
    template <class Asset>
    int StartLoadResourceRoutine(ResourceRequest request, Callback<Asset> loaded);
    /// Ends when that load has ended, however it did.
    Routine EnumerateLoadResourceRoutine(int loadId);
    bool IsLoading(int loadId) const { return loads.contains(loadId); }
    /// With `odlOnly`, a load that is not of a loose file goes on and calls back, but is no longer tracked.
    void StopLoadResourceRoutine(int loadId, bool odlOnly);
    void ForceStopAllResourceRoutines(bool odlOnly);
    /// The loads that are downloading or reading, and so must not lose their bundles.
    int GetCurrentlyLoadingCount() const;
    /// Loads a bundle and nothing from it. Fails where bundles are not in use.
    void LoadAssetBundle(BundleRequest bundle, Completion loaded);

    /// Hides the image, which may be empty, behind a waiting plate and fades the picture in when it has come; if there
    /// is none, the image stays hidden. A newer request for the image stops the older one. Gives the load's id, or 0
    /// and no callback if an earlier request has put that picture there.
    int LoadOnDemandLooseTextureToImage(std::string path, Ref<Image> image, PictureOptions options = {});
    int LoadOnDemandLooseTextureResourceToRawImage(std::string path, Ref<RawImage> image, PictureOptions options = {});
    /// The picture becomes the material's "mainTexture".
    int LoadOnDemandLooseTextureToMaterial(std::string path, std::shared_ptr<Material> material,
                                           PictureOptions options = {});
    bool IsODLLoading(std::string_view path, Ref<Graphic> image) const;
    /// Gives up the picture that is on its way into the image, with its waiting plate.
    void RemoveOdlLoadingIcon(Ref<Graphic> image);
    /// The fade ends early, at full opacity, when the image is switched off.
    void StartImageFadeinSequence(Graphic& image, float seconds);

private:
    struct TrackedLoad {
        RoutineHandle routine;
        bool isODL = false;
        bool isAtWork = false;
    };
    struct ODLImageData {
        std::string spritePath;
        int trackingId = 0;
        Ref<LoadingODLScript> loadingIcon;
    };
    using PictureSetter = std::function<void(const SpritePtr&)>;

    template <class Asset>
    Routine LoadResourceRoutine(int loadId, ResourceRequest request, Callback<Asset> loaded);
    void SetAtWork(int loadId, bool isAtWork);
    bool UsesBundles(AssetBundleType bundleType) const;
    bool NeedsDownload(const ResourceRequest& request) const;
    Routine DownloadAssetBundle(BundleRequest bundle, Completion loaded);
    Routine PromptForRetry(std::string bundleName);

    int LoadPicture(std::string path, Ref<Graphic> image, PictureOptions options, PictureSetter setPicture);
    Ref<LoadingODLScript> HideWhileLoading(Graphic& image);
    void ForgetPicture(ObjectId image);
    void ForgetPictureOfLoad(int loadId);

    bool usingAssetBundles = false;
    int lastLoadId = 0;
    std::map<int, TrackedLoad> loads;
    /// Downloads that fail while it is open wait for the same answer.
    RoutineHandle retryPrompt;
    std::unordered_map<ObjectId, ODLImageData> odlInProgress;
};
