#pragma once

#include <string>

#include "engine/graphics/GlContext.h"

/// What the machine says of itself: `WorldService<DeviceInfo>()`. A desktop reports fixed values, because the size
/// of a window and the clock of a sleeping processor tell nothing about its strength.
struct DeviceInfo {
    std::string model = "Desktop";
    int screenWidth = 1080;
    int memoryMB = 4096;
    int processorMHz = 2400;
    int graphicsMemoryMB = 2048;
    bool hasGraphicsCard = !GlContext::IsShownBySoftware();
};
