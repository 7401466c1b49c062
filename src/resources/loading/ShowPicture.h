#pragma once

#include "engine/base/Callback.h"
#include "engine/base/Ref.h"
#include "engine/canvas/Sprite.h"

class Image;

struct PictureOptions {
    /// Hears the picture, or none if there is no such picture; hears nothing if the load is stopped.
    Callback<SpritePtr> loaded = {};
    /// Real seconds.
    float fadeInTime = 0.5f;
    bool retryOnError = false;
};

/// Shows the picture of that path in the image, and downloads it first if need be. The image is hidden until the
/// picture has come, and stays hidden if there is none or the path is empty. A newer request for the image stops the
/// older one.
void ShowPicture(std::string path, Ref<Image> image, PictureOptions options = {});
