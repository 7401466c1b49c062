#pragma once

#include <string>

#include "engine/graphics/RenderQuality.h"

/// One tier of quality: which devices fall into it, which variants of the assets it takes, and how it draws.
struct QelLODConfig {
    std::string configName;
    std::string assetPath = "_hirez";
    std::string assetBundleVariant = "high";
    /// A device that stays within any one of these limits belongs to this tier.
    int maximumRamMB = -1;
    int maximumCPUMHz = 2000;
    int maxScreenWidth = -1;
    RenderQuality rendering;

    /// What the paths of this tier's assets begin with inside a bundle.
    std::string GetLegacyResourcePath() const { return "Assets/" + assetPath + "/Resources/"; }
};
