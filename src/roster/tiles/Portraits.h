#pragma once

#include <string>

#include "engine/base/Ref.h"

class Image;
class WrestlerItem;

/// Shows a portrait at once if the device has it, and else loads it on demand. Either way, a load that
/// is still on its way into the image is given up.
void ShowPortrait(Ref<Image> image, const std::string& path);
/// The portrait of the look that the wrestler wears.
void ShowPortrait(Ref<Image> image, const WrestlerItem& wrestler);
