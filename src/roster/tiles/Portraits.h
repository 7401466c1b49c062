#pragma once

#include <string>

#include "engine/base/Ref.h"

class Image;
class WrestlerItem;

/// Shows a portrait, or any other picture that may have to be downloaded, at once if the device has it, and else when
/// it has come. Either way, a load that is still on its way into the image is given up.
void ShowPortrait(Ref<Image> image, const std::string& path);
/// The portrait of the look that the wrestler wears.
void ShowPortrait(Ref<Image> image, const WrestlerItem& wrestler);
