/*
 * Puts pictures into images, raw images and materials through one shared path, `LoadPicture`,
 * which differs only in the setter it is given. For an image it hides the target behind a plate,
 * starts a tracked load and notes it in `odlInProgress` under the image's id. When the load calls
 * back, the note is dropped, the picture is set, and the image is switched on and faded in. An
 * image has at most one load noted, so a newer request stops the older one first.
 */
#include "resources/loading/QelResourceManager.h"
#include "engine/base/Log.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/RawImage.h"
#include "engine/graphics/Material.h"
#include "engine/scene/World.h"
#include "resources/loading/LoadingODLScript.h"

namespace {

/// A picture that came this soon was there already. Nobody has waited for it, so it fades in quickly.
constexpr double secondsAtOnce = 0.1;
constexpr float quickFadeSeconds = 0.12f;

/// Rides as the deleter on the pointer that an image is given, and so tells a picture that was asked for from the
/// same picture as a template's placeholder.
struct AskedFor {
    std::string path;
    SpritePtr picture;

    // Runs when the last copy of the image's pointer goes. It deletes no sprite; it gives up the
    // share in the picture that has kept the sprite alive behind the raw pointer.
    void operator()(const Sprite*) { picture = nullptr; }
};

void Show(Image& image, const std::string& path, const SpritePtr& picture) {
    image.SetSprite(nullptr);  // an image that has this picture already would keep its old pointer
    image.SetSprite(SpritePtr(picture.get(), AskedFor{path, picture}));
}

bool Shows(const Image& image, std::string_view path) {
    // A sprite that was not set by `Show` has no such deleter and gives null. A disabled image
    // does not count as showing its picture, so a request for it loads again.
    const AskedFor* shown = std::get_deleter<AskedFor>(image.GetSprite());
    return image.IsEnabled() && shown && shown->path == path;
}

Routine FadeIn(Ref<Graphic> image, float seconds) {
    // The image may be destroyed during any wait, so it is tested before each use. A fade of 0.12
    // s with frames of 0.05 s gives the opacities 0, 0.42 and 0.83, and then 1 after the loop.
    for (float passed = 0; passed < seconds && image && image->IsEnabled();) {
        image->SetAlpha(passed / seconds);
        co_await NextFrame();
        passed += World::GetClock().GetRealFrameTime();
    }
    if (image) image->SetAlpha(1);
}

}  // namespace

void ShowPicture(std::string path, Ref<Image> image, PictureOptions options) {
    QelResourceManager& resources = *QelResourceManager::Instance();
    if (!path.empty()) {
        resources.LoadOnDemandLooseTextureToImage(std::move(path), image, std::move(options));
        return;
    }
    // An empty path clears the image. The load under way has to stop, or its picture would still
    // appear later; the callback is made all the same, with an empty picture.
    resources.RemoveOdlLoadingIcon(image);
    if (image) image->SetEnabled(false);
    options.loaded(nullptr);
}

int QelResourceManager::LoadOnDemandLooseTextureToImage(std::string path, Ref<Image> image, PictureOptions options) {
    if (image && Shows(*image, path)) {
        // A load still under way would replace the picture that is already right.
        RemoveOdlLoadingIcon(image);
        return 0;
    }
    return LoadPicture(path, image, std::move(options), [image, path](const SpritePtr& picture) {
        if (image) Show(*image, path, picture);
    });
}

int QelResourceManager::LoadOnDemandLooseTextureResourceToRawImage(std::string path, Ref<RawImage> image,
                                                                   PictureOptions options) {
    return LoadPicture(std::move(path), image, std::move(options), [image](const SpritePtr& picture) {
        if (image) image->SetTexture(picture->MakeTexture());
    });
}

int QelResourceManager::LoadOnDemandLooseTextureToMaterial(std::string path, std::shared_ptr<Material> material,
                                                           PictureOptions options) {
    // The setter shares ownership of the material, so it lives at least until the load is over.
    // Without an image there is no plate, no fade and no entry in `odlInProgress`.
    return LoadPicture(std::move(path), nullptr, std::move(options),
                       [material](const SpritePtr& picture) { material->Set("mainTexture", picture->MakeTexture()); });
}

bool QelResourceManager::IsODLLoading(std::string_view path, Ref<Graphic> image) const {
    const auto found = odlInProgress.find(image.GetId());
    return found != odlInProgress.end() && found->second.spritePath == path;
}

void QelResourceManager::RemoveOdlLoadingIcon(Ref<Graphic> image) {
    const auto found = odlInProgress.find(image.GetId());
    // Stopping the load also removes this entry and fades its plate, by way of
    // `ForgetPictureOfLoad`, so `found` is no longer valid afterwards.
    if (found != odlInProgress.end()) StopLoadResourceRoutine(found->second.trackingId, true);
}

void QelResourceManager::StartImageFadeinSequence(Graphic& image, float seconds) {
    StartRoutine(FadeIn(image, seconds));
}

int QelResourceManager::LoadPicture(std::string path, Ref<Graphic> image, PictureOptions options,
                                    PictureSetter setPicture) {
    const Ref<LoadingODLScript> loadingIcon = image ? HideWhileLoading(*image) : nullptr;
    const bool wasOff = image && !image->GetObject().IsActiveSelf();
    const double start = World::GetClock().GetRealTime();
    const auto show = [this, path, image, options, setPicture, wasOff, start](SpritePtr picture) {
        // This comes before the caller's callback, which may ask for another picture for the same
        // image; done later, it would drop the entry of that new request.
        ForgetPicture(image.GetId());
        if (!picture) Log::Warning("There is no picture '{}'", path);
        if (picture) setPicture(picture);
        if (picture && image) {
            image->SetEnabled(true);
            // An image that was switched off after the request stays off: its tile shows something else by now.
            if (wasOff) image->GetObject().SetActive(true);
            const bool cameAtOnce = World::GetClock().GetRealTime() - start < secondsAtOnce;
            // The quick fade can only shorten: a fade of 0.3 s becomes 0.12 s, while one of 0.05 s
            // stays as it is.
            const float fade = cameAtOnce ? std::min(options.fadeInTime, quickFadeSeconds) : options.fadeInTime;
            if (fade > 0) StartImageFadeinSequence(*image, fade);
        }
        options.loaded(picture);
    };
    const int loadId = StartLoadResourceRoutine<SpritePtr>(MakeLooseRequest(path, options.retryOnError), {this, show});
    // Noting the load after its start is early enough, since its routine waits a frame before it
    // does anything else. The path can be moved now because the request and the callback have
    // their own copies.
    if (image) odlInProgress[image.GetId()] = {std::move(path), loadId, loadingIcon};
    return loadId;
}

/// Stops the load that was under way into the image, and takes over its waiting plate.
Ref<LoadingODLScript> QelResourceManager::HideWhileLoading(Graphic& image) {
    image.SetEnabled(false);
    // The entry is taken out before the load is stopped. Otherwise `StopLoadResourceRoutine` would
    // find it and fade out the plate that is about to be used again.
    if (const auto older = odlInProgress.extract(image.GetId())) {
        StopLoadResourceRoutine(older.mapped().trackingId, true);
        if (older.mapped().loadingIcon) return older.mapped().loadingIcon;
    }
    return LoadingODLScript::Create(image.GetObject());
}

void QelResourceManager::ForgetPicture(ObjectId image) {
    // An id without an entry, as after a load that fills no image, gives an empty node and nothing
    // happens.
    const auto entry = odlInProgress.extract(image);
    if (entry && entry.mapped().loadingIcon) entry.mapped().loadingIcon->FadeAndDestroy();
}

void QelResourceManager::ForgetPictureOfLoad(int loadId) {
    // The entries are keyed by image, so the load's id has to be searched for among their values.
    const auto found =
        std::ranges::find(odlInProgress, loadId, [](const auto& entry) { return entry.second.trackingId; });
    if (found != odlInProgress.end()) ForgetPicture(found->first);
}
